// Two notices of old events at parties: when Mirelle treats everybody next, and one that only says so.

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/hall/IPartyHall.h"
#include "features/party/DrinkingTimes.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

namespace {

class UIActiveDrink : public IUIModule {
 public:
  // The time is filled in at once, then again at every second's event, so the label is not blank
  // until the first tick.
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    closingButton("btn_quxiao", [this] { close(); });
    button("btn_lijichanjia", [this] { join(); });
    showTime();
    listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showTime(); });
  }

 private:
  void showTime() {
    const std::string time =
        DrinkingTimes::getNextDrinkTimeStr(DrinkingTimes::getNextDrinkingTime(TimeUtil::getServerTime()));
    // An empty string from DrinkingTimes means that there is no time to show, and the label gets a
    // fixed phrase instead.
    text("label_time").setText(time.empty() ? "敬请期待" : time);
  }
  // Any newbie task other than 0 ends this silently, while a level that is too low is told to the
  // player. In both cases the notice stays open; it closes only when the hall is asked for.
  void join() {
    if (InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
    if (const Obstacle obstacle = needsLevel(GDef::PARTY_JOIN_LEVEL)) return obstacle.tell();
    close();
    g_party->connectAndGetTZoneList(IPartyHall::Hall);
  }
};

const OlderScreen<UIActiveDrink> drinks(UIDefines::UIID_ACTIVE_DRINK);

class UIActiveStar : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    // Both buttons merely close the notice; neither leads anywhere.
    for (const char* name : {"btn_quxiao", "btn_queding"}) closingButton(name, [this] { close(); });
  }
};

const OlderScreen<UIActiveStar> stars(UIDefines::UIID_ACTIVE_STAR);

}  // namespace

}  // namespace velora
