/*
 * Takes the time played so far from the server's answer and, for all but adults, adds a second at
 * every timer event. The status is worked out from that total whenever it is asked for, so income
 * share and warnings cannot disagree.
 */
#include "features/playtime/AntiAddictSystem.h"

#include <algorithm>
#include <limits>

#include "app/EventDef.h"
#include "app/GameServer.h"
#include "app/JoinsGame.h"
#include "features/playtime/UIAntiAddict.h"
#include "features/playtime/playtime.schema.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"

namespace velora {

namespace {

constexpr int kSecond = 1000, kHour = 3'600'000;  // ms
constexpr int HOUR_TIRED = 3, HOUR_UNHEALTHY = 5;
constexpr int DELAY_HEALTHY = kHour, DELAY_TIRED = kHour / 2;  // from one warning to the next

const JoinsGame<AntiAddictSystem> joins(g_antiAddictSys);
const OlderScreen<UIAntiAddict> warning(UIDefines::UIID_ANTI_ADDICT);

}  // namespace

// Two requests may be under way together; the second look at bActive lets the first answer win. A
// failed request leaves bActive unset, so start() can be called again.
void AntiAddictSystem::start() {
  if (bActive) return;
  ask(scope_, &cspkg::CSPkgBody::antiAddict, &cspkg::CSAntiAddictUnion::queryReq, {},
      &cspkg::CSAntiAddictUnion::queryRsp, [this](const cspkg::CSAntiAddictQueryRsp* answer) {
        if (answer && !bActive) onAnswer(answer->isAdult, answer->onlineTime);
      });
}

// Whole hours count: 10,799,000 ms is still 2 hours and healthy, 10,800,000 ms is tired.
IAntiAddictSys::Status AntiAddictSystem::getStatus() const {
  const std::int64_t hours = onLineTime_ / kHour;
  return hours >= HOUR_UNHEALTHY ? STATUS_UNHEALTHY : hours >= HOUR_TIRED ? STATUS_TIRED : STATUS_HEALTHY;
}

void AntiAddictSystem::onAnswer(int limitType, std::uint32_t secondsPlayed) {
  bActive = true;
  limitType_ = limitType;
  if (limitType == ADULT) return;
  // Widened before multiplying, since 5,000,000 seconds would overflow 32 bits as milliseconds.
  // Below the cap the total stays a multiple of kSecond, which the remainder in onSecond() relies
  // on.
  onLineTime_ =
      std::min<std::int64_t>(std::int64_t{secondsPlayed} * kSecond, std::numeric_limits<int>::max());
  counting_ = listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
  if (getStatus() == STATUS_UNHEALTHY || limitType == UNREGISTERED) warn();
  fire(EventDef::UI_UPDATE_ALL);
}

// The status is taken after adding, so the second that completes hour 3 already warns: 10,800,000
// is a multiple of DELAY_TIRED. The next warning follows at three and a half hours.
void AntiAddictSystem::onSecond() {
  onLineTime_ += kSecond;
  // Who plays far too long is warned for as long as that lasts.
  if (getStatus() == STATUS_UNHEALTHY) return warn();
  if (onLineTime_ % (getStatus() == STATUS_TIRED ? DELAY_TIRED : DELAY_HEALTHY) != 0) return;
  warn();
  fire(EventDef::UI_UPDATE_ALL);
}

// warning_ covers the time of loading and getUI() the time on screen; without both, the calls of
// every unhealthy second would pile up.
void AntiAddictSystem::warn() {
  UIManager& screens = *InterfaceMgr::g_ui;
  if (warning_ || screens.getUI(UIDefines::UIID_ANTI_ADDICT)) return;
  warning_ = true;
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_ANTI_ADDICT, [this, &screens] {
    warning_ = false;
    screens.showUI(UIDefines::UIID_ANTI_ADDICT);
    // What the club earns may have changed with it.
    fire(EventDef::UI_UPDATE_ALL);
  });
}

}  // namespace velora
