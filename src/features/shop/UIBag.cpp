/*
 * Shows the player's bag as a tiled list with tabs by type. A tab, or a change of the bag, runs
 * fill, which gathers the ids that fit into items_ and has the list redraw. A cell holds only an
 * id and looks the thing up anew for each drawing and click, so its number is current and a thing
 * that is gone is noticed.
 */
#include "features/shop/UIBag.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "club/Pictures.h"
#include "features/shop/BuyItemWindow.h"
#include "features/shop/ItemUse.h"
#include "features/shop/MyItemWindow.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "ui/trelis/Wheel.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

const OlderScreen<UIBag> screen(UIDefines::UIID_BAG);

/// The tabs, and the type of the things that each lists; 0 for all.
constexpr std::pair<const char*, std::uint32_t> kTabs[] = {
    {"btn_wpquanbu", 0}, {"btn_wpcailiao", 2}, {"btn_wpgndj", 1}, {"btn_wphddj", 3}, {"btn_wpjl", 4}};

}  // namespace

void UIBag::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  closingButton("btn_quxiao", [this] { close(); });
  button("bnt_shangcheng", [] { HudButton::press("button_shop"); });
  button("btn_shangyiye", [this] { turn(list_->page() - 1); });
  button("btn_xiayiye", [this] { turn(list_->page() + 1); });
  trelis::onWheel(scope, *getRes(), [this](int notches) { turn(list_->page() + notches); });
  button("btn_shouye", [this] { turn(0); });
  button("btn_weiye", [this] { turn(list_->pageCount() - 1); });
  list_ = make<zk::SimpleTileList>(-10, 0);
  // fill() changes items_ in place and gives the list no new model, so the model depends on this
  // same vector.
  list_->setModel(make<zk::DefaultListModel>(scope, items_));
  list_->setCellRenderer<UIItemBag>();
  list_->setRectTarget(&control("rect_wupin"));
  for (const auto& [name, type] : kTabs) tabs_.addBtn(button(name, {}));
  tabs_.setClickFunc([this](int) {
    list_->setFirstindex(0);
    fill();
  });
  // Selected last, because the tab's function needs list_ and its model.
  tabs_.setSel(0);
  listen(scope, EventDef::UI_UPDATE_BAG, [this] { fill(); });
}

void UIBag::release() {
  // There is no list if show() has not run.
  if (list_) list_->dispose();
}

void UIBag::fill() {
  // A negative index, for no tab selected, counts as the first tab, which lists all.
  const std::uint32_t type = kTabs[std::max(tabs_.curIndex(), 0)].second;
  items_.clear();
  for (const auto& item : InterfaceMgr::g_user->bagItems) {
    const auto* row = ResManager::row<cspkg::CSResPackage>(item.id);
    // The first tab also takes ids without a table row; the others need the row to compare its
    // type.
    if (type == 0 || (row && row->type == type)) items_.push_back(item.id);
  }
  list_->updatePage();
}

void UIBag::turn(int page) {
  // A target outside the pages is ignored, not cut to the nearest: on page 1 of 3, two notches aim
  // at 3 and nothing moves. This also covers an empty bag, where the last page would be -1.
  if (page >= 0 && page < list_->pageCount()) list_->setPage(page);
}

const cspkg::CSPackageItem* UIItemBag::item() const {
  const auto* id = value().as<std::uint32_t>();
  return id ? InterfaceMgr::g_user->getBagItem(*id) : nullptr;
}

void UIItemBag::initView() {
  createSkin("item_wupin");
  use_ = zk::ButtonUtil::toButton(view().child("btn_shiyong"));
  use_->on(scope, rt::PointerEvent::Click, [this] {
    // The use runs in the interface's scope, not in the cell's.
    if (const auto* thing = item()) MyItemWindow::useItem(InterfaceMgr::g_ui->scope, thing->id);
  });
  use_->greyWhile(rt::the<ItemUse>().busy());
  sell_ = zk::ButtonUtil::toButton(view().child("btn_maichulan"));
  sell_->on(scope, rt::PointerEvent::Click, [this] {
    if (const auto* thing = item()) BuyItemWindow::sell(thing->id);
  });
}

void UIItemBag::updateView() {
  const auto* thing = item();
  const auto* row = thing ? ResManager::row<cspkg::CSResPackage>(thing->id) : nullptr;
  // Without a thing or its row, the cell is left as it was.
  if (!row) return;
  view().child<rt::TextField>("label_wupin")->setText(row->name);
  view().child<rt::TextField>("label_wupinshuliang")->setText("x" + std::to_string(thing->number));
  use_->setVisible(row->canUse != 0);
  sell_->setVisible(row->recyclePrice > 0);
  picture_.show(*view().child("rect_wupingtupian"), pictureOf(*row));
}

}  // namespace velora
