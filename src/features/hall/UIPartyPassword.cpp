/*
 * Keeps the room that open was given until the player confirms, then hands it with the typed text
 * to RoomManager. The button and both Enter keys end in enter.
 */
#include "features/hall/UIPartyPassword.h"

#include <SDL_keycode.h>

#include "features/hall/RoomManager.h"
#include "runtime/Runtime.h"
#include "runtime/text/InputField.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"

namespace velora {

namespace {

/// That of a party that has none.
void showSample() {
  // The skin is loaded first, as open relies on it.
  InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_PARTY_PASSWORD,
                                    [] { UIPartyPassword::open({.roomId = 1}); });
}
const OlderScreen<UIPartyPassword> screen(UIDefines::UIID_PARTY_PASSWORD, showSample);

}  // namespace

void UIPartyPassword::open(const rmpkg::RoomInfoBrief& room) {
  UIManager& layer = *InterfaceMgr::g_ui;
  // A window already open is used again and merely gets the new room. room_ is set after showUI,
  // so show cannot count on it.
  auto shown = layer.getUI(UIDefines::UIID_PARTY_PASSWORD);
  if (!shown) shown = layer.showUI(UIDefines::UIID_PARTY_PASSWORD);
  if (const auto window = shown.as<UIPartyPassword>()) window->room_ = room;
}

void UIPartyPassword::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  constexpr int kPassword = 6;
  if (auto* password = dynamic_cast<rt::InputField*>(&text("label_password"))) {
    password->setText("");
    password->setAllowed("a-z 0-9");
    password->setMostCharacters(kPassword);
    password->on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
      // Once the window is closing, a further Enter must not send the password again.
      if (!isHiding() && (event.key == SDLK_RETURN || event.key == SDLK_KP_ENTER)) enter();
    });
    rt::Runtime::current().stage().setFocus(password);
  }
  button("btn_queding", [this] { enter(); });
  closingButton("btn_quxiao", [this] { close(); });
}

void UIPartyPassword::enter() {
  // Read before close, while the field is certain to be there.
  const std::string password = text("label_password").text();
  close();
  rt::the<RoomManager>().enter(room_, password);
}

}  // namespace velora
