/*
 * Turns taps in the furnishing mode into deals and map changes. A tap on a card passes the checks
 * in take(), is paid from the balance or the storage, and then either swaps a part of the room or
 * hands a piece to BuildingEditor. The results come back as events: the figures above are redrawn
 * at once, while the lists are only marked stale and rebuilt on the next frame in which they are
 * visible. Both controllers are made in onCompCreated(), which has to run before onShow() or
 * edit().
 */
#include "features/building/BuildingHud.h"

#include <cmath>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "club/Diagram.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/building/Building.h"
#include "features/building/BuildingEditor.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/FurnitureSale.h"
#include "features/tasks/INewbieTask.h"
#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

FurnitureDeals& deals() {
  return rt::the<FurnitureDeals>();
}

/// While a new player is shown around, only the card that is meant can be had.
bool mayTake(std::size_t card) {
  // The number handed to the task is the card's place in the list shown, not the ID of the piece.
  return !InterfaceMgr::g_task->guiding() ||
         g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_FRN_DOWN, static_cast<int>(card));
}

std::string textOf(const Furniture& piece) {
  const std::uint32_t end = piece.getEndUseTime();
  // An end of 0 means no term, so a comfort of 5 gives just "奢华度+5"; otherwise the time left
  // follows after a space.
  return "奢华度+" + std::to_string(piece.getComfort()) +
         (end != 0 ? " " + Rented::timeLeft(end, "还剩") : "");
}

}  // namespace

// --- above ---

BuildingHudUpperController::BuildingHudUpperController(BuildHudLTUI& ui) : ui_(ui) {
  ui_.button_charge->setClickHandler([] { HudButton::press(HudButton::kRecharge); });
  for (const auto change :
       {EventDef::UI_UPDATE_BUILD_COMFORT, EventDef::UI_UPDATE_BUILD_MONEY, EventDef::UI_UPDATE_MONEY,
        EventDef::UI_UPDATE_COMFORT, EventDef::UI_ADDCOMFORT, EventDef::UI_DELCOMFORT}) {
    // These events also come outside the building mode, where they are ignored.
    // BuildingHud::onShow() calls update() itself, so nothing missed meanwhile stays on the
    // display.
    listen(scope_, change, [this] {
      if (InterfaceMgr::g_controller->isBuilding()) update();
    });
  }
}

void BuildingHudUpperController::update() {
  // The large figure leaves out this visit's purchases, which are already off the balance. With
  // 100 spent from 1000 and nothing else open, it still says 1000 and the small label beside it
  // says -100.
  ui_.label_money->setText(std::to_string(deals().savedMoney()));
  ui_.label_gold->setText(std::to_string(deals().savedGold()));
  ui_.label_shehua->setText(std::to_string(user().clubComfort));
  updataLabel(*ui_.label_moneyAdd, deals().dealsInMoney());
  updataLabel(*ui_.label_goldAdd, deals().dealsInGold());
  updataLabel(*ui_.label_shehuaAdd, rt::the<Building>().comfortAdded());
}

void BuildingHudUpperController::updataLabel(trelis::Label& label, std::int64_t value) {
  label.setVisible(value != 0);
  // Only the plus has to be added, as to_string() writes the minus itself: 50 becomes "+50", -50
  // stays "-50". A 0 is written too, but the label is hidden then.
  label.setText((value > 0 ? "+" : "") + std::to_string(value));
  label.setColor(value < 0 ? 0xCC0000 : 0xFFFFFF);
  label.setStroke(value < 0 ? "0x6633cc" : "0x00fbff");
  label.setSkin(value < 0 ? "png.hudparts.building.loss" : "png.hudparts.building.gain");
  constexpr double kMargins = 22;
  // Measured after setText(), since the skin has to fit the new text: a text 40 wide makes a label
  // of 62.
  label.setWidth(label.getTextWidth() + kMargins);
}

// --- the lists ---

BuildingHudBottomController::BuildingHudBottomController(BuildHudBottomPartUI& ui)
    : ui_(ui), length_(make<rt::Shape>()) {
  ui_.button_ok->setClickHandler([] { rt::the<Building>().save(true); });
  ui_.button_calcel->setClickHandler([] { rt::the<Building>().leave(); });
  // The second level has one group of filters for each tab, so a new tab must also bring its own
  // group forward; tab_switch() sets both from the same index.
  ui_.tab_level1->on(scope_, trelis::SELECT, [this] { tab_switch(tab()); });
  for (const auto& group : ui_.tabs_level2->items()) {
    group->on(scope_, trelis::SELECT, [this] { updateList(); });
  }
  for (const auto change : {EventDef::UI_UPDATE_MONEY, EventDef::UI_UPDATE_STORAGE,
                            EventDef::UI_UPDATE_BUILD_COMFORT, EventDef::UPDATE_CLUB_LEVEL}) {
    // Only a mark, because one deal can set off several of these events and a rebuild for each
    // would be wasted. The frame handler below does the work once.
    listen(scope_, change, [this] { stale_ = true; });
  }
  listen(scope_, EventDef::MOBILE_BUILD_SELECT, [this] { tab_switch(FurnitureLists::Storage); });
  listen(scope_, EventDef::MOBOLE_BUILD_BUG, [this](int id) { find(static_cast<std::uint32_t>(id)); });
  rt::Runtime::current().frameStart.listen(scope_, [this] {
    // While the lists are hidden, as during the editing of a piece, the mark is kept and the
    // rebuild waits until they are seen again.
    if (!ui_.stage() || !ui_.visible()) return;
    if (stale_) updateList(true);
    // Runs on each frame since scrolling brings new places into view; cards that are already in
    // the list cost no more than a check.
    fill();
  });
}

// The items of the second level are themselves groups, and the selected one belongs to the current
// tab. The cast to a reference throws if an item is of another type.
trelis::SelectableButtonGroup& BuildingHudBottomController::filters() const {
  return dynamic_cast<trelis::SelectableButtonGroup&>(*ui_.tabs_level2->selection());
}

void BuildingHudBottomController::onShow() {
  tab_switch(FurnitureLists::Shop);
}

void BuildingHudBottomController::tab_switch(FurnitureLists::Tab tab, int filter) {
  ui_.tab_level1->setSelectIndex(tab);
  // Has to come before filters(), which looks at this selection. A negative filter leaves the one
  // that was last chosen in that group.
  ui_.tabs_level2->setSelectedIndex(tab);
  if (filter >= 0) filters().setSelectIndex(filter);
  updateList();
}

void BuildingHudBottomController::updateList(bool stay) {
  stale_ = false;
  const bool stored = tab() == FurnitureLists::Storage;
  // One of the two lists is filled and the other emptied, so that entries_ and the index of a card
  // refer to the list of the current tab.
  offers_ = stored ? decltype(offers_)() : FurnitureLists::offers(tab(), filters().selectIndex());
  stored_ = stored ? FurnitureLists::stored(filters().selectIndex()) : decltype(stored_)();
  entries_ = stored ? stored_.size() : offers_.size();
  // The cards leave the display but stay in cells_ to be used again. Having no parent is what
  // tells fill() that they need new content.
  for (const auto& cell : cells_) {
    if (cell) cell->remove();
  }
  auto line = make<rt::Shape>();
  // An invisible strip gives the scrolled group its full length, though only the cards near the
  // view are in it: 10 entries make it 1350 wide.
  line->rect({0, 0, entries_ * double{ITEM_JIANJU}, 1}, {.fillAlpha = 0});
  length_->remove();
  length_ = line;
  ui_.group_fling->add(length_);
  if (stay) {
    // The list may have become shorter than the place it was scrolled to.
    ui_.group_fling->fixOffLimit();
  } else {
    ui_.group_fling->scrollReset();
  }
  ui_.label_empty->setVisible(entries_ == 0);
  // Filter 0 stands for the whole storage; with another filter the text speaks only of that kind
  // of furniture.
  const bool whole = stored && filters().selectIndex() == 0;
  ui_.label_empty->setText(whole ? "仓库是空的" : stored ? "仓库里没有这类家具" : "这里还什么都没有");
  fill();
}

void BuildingHudBottomController::fill() {
  // One more on either side: a finger moves the list between the frames, too.
  const double from = ui_.group_fling->scrolled().x - ITEM_JIANJU,
               to = from + ui_.group_fling->width() + 2 * ITEM_JIANJU;
  // It only grows. Places beyond entries_ keep their cards, off the display, for a longer list
  // later.
  if (cells_.size() < entries_) cells_.resize(entries_);
  // At the start of the list `from` is -135. It must be raised to 0 before the cast, as a negative
  // double has no defined value as std::size_t.
  const auto first = static_cast<std::size_t>(std::max(0.0, std::floor(from / ITEM_JIANJU)));
  for (std::size_t i = first; i < entries_ && double(i) * ITEM_JIANJU < to; ++i) {
    Ref<BuildingItem>& cell = cells_[i];
    // A card with a parent was filled since the last updateList() and is still right.
    if (cell && cell->parent()) continue;
    if (!cell) {
      cell = make<BuildingItem>();
      // The place depends on the index alone, so it is set once and holds for whatever the card
      // shows later.
      cell->setPosition(double(i) * ITEM_JIANJU, 0);
    }
    if (tab() == FurnitureLists::Storage) {
      // The handler keeps its own copy of the stack, because stored_ may be replaced while the
      // card can still be tapped.
      cell->show(stored_[i], [this, i, stack = stored_[i]] {
        if (mayTake(i)) take(stack);
      });
      cell->setName("item" + std::to_string(stored_[i].id));
    } else {
      cell->show(*offers_[i], [this, i, offer = offers_[i]] {
        if (mayTake(i)) take(*offer);
      });
      cell->setName("item" + std::to_string(offers_[i]->ID));
    }
    ui_.group_fling->add(cell);
  }
}

void BuildingHudBottomController::find(std::uint32_t id) {
  const auto [tab, filter] = FurnitureLists::placeOf(ResManager::getResDecorationTypeById(id));
  if (filter >= 0) tab_switch(tab, filter);
  // tab_switch() has just rebuilt offers_ for the new tab and filter. With a negative filter it
  // wasn't called and offers_ is still the former list, hence the test of `filter` before the
  // result is used.
  const auto found = std::ranges::find(offers_, id, [](const auto* row) { return row->ID; });
  if (filter < 0 || found == offers_.end()) return GameUtil::showUIOK("没有找到该家具");
  // The fifth entry, at index 4, is scrolled to 540.
  ui_.group_fling->scrollSet(double(found - offers_.begin()) * ITEM_JIANJU, 0);
}

void BuildingHudBottomController::take(const FurnitureLists::Row& offer) {
  // The refusals come before anything is booked: level, payment, then for loose pieces the limit
  // of the map. Only then is the deal made, so a refused piece costs nothing.
  if (const Obstacle obstacle = needsLevel(FurnitureLists::level(offer))) return obstacle.tell();
  if (const Obstacle obstacle = deals().mayPay(offer.ID)) return obstacle.tell();
  const auto pay = [&offer] {
    // mayPay() has passed just before, so a failure here means that the list of purchases is full.
    if (deals().buyFrn(offer.ID)) return true;
    GameUtil::showUIOK("超过单次装修最大购买家具数量限制\n本次操作失败");
    return false;
  };
  if (FurnitureRow::isPartOfRoom(offer)) {
    // pay() must stay the last operand: it changes the balance, and nothing after it can refuse
    // the piece.
    changeExFrn(offer, pay);
  } else if (map().checkFurnitureMax(static_cast<int>(offer.SubTypeID), static_cast<int>(offer.TypeID),
                                     true) &&
             pay()) {
    // The end of use is 0, as the server sets it only once the purchase is saved.
    rt::the<BuildingEditor>().add(offer, SelectedBuildingProperty::TYPE_BUY_FURNITURE, 0);
  }
}

void BuildingHudBottomController::take(const FurnitureLists::Stack& stack) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(stack.id);
  if (!row) return;
  // The term can run out while the card is on display, so it is checked again at the tap, by the
  // server's clock.
  if (Rented::isOver(stack.endUseTime, TimeUtil::getServerSeconds())) {
    return GameUtil::showUIOK("这件家具的使用期限已经到了");
  }
  const auto pay = [&stack] { return user().useStorageFrn(stack.id, stack.endUseTime); };
  if (FurnitureRow::isPartOfRoom(*row)) {
    if (!tap_.isSecond()) changeExFrn(*row, pay);  // the next one has moved up
  } else if (map().checkFurnitureMax(static_cast<int>(row->SubTypeID), static_cast<int>(row->TypeID), true) &&
             pay()) {
    rt::the<BuildingEditor>().add(*row, SelectedBuildingProperty::TYPE_STORAGE_FURNITURE, stack.endUseTime);
  }
}

void BuildingHudBottomController::changeExFrn(const FurnitureLists::Row& row,
                                              const std::function<bool()>& pay) {
  const int next = static_cast<int>(row.ID);
  const bool isFloor = row.TypeID == FurnitureRow::FRN_TYPE_FLOOR,
             isWall = row.TypeID == FurnitureRow::FRN_TYPE_WALL;
  // A part of the room that is neither floor nor wall is treated as the door.
  const int now = isFloor ? map().getFloorID() : isWall ? map().getWallID() : map().getDoorID();
  // The same part again would be paid for nothing, so this is compared first. Once pay() succeeds,
  // the exchange is carried through.
  if (now == next || !pay()) return;
  if (const auto* old = ResManager::row<cspkg::CSResDecoration>(now)) {
    // A part bought in this visit is sold back, which refunds its price; an older one goes to the
    // storage as a single piece without an end of use. If there is no row for the present ID,
    // nothing is returned.
    if (deals().isInBuyList(old->ID, sale::isForMoney(*old))) {
      deals().sellFrn(old->ID, 0);
    } else {
      user().addToStorage(old->ID, 1, 0, true);
    }
  }
  if (isFloor) {
    map().changeFloor(next);
    map().diagram().showGrid(false);
  } else if (isWall) {
    map().changeWall(next);
  } else {
    map().changeDoor(next);
  }
  // This one event refreshes both halves: the figures above, and the lists by way of the stale
  // mark.
  fire(EventDef::UI_UPDATE_BUILD_COMFORT);
}

// --- the whole ---

void BuildingHud::onCompCreated() {
  upperPartController_.emplace(*part_LT);
  bottomPartController_.emplace(*part_Bottom);
  BuildingEditor& editor = rt::the<BuildingEditor>();
  part_Controller->button_cancel->setClickHandler([&editor] { editor.cancel(); });
  part_Controller->button_turn->setClickHandler([&editor] { editor.turn(); });
  part_Controller->button_ok->setClickHandler([&editor] { editor.ok(); });
  part_Controller->button_sell->setClickHandler([&editor] { editor.sell(); });
  part_Controller->button_recycle->setClickHandler([&editor] { editor.recycle(); });
  setState(STATE_SELECTING);
}

void BuildingHud::onShow() {
  setVisible(true);
  setState(STATE_SELECTING);
  upperPartController_->update();
  bottomPartController_->onShow();
}

void BuildingHud::setState(State state) {
  // Either the lists or the buttons are visible, not both. Hiding the lists also pauses their work
  // on each frame.
  part_Bottom->setVisible(state == STATE_SELECTING);
  part_Controller->setVisible(state == STATE_EDITING);
}

void BuildingHud::edit(const SelectedBuildingProperty& piece) {
  setState(STATE_EDITING);
  BuildHudControllerUI& panel = *part_Controller;
  const bool own = piece.editingBuildingType() == SelectedBuildingProperty::TYPE_SCENE_FURNITURE;
  panel.button_ok->setVisible(!piece.isAttached());
  const bool stored = piece.editingBuildingType() == SelectedBuildingProperty::TYPE_STORAGE_FURNITURE;
  // A piece of the scene can be sold or recycled, one from the storage only sold and only while it
  // isn't attached, and one just bought has neither button.
  panel.button_sell->setVisible(own || (stored && !piece.isAttached()));
  panel.button_recycle->setVisible(own);
  panel.label_shehua->setText(textOf(*piece.furnityreObj()));
  // Last, because the place depends on whether button_sell is visible and on the size of the
  // group.
  follow(piece);
}

void BuildingHud::follow(const SelectedBuildingProperty& piece) {
  BuildHudControllerUI& panel = *part_Controller;
  panel.button_turn->setDisabled(!piece.canTurn());  // its other sides may still be loading
  constexpr double kBelow = 10;
  const rt::Point at = panel.fromStage(piece.place());
  trelis::Box& group = *panel.group_follow;
  const double lowest = panel.height() - group.height(), below = at.y + (piece.isAttached() ? 0 : kBelow);
  const double top = panel.fromStage({0, piece.furnityreObj()->boundsIn(*panel.stage()).y}).y;
  // In a panel 600 high with a group of 80, `lowest` is 520. A piece at 400 gets its buttons at
  // 410; at 530 they would start at 540, so they go above its top edge: for a top of 450, to 370.
  const double y = std::clamp(below <= lowest ? below : top - group.height(), 0.0, lowest);
  const trelis::Button& corner = *panel.button_sell;  // leftmost of those that have their place there
  const bool besideCorner = corner.visible() && y + group.height() > corner.y();
  // Where the group reaches down to the row of the corner button, it must end left of it. With a
  // panel 800 wide, a group of 200 and the button at 650, the limit is 450 instead of 600.
  const double right = (besideCorner ? corner.x() : panel.width()) - group.width();
  // std::clamp needs a lower bound that isn't above the upper one, so the group has to fit in the
  // space left to it.
  group.setPosition(std::clamp(at.x - group.width() / 2, 0.0, right), y);
}

}  // namespace velora
