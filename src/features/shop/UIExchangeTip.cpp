/*
 * Fills a small notice with one exchange row and runs its short life without the player's help.
 * offer opens the window and hands it the row; postShow starts the slide in and a timer, whose end
 * slides it out and closes it.
 */
#include "features/shop/UIExchangeTip.h"

#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

const OlderScreen<UIExchangeTip> screen(UIDefines::UIID_EXCHANGE_TIP, [] {
  const auto rows = ResManager::rows<cspkg::CSResExchange>();
  if (!rows.empty()) UIExchangeTip::offer(rows.front());
});

constexpr int kSlide = 500, kStay = 1500;  // ms; it stays from the beginning on
constexpr double kWay = 100;

}  // namespace

void UIExchangeTip::offer(const ExchangeManager::Row& row) {
  const auto tip = InterfaceMgr::g_ui->showUI(UIDefines::UIID_EXCHANGE_TIP);
  if (tip) tip.as<UIExchangeTip>()->showRow(row);
}

void UIExchangeTip::show(Ref<rt::DisplayObject> skin) {
  skin->setTakesPointer(false);  // what it covers for a moment can still be tapped
  if (auto* box = dynamic_cast<rt::Container*>(skin.get())) box->setChildrenTakePointer(false);
  showNoTween(std::move(skin));
}

void UIExchangeTip::postShow() {
  slide(true, {});
  // The slide in takes 500 of these 1500 ms, so it rests for 1000 and closes at about 2000.
  rt::Runtime::current().timers().after(scope, kStay, [this] { slide(false, [this] { close(); }); });
}

void UIExchangeTip::slide(bool in, std::function<void()> done) {
  rt::DisplayObject& skin = *getRes();
  if (in) {
    // Pushed down before the tween's target is worked out: a place of 400 becomes 500, and the
    // tween leads back to 400. Going out starts from 400 and ends at 500.
    skin.setY(skin.y() + kWay);
    skin.setAlpha(0);
  }
  rt::Runtime::current().tweens().to(
      scope, Ref<rt::DisplayObject>(&skin), kSlide,
      {{rt::prop::y, skin.y() + (in ? -kWay : kWay)}, {rt::prop::alpha, in ? 1.0 : 0.0}},
      {.onEnd = std::move(done)});
}

void UIExchangeTip::showRow(const ExchangeManager::Row& row) {
  const auto materials = ExchangeManager::materialsOf(row);
  for (std::size_t i = 0; i < std::size(materials_); ++i) {
    // A slot past the row's materials gets a default Material, whose empty name blanks its count
    // and hides its tick.
    const auto material = i < materials.size() ? materials[i] : ExchangeManager::Material();
    const std::string slot = std::to_string(i + 1);
    const bool there = !material.name.empty();
    materials_[i].show(control("pic_icon" + slot), material.picture);
    text("label_shuliang" + slot)
        .setText(there ? std::to_string(material.held) + "/" + std::to_string(material.needed) : "");
    control("pic_OK" + slot).setVisible(there && material.enough());
  }
  const auto gives = ExchangeManager::prizeOf(row);
  prize_.show(control("pic_duihuan"), gives.picture);
  text("label_miaoshu1").setText(gives.name);
}

}  // namespace velora
