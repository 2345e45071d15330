/*
 * Hands requests for boxes to the one EasyMessageBoxController and works out small answers from
 * tables and numbers. showUIOK() and showMoneyUIOK() first ask furnitureInHand() and drop the
 * notice if it says so; questions and gift tips go through regardless. The stamina offer adds a
 * state of its own, which outlasts the call.
 */
#include "shell/GameUtil.h"

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "shell/EasyMessageBoxController.h"
#include "shell/HudButton.h"
#include "shell/MsgBox.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

namespace {

EasyMessageBoxController& boxes() {
  return EasyMessageBoxController::instance();
}

bool furnitureInHand() {
  return InterfaceMgr::g_controller->state() == IController::MOVING;
}

}  // namespace

// --- boxes ---

void GameUtil::showUIOK(const std::string& content) {
  if (!furnitureInHand()) boxes().showUIOK(content);
}

void GameUtil::showUIOK(Scope& scope, const std::string& content, Call callback) {
  // A dropped notice is not made up for later, and its callback is not called either.
  if (!furnitureInHand()) boxes().showUIOK(scope, content, std::move(callback));
}

void GameUtil::showUIYesNo(Scope& scope, const std::string& content, Call yes, Call no) {
  boxes().showUIYesNo(scope, content, std::move(yes), std::move(no));
}

void GameUtil::showUIRecharge(Scope& scope, const std::string& content, Call yes, Call no) {
  boxes().showUIYesNo(scope, content, std::move(yes), std::move(no), true);
}

void GameUtil::showUIOption(Scope& scope, const std::array<std::string, 3>& options,
                            std::function<void(int)> yes, Call no) {
  boxes().showOptionUI(scope, "提示", options, 0, std::move(yes), std::move(no));
}

void GameUtil::showMoneyUIYesNo(Scope& scope, const std::string& content, std::int64_t amount, Call yes,
                                bool paperMoney, Call no) {
  boxes().showMoneyUIYesNo(scope, content, amount, paperMoney, std::move(yes), std::move(no));
}

void GameUtil::showMoneyUIOK(const std::string& content, std::int64_t amount, bool paperMoney) {
  if (!furnitureInHand()) boxes().showMoneyUIOK(content, amount, paperMoney);
}

void GameUtil::showGiftTipOK(const std::string& content) {
  boxes().showGiftTipOK(content);
}

Ref<DynamicMoneyMsgbox> GameUtil::showDynamicGoldUI(Scope& scope, const std::string& content,
                                                    std::function<void(int)> yes, Call no) {
  // Starts at 0, so `yes` gets 0 unless the caller sets a price through the returned box.
  auto box = boxes().getDynMoneyUIYesNo(scope, content, 0, true, std::move(yes), std::move(no));
  box->show();
  return box;
}

void GameUtil::showAddSpUI(const std::string& content) {
  struct Offer {
    bool open = false;
    Scope scope;
  };
  constexpr int kPotion = 10501;
  // Shared by all calls, because the answers refer to it long after this function has returned.
  Offer& offer = rt::the<Offer>();
  if (offer.open || InterfaceMgr::g_task->guiding()) return;
  offer.open = true;
  showUIYesNo(
      offer.scope, content,
      [&offer] {
        // Cleared before the potion is used, so that an offer that follows from using it is not
        // refused. The other answer clears it too; otherwise no offer would come again.
        offer.open = false;
        InterfaceMgr::g_bag->useItem(kPotion);
      },
      [&offer] { offer.open = false; });
}

// --- texts ---

std::string GameUtil::getCityName(std::uint32_t province, std::uint32_t city) {
  const auto* row = ResManager::row<cspkg::CSResPartyCity>(static_cast<int>(province));
  // `city` is a position in the province's list, so it is checked against the length.
  return row && city < row->citys.size() ? row->citys[city].name : "";
}

std::string GameUtil::getZodiacByBirth(std::uint32_t month, std::uint32_t day) {
  static constexpr const char* kSigns[] = {"魔羯", "水瓶", "双鱼", "白羊", "金牛", "双子", "巨蟹",
                                           "狮子", "处女", "天秤", "天蝎", "射手", "魔羯"};
  // The day on which the sign with the same index begins, by month. January 19 is below 20 and
  // gives kSigns[0], January 20 gives kSigns[1]; December 22 reaches kSigns[12], which repeats the
  // first.
  static constexpr std::uint32_t kFirstDay[] = {0, 20, 19, 21, 21, 21, 22, 23, 23, 23, 23, 22, 22};
  if (month == 0) return kSigns[0];
  // Both tables end at index 12.
  if (month > 12) return "";
  return kSigns[day >= kFirstDay[month] ? month : month - 1];
}

// --- others ---

int GameUtil::getDiceResult(const std::vector<std::uint32_t>& faces) {
  if (faces.size() != 5) return GDef::DICE_RESULT_NONE;
  std::array<int, 7> count{};
  for (const std::uint32_t face : faces) {
    // Other numbers are left out but still fill one of the five places: 0, 7, 99, 3, 3 counts as
    // one pair.
    if (face >= 1 && face <= 6) ++count[face];
  }
  // With 2 to 5 once each, a fifth die of 1 or 6 completes the row at either end.
  if (count[2] == 1 && count[3] == 1 && count[4] == 1 && count[5] == 1) return GDef::DICE_RESULT_LONG;
  std::array<int, 6> groups{};  // how many faces lie so many times
  // For 6, 6, 6, 1, 1 the counts are 3 and 2, so groups[3] and groups[2] are both 1: three and a
  // pair.
  for (int face = 1; face <= 6; ++face) ++groups[count[face]];
  if (groups[5]) return GDef::DICE_RESULT_FIVE;
  if (groups[4]) return GDef::DICE_RESULT_FOUR;
  if (groups[3]) return groups[2] ? GDef::DICE_RESULT_THREE_AND_D : GDef::DICE_RESULT_THREE;
  return groups[2] == 2 ? GDef::DICE_RESULT_TWO_D
         : groups[2]    ? GDef::DICE_RESULT_ONE_D
                        : GDef::DICE_RESULT_NONE;
}

void MessageBoxes::say(const std::string& plain) {
  MsgBox::ShowMsgBox(plain);
}

void GameUtil::dislayObjToGray(const Ref<rt::DisplayObject>& object, bool grey) {
  if (!object) return;
  object->setFilters(grey ? std::vector<rt::Filter>{rt::ColourMatrix::grey()} : std::vector<rt::Filter>{});
}

}  // namespace velora
