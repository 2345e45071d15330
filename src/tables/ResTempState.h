/*
 * Shares ownership of the reply instead of copying it: start() takes hold of it, end() lets go,
 * and getCsRes() hands out the same set, or null while there is none.
 */
#pragma once

// Serves the tables of the server's latest reply.

#include "tables/IResState.h"

namespace velora {

class ResTempState : public IResState {
 public:
  std::uint32_t getResNum(std::string_view resType) override;
  ResObject getResObj(std::string_view resType) override;
  ResSet getCsRes() override { return set_; }
  bool clearLocalCache() override { return false; }
  void start(const ResSet& context) override { set_ = context; }
  void end() override { set_ = nullptr; }
  std::string_view stateID() const override { return "ResStateTemp"; }

 private:
  ResSet set_;
};

}  // namespace velora
