/*
 * Shows a drink as a cell with its stock drawn as eight units in two lists.
 * UIItemWineMixed::updateView has StockUnit::of work out the units from the drink's portions and
 * hands four to each list, whose UIItemStock cells draw them as bars. A tap on the next unit fires
 * GOTO_UP_STOCK with the drink's id; the drink cells listen, and the one with that id asks for the
 * room. What a button may do depends on ClubWine's present state and on whether the newbie task is
 * running.
 */
#include "features/wine/older/UIItemWineMixed.h"

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/wine/ClubWine.h"
#include "features/wine/WineListPartController.h"
#include "features/wine/older/UIWineLevelUp.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

bool guiding() {
  return InterfaceMgr::g_task->getNewbieTaskID() != 0;
}

// The text is escaped before the tag goes round it, so a name with angle brackets shows as
// written.
std::string bright(const std::string& text) {
  return "<font color='#00ff6c'>" + rt::escapeMarkup(text) + "</font>";
}

std::string number(std::int64_t number) {
  return std::to_string(number);
}

std::string stockText(const WineStoreInfo& drink) {
  return rt::escapeMarkup(drink.row().name) + " : " + bright(number(drink.curStoreNum)) +
         "<br/>库存上限 : " + bright(number(drink.maxStoreNum())) + "<br/>在 " +
         bright(TimeUtil::getFormatedCountDown(drink.timeForSale * 60.0)) + " 内售完";
}

}  // namespace

// --- the stock ---

std::vector<StockUnit> StockUnit::of(const WineStoreInfo& drink) {
  // At least 1, because an empty row has a batch of 0 and the lines below divide by it. units must
  // be at most kMostUnits, as it indexes the list; WineRules::unitsOf sees to that for records.
  const int batch = std::max(static_cast<int>(drink.row().numberPerUnitWine), 1), units = drink.stockCount;
  const int stock = static_cast<int>(std::min<std::uint32_t>(drink.curStoreNum, INT32_MAX)),
            full = stock / batch;
  // Whole batches, counted down below by one for each unit they fill.
  int mixing = static_cast<int>(drink.addStoreNum) / batch;
  int picked = static_cast<int>(drink.preAddStoreNum) / batch;
  const bool anyMixing = mixing > 0, anyPicked = picked > 0;
  int spill = 0;  // what of a batch finds no room in the unit before
  std::vector<StockUnit> all(WineRules::kMostUnits);
  // Goes from the top unit down, in the order full stock, the started unit, batches being mixed,
  // picked batches. With 14 portions in batches of 10 and 3 units, unit 3 is full and unit 2 holds
  // 4.
  for (int i = units; i >= 1; --i) {
    StockUnit& unit = all[i - 1];
    unit.numOfStock = batch;
    if (i > units - full) {
      unit.state = FULL;
      continue;
    }
    unit.state = EMPTY;
    // The unit next to the full ones holds the rest. That rest is also what the last batch of each
    // kind lacks room for further on, so it is kept in spill.
    if (i == units - full && stock > 0) {
      unit.state = PARTLY;
      unit.currNum = spill = stock % batch;
    }
    // The test uses the count before it drops. With one batch it is true in the first unit with
    // room and leaves 0; the next unit finds 0 and leaves -1.
    unit.showAdd = mixing-- > 0;
    if (!unit.showAdd) {
      // Picked batches start where those being mixed end, so their count does not move before
      // that.
      unit.showPreAdd = picked-- > 0;
      if (anyPicked && picked == -1) {
        unit.showPreAdd = true;
        unit.currPreAdd = spill;
      }
    }
    // -1 comes up in just one unit, the one after the last whole batch, and that gets the spill, 4
    // in the example. anyMixing keeps a count that began at 0 from passing for it.
    if (anyMixing && mixing == -1) {
      unit.showAdd = true;
      unit.currAdd = spill;
    }
  }
  // With all eight units there no next one exists, and the index would lie past the end. Units
  // beyond it keep the state that a StockUnit starts with.
  if (units < WineRules::kMostUnits) all[units].state = NEXT;
  for (StockUnit& unit : all) {
    unit.wineId = drink.id;
    unit.tip = drink.curStoreNum == 0 ? "已售完" : stockText(drink);
  }
  return all;
}

void UIItemStock::initView() {
  SkinCell::initView();
  for (const char* fill : {"pic_tong1", "pic_tong2", "pic_tong3"}) {
    fills_.emplace_back(Ref<rt::DisplayObject>(&part(fill)), UIBarview::Mode_Up);
  }
  // The button is grey but can still be there while another drink grows, so the handler asks
  // getStockID again before it fires.
  grow_ = button("btn_kucunjiesuo", [this] {
    const auto* unit = value().as<StockUnit>();
    if (!unit || wine().getStockID() != 0) return;
    fire(EventDef::GOTO_UP_STOCK, unit->wineId);
  });
  tip_.useHtml = true;
  tip_.addTip(Ref<rt::DisplayObject>(this));
}

void UIItemStock::updateView() {
  const StockUnit& unit = *value().as<StockUnit>();
  // Negative portions mean a whole bar, drawn as 1 of 1; otherwise 4 portions in a batch of 10
  // draw 4 of 10.
  const auto fill = [&](int bar, bool there, int portions) {
    part("pic_tong" + number(bar)).setVisible(there);
    fills_[bar - 1].update(portions < 0 ? 1 : portions, portions < 0 ? 1 : unit.numOfStock);
  };
  // The comparison leans on the order in which StockUnit declares its states, so a new state has
  // to be put in with care.
  fill(1, unit.state <= StockUnit::PARTLY, unit.state == StockUnit::FULL ? -1 : unit.currNum);
  fill(2, unit.showPreAdd, unit.currPreAdd);
  // In a partly filled unit the bar for mixing is drawn whole, whatever currAdd says; the stock's
  // own bar shows how much is there already.
  fill(3, unit.showAdd, unit.state == StockUnit::PARTLY ? -1 : unit.currAdd);
  part("pic_tong4").setVisible(unit.state == StockUnit::PARTLY || unit.state == StockUnit::EMPTY);
  part("pic_tong5").setVisible(unit.state == StockUnit::LOCKED);
  const bool growing = wine().getStockID() != 0;
  grow_->setVisible(unit.state == StockUnit::NEXT);
  GameUtil::dislayObjToGray(grow_, growing);
  tip_.msg = unit.state == StockUnit::LOCKED ? ""
             : unit.state != StockUnit::NEXT ? unit.tip
             : growing                       ? "同时只能升级一种库存"
                                             : "点击升级库存";
}

// --- the drink ---

int UIItemWineMixed::wineID() const {
  // 0 when the cell has no drink as its value.
  const auto* drink = value().as<WineStoreInfo>();
  return drink ? drink->id : 0;
}

void UIItemWineMixed::initView() {
  SkinCell::initView();
  picture_ = pictureFor(part("pic_icon"));
  levelUp_ = button("btn_shengji", [this] {
    const auto window = InterfaceMgr::g_ui->showUI(UIDefines::UIID_WINE_LEVEL_UP).as<UIWineLevelUp>();
    if (window) window->setContext(wineID());
  });
  cancel_ = button("btn_quxiaoxiao", [this] {
    if (!guiding()) wine().cancelUpStock(wineID());
  });
  finishNow_ = button("btn_zhijiewancheng", [this] {
    if (guiding()) return;
    // The id is taken at the tap, so price and purchase concern the same drink even if the cell
    // gets another value meanwhile. The price is passed as a function and can be asked for anew.
    finish_.ask([id = wineID()] { return wine().getStockGold(id); },
                [id = wineID()](int gold) { wine().finishUpStock(id, gold); });
  });
  // Locked drinks show this button even when they cannot be unlocked yet; canUnlock_, which
  // updateView sets, decides whether a tap counts.
  unlock_ = button("btn_jiesuo", [this] {
    if (canUnlock_) WineListPartController::askToUnlock(scope, wineID());
  });
  // Both lists are made here once over lower_ and upper_, which updateView fills again each time.
  for (auto* units : {&lower_, &upper_}) {
    const auto list = make<zk::SimpleTileList>(2, 0);
    fillList<UIItemStock>(*list, scope, *units, part(units == &lower_ ? "rect_jiusui1" : "rect_jiusui2"));
    (units == &lower_ ? lowerList_ : upperList_) = list;
  }
  tip_.useHtml = stockTip_.useHtml = true;
  tip_.addTip(Ref<rt::DisplayObject>(&part("tips_1")));
  stockTip_.addTip(Ref<rt::DisplayObject>(&part("tips_2")));
  growTip_.msg = "点击升级库存，只能同时升级一种酒水！";
  growTip_.addTip(Ref<rt::DisplayObject>(&part("btn_jiakuchun")));

  listen(scope, EventDef::UI_STOCK_UP_TIME, [this] { updateTime(); });
  // The event reaches the cells of other drinks too, so each compares the id with its own.
  listen(scope, EventDef::GOTO_UP_STOCK, [this](int id) {
    if (id == wineID()) WineListPartController::onBtnAddStorage(id);
  });
}

// The two lists are made by this cell, so they are disposed of here, before the base class takes
// down the rest.
void UIItemWineMixed::dispose() {
  lowerList_->dispose();
  upperList_->dispose();
  SkinCell::dispose();
}

void UIItemWineMixed::updateTime() {
  // Looks the drink up anew by its id and does not use the cell's value. When it is not found the
  // label keeps its text.
  const auto* drink = wine().getWineStoreInfoByID(wineID());
  if (drink) say("label_usetime", TimeUtil::UintToTime(std::lround(drink->stockUpTime())));
}

void UIItemWineMixed::updateView() {
  const WineStoreInfo& drink = *value().as<WineStoreInfo>();
  const auto& row = drink.row();
  const int level = InterfaceMgr::g_user->clubLevel;
  say("label_jiusuiname", row.name);
  say("label_money", "花费：" + number(row.costPerUnitWine));
  say("label_usetime1", "耗时：" + TimeUtil::getFormatedCountDown(row.produceTimeInSecondPerUnitWine));
  const bool open = !drink.isLocked, growing = open && drink.isStockUp;
  for (const char* name : {"group_tiaojiu", "group_lv"}) part(name).setVisible(open && !growing);
  // Has to follow the loop, which hides group_lv while room is being made; this brings it back for
  // each unlocked drink.
  part("group_lv").setVisible(open);
  for (const char* name : {"label_shengjikucunzhong", "label_usetime"}) part(name).setVisible(growing);
  cancel_->setVisible(growing);
  finishNow_->setVisible(growing);
  lowerList_->setVisible(open);
  upperList_->setVisible(open);
  levelUp_->setVisible(open && !growing && ClubWine::canLevelUp(drink));
  picture_->setDataSource(open ? "res/wine/" + number(row.resId1) + ".png" : "");
  showFirst(viewObject(), "pic_lv", drink.level);

  const int needed = static_cast<int>(row.unlockRequireClubLevel);
  part("pic_suotou").setVisible(!open);
  // The needed level is named just for the drink that is next in turn, and only while the club is
  // below it: needing 10 at level 8 shows the label, at level 10 the button turns active instead.
  part("label_jiesuotiaojian1").setVisible(drink.canUnlock && needed > level);
  say("label_jiesuotiaojian1", "需要夜店等级:" + number(needed));
  unlock_->setVisible(!open);
  canUnlock_ = drink.canUnlock && needed <= level;
  GameUtil::dislayObjToGray(unlock_, !canUnlock_);

  const auto units = StockUnit::of(drink);
  constexpr int kRow = 4;
  // Units 1 to 4 go to the lower list and 5 to 8 to the upper. StockUnit::of gives eight in any
  // case, so both ranges exist.
  lower_.assign(units.begin(), units.begin() + kRow);
  upper_.assign(units.begin() + kRow, units.end());
  lowerList_->updateItem(false);
  upperList_->updateItem(false);
  updateTime();

  const bool tips = open && !growing;
  // An empty text while the drink is locked or growing. The price is widened to 64 bits before it
  // is multiplied, so a batch's income cannot wrap; timePerUnit is in minutes and becomes seconds.
  tip_.msg = !tips ? ""
                   : bright(row.name) + "<br/>X" + bright(number(row.numberPerUnitWine)) + "<br/>每格收入：" +
                         bright(number(std::uint64_t{row.sellPriceOfPerUnitWine} * row.numberPerUnitWine)) +
                         "<br/>销售时间：" + bright(TimeUtil::UintToTime(drink.timePerUnit * 60)) +
                         "<br/>酒水等级：" + bright(number(drink.level));
  stockTip_.msg = tips ? stockText(drink) : "";
}

}  // namespace velora
