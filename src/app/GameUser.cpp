/*
 * Keeps the player's money, gold, experience and stamina in step with the server while the client
 * counts its own gains. Totals from the server go through setMoney(), setGold(), setExp() and
 * setHP(), which ignore them while Totals says they are outdated. Gains and costs go through the
 * add functions, which call checkAddition() first and start from the shown value; for money and
 * gold they also take off the shortfall that the last clamping left in Totals. A higher level
 * leads from setExp() into onLevelUp(), which may call addMoney(). Timer events drive the stamina
 * countdown in onAction().
 */
#include "app/GameUser.h"

#include <algorithm>

#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/InterfaceMgr.h"
#include "app/LevelGain.h"
#include "app/MemberRights.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "app/Totals.h"
#include "base/Log.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

Totals& totals() {
  return rt::the<Totals>();
}

}  // namespace

GameUser::GameUser() {
  EventCenter::instance().addActionListener(this, EventDef::CLIENT_SECOND_TIMER);
}

// --- money and gold ---

void GameUser::setMoney(std::int64_t moneyNow, bool refTempMoney) {
  if (refTempMoney) {
    if (totals().areOutdated()) return;
    if (clubMoney > moneyNow) trace("钱多了！！！客户端：", clubMoney, " 服务器：", moneyNow);
    // A server total of 1000 with 200 pending and 50 unsaved is shown as 750.
    moneyNow -= clubTempMoney + unsavedMoney;
  }
  // Worked out from the balance before it is clamped: addMoney() takes the shortfall off again,
  // and the clamped clubMoney no longer tells it.
  totals().shortOfMoney = Totals::shortOf(moneyNow, unsavedMoney);
  clubMoney = clampedSum(0, moneyNow);
  if (InterfaceMgr::g_buddy->isAtHome()) fire(EventDef::UI_UPDATE_MONEY);
  fireTaskEvent(TaskFinishEvent::MONEY);
}

void GameUser::addMoney(std::int64_t moneyAdd) {
  totals().checkAddition();
  // Passes false because clubMoney is already without pending and unsaved money; taking them off
  // again would count them twice.
  setMoney(clubMoney - totals().shortOfMoney + moneyAdd, false);
}

void GameUser::setGold(std::int64_t goldNow) {
  if (!totals().areOutdated()) showGold(goldNow - unsavedGold);
}

void GameUser::addGold(std::int64_t goldAdd) {
  totals().checkAddition();
  showGold(clubGold - totals().shortOfGold + goldAdd);
}

void GameUser::showGold(std::int64_t gold) {
  totals().shortOfGold = Totals::shortOf(gold, unsavedGold);
  clubGold = clampedSum(0, gold);
  fire(EventDef::UI_UPDATE_MONEY);
}

void GameUser::holdMoney(std::uint32_t money) {
  totals().checkAddition();
  clubTempMoney = clampedSum(clubTempMoney, money);
}

void GameUser::collectMoney(std::uint32_t money) {
  // Asking for 50 when 30 are pending collects 30, so the unsigned subtraction below cannot wrap.
  money = std::min(money, clubTempMoney);
  clubTempMoney -= money;
  addMoney(money);
}

// --- level and stamina ---

int GameUser::expMaxOf(int level) const {
  if (level > GDef::MAX_LV) return 0;
  // At MAX_LV there is no further row to aim for, so that level's own row is used. A missing row
  // gives 0, which keeps setExp() from asking for a level.
  const auto* next = ResManager::row<cspkg::CSResUpgrade>(std::min(level + 1, GDef::MAX_LV));
  return next ? static_cast<int>(next->Experience) : 0;
}

int GameUser::maxSP() const {
  const auto* row = ResManager::row<cspkg::CSResUpgrade>(clubLevel);
  return row ? static_cast<int>(row->maxSP) : 0;
}

void GameUser::setExp(int expNow, int levelNow) {
  if (clubLevel > GDef::MAX_LV || (levelNow != -1 && totals().areOutdated())) return;
  // Has to come before clubExp is worked out. With a total of 500 and 80 pending, the same level
  // shows 420, a higher one the full 500.
  if (levelNow > clubLevel) clubTempExp = 0;
  clubExp = levelNow == -1 ? expNow : std::max(expNow - clubTempExp, 0);
  if (levelNow == -1) {
    if (clubLevel < GDef::MAX_LV && clubExp >= clubExpMax && clubExpMax > 0) {
      InterfaceMgr::g_client->sendTimerReq();
    }
  } else if (levelNow > clubLevel) {
    onLevelUp(levelNow);
  } else if (levelNow != clubLevel) {
    clubLevel = levelNow;
    clubExpMax = expMaxOf(clubLevel);
  }
  fire(EventDef::UI_UPDATE_EXP);
}

void GameUser::addExp(std::int64_t exp) {
  totals().checkAddition();
  setExp(static_cast<int>(std::min<std::int64_t>(clubExp + exp, INT32_MAX)));
}

void GameUser::holdExp(int exp) {
  totals().checkAddition();
  clubTempExp = static_cast<int>(std::min<std::int64_t>(std::int64_t{clubTempExp} + exp, INT32_MAX));
}

void GameUser::collectExp(int exp) {
  // Pieces still lying about after a level-up bring nothing here, since setExp() has set the
  // pending amount to 0.
  exp = std::min(exp, clubTempExp);
  clubTempExp -= exp;
  if (exp > 0) addExp(exp);
}

void GameUser::onLevelUp(int levelNow) {
  InterfaceMgr::g_showlist->levelUp(levelNow);  // while clubLevel still says from where it rises
  // The exchange moves clubLevel on and hands over the old level, so the gain covers the whole
  // rise, and what follows sees the new level.
  const LevelGain gain = LevelGain::of(std::exchange(clubLevel, levelNow), levelNow);
  clubExpMax = expMaxOf(clubLevel);
  actorHP = std::min(actorHP + gain.stamina, GDef::MAX_HP);
  fire(EventDef::UI_UPDATE_HP);
  if (gain.money > 0) addMoney(gain.money);
  fireTaskEvent(TaskFinishEvent::CLUB_LEVEL);
  fire(EventDef::UPDATE_CLUB_LEVEL);
  fire(EventDef::UI_UPDATE_LEVELINFO);
}

void GameUser::setHP(std::int64_t curHP) {
  if (totals().areOutdated()) return;
  // The countdown starts afresh when stamina drops from full; a further drop, say from 90 to 80 of
  // 100, leaves it running.
  if (actorHP == maxSP() && curHP < actorHP) leftHPRecoverTime = kRecoverTime;
  actorHP = static_cast<int>(std::clamp<std::int64_t>(curHP, 0, GDef::MAX_HP));
  fire(EventDef::UI_UPDATE_HP);
}

void GameUser::setLeftHPRecoverTime(std::int64_t seconds) {
  leftHPRecoverTime = static_cast<int>(std::clamp<std::int64_t>(seconds, 0, kRecoverTime));
}

void GameUser::onAction(const IEvent& event) {
  if (event.getEventID() != EventDef::CLIENT_SECOND_TIMER) return;
  if (nHolyLeftTime > 0) {
    --nHolyLeftTime;
    fire(EventDef::UI_UPDATE_HOLY);
  }
  // Read before the decrement: a countdown at 1 goes to 0 on this tick, and the server is asked on
  // the next.
  const bool over = leftHPRecoverTime <= 0;
  leftHPRecoverTime = std::max(leftHPRecoverTime - 1, 0);
  if (actorHP >= maxSP()) return;
  if (over) {
    // Reset along with the request, so that the following ticks count down again instead of asking
    // each time until the answer arrives.
    leftHPRecoverTime = kRecoverTime;
    InterfaceMgr::g_client->sendGetHPInfo();
  }
  fire(EventDef::UI_UPDATE_HP);
}

// --- membership and the day ---

int GameUser::getVipBuildLvRef() const {
  return static_cast<int>(memberRights().goldfurniture);
}

void GameUser::addCandy(std::uint32_t num) {
  const std::int64_t now = TimeUtil::getServerTime();
  // candyTime is in seconds, the server time in milliseconds. On a new day the count starts over:
  // 3 candies from yesterday and 2 now make 2, not 5.
  if (TimeUtil::isSameDaye(candyData.candyTime * std::int64_t{1000}, now)) {
    candyData.candyCount += num;
  } else {
    candyData.candyTime = static_cast<std::uint32_t>(now / 1000);
    candyData.candyCount = num;
  }
}

}  // namespace velora
