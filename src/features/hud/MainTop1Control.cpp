/*
 * Fills the corner with the player's head, level and experience, the marks for gifts and notices,
 * and the testers' panel. The events each refresh one part, UI_UPDATE_ALL refreshes them together,
 * and the values are read from the user and the features at that moment instead of being kept
 * here.
 */
#include "features/hud/MainTop1Control.h"

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "features/hud/HudText.h"
#include "features/membership/IMemberGifts.h"
#include "features/messages/ISysMessageMgr.h"
#include "features/playtime/IAntiAddictSys.h"
#include "shell/Badge.h"
#include "shell/GameUtil.h"
#include "shell/HeadPictures.h"
#include "shell/HudButton.h"
#include "shell/legacy/mui_ToolTip.h"

namespace velora {

MainTop1Control::MainTop1Control(MainHudTop1UI& ui) : mUI_(ui) {
  mui_ToolTip::bindToolTip(scope_, *mUI_.group_head,
                           {[] {
                              // Put together by a function and not once in the constructor,
                              // because level and experience change while the display exists.
                              const GameUser& user = *InterfaceMgr::g_user;
                              const std::string level = "夜店等级" + hud::figure(user.clubLevel) + "<br/>";
                              if (user.clubLevel >= GDef::MAX_LV) return level + "已是最高等级";
                              // Experience may be above the limit for a moment: with 120 of 100
                              // this says 0, not -20.
                              return level + "已获得" + std::to_string(user.clubExp) + "经验值升级还需" +
                                     hud::figure(std::max(user.clubExpMax - user.clubExp, 0)) + "经验值";
                            },
                            true});
  listen(scope_, EventDef::UI_UPDATE_ALL, [this] { updateAll(); });
  listen(scope_, EventDef::UI_UPDATE_EXP, [this] { updateExp(); });
  listen(scope_, EventDef::UI_UPDATE_VIP_GIFT_STATUS, [this] { updateGiftCentre(); });
  listen(scope_, EventDef::UI_UPDATE_UNREAD_ADS, [this] { updateNotices(); });
  mUI_.button_lipin->setClickHandler([] { HudButton::press("button_lipin"); });
  mUI_.button_gonggao->setClickHandler([] { HudButton::press("button_gonggao"); });
  wireTesterPanel();
  updateAll();
}

void MainTop1Control::updateAll() {
  updateHead();
  updateExp();
  updateGiftCentre();
  updateNotices();
}

void MainTop1Control::updateHead() {
  // Ends a loading that is still under way, so that an older picture arriving late cannot replace
  // the newer one.
  head_.end();
  MobileLoaderManager::getBitmapLoader(
      head_, HeadPictures::addressOf(InterfaceMgr::g_user->userid),
      [this](const Ref<rt::PictureData>& head) { mUI_.picpos_head->setBitmapData(head); });
}

void MainTop1Control::updateExp() {
  const GameUser& user = *InterfaceMgr::g_user;
  mUI_.label_level->setText(std::to_string(user.clubLevel));
  // A share between empty and full: 30 of 120 gives 0.25. The cast avoids integer division, and a
  // limit of 0 gives a full bar instead of a division by zero.
  mUI_.bar_exp->setValue(user.clubExpMax > 0 ? double(user.clubExp) / user.clubExpMax : 1);
}

void MainTop1Control::updateGiftCentre() {
  // The mark needs both a salary to collect and a feature behind the button, or it would point at
  // nothing.
  mUI_.label_lipinLingQu->setVisible(rt::the<MemberGifts>().canGetSalary &&
                                     HudButton::claimed("button_lipin"));
}

void MainTop1Control::updateNotices() {
  showCount(*mUI_.box_msg, g_sysMessageMgr->getUnClickedNum());
}

void MainTop1Control::wireTesterPanel() {
  mUI_.group_gm->setVisible(false);
  listen(scope_, EventDef::UI_UPDATE_GM_SHOW, [this] {
    // The same event shows and hides the panel, and it begins with an empty line each time.
    mUI_.group_gm->setVisible(!mUI_.group_gm->visible());
    mUI_.input_gm->setText("");
    mUI_.button_test4->setVisible(HudButton::claimed("button_test4"));
  });
  mUI_.button_gmsend->setClickHandler([this] { sendTesterLine(); });
  mUI_.button_test1->setClickHandler([] { InterfaceMgr::g_controller->emuShake(); });
  mUI_.button_test4->setClickHandler([] { HudButton::press("button_test4"); });
}

void MainTop1Control::sendTesterLine() {
  const std::string text = mUI_.input_gm->text();
  if (text.empty()) return;
  if (text == "online") {
    // Dividing by 1000.0 keeps the fraction: 400 ms are 0.4 seconds, not 0.
    GameUtil::showUIOK("您的在线时长为" +
                       TimeUtil::getFormatedCountDown(g_antiAddictSys->getOnLineTime() / 1000.0));
  }
  // Also reached by "online", since there is no return above.
  InterfaceMgr::g_client->GMCall(text);
  mUI_.input_gm->setText("");
}

}  // namespace velora
