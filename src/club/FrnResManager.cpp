/*
 * Keeps loaded furniture pictures by resID and drops them on a timer; setCloseEffect() sends its
 * event only when the switch really changes.
 */
#include "club/FrnResManager.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "runtime/Runtime.h"

namespace velora {

FrnResManager::FrnResManager() {
  rt::Runtime::current().timers().every(scope_, kPurge, [this] {
    // A count of 1 means that only this map still holds them; pieces and their animations hold a
    // reference each.
    std::erase_if(res_, [](const auto& entry) { return entry.second.use_count() == 1; });
  });
}

std::shared_ptr<const FrnRes> FrnResManager::getRes(int resID) const {
  const auto found = res_.find(resID);
  return found == res_.end() ? nullptr : found->second;
}

std::shared_ptr<const FrnRes> FrnResManager::addRes(int resID, std::shared_ptr<const FrnRes> res) {
  return res_.emplace(resID, std::move(res)).first->second;
}

void FrnResManager::setCloseEffect(bool closed) {
  if (closeEffect_ == closed) return;
  closeEffect_ = closed;
  fire(EventDef::CHANGE_EFFECT_STATE);
}

}  // namespace velora
