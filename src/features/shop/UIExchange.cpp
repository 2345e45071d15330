/*
 * Lists the exchanges of the chosen tab and shows for each its materials, prize, cups and lock. A
 * tab click refills rows_ with pointers to table rows and goes back to the first page; turning
 * pages moves within that list. Later events redraw the rows but do not choose them anew. Each
 * cell reads counts, stock and permission from the managers when it is drawn, and its button sends
 * the row's id to ExchangeManager, whose busy state greys it meanwhile.
 */
#include "features/shop/UIExchange.h"

#include <algorithm>

#include "app/Amount.h"
#include "app/EventDef.h"
#include "app/GameUser.h"
#include "features/guests/IWonGuests.h"
#include "features/shop/Cups.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/Wheel.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

const OlderScreen<UIExchange> screen(UIDefines::UIID_EXCHANGE);

/// The tabs in their order, with the exchanges that each lists and the scene from which on it does. Those
/// without a list are not open yet.
constexpr struct {
  const char* button;
  std::uint32_t exchangeType;
  int scene;
} kTabs[] = {{"btn_tongyong", 1, 0},      {"btn_jiupuduihuan", 2, 1}, {"btn_xiaozhenkeren", 3, 2},
             {"btn_chengshikeren", 0, 0}, {"btn_julebukeren", 0, 0},  {"btn_gubaokeren", 0, 0},
             {"btn_jiubaosongli", 7, 0}};
constexpr std::uint32_t kPresents = 7;  // the list whose exchanges win no cups

}  // namespace

// --- the window ---

void UIExchange::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_shangyiye", [this] { turn(-1); });
  button("btn_xiayiye", [this] { turn(1); });
  trelis::onWheel(scope, *getRes(), [this](int notches) { turn(notches); });
  list_ = make<zk::SimpleTileList>(0, 1);
  list_->setModel(make<zk::DefaultListModel>(scope, rows_));
  list_->setCellRenderer<UIItemExchange>();
  list_->setRectTarget(&control("rect_duihuanliebiao"));
  double gone = 0;  // the room that those take which are not open
  // Measured before the loop moves anything, and taken as the distance between all tabs. With a
  // step of 40, the three closed tabs move the last one up by 120.
  const double step = control(kTabs[1].button).y() - control(kTabs[0].button).y();
  for (const auto& tab : kTabs) {
    const auto shown = button(tab.button, {});
    const bool open = tab.exchangeType != 0;
    shown->setVisible(open);
    shown->setY(shown->y() - gone);
    if (!open) gone += step;
    // Hidden tabs are added as well, so that a tab's index is also its place in kTabs.
    tabs_.addBtn(shown);
  }
  tabs_.setClickFunc([this](int index) { onTabClick(index); });
  // Comes after the list and the click function, because onTabClick works on both.
  tabs_.setSel(0);
  for (const auto change :
       {EventDef::UI_UPDATE_EXCHANGE, EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_PARTY_DATA}) {
    listen(scope, change, [this] { list_->updateItem(false); });
  }
}

void UIExchange::release() {
  if (list_) list_->dispose();
}

// At most one of the two pictures shows: not open yet, or open but its scene not reached. The
// third tab asks for scene 2, so at scene 1 it shows the second picture and an empty list.
void UIExchange::onTabClick(int index) {
  const auto& tab = kTabs[index];
  const bool open = tab.exchangeType != 0, reached = tab.scene <= InterfaceMgr::g_user->sceneID;
  control("pic_weikaifang").setVisible(!open);
  control("pic_gaidituweijiesuo").setVisible(open && !reached);
  rows_.clear();
  if (open && reached) {
    for (const auto& row : ResManager::rows<cspkg::CSResExchange>()) {
      if (row.exchangeType == tab.exchangeType) rows_.push_back(&row);
    }
  }
  // The page number is written last, since it depends on the page and page count of the refilled
  // list.
  list_->setFirstindex(0);
  list_->updatePage();
  showPage();
}

void UIExchange::turn(int pages) {
  // A turn too far stops at the end: from page 0 of 2, three notches lead to page 1. The inner max
  // keeps the upper bound at 0 for an empty list, as clamp needs bounds in order.
  const int page = std::clamp(list_->page() + pages, 0, std::max(list_->pageCount() - 1, 0));
  if (page == list_->page()) return;
  list_->setPage(page);
  showPage();
}

void UIExchange::showPage() {
  // Pages count from 0 inside and from 1 on screen; an empty list reads "1/1".
  text("label_fenye")
      .setText(std::to_string(list_->page() + 1) + "/" + std::to_string(std::max(list_->pageCount(), 1)));
}

// --- a row ---

void UIItemExchange::initView() {
  createSkin("item_duihuanliebiao");
  exchange_ = zk::ButtonUtil::toButton(&part("btn_duihuan"));
  exchange_->on(scope, rt::PointerEvent::Click, [this] {
    // Read at the click, not captured, so the button acts on the row that the cell holds by then.
    // The value is itself a pointer, hence the two steps to the id.
    const auto* row = value().as<const ExchangeManager::Row*>();
    if (row) rt::the<ExchangeManager>().sendExchange((*row)->id);
  });
  exchange_->greyWhile(rt::the<ExchangeManager>().busy());
  for (int i = 0; i < 4; ++i) {
    // Attached once; showMaterials() later changes only their text.
    materialTips_[i].addTip(Ref<rt::DisplayObject>(&part("pic_icon" + std::to_string(i + 1))));
  }
}

void UIItemExchange::write(std::string_view name, const std::string& text) const {
  // A skin without the field is passed over.
  if (auto* field = view().child<rt::TextField>(name)) field->setText(text);
}

void UIItemExchange::updateView() {
  const auto* held = value().as<const ExchangeManager::Row*>();
  if (!held) return;
  const ExchangeManager::Row& row = **held;
  const ExchangeManager& manager = rt::the<ExchangeManager>();
  showMaterials(row);
  showCups(row);
  showLock(row);
  const auto stock = manager.stockOf(row);
  // No stock figure writes an empty text, so that the last row's number does not stay in the cell.
  write("label_miaoshu2", stock ? "剩余库存:" + std::to_string(*stock) : "");
  const auto gives = ExchangeManager::prizeOf(row);
  write("label_miaoshu1", gives.name);
  prize_.show(part("pic_duihuan"), gives.picture);
  guest_.show(part("group_suolvetu1"),
              row.unlockIconResId ? "res/icon/exchange/" + std::to_string(row.unlockIconResId) + ".png" : "");
  GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(exchange_), bool(manager.mayExchange(row)));
}

void UIItemExchange::showMaterials(const ExchangeManager::Row& row) {
  constexpr std::uint32_t kLimit = 1'000'000;
  const auto materials = ExchangeManager::materialsOf(row);
  // The slots are fixed. Those beyond the row's materials get an empty Material, which clears
  // their picture, tip and count.
  for (std::size_t i = 0; i < std::size(materials_); ++i) {
    const auto material = i < materials.size() ? materials[i] : ExchangeManager::Material();
    const std::string slot = std::to_string(i + 1);
    materials_[i].show(part("pic_icon" + slot), material.picture);
    materialTips_[i].msg = material.name;
    // Only the held amount goes through the shortening; the needed one is written in full.
    const std::string count = shortAmount(material.held, kLimit) + "/" + std::to_string(material.needed);
    write("label_shuliang" + slot, material.name.empty() ? "" : count);
  }
}

void UIItemExchange::showCups(const ExchangeManager::Row& row) {
  static constexpr const char *kNames[] = {"", "铜杯", "银杯", "金杯"},
                              *kPictures[] = {"", "pic_tongbei", "pic_yinbei", "pic_jinbei"};
  const auto cups = Cups::of(row, rt::the<ExchangeManager>().getExchangeCount(row.id));
  const bool none = row.exchangeType == kPresents;
  // Nothing done towards the next cup while one is held means that the last exchange won it. With
  // copper at 2 and silver 3 more, the count 2 shows the copper cup and "铜杯达成"; the count 4 shows
  // the silver cup and "2/3".
  const bool justWon = cups.held != Cups::None && cups.done == 0;
  const Cups::Cup shown = none ? Cups::None : justWon || cups.next == Cups::None ? cups.held : cups.next;
  // The arrays are indexed by the cup's value, so their order must follow the enum.
  for (int cup = Cups::Copper; cup <= Cups::Gold; ++cup) part(kPictures[cup]).setVisible(cup == shown);
  // The tip hangs on the picture of one cup, and another may be shown now. It is removed before
  // the early return, so that a list without cups keeps none.
  cupTip_.removeTip();
  if (none) {
    for (const char* label : {"label_shuliang5", "label_tishi", "label_dacheng"}) write(label, "");
    return;
  }
  const std::string progress = std::to_string(cups.done) + "/" + std::to_string(cups.needed);
  const bool all = cups.next == Cups::None;
  write("label_shuliang5", justWon ? std::string(kNames[cups.held]) + "达成" : progress);
  write("label_tishi", all ? "" : std::string("可升级为") + kNames[cups.next]);
  write("label_dacheng", "奢华度+" + std::to_string(cups.comfort));
  cupTip_.msg = all ? "当前：金杯\n奢华度：" + std::to_string(cups.comfort) + "\n状态：已达成"
                    : std::string("下一级：") + kNames[cups.next] + "\n升级套数：" + progress + "\n奢华度：" +
                          std::to_string(cups.nextComfort) + "\n状态：未升级";
  cupTip_.addTip(Ref<rt::DisplayObject>(&part(kPictures[shown])));
}

// unlockNpcId has two meanings. Up to 499 it is one guest; above, less 499, it is a scene, so 502
// asks for all guests of scene 3. With 0, or a guest without a row, nothing is locked.
void UIItemExchange::showLock(const ExchangeManager::Row& row) {
  constexpr std::uint32_t kScenes = 499;  // greater numbers mean all guests of a scene
  auto& lock = dynamic_cast<rt::Container&>(part("group_jiesuo"));
  const bool wholeScene = row.unlockNpcId > kScenes;
  const auto* guest = wholeScene || !row.unlockNpcId
                          ? nullptr
                          : ResManager::row<cspkg::CSResSpecialGuest>(static_cast<int>(row.unlockNpcId));
  const bool locked = wholeScene ? !g_wonGuests->isSceneAllUnlock(row.unlockNpcId - kScenes)
                                 : guest && !g_wonGuests->isInUnlockNPCList(row.unlockNpcId);
  lock.setVisible(locked);
  if (!locked) return;
  // Searched inside the lock's group, because the row uses the name label_miaoshu1 for its prize
  // as well.
  auto* first = lock.child<rt::TextField>("label_miaoshu1");
  auto* second = lock.child<rt::TextField>("label_miaoshu2");
  if (first) first->setText(wholeScene ? "解锁所有" : "");
  // guest is not null here: a lock that is not for a whole scene requires it. A guest who needs
  // 300 reads "300解锁", with the comfort picture beside it.
  if (second) second->setText(wholeScene ? "客人" : std::to_string(guest->requireComfort) + "解锁");
  if (auto* comfort = lock.child("pic_shehuadu")) comfort->setVisible(!wholeScene);
}

}  // namespace velora
