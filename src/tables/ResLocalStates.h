#pragma once

// Keeps the named tables on the device between runs and serves them until the first reply of a run.

#include <any>
#include <functional>
#include <map>
#include <string>

#include "tables/ResSerialize.h"

namespace velora {

/// One table or value in and out of the key-value store.
class ResCacheMgr {
 public:
  struct Store {
    std::function<std::any(std::string_view key)> getData;
    std::function<void(std::string_view key, const std::any& value)> saveData;
    std::function<void(std::string_view key)> deleteStorage;
  };

  /// Uses LocalStorage, which keeps nothing on this edition.
  ResCacheMgr();
  explicit ResCacheMgr(Store store) : store_(std::move(store)) {}

  /// False when there is nothing to save.
  bool SaveRes(std::string_view resName, const ResEntry* resData);
  std::optional<ResEntry> getRes(std::string_view resName, const ResSet& holder = nullptr);
  void clearLocalCache(std::string_view resName) { store_.deleteStorage(resName); }

 private:
  Store store_;
};

class ResLocalStates : public IResState {
 public:
  ResLocalStates() = default;
  explicit ResLocalStates(ResCacheMgr::Store store) : cache_(std::move(store)) {}

  std::uint32_t getResNum(std::string_view resType) override;
  ResObject getResObj(std::string_view resType) override;
  /// Complete when every named table is stored.
  ResSet getCsRes() override;
  bool clearLocalCache() override;
  /// Stores the tables of the set. One without rows leaves its earlier entry as it is.
  void start(const ResSet& context) override;
  void end() override {}
  std::string_view stateID() const override { return "ResStateLocal"; }

 private:
  const ResEntry* read(std::string_view resType);

  ResCacheMgr cache_;
  std::map<std::string, ResEntry, std::less<>> read_;  // callers hold on to their rows
};

}  // namespace velora
