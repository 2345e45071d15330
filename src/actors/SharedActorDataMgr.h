#pragma once

// Keeps the pictures of each look for as long as somebody in the club has it, so that a look is read once for
// all who wear it.

#include <map>
#include <memory>

#include "actors/ActorAniData.h"

namespace velora {

class SharedActorDataMgr {
 public:
  using Data = std::shared_ptr<const ActorAniData>;

  /// None when nobody has this look. Whoever keeps the answer keeps the pictures.
  Data getActorData(int npcID) const;
  /// Shares what somebody has just loaded. What is shared already stays.
  Data addActorData(int npcID, ActorAniData data);
  /// Who comes now reads pictures anew; those who are there keep theirs.
  void removeAllActorData() { looks_.clear(); }

 private:
  std::map<int, std::weak_ptr<const ActorAniData>> looks_;
};

}  // namespace velora
