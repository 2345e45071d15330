/*
 * Ticks once a second in step with the server's clock and polls the server for the club's totals.
 * startTimer() waits for the next full server second and then repeats onTimer(), which calls
 * sendMsg() when a poll is due or wanted early. The answer goes to take(), which sets the clock
 * first, because later steps reckon with it, and then updates the user and tells the listeners.
 * again_ and Totals::isInDoubt carry the wish for an early repeat from one tick to the next.
 */
#include "app/TimerSvrReq.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "app/Totals.h"
#include "app/codes.schema.h"
#include "app/poll.schema.h"
#include "core/NetClient.h"
#include "runtime/Runtime.h"
#include "wire/UInt64.h"

namespace velora {

namespace {

constexpr std::int64_t kExact = 100;  // ms

/// The server has told its time at some moment since the question; a clock that may be right stays. False when
/// it was wrong by more than is exact.
bool adjustClock(const wire::UInt64& time, std::int64_t sinceAsked) {
  // The low half holds seconds and the high half milliseconds. Told 20.200 s after a wait of 400
  // ms, the true time lies between 20.200 and 20.600, so a clock at 20.500 stays as it is.
  const std::int64_t told = std::int64_t{time.low()} * 1000 + time.high(), before = TimeUtil::getServerTime();
  const std::int64_t now = std::clamp(before, told, told + sinceAsked);
  TimeUtil::adjustServerTime(static_cast<std::uint32_t>(now / 1000), static_cast<std::uint32_t>(now % 1000));
  return std::abs(now - before) <= kExact;
}

}  // namespace

void TimerSvrReq::startTimer() {
  // A second call while the clock runs changes nothing, so ticks don't double.
  if (timer_) return;
  // The seconds begin with the server's, so that countdowns in two games change together.
  const std::int64_t next = ON_SECOND_TIME - TimeUtil::getServerTime() % ON_SECOND_TIME;
  // At 700 ms past the second this waits 300 ms; exactly on the second it waits a whole one.
  timer_ = rt::Runtime::current().timers().after(scope_, next, [this] {
    const bool isLate = TimeUtil::getServerTime() % ON_SECOND_TIME > kExact;  // by a long frame
    if (isLate) {
      // Repeating from here would keep the ticks off the full second, so the wait for the next one
      // starts over. The new timer is set before onTimer() runs, so a listener that calls
      // stopTimer() ends that one.
      startTimer();
    } else {
      timer_ = rt::Runtime::current().timers().every(scope_, ON_SECOND_TIME, [this] { onTimer(); });
    }
    onTimer();
  });
}

void TimerSvrReq::onTimer() {
  fire(EventDef::CLIENT_SECOND_TIMER);
  const bool due = --svrTimeReq_ <= 0;
  if (due) svrTimeReq_ = TIME_SEND;
  // A due poll goes out even while something is being changed; an early repeat waits until nothing
  // is, or its answer would be out of date again.
  if (due || ((again_ || rt::the<Totals>().isInDoubt) && NetClient::instance().changing() == 0)) sendMsg();
}

void TimerSvrReq::sendMsg() {
  const int state = InterfaceMgr::g_controller->state();
  // The flags stay set on this way out, so an early repeat is tried again each second. A due poll
  // is dropped, as its countdown has begun anew.
  if (state != IController::NORMAL && state != IController::PARTY) return;
  // Cleared before asking, so that a doubt which arises while the question is under way is kept.
  again_ = rt::the<Totals>().isInDoubt = false;
  ask(scope_, &cspkg::CSPkgBody::onTimerEvent, &cspkg::CSOmTimerCmd::padOnTimerReq, 0,
      [this, asked = TimeUtil::clientTime()](const cspkg::CSOnTimerPkg* poll) {
        const std::int64_t took = TimeUtil::clientTime() - asked;
        if (poll && poll->OnTimerCmdID == cspkg::CS_ON_TIMER_CMD_ON_TIMER_RSP) {
          return take(*poll->content.OnTimerRsp, NetClient::instance().crossing()->happened, took);
        }
        // The smaller value wins, so a failure never puts off a poll that is less than five ticks
        // away.
        svrTimeReq_ = std::min(svrTimeReq_, TIME_AGAIN);
        if (poll && poll->OnTimerCmdID == cspkg::CS_ON_TIMER_CMD_ON_TIMER_ERROR_RSP) {
          adjustClock(*poll->content.ServerTimeRsp, took);
        }
      });
}

void TimerSvrReq::take(const cspkg::CSOnTimerRsp& state, bool isOld, std::int64_t sinceAsked) {
  GameUser& user = *InterfaceMgr::g_user;
  const int controller = InterfaceMgr::g_controller->state();
  // adjustClock() comes first in the condition because it must run even when the timer is stopped.
  // A corrected clock moves the full seconds, so the ticks are lined up anew.
  if (!adjustClock(state.ServerTime, sinceAsked) && timer_) {
    stopTimer();
    startTimer();
  }
  ClubReplies& replies = rt::the<ClubReplies>();
  replies.news.send(state);
  if (isOld) {
    // Only the totals are out of date: the clock and the news above are used all the same.
    again_ = true;
    return;
  }

  // The level goes first, since reaching a new one can bring rewards that the totals below already
  // contain. Gold goes before money, so that listeners to the balance find both up to date.
  user.setExp(static_cast<int>(state.ClubExp), static_cast<int>(state.ClubLevel));
  user.setGold(state.TotalInGold);
  user.setMoney(state.TotalInPaperMoeny);
  user.setHP(static_cast<int>(state.HP));
  user.evaluation = static_cast<int>(state.score);
  fire(EventDef::UI_UPDATE_EVALUTION);
  // Uses the clock as just set. An end that has passed gives a negative difference and counts as
  // 0.
  const std::int64_t holy = state.holyWaterFinishTime - TimeUtil::getServerSeconds();
  user.nHolyLeftTime = static_cast<int>(std::max<std::int64_t>(holy, 0));
  fire(EventDef::UI_UPDATE_HOLY);

  const auto& had = user.vipRights;
  const auto& now = state.vipRights;
  // `had` refers to the user's own copy, so the comparison has to come before the assignment, and
  // the events after it.
  if (had.type != now.type || had.level != now.level || had.exp != now.exp ||
      had.finishedTime != now.finishedTime) {
    user.vipRights = now;
    fire(EventDef::VIP_INFO_UPDATE);
    fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
  }
  user.leftFreeMixerLucky.assign(state.giveGift.freeTimes.begin(), state.giveGift.freeTimes.end());
  fire(EventDef::UI_UPDATE_MIXER_FREE_TIMES);

  if (controller != IController::MOVING) replies.minute.send(state);
  if (controller == IController::NORMAL && InterfaceMgr::g_buddy->isAtHome()) {
    InterfaceMgr::g_scene->checkFurnitureTimeout();
  }
  fire(EventDef::UI_UPDATE_VERMO_ACT);
  fire(EventDef::UI_UPDATE_CALIX_ACT);
  fire(EventDef::UI_ACT_KXVIP_UPDATE);
  fire(EventDef::SERVER_TIME_EVENT);
}

}  // namespace velora
