/*
 * Lists the player's bag and stored furniture by tab, and shows the chosen thing with the actions
 * open to it. The list is built anew from the player's data at every change of bag or storage, and
 * chosen_ is then matched against it, so that the cells, the details and the buttons agree. Using
 * goes through the static useItem, which other code can call as well and which may ask first;
 * selling goes to BuyItemWindow, and furniture is handed on to the building mode.
 */
#include "features/shop/MyItemWindow.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/Rented.h"
#include "club/GameMap.h"
#include "club/Pictures.h"
#include "core/EventCenter.h"
#include "features/shop/BuyItemWindow.h"
#include "features/shop/ItemUse.h"
#include "features/shop/Pages.h"
#include "features/staff/IStaff.h"
#include "features/tasks/ITaskList.h"
#include "features/tasks/TaskRules.h"
#include "runtime/input/DoubleClick.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {

const HudButton button("button_item", HudButton::window<MyItemWindow>(), HudButton::Rests);
const GameScreen screen("Bag", GameScreen::window<MyItemWindow>());

// Lives outside the window, so the tab is remembered after the window is closed.
struct Kept {
  int tab = 0;  // the one that was open last
};

// stored decides which table an id belongs to. For a thing of the other kind, or for none, the
// result is null, and callers tell the three cases apart by that.
const cspkg::CSResPackage* itemOf(const MyItemWindow::Thing& thing) {
  return thing.stored ? nullptr : ResManager::row<cspkg::CSResPackage>(thing.id);
}
const cspkg::CSResDecoration* pieceOf(const MyItemWindow::Thing& thing) {
  return thing.stored ? ResManager::row<cspkg::CSResDecoration>(thing.id) : nullptr;
}

}  // namespace

void MyItemWindow::onCompCreated() {
  setUpPages(scope, *goods_list, *pager);
  tab->setSelectHandler([this] {
    rt::the<Kept>().tab = tab->selectedIndex();
    goods_list->setCurPageIndex(0);
    chooseFirst();
    update();
  });
  // chosen_ is read at the tap and not when the handler is set, so the button acts on the present
  // choice.
  button_use->setClickHandler([this] { useItem(scope, chosen_.id); });
  button_use->greyWhile(rt::the<ItemUse>().busy());
  button_sell->setClickHandler([this] { BuyItemWindow::sell(chosen_.id); });
  button_goToStorage->setClickHandler([this] { goToStorage(); });
  for (const auto change : {EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_STORAGE}) {
    listen(scope, change, [this] { update(); });
  }
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showTerm(); });
  // The first choice and the drawing follow explicitly, so the window is filled whether or not
  // setting the tab runs its handler.
  tab->setSelectedIndex(rt::the<Kept>().tab);
  chooseFirst();
  update();
}

// An item that the table lacks gets type 0, which matches neither tools nor materials, so it
// appears under ALL only. Furniture follows the items there, and it alone carries a term and the
// stored mark.
std::vector<MyItemWindow::Thing> MyItemWindow::thingsOf(int tab) {
  constexpr std::uint32_t kTool = 1, kMaterial = 2;
  const GameUser& user = *InterfaceMgr::g_user;
  std::vector<Thing> things;
  if (tab != STORAGE) {
    for (const auto& item : user.bagItems) {
      const auto* row = ResManager::row<cspkg::CSResPackage>(item.id);
      const std::uint32_t type = row ? row->type : 0;
      if (tab == ALL || type == (tab == TOOLS ? kTool : kMaterial)) things.push_back({item.id, item.number});
    }
  }
  if (tab == ALL || tab == STORAGE) {
    for (const auto& piece : user.buildItems)
      things.push_back({piece.id, piece.number, piece.endUseTime, true});
  }
  return things;
}

void MyItemWindow::update() {
  auto things = thingsOf(tab->selectedIndex());
  part_empty->setVisible(things.empty());
  box_choice->setVisible(!things.empty());
  part_empty->label_how->setText(tab->selectedIndex() == STORAGE ? "装修时收起来的家具会放在这里"
                                                                 : "去商城逛逛，或者多收集客人的星星");
  // The count is left out on purpose: after one of 3 is used, the thing with 2 left is still the
  // same choice. The term is compared because pieces with the same id can differ in it.
  const auto isChosen = [this](const Thing& thing) {
    return thing.id == chosen_.id && thing.endUseTime == chosen_.endUseTime && thing.stored == chosen_.stored;
  };
  // One of several may have been used. After the last one the next tap must not use up something else.
  const auto kept = std::ranges::find_if(things, isChosen);
  // This takes over the new count, which draw needs, since its frame compares whole things with
  // ==. It must also happen before the list is moved into showRows, as kept points into it.
  chosen_ = kept != things.end() ? *kept : Thing();
  trelis::showRows<itemUI>(*goods_list, std::move(things),
                           [this](itemUI& cell, const Thing& thing) { draw(cell, thing); });
  showPage(*goods_list, *pager);
  showChoice();
}

void MyItemWindow::draw(itemUI& cell, const Thing& thing) {
  const auto* item = itemOf(thing);
  const auto* piece = pieceOf(thing);
  cell.label_name->setText(item ? item->name : piece ? piece->Name : "");
  cell.label_num->setText(item || piece ? "x" + std::to_string(thing.count) : "");
  cell.pic_goodsPic->setDataSource(item ? pictureOf(*item) : piece ? pictureOf(*piece) : "");
  cell.pic_limitedTime->setVisible(piece && piece->isLimitTime != 0);
  cell.label_upper->setVisible(
      piece && !InterfaceMgr::g_map->checkFurnitureMax(static_cast<int>(piece->SubTypeID),
                                                       static_cast<int>(piece->TypeID), false));
  cell.pic_kuang->setVisible(thing == chosen_);
  // The thing is captured by value, so a tap does not depend on the list it was drawn from.
  cell.setClickHandler([this, thing] { choose(thing); });
}

void MyItemWindow::chooseFirst() {
  const auto things = thingsOf(tab->selectedIndex());
  chosen_ = things.empty() ? Thing() : things.front();
}

void MyItemWindow::choose(const Thing& thing) {
  chosen_ = thing;
  goods_list->resetToIdle();
  showChoice();
}

// With nothing chosen the use and sell buttons stay visible but disabled, and the text asks for a
// choice. Furniture hides both and offers the way to the storage instead.
void MyItemWindow::showChoice() {
  constexpr std::uint32_t kOtherEdition = 1;
  const auto* item = itemOf(chosen_);
  const auto* piece = pieceOf(chosen_);
  // False also when there is no item, so the tests below reach item->canUse only with a real item.
  // An item with terminalType 1 that can be used gets the text about the pc edition and a disabled
  // button; one that cannot be used anyway keeps its own description.
  const bool here = item && item->terminalType != kOtherEdition;
  pic_field->setVisible(item || piece);
  pic_goods->setDataSource(item ? pictureOf(*item) : piece ? pictureOf(*piece) : "");
  label_goodsName->setText(item ? item->name : piece ? piece->Name : "");
  label_goodsDesc->setVisible(!piece);
  label_goodsDesc->setText(!item                   ? "请选择物品"
                           : here || !item->canUse ? item->desc
                                                   : "手机终端不能使用，请在pc版使用");
  group_she->setVisible(piece != nullptr);
  label_she->setText(piece ? "+" + std::to_string(piece->ComfortAddition) : "");
  showTerm();
  button_use->setVisible(!piece);
  button_use->setDisabled(!here || !item->canUse);
  button_sell->setVisible(!piece);
  button_sell->setDisabled(!item || !item->canRecycle || item->recyclePrice == 0);
  button_goToStorage->setVisible(piece != nullptr);
}

// Runs every second as well as on each choice, so the time left counts down while the window is
// open. Only furniture with an end has a term; 0 means none.
void MyItemWindow::showTerm() {
  label_date->setVisible(chosen_.stored && chosen_.endUseTime != 0);
  label_date->setText("使用期限：" + Rented::timeLeft(chosen_.endUseTime, ""));
}

// --- what can be done ---

std::string MyItemWindow::warningOfRefreshCard() {
  // The checks run from the broadest loss to the narrowest, and the first that applies is the one
  // shown. Without a DJ, a lead dancer or a dance floor the new tasks could not be seen at all. An
  // empty text means that no question is needed.
  if (!g_staff->hasDJ()) return "尚未雇佣DJ，刷新任务后将看不到任务，确定刷新日常任务吗？";
  if (!g_staff->hasLeadDancer()) {
    return "尚未雇佣领舞，刷新任务后将看不到任务，确定刷新日常任务吗？";
  }
  if (InterfaceMgr::g_map->getDanceStopNum() == 0) {
    return "没有跳舞台，刷新任务后将看不到任务，确定刷新日常任务吗？";
  }
  // A question that nobody answers counts as a yes, so it is only asked when a finished task waits somewhere.
  const auto tasks = g_taskList->runningTasks();
  if (std::ranges::none_of(tasks, &ITaskList::Running::finished)) return "";
  static constexpr std::pair<VoteEventDef::Id, const char*> kWho[] = {
      {VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_ME, "自己"},
      {VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_DJ, "DJ"},
      {VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_DANCER, "领舞"}};
  for (const auto& [vote, who] : kWho) {
    if (EventCenter::instance().fireVote({}, vote)) {
      return std::string("在") + who + "身上还有日常任务未完成，确定刷新日常任务吗？";
    }
  }
  return "";
}

// The second tap of a double click is dropped, so that it does not use up another one. Only the
// task card can bring a warning; other items are used at once. The item is captured by value
// because the answer to the question comes later.
void MyItemWindow::useItem(Scope& scope, std::uint32_t item) {
  if (rt::the<rt::DoubleClick>().isSecond()) return;
  const std::string warning = item == TaskRules::kCard ? warningOfRefreshCard() : "";
  const auto use = [item] { InterfaceMgr::g_bag->useItem(item); };
  warning.empty() ? use() : GameUtil::showUIYesNo(scope, warning, use);
}

void MyItemWindow::goToStorage() {
  constexpr const char* kBuilding = "button_zhuangxiu";
  static constexpr int kOpening = 500;  // ms
  HudButton::press(kBuilding);
  // If nothing has claimed the building button, the press leads nowhere, and the window stays
  // open.
  if (!HudButton::claimed(kBuilding)) return;
  // The timer hangs on the scope of g_ui and not on that of the window, which closes right below,
  // before the 500 ms are over.
  rt::Runtime::current().timers().after(InterfaceMgr::g_ui->scope, kOpening,
                                        [] { fire(EventDef::MOBILE_BUILD_SELECT); });
  close();
}

}  // namespace velora
