#pragma once

// What a person looks like: a figure for each of its actions.
//
// The figures are there at once, their pictures as soon as they are loaded. While a pack still has to be
// fetched, a plain man or woman stands in. Pictures that arrive after the person has changed its look are
// dropped.

#include <map>

#include "actors/ActorAction.h"
#include "actors/SharedActorDataMgr.h"

namespace velora {

class ActorLook {
 public:
  static constexpr int DEFAULT_FEMALE = 34, DEFAULT_MALE = 30;

  /// False for a number that the table of figures does not have; then nothing changes.
  bool change(int npcID);
  int npcID() const { return npcID_; }
  int type() const { return type_; }

  /// The figure of an action. Facing 1 is from the front, 2 from behind. None when it was not drawn.
  ActorAction* find(const std::string& action, int facing) const;

  /// Gives up its share in the pictures and waits for none.
  void release();

 private:
  void load(int npcID, Scope& scope, std::function<void(SharedActorDataMgr::Data)> done,
            std::function<void()> failed);
  void standIn(int npcID);
  void wear(SharedActorDataMgr::Data data);

  int npcID_ = 0, type_ = 0;
  std::map<std::string, Ref<ActorAction>> actions_;
  SharedActorDataMgr::Data data_;
  Scope loading_, loadingDefault_;
};

}  // namespace velora
