/*
 * Lends out loaded looks but holds them only weakly, so an entry can outlive its pictures until
 * addActorData() sweeps it away.
 */
#include "actors/SharedActorDataMgr.h"

namespace velora {

SharedActorDataMgr::Data SharedActorDataMgr::getActorData(int npcID) const {
  const auto found = looks_.find(npcID);
  return found == looks_.end() ? nullptr : found->second.lock();
}

SharedActorDataMgr::Data SharedActorDataMgr::addActorData(int npcID, ActorAniData data) {
  // Whoever loads second gets the first's pictures; its own are dropped.
  if (const Data shared = getActorData(npcID)) return shared;
  std::erase_if(looks_, [](const auto& look) { return look.second.expired(); });
  const auto shared = std::make_shared<const ActorAniData>(std::move(data));
  looks_[npcID] = shared;
  return shared;
}

}  // namespace velora
