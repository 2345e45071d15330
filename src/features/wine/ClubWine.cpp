/*
 * Keeps the player's drinks and mixing queue in step with the server. What the player asks for
 * becomes an errand in line_; next() sends the one in front, and ended() removes it and lets the
 * following one go. Replies carry whole states, not differences: the cabinet goes to store_, the
 * queue through takeQueue(), which also announces what has been finished. Once a second onSecond()
 * asks about batches that are due and gives waiting errands and picks another chance. Code that
 * alters batches calls changed(), so that the amounts on their way and the display follow.
 */
#include "features/wine/ClubWine.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/club.schema.h"
#include "app/poll.schema.h"
#include "features/tasks/INewbieTask.h"
#include "features/wine/WineNotices.h"
#include "features/wine/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

using cspkg::CSPkgBody;

namespace {

/// The player stands in the own club, and neither furnishes it nor is at a party.
bool isInOwnClub() {
  return InterfaceMgr::g_buddy->isAtHome() && InterfaceMgr::g_controller->state() == IController::NORMAL;
}

}  // namespace

// --- the server ---

bool ClubWine::Pause::over() const {
  return rt::Runtime::current().clock().now() >= until;
}

// Each pause is twice as long as the one before, up to 30 seconds: starting from 0 they last 1, 2,
// 4, 8, 16, 30 and then 30 again. The clock counts milliseconds, hence the factor.
void ClubWine::Pause::begin() {
  constexpr int kLongest = 30;
  seconds = std::clamp(seconds * 2, 1, kLongest);
  until = rt::Runtime::current().clock().now() + seconds * 1000;
}

// The errand under way counts too, since it stays in front of the line until ended() removes it.
bool ClubWine::waits(Kind kind) const {
  return std::ranges::any_of(line_, [kind](const Errand& errand) { return errand.kind == kind; });
}

// An errand whose send() returns false is dropped and the next one tried, so that one that has
// become pointless does not hold up the line.
void ClubWine::next() {
  while (!busy_ && !line_.empty() && !line_.front().send()) line_.pop_front();
}

// The errand must leave the line before next() runs, or it would be sent again. Picks come last,
// for those made while the answer was awaited.
void ClubWine::ended(bool done) {
  line_.pop_front();
  // What the player asks for next has to start from how things really are.
  if (!done) InterfaceMgr::g_client->askOwned(scope_);
  changed();
  next();
  sendPicks();
}

// --- mixing ---

Obstacle ClubWine::mayMix(int wineID) {
  // Gives the first obstacle in the order of the checks, or an empty one if the drink may be
  // mixed. Only a lack of room sets Room in lacks, which tells callers apart what kind of obstacle
  // it is.
  const WineStoreInfo* drink = store_.find(wineID);
  // The checks on room below rely on coming(), so it is counted afresh first.
  mixed_.countComing();
  if (!drink) return {.text = "还没有解锁这种酒水"};
  if (drink->isStockUp) return {.text = "升级库存中,无法调制"};
  // Only a store that is already full by this count refuses: with a maximum of 100, a coming() of
  // 99 still lets another batch in.
  if (drink->coming() >= drink->maxStoreNum())
    return {.text = "由于" + rt::escapeMarkup(drink->row().name) + "库存满了,所以不能调酒",
            .lacks = Obstacle::Room};
  if (mixed_.full()) return {.text = "由于酒槽满了,所以不能调酒", .lacks = Obstacle::Room};
  // Money comes last, and the new batch has to be affordable on top of getPreMixCost(), not by
  // itself.
  return needsMoney(mixed_.getPreMixCost() + drink->row().costPerUnitWine);
}

// Asks mayMix() again and does nothing if there is an obstacle; telling the player why is up to
// the caller. The pick appears in the queue at once, before the server knows of it.
void ClubWine::mixWine(int wineID) {
  if (mayMix(wineID)) return;
  mixed_.pick(wineID);
  changed();
  sendPicks();
}

// Refused batches stay in the queue but are not sent by sendPicks(), which looks for Picked ones
// only. This makes them Picked again.
void ClubWine::mixWaiting() {
  for (auto& batch : mixed_.batches) {
    if (batch.state == WineMixed::Batch::Refused) batch.state = WineMixed::Batch::Picked;
  }
  sendPicks();
}

// May be called at any time, as it does nothing without a batch in the state Picked. Success is
// judged by the same test: the errand is done when no pick is left.
void ClubWine::sendPicks() {
  const auto noneLeft = [this] {
    using Batch = WineMixed::Batch;
    return std::ranges::find(mixed_.batches, Batch::Picked, &Batch::state) == mixed_.batches.end();
  };
  if (noneLeft()) return;
  add(Make, &Cmd::makeWineReq,
      [this](auto& request) {
        // The drinks are gathered when the request goes out, not when it is lined up, so picks
        // made in between go along. If there are none, the errand is dropped.
        request.wineId = mixed_.send();
        return !request.wineId.empty();
      },
      &Cmd::makeWineRsp,
      {.take =
           [this](const cspkg::CSWineMakingMakeWineRsp& made) {
             InterfaceMgr::g_user->setExp(static_cast<int>(made.clubExp), static_cast<int>(made.clubLevel));
             store_.onGetWineStoreInfo(made.wineCabinet);
             takeQueue(made.mixingGlass);
             InterfaceMgr::g_user->setMoney(made.totalPaperMoney);
           },
       .isDone = noneLeft,
       .refused =
           [this](wire::Said) {
             mixed_.refuse();
             MsgBox::ShowMsgBox(kTryAgain);
             return kTryAgain;
           },
       .aloud = false});  // without an answer they are asked for again
}

// A place outside the queue, or a batch that is already leaving, is ignored. A batch that is only
// picked or refused is unknown to the server and is simply erased; any other is marked and needs a
// request.
void ClubWine::cancelMixing(int place) {
  using Batch = WineMixed::Batch;
  if (place < 0 || place >= static_cast<int>(mixed_.batches.size())) return;
  Batch& taken = mixed_.batches[place];
  if (taken.leaving != Batch::Stays) return;
  if (taken.state == Batch::Picked || taken.state == Batch::Refused) {
    mixed_.batches.erase(mixed_.batches.begin() + place);
    return changed();
  }
  // Marked before the request is lined up, so that a second tap on the same batch ends at the
  // check above. The errand counts as done when the server holds fewer batches than now, say 2
  // instead of 3.
  taken.leaving = Batch::Marked;
  changed();
  add(Cancel, &Cmd::cancelMakeWineReq,
      [this](auto& request) {
        // The place is looked up only when the request is sent, because batches may have moved up
        // while the errand waited in line.
        const int out = mixed_.takeOut();
        if (out < 0) return false;  // it has been finished meanwhile
        request.wineId = static_cast<std::uint32_t>(mixed_.batches[out].wineID);
        request.queuePosition = static_cast<std::uint32_t>(out);
        return true;
      },
      &Cmd::cancelMakeWineRsp,
      {.take =
           [this](const cspkg::CSWineMakingCancelMakeWineRsp& cancelled) {
             // This comes before takeQueue(), which announces finished batches; the cancelled one
             // has to be settled by then.
             mixed_.tookOut();
             InterfaceMgr::g_user->setExp(static_cast<int>(cancelled.clubExp),
                                          static_cast<int>(cancelled.clubLevel));
             store_.onGetWineStoreInfo(cancelled.wineCabinet);
             takeQueue(cancelled.mixingGlass);
             InterfaceMgr::g_user->setMoney(cancelled.totalPaperMoney);
             fire(EventDef::UI_UPDATE_ALL);
           },
       .isDone = [this, before = mixed_.atServer()] { return mixed_.atServer() < before; }});
}

// The gold is the amount given at the call and is not worked out again at sending. If no batch is
// left at the server by then, the request is not sent.
void ClubWine::finishAllWineMixing(int goldUsed) {
  add(FinishAll, &Cmd::finisWineReq,
      [this, goldUsed](auto& request) {
        request.accelerateGold = static_cast<std::uint32_t>(goldUsed);
        return mixed_.atServer() > 0;
      },
      &Cmd::finishWineRsp,
      {.take =
           [this](const cspkg::CSWineMakingFinishWineRsp& finished) {
             InterfaceMgr::g_user->setExp(static_cast<int>(finished.clubExp),
                                          static_cast<int>(finished.clubLevel));
             // The gold is replaced by the server's total, not lessened here by goldUsed.
             InterfaceMgr::g_user->setGold(std::int64_t{finished.totalGoldLeft});
             store_.onGetWineStoreInfo(finished.wineCabinet);
             takeQueue(finished.wineQueue);
             fire(EventDef::UI_UPDATE_ALL);
             fireTaskEvent(TaskFinishEvent::SPEEDUP_MIX);
           },
       .isDone = [this] { return mixed_.atServer() == 0; }});
}

// Each question lengthens the pause that onSecond() keeps, so a batch that is late by the server's
// clock is not asked about every second.
void ClubWine::queryWineMixingLst() {
  query_.begin();
  add(Query, &Cmd::queryWineReq, [](auto&) { return true; }, &Cmd::queryWineRsp,
      {.take =
           [this](const cspkg::CSWineMakingQueryWineRsp& state) {
             // Has to be read before takeQueue() changes the batches. Going from 3 to 2 shows that
             // the question was worth asking, and the pause starts over; 3 and 3 again leaves it
             // growing.
             const std::size_t before = mixed_.batches.size();
             InterfaceMgr::g_user->setExp(static_cast<int>(state.clubExp), static_cast<int>(state.clubLevel));
             store_.onGetWineStoreInfo(state.wineCabinet);
             takeQueue(state.wineQueue);
             if (mixed_.batches.size() < before) query_.reset();
           },
       .aloud = false});
}

// --- time ---

void ClubWine::onSecond() {
  const bool mixing = mixed_.atServer() > 0;
  // A green mark on the first batch makes it worth asking about at once, though its time has not
  // run out.
  const bool atOnce = mixed_.firstMark().type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_GREEN;
  if (mixing && (mixed_.firstTime() <= 0 || atOnce) && query_.over()) queryWineMixingLst();
  if (mixing) fire(EventDef::UI_WINE_MIX_TIMER);
  if (const auto* growing = store_.growing()) {
    // The drink whose store is being enlarged has a pause of its own, so waiting for one answer
    // does not delay the other.
    if (growing->stockUpTime() <= 0 && stock_.over()) queryAddStockResult(growing->id);
    fire(EventDef::UI_STOCK_UP_TIME);
  }
  next();
  sendPicks();
  openColours();
}

// Takes over a queue from the server and announces the batches that have been finished since.
// Tasks are counted only if the caller is certain that everything has arrived.
void ClubWine::takeQueue(const cspkg::CSMixingGlass& queue, WineMixed::Certainty certainty) {
  for (const auto& batch : mixed_.take(queue, certainty)) {
    // The task book that comes with all else has counted them.
    if (certainty == WineMixed::AllArrived) countForTasks(batch);
    tellFinished(batch);
  }
  // The first queue only records which colours are there already; without this openColours() would
  // announce old ones as new.
  if (!std::exchange(hasQueue_, true)) known_ = mixed_.colours;
  openColours();
  changed();
  // Both beginner's steps count as done only when the queue is empty.
  if (!queue.wineQueue.empty()) return;
  g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_FINISH_WINE);
  g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_QUICK_MIX);
}

// A yellow place yields a double portion, so one such batch is reported to the tasks twice.
void ClubWine::countForTasks(const WineMixed::Finished& batch) {
  fireTaskEvent(TaskFinishEvent::MIX_WINE, batch.wineID);
  const bool twice = batch.mark.type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_YELLOW;
  if (twice) fireTaskEvent(TaskFinishEvent::MIX_WINE, batch.wineID);
}

void ClubWine::tellFinished(const WineMixed::Finished& batch) {
  // A drink that is missing from the table for this level is announced without a name.
  const auto* row = ResManager::row<cspkg::CSResWine>(batch.wineID, batch.level);
  const std::string name = row ? row->name : "";
  const auto say = [&name](const std::string& text) {
    fire(EventDef::UI_MAINDOWN_WINE_SHOW, name + "|" + text);
  };
  // A window hides what the HUD says.
  const auto tell = [&](const std::string& text) {
    trelis::App::windowStack().top() ? MsgBox::ShowMsgBox(name + text) : say(text);
  };
  switch (batch.mark.type) {
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK:
      InterfaceMgr::g_client->sendTimerReq();  // it has brought money
      return tell("调制完成，被立刻售完！");
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_YELLOW:
      return tell("额外增加了一份！");
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE: {
      // Drink and level must both match the order: if drink 3 at level 2 was wanted, drink 3 at
      // level 1 earns only the message box and no money.
      const bool asOrdered = static_cast<int>(batch.mark.targetWineId) == batch.wineID &&
                             static_cast<int>(batch.mark.targetWineLevel) == batch.level;
      if (!asOrdered) {
        return MsgBox::ShowMsgBox("橙色调酒槽调制的" + name + "客人评价一般，努力升级酒水吧！");
      }
      GameUser& user = *InterfaceMgr::g_user;
      const std::uint32_t reward = WineRules::orderReward(user.clubLevel);
      // The server's totals hold it from now on.
      user.holdMoney(reward);
      // The reward is held on this side first and shown flying; the request then fetches the
      // server's figures.
      InterfaceMgr::g_client->sendTimerReq();
      InterfaceMgr::g_ui->flyMoney(reward, rt::Runtime::current().input().pointer());
      return tell("受到客人好评，获得" + std::to_string(reward) + "奖励！");
    }
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_VIP_VERMO:
      // This place gives one health point, and only while nVermoVip is above zero. Nothing is said
      // in either case.
      if (InterfaceMgr::g_user->nVermoVip > 0) InterfaceMgr::g_user->setHP(InterfaceMgr::g_user->actorHP + 1);
      return;
    default:
      return say("调制完成！");
  }
}

// Announces each colour once: known_ is only ever set here, so a colour stays known even if the
// comfort drops later. A colour counts as open when the queue has it or when clubComfort reaches
// its entry in kComfort, the exact value included.
void ClubWine::openColours() {
  // Before the first queue known_ says nothing yet. Away from home or while furnishing the news
  // waits, and onSecond() tries again.
  if (!hasQueue_ || !isInOwnClub()) return;
  for (std::size_t i = 0; i < known_.size(); ++i) {
    if (known_[i]) continue;
    known_[i] = mixed_.colours[i] || InterfaceMgr::g_user->clubComfort >= WineRules::kComfort[i];
    if (!known_[i]) continue;
    WineNotices::colour(static_cast<int>(i));
    if (!mixed_.colours[i]) queryWineMixingLst();  // which places have it
  }
}

// Counts before it fires, so that listeners find the new amounts.
void ClubWine::changed() {
  mixed_.countComing();
  fire(EventDef::UI_WINE_MIX_TIMER);
}

// --- what the others ask, and tell ---

ClubWine::ClubWine() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
}

// The cabinet must come first: with another user it empties the batches, which would wipe out a
// queue taken before it.
void ClubWine::onOwned(const cspkg::CSClubRsp& club) {
  onGetWineStoreInfo(club.wineCabinet);
  takeQueue(club.mixingGlass, WineMixed::Unsure);
}

void ClubWine::onGetWineStoreInfo(const cspkg::CSWineCabinet& cabinet) {
  // Stores the present user and compares with the one before. For another user all is forgotten,
  // and hasQueue_ is reset so that the colours are recorded anew instead of announced.
  if (std::exchange(userid_, InterfaceMgr::g_user->userid) != InterfaceMgr::g_user->userid) {
    store_.drinks.clear();
    mixed_.batches.clear();
    hasQueue_ = false;
  }
  store_.onGetWineStoreInfo(cabinet);
  changed();
}

void ClubWine::onGetWineMixedInfo(const cspkg::CSMixingGlass& queue) {
  takeQueue(queue);
  if (busy_) queryWineMixingLst();  // the answer under way may tell how it was before
}

// Away from home, while furnishing or at a party the cabinet is ignored.
void ClubWine::onGetServerTimerInfo(const cspkg::CSWineCabinet& cabinet) {
  if (!isInOwnClub()) return;
  store_.onGetServerTimerInfo(cabinet);
  fire(EventDef::UPDATE_WINE_TIME);
  changed();
}

// Fills the list up to kDrinks with locked entries, numbered by their place, so the ids rely on
// the owned drinks being 1 to n. With 3 owned, number 4 is the one that can be unlocked and those
// after it cannot.
std::vector<WineStoreInfo> ClubWine::getWineStoreInfo() const {
  std::vector<WineStoreInfo> all = store_.drinks;
  while (all.size() < WineRules::kDrinks) {
    const int id = static_cast<int>(all.size()) + 1;
    all.push_back({.id = id, .isLocked = true, .canUnlock = all.size() == store_.drinks.size()});
  }
  return all;
}

std::vector<IClubWine::Drink> ClubWine::drinks() const {
  std::vector<Drink> all;
  for (const auto& drink : store_.drinks) all.push_back({drink.id, drink.level, drink.curStoreNum});
  return all;
}

std::optional<IClubWine::Drink> ClubWine::getRandomWine() const {
  const auto* drink = store_.getRandomWine();
  if (!drink) return std::nullopt;
  return Drink{drink->id, drink->level, drink->curStoreNum};
}

// A drink that is not owned has a maximum of 0.
int ClubWine::getMaxWineStockByID(int wineID) const {
  const auto drink = std::ranges::find(store_.drinks, wineID, &WineStoreInfo::id);
  return drink == store_.drinks.end() ? 0 : static_cast<int>(drink->maxStoreNum());
}

void ClubWine::calcTimeForSale() {
  store_.calcTimeForSale();
  fire(EventDef::UPDATE_WINE_TIME);
}

// Without drinks both arguments stay as they were, so the caller has to set them beforehand. Among
// equal times the earlier drink in the list is named.
void ClubWine::tellNextSoldOut(std::string& name, int& minutes) {
  const auto first = std::ranges::min_element(store_.drinks, {}, &WineStoreInfo::timeForSale);
  if (first == store_.drinks.end()) return;
  name = first->row().name;
  minutes = first->timeForSale;
}

IClubWine::Cellar ClubWine::cellar() const {
  const auto& drinks = store_.drinks;
  // Needed because all_of is true for an empty list, which would make allOnSale true without a
  // single drink.
  if (drinks.empty()) return {};
  const auto selling = [](const WineStoreInfo& drink) { return drink.timeForSale > 0; };
  return {.onSale = std::ranges::any_of(drinks, selling),
          .allOnSale = std::ranges::all_of(drinks, selling),
          .soldOut = std::ranges::any_of(drinks, [](const auto& drink) { return drink.curStoreNum == 0; }),
          .hasRoom = std::ranges::any_of(drinks,
                                         [](const auto& drink) {
                                           // Stricter than mayMix(): a whole batch must fit with
                                           // space to spare. With a maximum of 100 and 20 in a
                                           // batch, a coming() of 79 has room and 80 has not.
                                           return drink.maxStoreNum() >
                                                  drink.coming() + drink.row().numberPerUnitWine;
                                         }),
          .mixing = mixed_.atServer() > 0,
          .served = store_.served(),
          .hourlyIncome = store_.calculateWineIncom()};
}

namespace {
// These objects connect the class when the program starts: the replies about the club reach
// onOwned(), and the timer's reply passes on only its cabinet.
const JoinsGame<ClubWine> joins(g_clubWine);
const Hears told(&ClubWine::onOwned);
const Hears minute(&cspkg::CSOnTimerRsp::wineCabinet, &ClubWine::onGetServerTimerInfo);
}  // namespace

}  // namespace velora
