/*
 * Opens a notice that names the cup won and the comfort it adds, once the exchange's skin has
 * loaded; its button closes it.
 */
#include "features/shop/UINewCupUnlock.h"

#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"

namespace velora {

namespace {
const OlderScreen<UINewCupUnlock> screen(UIDefines::UIID_NEW_CUP_UNLOCK,
                                         [] { UINewCupUnlock::announce(Cups::Gold, 160); });
}

void UINewCupUnlock::announce(Cups::Cup cup, std::uint32_t comfort) {
  UIManager& ui = *InterfaceMgr::g_ui;
  // Its skin comes with that of the exchange.
  InterfaceMgr::g_mdLoader->loadFor(ui.scope, UIDefines::UIID_EXCHANGE, [&ui, cup, comfort] {
    // Checked after loading, since another call may have opened the notice meanwhile; that one
    // stays as it is and this call is dropped.
    if (ui.getUI(UIDefines::UIID_NEW_CUP_UNLOCK)) return;
    const auto notice = ui.showUI(UIDefines::UIID_NEW_CUP_UNLOCK).as<UINewCupUnlock>();
    if (!notice) return;
    // Indexed by the cup's number, so a cup must lie between 0 and 3; 0 has no name.
    static constexpr const char* kNames[] = {"", "铜", "银", "金"};
    notice->text("label_imiaoshu")
        .setText(std::string("恭喜你\n获得一个") + kNames[cup] + "奖杯\n" + kNames[cup] + "杯奢华度 +" +
                 std::to_string(comfort));
    notice->cup_.show(notice->control("pic_bigicon"), "res/icon/exchangecup/" + std::to_string(cup) + ".png");
  });
}

void UINewCupUnlock::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  closingButton("btn_quxiao", [this] { close(); });
}

}  // namespace velora
