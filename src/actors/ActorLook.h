#pragma once

// What a person looks like: a figure for each of its actions.
//
// The figures are there at once, their pictures as soon as they are loaded. While a pack still has to be
// fetched, a plain man or woman stands in. Pictures that arrive after the person has changed its look are
// dropped. Those of actions that it has not shown for long are given back.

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

  /// Whether an action was drawn.
  bool has(const ActionFacing& action) const { return figures_.contains(action); }
  /// The figure of an action, to be shown. None when it was not drawn.
  Ref<ActorAction> figure(const ActionFacing& action);

  /// Gives up its share in the pictures and waits for none.
  void release();

 private:
  struct Figure {
    Ref<ActorAction> action = make<ActorAction>(make<Animation>());
    SharedActorDataMgr::Data wears;  // none before it is first shown
    std::shared_ptr<const ActionAniData> pictures;
  };
  static constexpr std::size_t kDressed = 4;  // who walks about stands and walks, seen from both sides

  void load(int npcID, Scope& scope, std::function<void(SharedActorDataMgr::Data)> done,
            std::function<void()> failed);
  void standIn(int npcID);
  void wear(SharedActorDataMgr::Data data);
  void dress(const ActionFacing& action, Figure& figure);

  int npcID_ = 0, type_ = 0;
  std::map<ActionFacing, Figure> figures_;
  std::vector<ActionFacing> dressed_;  // the one shown last at the end
  SharedActorDataMgr::Data data_;
  Scope loading_, loadingDefault_;
};

}  // namespace velora
