/*
 * Builds the text shown on leaving. The function without arguments gathers a LeaveState from the
 * running game and hands it to the other, which depends on that state alone and can be tested
 * without a game.
 */
#include "start/LeaveTips.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "features/staff/IStaff.h"
#include "features/wine/IClubWine.h"

namespace velora {

std::string leaveTips(const LeaveState& state) {
  std::string text;
  if (state.stamina < state.maxStamina) {
    constexpr int kMinutesPerPoint = 5;
    // The next point comes after recoverSeconds, so one point less is counted at five minutes
    // each; the 1 makes up for the seconds cut off. 5 of 20 with 299 seconds: 14 * 5 + 4 + 1 = 75
    // minutes.
    const int minutes =
        (state.maxStamina - 1 - state.stamina) * kMinutesPerPoint + state.recoverSeconds / 60 + 1;
    text = "您的体力将于 【" + TimeUtil::getFormatedCountDown(minutes * 60.0) + "】 后恢复满\n";
  } else {
    text = "您的体力已经满了，将不再自动恢复！\n";
  }
  if (!state.drink.empty()) {
    text += state.drink +
            (state.drinkMinutes > 0
                 ? "将在 【" + TimeUtil::getFormatedCountDown(state.drinkMinutes * 60.0) + "】 后消耗完！\n"
                 : "库存已空，收入下降了，请及时补充酒水！\n");
  }
  // A vacant post goes first: staff whose time ends are mentioned only when there is none.
  if (!state.vacantPost.empty()) {
    text += state.vacantPost + "职位空缺，收入下降了，请及时雇佣!";
  } else if (!state.staff.empty()) {
    text += state.staff + "将在 【" + TimeUtil::getFormatedCountDown(state.staffSeconds) + "】 之后雇佣到期";
  }
  return text;
}

std::string leaveTips() {
  const GameUser* user = InterfaceMgr::g_user;
  if (!user || user->maxSP() == 0) return "";
  LeaveState state;
  state.stamina = user->actorHP;
  state.maxStamina = user->maxSP();
  state.recoverSeconds = user->leftHPRecoverTime;
  g_clubWine->tellNextSoldOut(state.drink, state.drinkMinutes);
  g_staff->tellNextEnd(state.vacantPost, state.staff, state.staffSeconds);
  return leaveTips(state);
}

}  // namespace velora
