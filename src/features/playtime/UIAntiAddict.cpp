/*
 * Picks the warning's text when it opens, and with the text the way it ends. The unhealthy warning
 * sets no closing timer and its button leads to the identity page; the others close by button or
 * by themselves. The status is read once in show(), so an open warning keeps its text.
 */
#include "features/playtime/UIAntiAddict.h"

#include "app/GameConfig.h"
#include "features/playtime/AntiAddictSystem.h"
#include "features/playtime/IAntiAddictSys.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"

namespace velora {

namespace {

// The link carries an event instead of the address, and show() answers it. The address is
// configured text, so it is escaped before it goes into markup.
std::string registerInfo() {
  return "您的身份信息不完整，将会受到防沉迷系统监督，若希望消除该系统的影响，请您登录：<a href='event:open'>"
         "<font color='#FF0000'><u>" +
         rt::escapeMarkup(InterfaceMgr::g_config->config.identityPage) +
         "</u></font></a>补充填写完整，防沉迷系统对年满18岁以上的玩家无限制";
}

constexpr const char* TiredInfo =
    "您已进入疲劳游戏时间，为了您的健康，请您立即下线休息，如不下线，您的身体健康将受到损害,"
    "您的收益将减半，直到您的累积下线时间满5小时后，才能恢复正常";
constexpr const char* UnHealthyInfo =
    "您已进入不健康游戏时间，您的身体健康将受到损害,游戏收益将降为0，您也将无法进行游戏行为，"
    "为了您的健康，请您立即下线休息，直到您的累积下线时间满5小时后，才能恢复正常";

}  // namespace

void UIAntiAddict::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  text("label_tips").setWordWrap(true);
  text("label_tips").on(scope, rt::LinkEvent::Link, [] { openIdentityPage(); });

  const AntiAddictSystem& limit = rt::the<AntiAddictSystem>();
  // Status goes before registration: an unregistered player who is already tired reads the tired
  // text.
  if (limit.getStatus() == IAntiAddictSys::STATUS_UNHEALTHY) {
    button("btn_queding", [] { openIdentityPage(); });
    return say(UnHealthyInfo);
  }
  closingButton("btn_queding", [this] { close(); });
  if (limit.getStatus() == IAntiAddictSys::STATUS_TIRED) return say(TiredInfo, TIRED_DELAY);
  if (limit.getLimitType() == AntiAddictSystem::UNREGISTERED) return say(registerInfo(), HEALTHY_DELAY);
  constexpr int kHour = 3'600'000;
  // Whole hours, as 7,200,000 ms gives 2.
  say("您的累积在线时间已满" + std::to_string(limit.getOnLineTime() / kHour) + "小时", TIRED_DELAY);
}

// With closesAfter at 0 no timer is set and the text stays.
void UIAntiAddict::say(const std::string& markup, int closesAfter) {
  text("label_tips").setMarkup(markup);
  if (closesAfter > 0) rt::Runtime::current().timers().after(scope, closesAfter, [this] { close(); });
}

void UIAntiAddict::openIdentityPage() {
  rt::Runtime::current().native().openAddress(InterfaceMgr::g_config->config.identityPage);
}

}  // namespace velora
