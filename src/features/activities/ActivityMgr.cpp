/*
 * Keeps the festivals in a map, filled on construction, and works out which gift packages the
 * player can fetch. Festivals depend on the clock alone, while packages also need the fetched
 * bits, which getGiftState has to bring first. Until then getCurActivity returns an empty list,
 * since hasFinishAct takes every package for finished.
 */
#include "features/activities/ActivityMgr.h"

#include "app/Channel.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "base/Bits.h"
#include "base/Day.h"
#include "features/activities/FestivalGifts.h"
#include "features/activities/HalloweenActivity.h"
#include "features/activities/dated.schema.h"
#include "features/membership/IMemberGifts.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

void ActivityMgr::generateActivity() {
  const auto add = [this](std::string_view key, const char* start, const char* end, auto... parts) {
    addActivity(key, std::make_unique<Activity>(start, end, parts...));
  };
  constexpr std::uint32_t kWholeDay = kDay * 1000, kElevenMinutes = 660'000;
  add(ActivityDef::QIXI, "2012-08-20 00:00:00", "2012-09-02 23:59:59");
  // Two parts: 21:00 to 21:11 on the 18th and again on the 19th, where the second ends together
  // with the span.
  add(ActivityDef::KXGAME, "2012-09-18 21:00:00", "2012-09-19 21:11:00", kWholeDay, kElevenMinutes);
  addActivity(ActivityDef::MIDAUTUMN, std::make_unique<MidAutumnActivity>());
  addActivity(ActivityDef::NATIONAL, std::make_unique<NationalDayActivity>());
  add(ActivityDef::KXVIP, "2012-10-09 00:00:00", "2012-10-25 23:59:59");
  add(ActivityDef::OCTCALIX, "2012-10-27 00:00:00", "2012-11-27 23:59:59");
  // HalloweenActivity::instance() casts the entry under this key to its own class, so a plain
  // Activity here would make it throw.
  addActivity(ActivityDef::HALLOWEEN, std::make_unique<HalloweenActivity>());
}

void ActivityMgr::addActivity(std::string_view key, std::unique_ptr<Activity> activity) {
  // Replacing an entry destroys the former activity, and with it any pointer that getActivity gave
  // out.
  activities_.insert_or_assign(std::string(key), std::move(activity));
}

Activity* ActivityMgr::getActivity(std::string_view key) const {
  const auto found = activities_.find(key);
  return found == activities_.end() ? nullptr : found->second.get();
}

bool ActivityMgr::isActive(std::string_view key) const {
  const Activity* activity = getActivity(key);
  return activity && activity->isActive();
}

void ActivityMgr::getGiftState(std::function<void(bool known)> done) {
  ask(scope_, &cspkg::CSPkgBody::tmpAct, &cspkg::CSTmpActUnion::getPhoneGiftInfoReq, 0,
      &cspkg::CSTmpActUnion::getPhoneGiftInfoRsp,
      [this, done = std::move(done)](const cspkg::CSTmpActGetPhoneGiftPackageInfoRsp* state) {
        if (state) {
          m_finishedAct = state->phoneGift;
          // Has to follow the new bits, which getCurActivity reads, and precede the callback,
          // which may look at the flag.
          rt::the<MemberGifts>().hasActivity = !getCurActivity().empty();
        }
        // Without an answer the earlier bits and the flag stay as they were.
        done(state != nullptr);
      });
}

std::vector<const cspkg::CSResPhoneGiftPackage*> ActivityMgr::getCurActivity() const {
  std::vector<const cspkg::CSResPhoneGiftPackage*> offered;
  for (const auto& row : ResManager::rows<cspkg::CSResPhoneGiftPackage>()) {
    if (static_cast<int>(row.getWay) == InterfaceMgr::g_channel->getCurChannel() && !hasFinishAct(row.id) &&
        TimeUtil::isTimeInDuration(row.startTime, row.endTime)) {
      // Points at the table's row, not at a copy, so the caller must not outlive the table with
      // it.
      offered.push_back(&row);
    }
  }
  return offered;
}

bool ActivityMgr::hasFinishAct(std::uint32_t package) const {
  // The size is checked before the bit is read: package 20 needs entry 20 / 8 = 2, so with two
  // entries or fewer it counts as finished.
  return package == 0 || package / 8 >= m_finishedAct.size() || hasBit(m_finishedAct, package);
}

namespace {
const JoinsGame<ActivityMgr> joins(g_activityMgr);
}

}  // namespace velora
