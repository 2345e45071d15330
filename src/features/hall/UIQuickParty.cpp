// For who has nobody to play with: one button that leads to some party.

#include "features/hall/IPartyHall.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/PictureAt.h"

namespace velora {

namespace {

class UIQuickParty : public IUIModule {
  void show(Ref<rt::DisplayObject> skin) override {
    dim();
    IUIModule::show(std::move(skin));
    advert_.show(control("rect_guanggao"), "res/other/financial.png");
    button("btn_kuaisucanjia", [] { g_party->quickJoin(rtppkg::ROOM_ENTER_TYPE_QUICK_PASSIVE); });
    closingButton("btn_quxiao", [this] { close(); });
  }
  PictureAt advert_;
};

const OlderScreen<UIQuickParty> screen(UIDefines::UIID_QUICK_PARTY);

}  // namespace

}  // namespace velora
