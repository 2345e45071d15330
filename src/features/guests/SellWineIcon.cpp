/*
 * Finds the button inside the symbol's picture and shows on it the drink, its level, the cups left
 * and the wait. Two events keep it current: one brings a new number of cups, the other starts the
 * countdown in coolDown(). onClick() reads the same wine_ and wait_, and either tells the player
 * why nothing is sold or asks before it calls buy_.
 */
#include "features/guests/SellWineIcon.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/text/Markup.h"
#include "runtime/text/TextField.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {
constexpr int kWait = 30;  // seconds from one cup to the next
}

SellWineIcon::SellWineIcon(std::string_view symbol, const rtppkg::CSPartyWine& wine, Buy buy)
    : HeadIcon(symbol), buy_(std::move(buy)), wine_(wine) {
  auto* picture = dynamic_cast<rt::Container*>(getRes().get());
  button_ = picture ? picture->child<rt::Container>("maijiuanniu") : nullptr;
  // showCups(), showWine() and coolDown() use button_ unchecked. They are reached from below this
  // line alone, so a symbol without the button gets neither contents nor events.
  if (!button_) return;
  if (rt::DisplayObject* bar = button_->child("pic_cdtime")) {
    bar->setVisible(false);
    bar_.emplace(Ref<rt::DisplayObject>(bar), UIBarview::Mode_Up);
  }
  picture->setTakesPointer(true);  // for the tip
  tip_.msg = "购买酒水可获得积分和体力\n酒水等级越高，越有机会掉落酒谱";
  tip_.addTip(getRes());
  showWine();
  showCups();
  listen(scope_, EventDef::UPDATE_PARTY_SELLWINE_NUM, [this](const rtppkg::CSPartyWine& sold) {
    // Each icon hears of every sale. Another level of the same drink has a count of its own, so
    // both id and level must match.
    if (sold.wineId != wine_.wineId || sold.wineLevel != wine_.wineLevel) return;
    wine_.wineOccopied = sold.wineOccopied;
    showCups();
  });
  listen(scope_, EventDef::UPDATE_PARTY_SELLWINE_CD, [this](int drink) {
    // The wait goes by the drink alone, whatever its level.
    if (drink == static_cast<int>(wine_.wineId)) coolDown();
  });
}

void SellWineIcon::showCups() {
  if (auto* cups = button_->child<rt::TextField>("label_shuzi"))
    cups->setText(std::to_string(wine_.wineOccopied));
}

void SellWineIcon::showWine() {
  const auto* row = ResManager::row<cspkg::CSResWine>(wine_.wineId, wine_.wineLevel);
  rt::DisplayObject* frame = button_->child("icon_jiushui");
  // The frame stays hidden and serves as a place holder: the loaded picture takes its position and
  // depth.
  if (frame) frame->setVisible(false);
  if (auto* levels = button_->child<rt::Container>("group_lvsmall")) {
    levels->setVisible(row != nullptr);
    // Marks add up: a drink of level 3 shows pic_lv1 to pic_lv3 and hides the other two.
    for (std::uint32_t level = 1; level <= 5; ++level) {
      if (rt::DisplayObject* mark = levels->child("pic_lv" + std::to_string(level)))
        mark->setVisible(level <= wine_.wineLevel);
    }
  }
  if (!row || !frame) return;
  MobileLoaderManager::getBitmapLoader(scope_, "res/wine/" + std::to_string(row->resId2) + ".png",
                                       [this, frame](const Ref<rt::PictureData>& data) {
                                         const auto drink = make<rt::Picture>(data);
                                         drink->setPosition(frame->x(), frame->y());
                                         // At the frame's own index, the drink stays behind
                                         // whatever lies in front of the frame.
                                         button_->addAt(drink, button_->indexOf(frame));
                                       });
}

void SellWineIcon::coolDown() {
  const auto show = [this] {
    if (rt::DisplayObject* bar = button_->child("pic_cdtime")) bar->setVisible(wait_ > 0);
    if (bar_) bar_->update(wait_, kWait);
  };
  wait_ = kWait;
  show();
  // Ends a countdown that still runs. Two at once would both lower wait_ and take it below zero.
  waiting_.end();
  // One tick a second, kWait times, takes wait_ from 30 to 0. The last tick hides the bar, and
  // onClick() lets the player buy again.
  waiting_ = rt::Runtime::current().timers().every(
      scope_, 1000,
      [this, show] {
        --wait_;
        show();
      },
      kWait);
}

void SellWineIcon::onClick() {
  if (wait_ > 0) return GameUtil::showUIOK("您喝的太快了，请稍后再喝");
  const auto* row = ResManager::row<cspkg::CSResWine>(wine_.wineId, wine_.wineLevel);
  if (!row) return;
  // The question below is markup, so a name with special characters has to be escaped first.
  const std::string name = rt::escapeMarkup(row->name);
  const std::string cups = std::to_string(wine_.wineOccopied);
  if (wine_.wineOccopied == 0) return GameUtil::showUIOK("【" + name + "】酒水卖完了");
  if (!buy_) return GameUtil::showUIOK(name + "还剩" + cups + "杯");
  // The handler keeps copies of buy_ and wine_, so the answer concerns the drink as it was when
  // the question came up, even if the count has changed since.
  GameUtil::showUIYesNo(scope_,
                        "【钞票】" + std::to_string(row->sellpriceInParty) + "购买" + name + "<br/>(积分+" +
                            std::to_string(row->addCredit) + ",体力+1)",
                        [buy = buy_, wine = wine_] { buy(wine); });
}

}  // namespace velora
