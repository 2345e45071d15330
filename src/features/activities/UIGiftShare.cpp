/*
 * Shows what a present held, as pictures with counts, and grants nothing itself. open first has
 * the screen loaded, then shows it and hands the gains to setContext, which turns each into a Look
 * and fills the numbered slots.
 */
#include "features/activities/UIGiftShare.h"

#include "club/Pictures.h"
#include "features/activities/HalloweenActivity.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

// Opened by its id alone, the screen has no gains to show, so it takes those of stage 1.
const OlderScreen<UIGiftShare> screen(UIDefines::UIID_HALLOWEEN_GIFT,
                                      [] { UIGiftShare::open(HalloweenActivity::gainsOf(1)); });

struct Look {
  std::string count, picture;
};
// A count of 5 reads "5" for money, "+5" for stamina and "x5" for an item. An item that the table
// lacks keeps its count but has no picture.
Look lookOf(const GiftEntry& gain) {
  const std::string count = std::to_string(gain.count);
  if (gain.type == GiftEntry::MONEY) return {count, "res/icon/item/10002.png"};
  if (gain.type == GiftEntry::STAMINA) return {"+" + count, "res/icon/sp.png"};
  const auto* item = ResManager::row<cspkg::CSResPackage>(gain.giftID);
  return {"x" + count, item ? pictureOf(*item) : ""};
}

}  // namespace

void UIGiftShare::open(std::vector<GiftEntry> gains) {
  UIManager& layer = *InterfaceMgr::g_ui;
  constexpr auto kId = UIDefines::UIID_HALLOWEEN_GIFT;
  // The callback owns the gains, since loading may end after open has returned.
  InterfaceMgr::g_mdLoader->loadFor(layer.scope, kId, [&layer, kId, gains = std::move(gains)] {
    if (const auto box = layer.showUI(kId).as<UIGiftShare>()) box->setContext(gains);
  });
}

void UIGiftShare::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_guanbi", [this] { close(); });
  control("btn_queding").setVisible(false);  // shares by the page around the game
}

void UIGiftShare::setContext(const std::vector<GiftEntry>& gains) {
  // Goes through the slots, not the gains: with two gains, slots 3 to 6 are hidden, and a seventh
  // gain would be left out.
  for (std::size_t i = 0; i < pictures_.size(); ++i) {
    const std::string slot = std::to_string(i + 1);
    const bool used = i < gains.size();
    control("pic_icon" + slot).setVisible(used);
    control("label_" + slot).setVisible(used);
    if (!used) continue;
    const Look look = lookOf(gains[i]);
    text("label_" + slot).setText(look.count);
    pictures_[i].show(control("pic_icon" + slot + "/rect_icon"), look.picture);
  }
}

}  // namespace velora
