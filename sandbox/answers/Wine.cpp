// The cellar: what is mixed, stocked and sold. The rows of wine.table and mixingGlass.table say what
// everything costs and takes.
//
// Guests buy at every moment, also while nobody plays: of each drink in stock the share of the club's flow
// that its weight has among all unlocked ones. Nothing is left to chance: every fifth mixing place is
// special, in the open colours by turns.

#include <algorithm>
#include <limits>

#include "features/tasks/codes.schema.h"
#include "features/wine/WineRules.h"
#include "features/wine/codes.schema.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/Advance.h"
#include "sandbox/Answers.h"
#include "sandbox/DrinkIncome.h"
#include "sandbox/Mixing.h"
#include "sandbox/People.h"
#include "sandbox/TaskBook.h"
#include "sandbox/Tips.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSWineMakingPkg;
using Cmd = cspkg::CSWineMakingCmd;

// Runs each player's wine cellar: requests start batches and buy drinks, levels, room and places,
// while time turns batches into stock and stock into money. The state lies in the player's Cellar,
// which cellarOf fetches and starts on first use; Wine keeps none of its own. passTime replays due
// events in order, with sellUntil selling up to each one before finishFirst or a new unit changes
// the stock. openColours and mark decide which mixing places are special, and tell writes the
// resulting state into replies.
constexpr std::uint32_t kMinute = 60;

// queue[0] is the batch being mixed and the others wait. places[i] belongs to queue[i], and the
// places behind the queue are free but may already be marked.
struct Cellar {
  static constexpr const char* kName = "cellar";

  struct Drink {
    std::uint32_t id = 0, level = 1;
    std::uint32_t stock = 0;  // portions
    // Room for stock, not stock itself: units times numberPerUnitWine of the current level is the
    // most portions the drink can have.
    std::uint32_t units = WineRules::kFirstUnits;
    // paid is the price of the unit under way, kept so that cancelling returns that sum.
    std::uint32_t growsAt = 0, paid = 0;  // when the next unit is there, 0 for none coming
    // Carries the fraction between calls of sell. Without it, short intervals that ask for less
    // than one portion would sell nothing.
    std::uint64_t asked = 0;              // for part of a portion, in millionths
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Drink, id, level, stock, units, growsAt, paid, asked)
  };
  // The price is kept with the batch because the drink's cost may have changed with its level by
  // the time it is cancelled.
  struct Batch {
    std::uint32_t drink = 0, paid = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Batch, drink, paid)
  };

  // find takes drinks[id - 1], so a drink may only be added with the next id, and none may be
  // removed or reordered.
  std::vector<Drink> drinks{{.id = 1}, {.id = 2}};  // unlocked in the order of their ids
  std::vector<Batch> queue;
  // Moves on to the next batch whenever the first one ends or is cancelled, so the waiting ones
  // need no times of their own.
  std::uint32_t since = 0;  // when the first batch was begun
  std::uint32_t glass = 1;
  // finishFirst drops the first place and adds a blank one at the end, which keeps the number
  // constant.
  std::vector<cspkg::CSSpecialWineQueueElement> places{WineRules::kPlaces};
  // Numbers the batches for mark, which makes special places fall at a fixed distance.
  std::uint32_t mixed = 0;    // batches since the beginning
  std::uint32_t colours = 0;  // that are open
  std::uint32_t orders = 0;   // of guests, today
  // Sales are settled up to this second. 0 means that the cellar has not been started.
  std::uint32_t soldUntil = 0;
  std::uint64_t income = 0;  // since the beginning
  std::uint32_t heard = 0;   // when something came from the player last
  std::uint64_t away = 0;    // earned since then
  // A new field has to be added here as well, or it is lost when the player is saved.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Cellar, drinks, queue, since, glass, places, mixed, colours,
                                              orders, soldUntil, income, heard, away)

  Drink* find(std::uint32_t id) { return id >= 1 && id <= drinks.size() ? &drinks[id - 1] : nullptr; }
};

class Wine : public Answers, public DrinkIncome, public Mixing, public Advance {
 public:
  explicit Wine(World& world) : Answers(world) {
    answer(&Cmd::makeWineReq, &Wine::make);
    answer(&Cmd::cancelMakeWineReq, &Wine::cancel);
    answer(&Cmd::finisWineReq, &Wine::finishAll);
    answer(&Cmd::queryWineReq, &Wine::query);
    answer(&Cmd::unlockWineReq, &Wine::unlock);
    answer(&Cmd::upgradeWineReq, &Wine::upgrade);
    answer(&Cmd::unlockMixingGlassReq, &Wine::addPlace);
    answer(&Cmd::addStockReq, &Wine::addStock);
    answer(&Cmd::cancelAddStockReq, &Wine::cancelAddStock);
    answer(&Cmd::finishAddStockReq, &Wine::tellStock);
  }

  // Fetching the cellar is what starts it, so sales count from this moment.
  void begin(Player& player) override { cellarOf(player); }
  void passTime(Player& player, std::uint32_t now) override;
  // This moves soldUntil into the future, and later calls sell nothing until the clock has caught
  // up. Paid 300 seconds ahead at 1000, guests buy again from 1300.
  void payAhead(Player& player, std::uint32_t seconds) override {
    sellUntil(player, cellarOf(player), world().now() + seconds);
  }
  void newDay(Player& player) override { cellarOf(player).orders = 0; }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    tell(player, club.mixingGlass, club.wineCabinet);
    const Cellar& cellar = cellarOf(player);
    // away is only reported here. accepted clears it, so a sign-in that is repeated before any
    // other request can report it again.
    if (world().now() - cellar.heard < kMinute) return;  // the game was only started again
    club.offlineIncome.paperMoneyAdded =
        clampedSum(club.offlineIncome.paperMoneyAdded, static_cast<std::int64_t>(cellar.away));
  }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    tell(player, state.mixingGlass, state.wineCabinet);
  }
  void accepted(Player& player, const cspkg::CSPkg& asked, const cspkg::CSPkg&) override {
    // The request may have raised the comfort, which can open a colour.
    openColours(player);
    // Until the game says more than that it is there again, the player may not have heard of it.
    if (asked.head.cmd == cspkg::CS_CMD_CLUB) return;
    cellarOf(player).away = 0;
    cellarOf(player).heard = world().now();
  }

  std::uint64_t total(Player& player) override { return cellarOf(player).income; }
  double averagePrice(Player& player) override;
  std::uint64_t sellNow(Player& player, std::uint32_t seconds) override {
    // The sales are thrown away, so there are no tips. soldUntil stays too: this is extra income
    // beside the ordinary sales, and sell has already paid it to the player.
    std::vector<Tips::Sale> untipped;
    return sell(player, cellarOf(player), seconds, untipped);
  }
  std::uint32_t progress(Player& player, std::uint32_t event, std::uint32_t drink) override;
  bool finishNow(Player& player) override;
  void tellCellar(Player& player, cspkg::CSMixingGlass& queue, cspkg::CSWineCabinet& cabinet) override {
    tell(player, queue, cabinet);
  }

 private:
  template <class Request>
  void answer(Request Cmd::*request,
              bool (Wine::*call)(Player&, Cellar&, const typename Request::Value&, CSWineMakingPkg&)) {
    // The cellar is fetched anew for each request, so handlers find it started.
    on(&CSPkgBody::wineMaking, request,
       [this, call](Player& player, const typename Request::Value& asked, CSWineMakingPkg& reply) {
         return (this->*call)(player, cellarOf(player), asked, reply);
       });
  }
  template <class Error>
  static bool refuse(CSWineMakingPkg& reply, Error Cmd::*error, std::uint32_t Error::Value::*code,
                     std::uint32_t why) {
    // Puts the error into the reply in place of a result and returns false, so that a handler can
    // refuse in one return statement.
    wire::choose(reply, error).emplace().*code = why;
    return false;
  }

  // --- the cellar ---

  Cellar& cellarOf(Player& player) const {
    Cellar& cellar = player.of<Cellar>();
    // Without this, the first settlement would sell for all seconds since time 0. Other roles than
    // Player also get a furnished cellar, once.
    if (cellar.soldUntil == 0) {
      cellar.soldUntil = world().now();
      if (roleOf(player.uin) != Role::Player) stockUp(player, cellar);
    }
    return cellar;
  }
  /// As somebody has it who has played up to this level.
  void stockUp(const Player& player, Cellar& cellar) const;

  const cspkg::CSResWine* find(std::uint32_t drink, std::uint32_t level) const {
    const auto rows = world().rows<cspkg::CSResWine>();
    const auto row =
        std::ranges::find_if(rows, [&](const auto& each) { return each.id == drink && each.level == level; });
    return row == rows.end() ? nullptr : &*row;
  }
  // For drinks the player has, whose row must exist; find is for asking whether there is one.
  const cspkg::CSResWine& rowOf(const Cellar::Drink& drink) const {
    const auto* row = find(drink.id, drink.level);
    if (!row) throw std::runtime_error("wine.table lacks drink " + std::to_string(drink.id));
    return *row;
  }
  const cspkg::CSResMixingGlass* glass(std::uint32_t id) const {
    return world().row<cspkg::CSResMixingGlass>(id);
  }

  // The times are unsigned, so a plain difference would wrap to a huge number once the end has
  // passed.
  static std::uint32_t left(std::uint32_t end, std::uint32_t now) { return end > now ? end - now : 0; }
  // The queue must not be empty. The time is that of the drink's present level.
  std::uint32_t firstEnd(Cellar& cellar) const {
    return cellar.since + rowOf(*cellar.find(cellar.queue.front().drink)).produceTimeInSecondPerUnitWine;
  }
  std::uint32_t secondsLeft(Cellar& cellar) const;
  void tell(Player& player, cspkg::CSMixingGlass& queue, cspkg::CSWineCabinet& cabinet);

  // --- what happens by itself ---

  void earn(Player& player, Cellar& cellar, std::uint64_t money) const {
    player.earn(money);
    // Income the player has not seen happen is counted for the next sign-in. Refunds go to
    // player.earn directly and stay out of it.
    cellar.away += money;
  }
  /// Lets guests buy until then, unless they have already, and tip.
  void sellUntil(Player& player, Cellar& cellar, std::uint32_t time) const;
  /// What they buy in so many seconds, and pay.
  std::uint64_t sell(Player& player, Cellar& cellar, std::uint32_t seconds,
                     std::vector<Tips::Sale>& sales) const;
  void finishFirst(Player& player, Cellar& cellar, std::uint32_t time) const;
  void openColours(Player& player) const;
  /// Free places get their marks.
  static void mark(Cellar& cellar);

  // --- requests ---

  /// What the player offers may be less by the part of a second by which the two clocks differ.
  static std::optional<std::uint32_t> priceOf(std::uint32_t seconds, std::uint32_t offered) {
    // With 125 seconds left, least is 184 / 60 = 3, so an offer of 2 is refused. From 3 on the
    // offer is taken, but no more than the price is charged.
    const std::uint32_t price = WineRules::finishGold(seconds), least = (seconds + 59) / 60;
    if (offered < least) return std::nullopt;
    return std::min(price, offered);
  }

  bool make(Player&, Cellar&, const cspkg::CSWineMakingMakeWineReq&, CSWineMakingPkg&);
  bool cancel(Player&, Cellar&, const cspkg::CSWineMakingCancelMakeWineReq&, CSWineMakingPkg&);
  bool finishAll(Player&, Cellar&, const cspkg::CSWineMakingFinishWineReq&, CSWineMakingPkg&);
  bool query(Player&, Cellar&, const cspkg::CSWineMakingQueryWineReq&, CSWineMakingPkg&);
  bool unlock(Player&, Cellar&, const cspkg::CSWineMakingUnlockWineReq&, CSWineMakingPkg&);
  bool upgrade(Player&, Cellar&, const cspkg::CSWineMakingUpgradeWineReq&, CSWineMakingPkg&);
  bool addPlace(Player&, Cellar&, const cspkg::CSWineMakingUnlockMixingGlassReq&, CSWineMakingPkg&);
  bool addStock(Player&, Cellar&, const cspkg::CSWineMakingAddStockReq&, CSWineMakingPkg&);
  bool cancelAddStock(Player&, Cellar&, const cspkg::CSWineMakingCancelAddStockReq&, CSWineMakingPkg&);
  bool tellStock(Player&, Cellar&, const cspkg::CSWineMakingFinishAddStockReq&, CSWineMakingPkg&);
};

// --- the cellar ---

void Wine::stockUp(const Player& player, Cellar& cellar) const {
  cellar.drinks.clear();
  for (const auto& row : world().rows<cspkg::CSResWine>()) {
    // Relies on the table listing drinks by id, each with its levels ascending. drinks.size() is
    // then the id of the drink added last, which keeps out the levels of a drink still locked.
    if (row.level == 1 && row.unlockRequireClubLevel <= player.level) {
      cellar.drinks.push_back({.id = row.id});
    } else if (row.level > 2 && row.id == cellar.drinks.size() &&
               find(row.id, row.level - 1)->upgradeWineClubLevel <= player.level) {
      // A row names what the step to the next level needs. If the club level suffices for the step
      // from 3 to 4, the drink is set to 3.
      cellar.drinks.back().level = row.level - 1;  // the last step is still to be taken
    }
  }
  for (Cellar::Drink& drink : cellar.drinks) {
    // One more unit for each full ten levels: level 25 adds two. The stock is then filled to the
    // brim.
    drink.units = std::min<std::uint32_t>(WineRules::kFirstUnits + player.level / 10, WineRules::kMostUnits);
    drink.stock = drink.units * rowOf(drink).numberPerUnitWine;
  }
  while (glass(cellar.glass + 1) && glass(cellar.glass)->unlockClubLevel <= player.level) ++cellar.glass;
}

std::uint32_t Wine::secondsLeft(Cellar& cellar) const {
  if (cellar.queue.empty()) return 0;
  std::uint32_t seconds = left(firstEnd(cellar), world().now());
  // Starts at 1, as the first batch is partly done and was counted by the clock. The others take
  // their full time.
  for (std::size_t i = 1; i < cellar.queue.size(); ++i) {
    seconds += rowOf(*cellar.find(cellar.queue[i].drink)).produceTimeInSecondPerUnitWine;
  }
  return seconds;
}

void Wine::tell(Player& player, cspkg::CSMixingGlass& queue, cspkg::CSWineCabinet& cabinet) {
  // Comes first, so that the reply shows colours and marks as the present comfort allows.
  openColours(player);
  Cellar& cellar = cellarOf(player);
  for (const Cellar::Drink& drink : cellar.drinks) {
    // addStockStartTime gets the seconds left, not a start. With growsAt at 0, left gives 0.
    cabinet.wineList.push_back({.id = drink.id,
                                .stockCount = drink.units,
                                .wineOccopied = drink.stock,
                                .addStockStartTime = left(drink.growsAt, world().now()),
                                .level = drink.level});
  }
  queue.mixingGlassId = cellar.glass;
  queue.totalTimeLeftInSecond = secondsLeft(cellar);
  // firstEnd looks at the front of the queue and may not be called without one.
  if (!cellar.queue.empty()) queue.firstWineTimeLeftInSecond = left(firstEnd(cellar), world().now());
  for (const Cellar::Batch& batch : cellar.queue) queue.wineQueue.push_back(batch.drink);
  queue.specialWine.isAvaliable.assign(cellar.colours, 1);
  // Fills up with zeros for the colours still closed: two open ones give 1, 1, 0 and so on.
  queue.specialWine.isAvaliable.resize(WineRules::kComfort.size());
  queue.specialWine.queue = cellar.places;
}

// --- what happens by itself ---

void Wine::passTime(Player& player, std::uint32_t now) {
  constexpr std::uint32_t kNever = std::numeric_limits<std::uint32_t>::max();
  Cellar& cellar = cellarOf(player);
  for (;;) {
    // One result is enough, because addStock refuses to start a second unit while one is growing.
    const auto growing = std::ranges::find_if(cellar.drinks, [](const auto& drink) { return drink.growsAt; });
    const std::uint32_t grows = growing == cellar.drinks.end() ? kNever : growing->growsAt;
    const std::uint32_t mixed = cellar.queue.empty() ? kNever : firstEnd(cellar);
    // Two batches of 60 seconds begun at 1000 and looked at at 1200 end at 1060 and 1120. After
    // that, next is kNever and the loop sells up to 1200 and ends.
    const std::uint32_t next = std::min(grows, mixed);
    // Selling first keeps guests from buying portions that were not mixed yet.
    sellUntil(player, cellar, std::min(next, now));
    if (next > now) return;
    // When both fall on the same second, the unit comes first, so that the batch finds the new
    // room in the next round.
    if (next == grows) {
      ++growing->units;
      growing->growsAt = 0;
    } else {
      finishFirst(player, cellar, next);
    }
  }
}

void Wine::sellUntil(Player& player, Cellar& cellar, std::uint32_t time) const {
  std::vector<Tips::Sale> sales;
  while (cellar.soldUntil < time) {
    const bool hasStock = std::ranges::any_of(cellar.drinks, &Cellar::Drink::stock);
    // Steps of a minute at most, so 150 seconds are sold as 60, 60 and 30 and the sales carry
    // times close to when they happened. Without stock there is nothing to sell and the rest is
    // skipped in one step.
    const std::uint32_t left = time - cellar.soldUntil, seconds = hasStock ? std::min(left, kMinute) : left;
    // Has to move before sell, which stamps its sales with this time.
    cellar.soldUntil += seconds;
    if (hasStock) sell(player, cellar, seconds, sales);
  }
  // Tips are worked out once for the whole stretch. They go to the player but not into income.
  if (!sales.empty()) earn(player, cellar, world().the<Tips>().forSales(player, sales));
}

std::uint64_t Wine::sell(Player& player, Cellar& cellar, std::uint32_t seconds,
                         std::vector<Tips::Sale>& sales) const {
  constexpr std::uint64_t kPortion = 1'000'000;
  const std::uint64_t flow = world().flow(player);
  std::uint64_t weight = 0, all = 0;
  // Drinks that are sold out count as well. Their guests leave without buying and do not turn to
  // another drink.
  for (const Cellar::Drink& drink : cellar.drinks) weight += rowOf(drink).consumeWeight;
  for (Cellar::Drink& drink : cellar.drinks) {
    if (drink.stock == 0) continue;
    const auto& row = rowOf(drink);
    // With a flow of 7 a minute and half the weight, 60 seconds add 3,500,000: three portions are
    // sold and 500,000 stay. The next minute makes 4,000,000 and sells four. The max avoids a
    // division by zero when no drink has weight.
    drink.asked += kPortion * flow * row.consumeWeight * seconds / (60 * std::max<std::uint64_t>(weight, 1));
    const auto sold =
        static_cast<std::uint32_t>(std::min<std::uint64_t>(drink.asked / kPortion, drink.stock));
    if (sold == 0) continue;
    drink.stock -= sold;
    // Selling out drops the remainder, so unmet demand does not pile up and empty the next batch
    // at once.
    drink.asked = drink.stock == 0 ? 0 : drink.asked - sold * kPortion;
    const std::uint64_t money = std::uint64_t{sold} * row.sellPriceOfPerUnitWine;
    earn(player, cellar, money);
    cellar.income += money;
    all += money;
    sales.push_back({.drink = drink.id, .level = drink.level, .portions = sold, .time = cellar.soldUntil});
  }
  return all;
}

void Wine::finishFirst(Player& player, Cellar& cellar, std::uint32_t time) const {
  Cellar::Drink& drink = *cellar.find(cellar.queue.front().drink);
  // A copy, because the place is erased two lines below and its type is still needed. The queue
  // must not be empty.
  const auto place = cellar.places.front();
  cellar.queue.erase(cellar.queue.begin());
  cellar.places.erase(cellar.places.begin());
  cellar.places.emplace_back();
  // The next batch begins when this one ended, not when somebody looked, so no mixing time is lost
  // during an absence.
  cellar.since = time;
  // The count rises by one while the places move up by one, so mixed + i stays the same for each
  // of them and mark only has a new one to decide.
  ++cellar.mixed;
  mark(cellar);
  // A yellow place yields two batches, for the task as well as for the stock.
  const std::uint32_t batches = place.type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_YELLOW ? 2 : 1;
  world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_MIX_WINE, drink.id, batches);

  const auto& row = rowOf(drink);
  // A pink place sells its whole batch on the spot at the normal price. The stock is not touched,
  // even when it is full.
  if (place.type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK) {
    const std::uint64_t money = std::uint64_t{row.numberPerUnitWine} * row.sellPriceOfPerUnitWine;
    earn(player, cellar, money);
    cellar.income += money;
    return;
  }
  // What does not fit is lost: with room for 20 and 15 in stock, a batch of 10 leaves 20.
  drink.stock = std::min(drink.stock + batches * row.numberPerUnitWine, drink.units * row.numberPerUnitWine);
  // An order pays only for the drink and level that were named when the place was marked. The
  // batch goes into the stock either way.
  if (place.type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE && place.targetWineId == drink.id &&
      place.targetWineLevel == drink.level) {
    earn(player, cellar, WineRules::orderReward(static_cast<int>(player.level)));
  }
}

// Weighted by how often guests choose a drink: prices 10 and 20 with weights 3 and 1 give 50 / 4 =
// 12.5. Stock plays no part.
double Wine::averagePrice(Player& player) {
  double money = 0, weight = 0;
  for (const Cellar::Drink& drink : cellarOf(player).drinks) {
    money += 1.0 * rowOf(drink).sellPriceOfPerUnitWine * rowOf(drink).consumeWeight;
    weight += rowOf(drink).consumeWeight;
  }
  return weight > 0 ? money / weight : 0;
}

std::uint32_t Wine::progress(Player& player, std::uint32_t event, std::uint32_t id) {
  Cellar& cellar = cellarOf(player);
  // Counts mixing places, so the drink's id is not looked at. For the other events a locked drink
  // gives 0.
  if (event == cspkg::FINISH_EVENT_UNLOCK_WINECUP) return glass(cellar.glass)->count;
  const auto drink = std::ranges::find(cellar.drinks, id, &Cellar::Drink::id);
  if (drink == cellar.drinks.end()) return 0;
  if (event == cspkg::FINISH_EVENT_LEVLEUP_WINE) return drink->level;
  // Any remaining event is answered with the room for this drink, in portions.
  return event == cspkg::FINISH_EVENT_UNLOCK_WINE ? 1 : drink->units * rowOf(*drink).numberPerUnitWine;
}

void Wine::openColours(Player& player) const {
  Cellar& cellar = cellarOf(player);
  // With all colours open, working out the comfort can be spared.
  if (cellar.colours == WineRules::kComfort.size()) return;
  const std::uint32_t comfort = world().comfort(player), before = cellar.colours;
  // Colours open in order and do not close when the comfort falls. The loop stops at the first
  // threshold not reached.
  while (cellar.colours < WineRules::kComfort.size() &&
         comfort >= static_cast<std::uint32_t>(WineRules::kComfort[cellar.colours])) {
    ++cellar.colours;
  }
  // Free places that were passed over before may now become special.
  if (cellar.colours != before) mark(cellar);
}

void Wine::mark(Cellar& cellar) {
  constexpr std::uint32_t kOneIn = 5, kFirst = 2, kOrdersADay = 10;
  if (cellar.colours == 0) return;
  // Starts behind the queue, so a batch under way does not change its kind.
  for (std::size_t i = cellar.queue.size(); i < cellar.places.size(); ++i) {
    auto& place = cellar.places[i];
    // The number of the batch that will use the place. Numbers 2, 7 and 12 are special, as turns
    // 0, 1 and 2. With two colours open they get the first, the second and the first again.
    const std::uint32_t count = cellar.mixed + static_cast<std::uint32_t>(i);
    if (place.type != 0 || count % kOneIn != kFirst) continue;
    const std::uint32_t turn = count / kOneIn;
    // Needs the colours' codes to follow each other from pink on, in the order in which they open.
    place.type = cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK + turn % cellar.colours;
    if (place.type != cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE) continue;
    // When the day's ten orders are used up, the place turns pink, so it is still special.
    if (cellar.orders == kOrdersADay) {
      place.type = cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK;
      continue;
    }
    ++cellar.orders;
    // Moves to the next drink after a full round of colours: turn 9 with four colours and three
    // drinks gives 9 / 4 % 3 = 2, the third drink.
    const Cellar::Drink& drink = cellar.drinks[turn / cellar.colours % cellar.drinks.size()];
    place.targetWineId = drink.id;
    place.targetWineLevel = drink.level;
  }
}

// --- mixing ---

bool Wine::make(Player& player, Cellar& cellar, const cspkg::CSWineMakingMakeWineReq& asked,
                CSWineMakingPkg& reply) {
  const auto refuse = [&](std::uint32_t why) {
    return Wine::refuse(reply, &Cmd::makeWineErrorRsp, &cspkg::CSWineMakingMakeWineErrorRsp::errorCode, why);
  };
  if (asked.wineId.empty()) return refuse(cspkg::CS_WINE_MAKING_MAKE_WINE_INVALID_WINE_ID);
  // An idle cellar starts its clock now. With a batch under way the new ones join the end and must
  // not touch it.
  if (cellar.queue.empty()) cellar.since = world().now();
  for (const std::uint32_t id : asked.wineId) {
    const Cellar::Drink* drink = cellar.find(id);
    if (!drink) return refuse(cspkg::CS_WINE_MAKING_MAKE_WINE_INVALID_WINE_ID);
    // The glass says how many batches fit. It is asked for each drink, as one request may name
    // several.
    if (cellar.queue.size() >= glass(cellar.glass)->count) {
      return refuse(cspkg::CS_WINE_MAKING_MAKE_WINE_INSUFFICIENT_MIXING_GLASS);
    }
    const std::uint32_t cost = rowOf(*drink).costPerUnitWine;
    if (!player.pay(cost)) return refuse(cspkg::CS_WINE_MAKING_MAKE_WINE_INSUFFICIENT_MONEY);
    cellar.queue.push_back({.drink = id, .paid = cost});
  }
  auto& made = wire::choose(reply, &Cmd::makeWineRsp).emplace();
  made.totalPaperMoney = player.money;
  made.clubLevel = player.level;
  made.clubExp = player.exp;
  made.sp = player.stamina;
  tell(player, made.mixingGlass, made.wineCabinet);
  return true;
}

bool Wine::cancel(Player& player, Cellar& cellar, const cspkg::CSWineMakingCancelMakeWineReq& asked,
                  CSWineMakingPkg& reply) {
  const std::size_t place = asked.queuePosition;
  // The drink must match as well as the place, since the queue may have moved up after the game
  // last saw it. Places count from 0.
  if (place >= cellar.queue.size() || cellar.queue[place].drink != asked.wineId) {
    return refuse(reply, &Cmd::cancelMakeWineErrorRsp, &cspkg::CSWineMakingCancelMakeWineErrorRsp::errorCode,
                  cellar.find(asked.wineId) ? cspkg::CS_WINE_MAKING_CANCEL_MAKE_WINE_NOT_MAKING
                                            : cspkg::CS_WINE_MAKING_CANCEL_MAKE_WINE_INVALID_WINE_ID);
  }
  player.earn(cellar.queue[place].paid);
  // Later batches move up, but the places stay as they are, so a special place now serves the
  // batch that moved into it.
  cellar.queue.erase(cellar.queue.begin() + static_cast<std::ptrdiff_t>(place));
  // The next batch has not been mixed at all yet and gets its full time from now.
  if (place == 0) cellar.since = world().now();
  auto& cancelled = wire::choose(reply, &Cmd::cancelMakeWineRsp).emplace();
  cancelled.wineId = asked.wineId;
  cancelled.totalPaperMoney = player.money;
  cancelled.clubLevel = player.level;
  cancelled.clubExp = player.exp;
  tell(player, cancelled.mixingGlass, cancelled.wineCabinet);
  return true;
}

bool Wine::finishNow(Player& player) {
  Cellar& cellar = cellarOf(player);
  if (cellar.queue.empty()) return false;
  while (!cellar.queue.empty()) finishFirst(player, cellar, world().now());
  return true;
}

bool Wine::finishAll(Player& player, Cellar& cellar, const cspkg::CSWineMakingFinishWineReq& asked,
                     CSWineMakingPkg& reply) {
  const auto refuse = [&](std::uint32_t why) {
    return Wine::refuse(reply, &Cmd::finishWineErrorRsp, &cspkg::CSWineMakingFinishWineErrorRsp::errorCode,
                        why);
  };
  if (cellar.queue.empty()) return refuse(cspkg::CS_WINE_MAKING_FINISH_WINE_ALREADY_FINISHED);
  // At level 1 this is free and the offer is not looked at.
  if (player.level > 1) {
    const auto price = priceOf(secondsLeft(cellar), asked.accelerateGold);
    if (!price) return refuse(cspkg::CS_WINE_MAKING_FINISH_WINE_INVALID_GOLD);
    if (!player.pay(0, *price)) return refuse(cspkg::CS_WINE_MAKING_FINISH_WINE_INSUFFICIENT_GOLD);
  }
  finishNow(player);
  // Reported once for each request, however many batches it finished.
  world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_SPEED_WINE);
  auto& finished = wire::choose(reply, &Cmd::finishWineRsp).emplace();
  finished.totalGoldLeft = player.gold;
  finished.clubLevel = player.level;
  finished.clubExp = player.exp;
  finished.sp = player.stamina;
  tell(player, finished.wineQueue, finished.wineCabinet);
  return true;
}

bool Wine::query(Player& player, Cellar& cellar, const cspkg::CSWineMakingQueryWineReq&,
                 CSWineMakingPkg& reply) {
  // A green place is done as soon as the game asks, whatever time is left. One request finishes
  // one batch at most, even if the next place is green too.
  if (!cellar.queue.empty() && cellar.places.front().type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_GREEN) {
    finishFirst(player, cellar, world().now());
  }
  auto& state = wire::choose(reply, &Cmd::queryWineRsp).emplace();
  state.clubLevel = player.level;
  state.clubExp = player.exp;
  state.sp = player.stamina;
  tell(player, state.wineQueue, state.wineCabinet);
  return true;
}

bool Wine::addPlace(Player& player, Cellar& cellar, const cspkg::CSWineMakingUnlockMixingGlassReq&,
                    CSWineMakingPkg& reply) {
  const auto refuse = [&](std::uint32_t why) {
    return Wine::refuse(reply, &Cmd::unlockMixingGlassErrorRsp,
                        &cspkg::CSWineMakingUnlockMixingGlassErrorRsp::result, why);
  };
  // The present glass's row holds the price of the step to the next one, as with the levels of
  // drinks.
  const auto& need = *glass(cellar.glass);
  if (!glass(cellar.glass + 1)) return refuse(cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_MAX_REACHED);
  if (player.level < need.unlockClubLevel) {
    return refuse(cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_INSUFFICIENT_CLUB_LEVEL);
  }
  const std::pair<std::uint32_t, std::uint32_t> materials[] = {
      {need.unlockMaterial1ID, need.unlockMaterial1Count},
      {need.unlockMaterial2ID, need.unlockMaterial2Count},
      {need.unlockMaterial3ID, need.unlockMaterial3Count},
      {need.unlockMaterial4ID, need.unlockMaterial4Count}};
  for (const auto& [item, count] : materials) {
    // Id 0 marks an unused column and takes nothing.
    if (item != 0 && !player.takeFromBag(item, count)) {
      return refuse(cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_INSUFFICIENT_MATERIAL);
    }
  }
  if (!player.pay(need.unlockPaperMoney)) {
    return refuse(cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_INSUFFICIENT_MONEY);
  }
  auto& added = wire::choose(reply, &Cmd::unlockMixingGlassRsp).emplace();
  added.mixingGlassId = ++cellar.glass;
  added.totalPaperMoney = player.money;
  std::tie(added.material1UsedID, added.material1UsedCount) = materials[0];
  std::tie(added.material2UsedID, added.material2UsedCount) = materials[1];
  std::tie(added.material3UsedID, added.material3UsedCount) = materials[2];
  std::tie(added.material4UsedID, added.material4UsedCount) = materials[3];
  return true;
}

// --- drinks ---

bool Wine::unlock(Player& player, Cellar& cellar, const cspkg::CSWineMakingUnlockWineReq& asked,
                  CSWineMakingPkg& reply) {
  const auto refuse = [&](std::uint32_t why) {
    return Wine::refuse(reply, &Cmd::unlockWineErrorRsp, &cspkg::CSWineMakingUnlockWineErrorRsp::result, why);
  };
  const auto* row = find(asked.wineId, 1);
  // Only the next id in order is accepted, which also refuses a drink that is already unlocked.
  // Cellar's find depends on it.
  if (!row || asked.wineId != cellar.drinks.size() + 1) {
    return refuse(cspkg::CS_WINE_MAKING_UNLOCK_WINE_ERROR_INVALID_WINE_ID);
  }
  if (player.level < row->unlockRequireClubLevel) {
    return refuse(cspkg::CS_WINE_MAKING_UNLOCK_WINE_ERROR_INSUFFICIENT_CLUB_LEVEL);
  }
  if (!player.pay(row->unlockRequirePaperMoney)) {
    return refuse(cspkg::CS_WINE_MAKING_UNLOCK_WINE_ERROR_INSUFFICIENT_MONEY);
  }
  // Starts at level 1 without stock, so nothing is sold until a batch is done.
  cellar.drinks.push_back({.id = asked.wineId});
  auto& unlocked = wire::choose(reply, &Cmd::unlockWineRsp).emplace();
  unlocked.totalMoney = player.money;
  // tell needs somewhere to write the queue, but this reply has room for the cabinet only.
  cspkg::CSMixingGlass queue;
  tell(player, queue, unlocked.wineCabinet);
  return true;
}

bool Wine::upgrade(Player& player, Cellar& cellar, const cspkg::CSWineMakingUpgradeWineReq& asked,
                   CSWineMakingPkg& reply) {
  const auto refuse = [&](std::uint32_t why) {
    return Wine::refuse(reply, &Cmd::upgradeWineErrorRsp, &cspkg::CSWineMakingUpgradeWineErrorRsp::errorCode,
                        why);
  };
  Cellar::Drink* drink = cellar.find(asked.wineId);
  if (!drink) return refuse(cspkg::CS_WINE_MAKING_UPGRADE_WINE_INVALID_WINE);
  // The last level is the one without a row after it.
  if (!find(drink->id, drink->level + 1)) {
    return refuse(cspkg::CS_WINE_MAKING_UPGRADE_WINE_MAX_LEVEL_ALREADY);
  }
  const auto& need = rowOf(*drink);
  if (player.level < need.upgradeWineClubLevel) {
    return refuse(cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_CLUB_LEVEL);
  }
  if (world().comfort(player) < need.upgradeWineComfort) {
    return refuse(cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_COMFORT);
  }
  for (const auto& material : need.upgradeMaterial) {
    if (material.id != 0 && !player.takeFromBag(material.id, material.quantity)) {
      return refuse(cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_PROPS);
    }
  }
  if (!player.pay(need.upgradeWinePaperMoney)) {
    return refuse(cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_MONEY);
  }
  wire::choose(reply, &Cmd::upgradeWineRsp).emplace() = {
      .wineId = drink->id, .level = ++drink->level, .money = player.money};
  return true;
}

// --- room for them ---

bool Wine::addStock(Player& player, Cellar& cellar, const cspkg::CSWineMakingAddStockReq& asked,
                    CSWineMakingPkg& reply) {
  const auto refuse = [&](std::uint32_t why) {
    return Wine::refuse(reply, &Cmd::addStockErrorRsp, &cspkg::CSWineMakingAddStockErrorRsp::error, why);
  };
  Cellar::Drink* drink = cellar.find(asked.wineId);
  if (!drink) return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_INVALID_WINE);
  // Gold only hurries a unit already under way. Without one this falls through to the refusal at
  // the end.
  if (asked.addMethod == cspkg::CS_WINE_MAKING_ADD_STOCK_METHOD_GOLD && drink->growsAt != 0) {
    const auto price = priceOf(left(drink->growsAt, world().now()), asked.accelerateGold);
    if (!price) return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_INVALID_GOLD);
    if (!player.pay(0, *price)) return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_INSUFFICIENT_GOLD);
    // Does the work of passTime at once. Clearing growsAt keeps passTime from adding the unit a
    // second time.
    ++drink->units;
    drink->growsAt = 0;
  } else if (asked.addMethod == cspkg::CS_WINE_MAKING_ADD_STOCK_METHOD_TIME) {
    // Any drink that is growing blocks the others, and passTime relies on there being no second
    // one.
    if (std::ranges::any_of(cellar.drinks, &Cellar::Drink::growsAt)) {
      return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_ALREADY_ADDING);
    }
    if (drink->units >= WineRules::kMostUnits) {
      return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_STOCK_REACH_MAX);
    }
    // The first extra unit uses entry 0. The check above keeps the index below kMostUnits -
    // kFirstUnits.
    const auto& need = rowOf(*drink).upgradeStockNeed[drink->units - WineRules::kFirstUnits];
    if (!player.pay(need.papaerMoney)) return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_INSUFFICIENT_MONEY);
    drink->paid = need.papaerMoney;
    drink->growsAt = world().now() + need.time;
  } else {
    return refuse(cspkg::CS_WINE_MAKING_ADD_STOCK_METHOD_INVALID);
  }
  wire::choose(reply, &Cmd::addStockRsp).emplace() = {
      .wineId = drink->id,
      .addStockTimeLeftInSecond = left(drink->growsAt, world().now()),
      .totalGoldLeft = player.gold,
      .totalPaperMoneyLeft = player.money,
      .stockCount = drink->units};
  return true;
}

bool Wine::cancelAddStock(Player& player, Cellar& cellar, const cspkg::CSWineMakingCancelAddStockReq& asked,
                          CSWineMakingPkg& reply) {
  Cellar::Drink* drink = cellar.find(asked.wineId);
  // Once the unit has arrived, growsAt is 0 and there is nothing left to refund.
  if (!drink || drink->growsAt == 0) {
    return refuse(reply, &Cmd::cancelAddStockErrorRsp, &cspkg::CSWineMakingCancelAddStockErrorRsp::errorCode,
                  drink ? cspkg::CS_WINE_MAKING_CANCEL_ADD_STOCK_ERROR_NOT_ADDING
                        : cspkg::CS_WINE_MAKING_CANCEL_ADD_STOCK_ERROR_INVALID_WINE);
  }
  drink->growsAt = 0;
  player.earn(drink->paid);
  wire::choose(reply, &Cmd::cancelAddStockRsp).emplace() = {.wineId = drink->id,
                                                            .totalPaperMoney = player.money};
  return true;
}

bool Wine::tellStock(Player&, Cellar& cellar, const cspkg::CSWineMakingFinishAddStockReq& asked,
                     CSWineMakingPkg& reply) {
  const Cellar::Drink* drink = cellar.find(asked.wineId);
  // Adds nothing itself, as the unit comes with passTime or gold. It is refused while the time
  // still runs, and otherwise confirms the units there are.
  if (!drink || drink->growsAt != 0) {
    return refuse(reply, &Cmd::finishAddStockErrorRsp, &cspkg::CSWineMakingFinishAddStockErrorRsp::errorCode,
                  drink ? cspkg::CS_WINE_MAKING_FINISH_ADD_STOCK_ERROR_TIME_NOT_EXPIRED
                        : cspkg::CS_WINE_MAKING_FINISH_ADD_STOCK_ERROR_INVALID_WINE);
  }
  wire::choose(reply, &Cmd::finishAddStockRsp).emplace() = {.wineId = drink->id, .stockCount = drink->units};
  return true;
}

// Nothing outside can name Wine, so this object is what connects it to the program.
const Joins<Wine> joins;

}  // namespace

}  // namespace velora::sandbox
