/*
 * Sells draws in three tiers, credits what comes back and then shows it. sendLuckyCore() sends the
 * request, and for a single draw it starts the light. onAnswer() keeps that prize in result_ and
 * tells the light where to land; onTick() moves the mark and opens the prize box on landing, while
 * release() opens it if the window goes first. Larger draws go straight to the box. The light
 * counts in cells of board_, so the tier can't change while it runs.
 */
#include "features/wine/older/UIMixerLucky.h"

#include "app/Amount.h"
#include "app/GameUser.h"
#include "app/UnsavedFurniture.h"
#include "club/Pictures.h"
#include "core/Containers.h"
#include "features/messages/ISysMessageMgr.h"
#include "features/wine/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/input/Back.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

const OlderScreen<UIMixerLucky> window(UIDefines::UIID_MIXER_LUCKY);
// The box has no text of its own before setPrizes() runs, so this opener hands it a prize of 5000
// in money.
const OlderScreen<UIMixerPrize> box(UIDefines::UIID_MIXER_PRIZE,
                                    [] { UIMixerPrize::open({.addMoney = 5000}); });
const OlderScreen<UIMixerLuckyRule> rules(UIDefines::UIID_MIXER_LUCKY_RULE);

// These numbers are compared with the reward types in the tables, so the order must stay: ITEM is
// 3, DECORATION 4 and AVATAR 5.
enum Reward { MONEY = 2, ITEM, DECORATION, AVATAR };
// The price of one draw in each tier. Ten or a hundred simply multiply it: in the middle tier 20
// becomes 200 and 2000.
constexpr int kPrices[] = {5, 20, 100}, kTiers = 3;  // gold

std::string number(std::int64_t number) {
  return std::to_string(number);
}

std::string coloured(const std::string& text, const std::string& colour) {
  return colour.empty() ? text : "<font color='" + colour + "'>" + text + "</font>";
}

/// A prize's name and more behind it, in the colour of its kind; empty for one that the tables lack.
std::string nameOf(int type, std::uint32_t id, const std::string& more = "") {
  if (type == ITEM) {
    static constexpr const char* kColours[] = {"#ff0033", "#ff9900", "#6633ff"};
    constexpr std::uint32_t kFirstColoured = 5;
    const auto* row = ResManager::row<cspkg::CSResPackage>(id);
    if (!row) return "";
    // Types 5, 6 and 7 become 0, 1 and 2 and pick a colour. A lower type wraps round to a huge
    // unsigned number, fails the size check like one above 7, and stays uncoloured.
    const std::uint32_t kind = row->type - kFirstColoured;
    return coloured(rt::escapeMarkup(row->name) + more, kind < std::size(kColours) ? kColours[kind] : "");
  }
  if (type == DECORATION) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(id);
    return row ? coloured(rt::escapeMarkup(row->Name), "#ff0033") + more : "";
  }
  const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(id));
  return row ? rt::escapeMarkup(row->name) + more : "";
}

bool isMan() {
  const auto* worn =
      ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(InterfaceMgr::dressup->avatarId()));
  // An outfit that the table lacks counts as a man's.
  return !worn || worn->sex == 1;
}

std::vector<cspkg::CSResLotteryRewards> boardOf(int tier) {
  std::vector<cspkg::CSResLotteryRewards> board;
  // Each table row holds one reward per tier, so a cell's number on the board is its row's number
  // in the table. cellOf() and the light both rely on that order.
  for (const auto& row : ResManager::rows<cspkg::CSResBarmanRewards>()) board.push_back(row.rewards[tier]);
  return board;
}

}  // namespace

// --- the light ---

void RunningLight::run(int cells) {
  cells_ = std::max(cells, 1);
  // With -1 in ticks_ the light never slows down; it circles until land() is called or the timer
  // ends. at_ is kept, so a new run goes on from where the last one stopped.
  stop_ = slowFrom_ = ticks_ = -1;
  pause_ = waited_ = 0;
}

void RunningLight::land(int cell, int before, int ticks) {
  stop_ = cell;
  // The remainder of a negative number is negative in C++, hence the second one. Cell 2 with 5
  // before it on a board of 24 gives -3, and so 21.
  slowFrom_ = ((cell - before) % cells_ + cells_) % cells_;
  ticks_ = ticks;
}

bool RunningLight::tick() {
  if (ticks_ > 0) --ticks_;
  // Both must hold: the least number of ticks has passed and the light stands on the starting
  // cell. If the ticks run out elsewhere, it goes on at full speed until it comes round to that
  // cell.
  if (ticks_ == 0 && at_ == slowFrom_) {
    ticks_ = -1;
    pause_ = 1;
  }
  if (pause_ == 0) {
    at_ = (at_ + 1) % cells_;
    return false;
  }
  // Each step waits one tick longer than the one before. With 5 cells to go the steps take 1, 2,
  // 3, 4 and 5 ticks, so it lands on the fifteenth.
  if (++waited_ < pause_) return false;
  waited_ = 0;
  ++pause_;
  at_ = (at_ + 1) % cells_;
  return at_ == stop_;
}

// --- a prize on the board ---

void UIItemMixerLucky::initView() {
  SkinCell::initView();
  picture_ = pictureFor(part("rect_ka"));
  tip_.addTip(Ref<rt::DisplayObject>(this));
}

void UIItemMixerLucky::updateView() {
  const auto& reward = *value().as<cspkg::CSResLotteryRewards>();
  std::string picture, count = reward.count > 1 ? "X" + number(reward.count) : "";
  tip_.msg = "";
  if (reward.type == MONEY) {
    picture = "res/icon/money.png";
    tip_.msg = "钞票+" + number(reward.count);
    count = "+" + shortAmount(reward.count, 10'000);
  } else if (reward.type == ITEM) {
    if (const auto* row = ResManager::row<cspkg::CSResPackage>(reward.id)) {
      picture = pictureOf(*row);
      tip_.msg = row->name;
    }
  } else if (reward.type == DECORATION) {
    if (const auto* row = ResManager::row<cspkg::CSResDecoration>(reward.id)) {
      picture = pictureOf(*row);
      tip_.msg = row->Name;
    }
  } else if (reward.type == AVATAR) {
    // The reward carries two outfits, id for a man and id2 for a woman, and the one that fits the
    // player's present figure is shown.
    const auto* row =
        ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(isMan() ? reward.id : reward.id2));
    const auto* figure = row ? ResManager::row<cspkg::CSResNPCAction>(row->actionId) : nullptr;
    if (figure) picture = pictureOf(*figure);
    if (row) tip_.msg = row->name;
  }
  // Without a picture the count is left out too, so a prize that the tables lack leaves an empty
  // cell.
  say("label_songlijilu", picture.empty() ? "" : count);
  picture_->setDataSource(picture);
}

// --- the window ---

void UIMixerLucky::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_chongzhijinbi", [this] {
    close();
    HudButton::press(HudButton::kRecharge);
  });
  button("btn_huodongguizhe", [] {
    if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_MIXER_LUCKY_RULE)) {
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_MIXER_LUCKY_RULE);
    }
  });
  for (const char* tab : {"btn_chujijiubao", "btn_zhongjibao", "btn_gaojijiubao"}) {
    tabs_.addBtn(zk::ButtonUtil::toButton(&control(tab)));
  }
  tabs_.setSel(0);
  tabs_.setClickFunc([this](int tier) { chooseTier(tier); });
  for (const auto& [name, draws] :
       {std::pair("btn_haoyin1ci", 1), {"btn_haoyin10ci", 10}, {"btn_haoyin100ci", 100}}) {
    button(name, [this, draws = draws] { sendLuckyCore(draws); });
  }
  constexpr int kOverlap = -5;
  gold_ = make<UINumber>("num_jinbishuijiushuzhi", kOverlap, UINumber::ALIGN_RIGHT);
  gold_->setRectTarget(control("rect_jinbi"));
  list_ = make<zk::SimpleTileList>(kOverlap, 0);
  fillList<UIItemMixerLucky>(*list_, scope, board_, control("rect_ka"));
  // The tab was selected before its click function was set, so the first tier is filled in here.
  // It has to come after list_ is made, because chooseTier() refreshes the list.
  chooseTier(0);
  updateFree();
  updateRecord();
  listen(scope, EventDef::UI_UPDATE_MIXER_RECORD, [this] { updateRecord(); });
  listen(scope, EventDef::UI_UPDATE_MIXER_FREE_TIMES, [this] { updateFree(); });
}

void UIMixerLucky::release() {
  list_->dispose();
  // The window went while the light was still running. The prize has been credited already, so it
  // is only shown here; the exchange empties result_ so that it can't be shown twice.
  if (result_) UIMixerPrize::open(*std::exchange(result_, {}));
}

void UIMixerLucky::chooseTier(int tier) {
  // A landing place is a cell of the present board, and another tier would put a different prize
  // there. The tab is set back without calling this method again.
  if (running_.active()) return tabs_.setSel_noCallBack(tier_);
  tier_ = tier;
  board_ = boardOf(tier);
  list_->updatePage();
  for (int draws = 1, i = 1; i <= kTiers; ++i, draws *= 10) {
    auto& price = control("group_huajinbi" + number(i));
    price.setTakesPointer(false);
    if (auto* text = dynamic_cast<rt::TextField*>(find(&price, "label_songlijilu"))) {
      text->setText(number(kPrices[tier] * draws));
    }
  }
}

void UIMixerLucky::updateFree() {
  auto free = InterfaceMgr::g_user->leftFreeMixerLucky;
  // The user's list may be shorter than three; the tiers it lacks then read as 0.
  free.resize(kTiers);
  text("label_shenyucishu")
      .setText("初级" + number(free[0]) + "次  中级" + number(free[1]) + "次  高级" + number(free[2]) + "次");
  gold_->show(static_cast<double>(InterfaceMgr::g_user->clubGold));
}

void UIMixerLucky::updateRecord() {
  constexpr int kLines = 18;
  rt::TextField& record = text("label_songlijilu");
  record.setText("");
  for (const DrawWin& win : g_sysMessageMgr->getMixerLuckyStore()) {
    const std::string prize = nameOf(win.rewardsType, win.rewardsID);
    // A prize without a name in the tables gets no line and doesn't count towards the limit.
    if (prize.empty()) continue;
    record.appendMarkup(rt::escapeMarkup(win.name) + "与酒保畅快豪饮获得了【" + prize + "】<br/>");
    if (record.lineCount() >= kLines) break;
  }
}

void UIMixerLucky::sendLuckyCore(int draws) {
  // A single draw blocks the next one until its light has landed, and an open prize box blocks it
  // as well.
  if (running_.active() || InterfaceMgr::g_ui->getUI(UIDefines::UIID_MIXER_PRIZE)) return;
  const auto& free = InterfaceMgr::g_user->leftFreeMixerLucky;
  // Only a single draw can be free. Ten or a hundred cost the full price even when free ones are
  // left.
  const bool isFree = draws == 1 && tier_ < static_cast<int>(free.size()) && free[tier_] > 0;
  const Obstacle obstacle = needsGold(isFree ? 0 : kPrices[tier_] * draws);
  if (obstacle) return obstacle.tell();
  using Gift = cspkg::CSGiveGiftUnion;
  const std::uint32_t count = draws == 1 ? 0 : draws == 10 ? 1 : 2;
  // Kept outside the window, so that an answer is still taken and credited after the window has
  // closed. The callbacks hold the window weakly for the same reason.
  struct Draws {
    Busy busy;
    Scope scope;
  };
  // The prizes are the player's whether or not the window is still there.
  const bool sent = act(rt::the<Draws>().scope, &cspkg::CSPkgBody::giveGift, &Gift::lotteryReq,
                        {.type = static_cast<std::uint32_t>(tier_), .subType = count}, &Gift::lotteryRsp,
                        {.busy = &rt::the<Draws>().busy,
                         .take =
                             [window = WeakRef<UIMixerLucky>(this)](const Prizes& won) {
                               // Credit comes first: onAnswer() writes the free draws and the gold
                               // from the user, and would show the old numbers otherwise.
                               credit(won);
                               finish(window, &won);
                             },
                         .refused = whyRefused,
                         .over =
                             [window = WeakRef<UIMixerLucky>(this)](bool done) {
                               if (!done) finish(window, nullptr);
                             }});
  if (sent && draws == 1) startLight();
}

void UIMixerLucky::finish(const WeakRef<UIMixerLucky>& here, const Prizes* won) {
  // A window that is already hiding counts as gone, and the prize box opens without it. A failed
  // draw then needs nothing more.
  if (const auto window = here.get(); window && !window->isHiding()) {
    window->onAnswer(won);
  } else if (won) {
    UIMixerPrize::open(*won);
  }
}

Obstacle UIMixerLucky::whyRefused(wire::Said said) {
  switch (said.code) {
    case 0:
      return {.text = "和酒保畅饮发生通用错误"};
    case cspkg::CS_GIVEGIFT_ERROR_NOT_ENOUGH_ZB:
      return {.text = "金币不够，无法与酒保畅饮", .lacks = Obstacle::Gold};
    case cspkg::CS_GIVEGIFT_ERROR_INVALID_TYPE:
      return {.text = "和酒保畅饮发生错误<br/>类型不对"};
    case cspkg::CS_GIVEGIFT_ERROR_NOT_ON_TIME:
      return {.text = "不再活动期间内，无法与酒保畅饮"};
    default:
      return {.text = "和酒保畅饮发生错误<br/>未知错误" + number(said.code)};
  }
}

void UIMixerLucky::credit(const Prizes& won) {
  GameUser& user = *InterfaceMgr::g_user;
  // Money and gold are set to the balances in the answer, not added up, so addMoney must not be
  // added on top.
  user.setMoney(won.curMoney);
  user.setGold(won.curZB.low());
  // The type of the answer is the tier of the draw. A number beyond the three tiers leaves the
  // free draws as they are.
  if (won.type < kTiers) {
    user.leftFreeMixerLucky.resize(kTiers);
    user.leftFreeMixerLucky[won.type] = won.freeTimes;
  }
  for (const auto& item : won.giftFuniture.items) {
    receiveFurniture(item.id, static_cast<int>(item.quantity), item.endUseTime);
  }
  for (const auto& item : won.giftAvatar.items) InterfaceMgr::dressup->addToAvatar(item.id, item.endUseTime);
  for (const auto& item : won.giftPackage.items) user.addToBag(item.id, static_cast<int>(item.quantity));
  fire(EventDef::UI_UPDATE_BAG);
}

void UIMixerLucky::onAnswer(const Prizes* won) {
  updateFree();
  if (!won) return stopLight();
  const int cell = cellOf(*won, board_);
  // Several prizes have no single cell to land on, nor has a prize that isn't on the board. The
  // light stops and the box opens at once.
  if (won->subType != cspkg::CS_GIVEGIFT_ONE_LOTTERY || cell < 0) {
    stopLight();
    return UIMixerPrize::open(*won);
  }
  // Must be set before the light can land, since onTick() reads it without a check.
  result_ = *won;
  // Slows down about 5 cells ahead, after about 10 ticks of 100 ms, so the light runs on for
  // roughly a second at least. The random part varies where and when it slows.
  light_.land(cell, 5 + Random::getIntRandom(-1, 1), 10 + Random::getIntRandom(-2, 4));
}

int UIMixerLucky::cellOf(const Prizes& won, const std::vector<cspkg::CSResLotteryRewards>& board) {
  const auto find = [&](auto&& fits) {
    const auto found = std::ranges::find_if(board, fits);
    return found == board.end() ? -1 : static_cast<int>(found - board.begin());
  };
  const auto first = [](const auto& list) { return list.items.empty() ? nullptr : &list.items.front(); };
  int cell = -1;
  // The kinds are tried in turn, and a later one only while no cell is found. Money must match in
  // amount and an item in both id and quantity; for outfits and furniture the id is enough.
  if (won.addMoney > 0) {
    cell = find([&](const auto& each) { return each.type == MONEY && each.count == won.addMoney; });
  }
  if (const auto* outfit = first(won.giftAvatar); outfit && cell < 0) {
    cell = find([&](const auto& each) {
      return each.type == AVATAR && (each.id == outfit->id || each.id2 == outfit->id);
    });
  }
  if (const auto* piece = first(won.giftFuniture); piece && cell < 0) {
    cell = find([&](const auto& each) { return each.type == DECORATION && each.id == piece->id; });
  }
  if (const auto* item = first(won.giftPackage); item && cell < 0) {
    cell = find([&](const auto& each) {
      return each.type == ITEM && each.id == item->id && each.count == item->quantity;
    });
  }
  return cell;
}

void UIMixerLucky::onTick() {
  const bool landed = light_.tick();
  constexpr int kColumns = 8;
  // Eight cells to a row, 64 apart across and 66 down. Cell 10 is column 2 of row 1, so the mark
  // stands at 157, 169.
  if (mark_) mark_->setPosition(29 + 64 * (light_.at() % kColumns), 103 + 66 * (light_.at() / kColumns));
  if (!landed) return;
  // Ends the timer before the box opens, so that no further tick can find result_ empty.
  stopLight();
  UIMixerPrize::open(*std::exchange(result_, {}));
}

void UIMixerLucky::startLight() {
  if (!mark_) mark_ = UIManager::createClipRes("item_haoyinxuanzhong");
  if (auto* skin = dynamic_cast<rt::Container*>(getRes()); mark_ && skin) skin->add(mark_);
  light_.run(static_cast<int>(board_.size()));
  constexpr int kTick = 100;  // ms
  // The light moves from the moment the request is sent. The answer only sets its end, and a
  // failed one stops it through onAnswer().
  running_ = rt::Runtime::current().timers().every(scope, kTick, [this] { onTick(); });
}

void UIMixerLucky::stopLight() {
  running_.end();
}

// --- what was won ---

void UIMixerPrize::open(const UIMixerLucky::Prizes& won) {
  const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_MIXER_PRIZE).as<UIMixerPrize>();
  if (box) box->setPrizes(won);
}

void UIMixerPrize::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  closingButton("btn_queding", [this] { close(); });
}

void UIMixerPrize::setPrizes(const UIMixerLucky::Prizes& won) {
  std::string said = "恭喜您获得:";
  if (won.addMoney > 0) said += "钞票：" + number(won.addMoney) + ",";
  for (const auto& [type, list] :
       {std::pair(DECORATION, &won.giftFuniture), {AVATAR, &won.giftAvatar}, {ITEM, &won.giftPackage}}) {
    for (const auto& prize : list->items) {
      const std::string name = nameOf(type, prize.id, "X" + number(prize.quantity));
      if (!name.empty()) said += "  " + name + ",";
      // A broadcast prize joins the record that the draw window lists; the event after the loop
      // makes an open window read it again.
      if (prize.isBroadcast) g_sysMessageMgr->addMixerLuckyMsg(type, prize.id);
    }
  }
  text("label_content").setMarkup(said);
  fire(EventDef::UI_UPDATE_MIXER_RECORD);
}

void UIMixerLuckyRule::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  closingButton("btn_quxiao", [this] { close(); });
}

}  // namespace velora
