// The rules of the pumpkin-spy game, from which the host begins one; and the seconds that it still lasts.

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/masquerade/PumpkinSpy.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTrial.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UINumber.h"

namespace velora {

namespace {

constexpr int kPeople = 8, kAsks = 3;  // with fewer than the latter there is no use in asking the server

PumpkinSpy& game() {
  return rt::the<PumpkinSpy>();
}

// One window for two roles: the host gets the button that starts a game and the time to wait, a
// guest only the rules and a button to close.
class UIHalloweenGame : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    const bool isHost = g_partyManager->isPartyOwner();
    control("group_malimalihong").setVisible(isHost);
    control("btn_queding").setVisible(!isHost);
    text("label_wupinjiage").setWordWrap(true);
    closingButton("btn_quxiao", [this] { close(); });
    closingButton("btn_queding", [this] { close(); });  // a guest has only this one
    button("btn_malimalihong", [this] { onStart(); });
    updateInfo();
    // Only the host's text and button depend on the time; a guest's rules stay as they were first
    // written.
    if (isHost) listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { updateInfo(); });
  }

 private:
  static bool isReadyFor(int people) {
    // Ready from second 180 on, or when the begin lies ahead of the server's clock; at 179 not
    // yet.
    const std::int64_t since = game().sinceBegin();
    return !game().isThemeGaming() && (since < 0 || since >= PumpkinSpy::kPause) &&
           g_partyManager->getNumActors() >= people;
  }
  void updateInfo() {
    const std::string rules = "但是有一个南瓜样子是与众不同的\n最快找到并点中该南瓜的前3名客人\n将获得奖励";
    if (!g_partyManager->isPartyOwner())
      return text("label_wupinjiage").setText("房主会念咒语把全场客人变成南瓜\n" + rules);
    const std::string state = game().state();
    text("label_wupinjiage")
        .setText("当派对人数有8人以上时\n你可以念咒语把全场客人变成南瓜\n" + rules +
                 (state == "开始游戏" ? "" : "\n" + state));
    // Grey goes by kPeople, onStart() by kAsks: with five people the button looks grey, yet a tap
    // that reaches onStart() is sent.
    GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&control("btn_malimalihong")), !isReadyFor(kPeople));
  }
  void onStart() {
    if (!isReadyFor(kAsks)) return;
    // Nothing waits for an answer here; a game that begins is told to the whole party by its own
    // event.
    close();
    PumpkinSpy::sendThemeGameStart();
  }
};

class UIHalloweenGameTime : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    seconds_->setRectTarget(control("rect_daojishi"));
    // At once, as the timer's first tick may be up to a second away.
    showTime();
    listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showTime(); });
  }
  /// Behind what the player is reading or writing.
  void postShow() override { getRes()->parent()->addAt(Ref<rt::DisplayObject>(getRes()), 0); }

 private:
  // After 12 s it shows 18. The clamp keeps it at 0 when the end event is late, and at 30 when the
  // server's clock is still before the begin.
  void showTime() {
    seconds_->show(static_cast<double>(
        std::clamp<std::int64_t>(PumpkinSpy::kLasts - game().sinceBegin(), 0, PumpkinSpy::kLasts)));
  }
  const Ref<UINumber> seconds_ = make<UINumber>("num_time", -5, UINumber::ALIGN_MID);
};

const OlderScreen<UIHalloweenGame> screen(
    UIDefines::UIID_HALLOWEEN_GAME,
    PartyTrial::masquerade(GameScreen::older(UIDefines::UIID_HALLOWEEN_GAME)));
const OlderScreen<UIHalloweenGameTime> time_(UIDefines::UIID_HALLOWEEN_GAME_TIME);
const HudButton button_("club_redu/btn_nanguajiandie", GameScreen::older(UIDefines::UIID_HALLOWEEN_GAME));

}  // namespace

}  // namespace velora
