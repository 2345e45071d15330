#pragma once

// All festivals by their keys, and the gift packages that the player can fetch. Both follow the server's
// clock: the festivals were all in 2012, the packages stand in a table.

#include <map>
#include <memory>

#include "features/activities/Activity.h"
#include "features/activities/IActivityMgr.h"

namespace velora {

class ActivityMgr : public IActivityMgr {
 public:
  ActivityMgr() { generateActivity(); }

  void generateActivity();
  /// Replaces one that has this key already.
  void addActivity(std::string_view key, std::unique_ptr<Activity> activity);
  /// None for a key that nobody has added.
  Activity* getActivity(std::string_view key) const;
  bool isActive(std::string_view key) const override;

  void getGiftState(std::function<void(bool known)> done) override;
  std::vector<const cspkg::CSResPhoneGiftPackage*> getCurActivity() const override;
  /// Also true for what cannot be fetched at all: package 0, those above 255, and all before the first
  /// answer.
  bool hasFinishAct(std::uint32_t package) const;

 private:
  std::map<std::string, std::unique_ptr<Activity>, std::less<>> activities_;
  std::vector<std::uint32_t> m_finishedAct;  // a bit for each package, in bytes; the highest one comes first
  Scope scope_;
};

}  // namespace velora
