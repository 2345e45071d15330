/*
 * Shows a new guest by name and portrait and lets the player share the news. show() binds the
 * buttons and empties the skin, setGuest() fills it, and share() passes on the name and picture
 * kept from there. The order matters: setGuest() needs the controls of the skin, and share() needs
 * what setGuest() has stored.
 */
#include "features/guests/UINewNPCUnlock.h"

#include "app/GameConfig.h"
#include "core/ExternalInterFaceProxy.h"
#include "core/MobileLoaderManager.h"
#include "runtime/display/Picture.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

const OlderScreen<UINewNPCUnlock> screen(UIDefines::UIID_NEW_NPC_UNLOCK, [] {
  const auto shown = InterfaceMgr::g_ui->showUI(UIDefines::UIID_NEW_NPC_UNLOCK).as<UINewNPCUnlock>();
  const auto* guest = ResManager::row<cspkg::CSResSpecialGuest>(1);
  if (shown && guest) shown->setGuest(*guest);
});

}  // namespace

void UINewNPCUnlock::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_fenxiang", [this] { share(); });
  text("label_xiexueguimiaoshu").setText("");
  // Hidden for good: it marks where the portrait goes, and setGuest() reads its position and
  // depth.
  control("rect_xixueguishenji").setVisible(false);
}

void UINewNPCUnlock::setGuest(const cspkg::CSResSpecialGuest& guest) {
  const auto* figure = ResManager::row<cspkg::CSResNPCAction>(guest.resId);
  // Without a figure there is no name, and the box keeps the empty text from show().
  if (!figure) return;
  name_ = figure->Name;
  picture_ = "res/icon/unlocknpc/" + std::to_string(guest.id) + ".png";
  text("label_xiexueguimiaoshu").setText("解锁新客人 " + name_);
  MobileLoaderManager::getBitmapLoader(scope, picture_, [this](const Ref<rt::PictureData>& data) {
    const rt::DisplayObject& place = control("rect_xixueguishenji");
    // The picture may arrive late, and a place without a parent has nothing to hold the portrait.
    if (!place.parent()) return;
    const auto portrait = make<rt::Picture>(data);
    portrait->setPosition(place.x(), place.y());
    place.parent()->addAt(portrait, place.parent()->indexOf(&place));
  });
}

void UINewNPCUnlock::share() {
  ExternalInterFaceProxy::call(
      "share",
      "#Velora#我的夜店又增加了新客人【" + name_ + "】！想看看新客人的样子吗？那就快来我的夜店看看吧！",
      InterfaceMgr::g_config->config.gameWebServerUrl + picture_);
  close();
}

}  // namespace velora
