/*
 * Switches between the notice that the player is on the way and the friend's details. onShow puts
 * up the notice and clears what an earlier visit left; Init replaces it once the club's figures
 * are given. Portrait and tip finish later, so each has a handle by which it is ended before the
 * next begins.
 */
#include "features/hud/FriendHomeHud.h"

#include "core/MobileLoaderManager.h"
#include "features/friends/IVisits.h"
#include "shell/HudButton.h"

namespace velora {

namespace {
constexpr const char* kNobody = "res/actor/portrait.png";  // until the friend's own picture is there
}

void FriendHomeHud::onCompCreated() {
  bar_exp->setValue(1);
  button_friend->setClickHandler([] { HudButton::press("button_friend"); });
  button_returnHome->setClickHandler([] { g_visits->returnHome(); });
}

void FriendHomeHud::onShow() {
  // A portrait still loading or a tip still running from the last visit must not reach this one.
  head_.end();
  sysTo_.end();
  group_tip->setVisible(false);
  showWay(true);
}

void FriendHomeHud::showWay(bool isOnIt) {
  group_way->setVisible(isOnIt);
  group_head->setVisible(!isOnIt);
  group_shehua->setVisible(!isOnIt);
}

void FriendHomeHud::Init(int comfort, int level, const std::string& portrait) {
  showWay(false);
  label_shehua->setText(std::to_string(comfort));
  label_level->setText(std::to_string(level));
  // Ends a former load, whose picture could otherwise arrive late and cover this friend's.
  head_.end();
  pic_head->setUrl(kNobody);
  if (portrait.empty()) return;
  MobileLoaderManager::getBitmapLoader(
      head_, portrait, [this](const Ref<rt::PictureData>& head) { pic_head->setBitmapData(head); });
}

void FriendHomeHud::setPriseTips(const VisitPrizeInfo& prize) {
  constexpr int kShown = 2000;               // ms
  constexpr double kLow = 102, kHigh = 146;  // with an item's row
  label_money->setText("+" + std::to_string(prize.money));
  label_exp->setText("+" + std::to_string(prize.energy));
  label_goods->setText(prize.goodsName.empty() ? "" : prize.goodsName + " +1");
  pic_sheet->setHeight(prize.goodsName.empty() ? kLow : kHigh);
  pic_good->setVisible(prize.goodsIconID > 0);
  if (prize.goodsIconID > 0) {
    pic_good->setUrl("res/icon/item/" + std::to_string(prize.goodsIconID) + ".png");
  }
  group_tip->setVisible(true);
  // Gives each tip its full time. Without this, a tip shown 1500 ms after another would vanish
  // after 500 ms, by the timer of the first.
  sysTo_.end();
  sysTo_ = rt::Runtime::current().timers().after(scope, kShown, [this] { group_tip->setVisible(false); });
}

}  // namespace velora
