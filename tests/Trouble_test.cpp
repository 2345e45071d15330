// Nothing is lost or doubled, whatever the player does and whatever becomes of the answers.
//
// Each run is a series of deeds, drawn by a fixed number. Meanwhile the server refuses, does what it is asked
// but can't be understood, or answers late. Then all comes to rest, and the player signs in anew: the game
// has to show what it showed before.
//
// TROUBLE_RUNS=40 plays that many, for whoever has changed how requests go.

#include <cstdlib>
#include <map>
#include <numeric>
#include <random>

#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "club/ClubContent.h"
#include "features/activities/HalloweenActivity.h"
#include "features/building/Building.h"
#include "features/building/BuildingEditor.h"
#include "features/friends/IVisits.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "features/garden/GardenInfo.h"
#include "features/garden/GardenMgr.h"
#include "features/garden/codes.schema.h"
#include "features/membership/DailyLottery.h"
#include "features/membership/FinancialMgr.h"
#include "features/membership/GiftClaims.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/Membership.h"
#include "features/membership/Recharge.h"
#include "features/membership/VipGiftMgr.h"
#include "features/membership/codes.schema.h"
#include "features/membership/rights.schema.h"
#include "features/messages/MsgGiftMgr.h"
#include "features/shop/ExchangeManager.h"
#include "features/shop/dressUp.h"
#include "features/staff/HireManager.h"
#include "features/wine/ClubWine.h"
#include "shell/ItemDeals.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

// One generator, seeded with the run's number, draws the deeds, their arguments and the manner in
// which the server answers. After signing in, the test 60 times perhaps changes that manner, does
// one deed and lets a little time pass, so a deed may meet requests still under way. Then the
// server answers properly again until all is at rest. What the player has is written down as text,
// the game restarts, and the text made after the new sign-in is compared with it kind by kind.
constexpr int kDeeds = 60;
// All of these are given the same manner at a time. A command that isn't listed keeps its own, so
// a new kind of request has to be added here before it meets any trouble.
constexpr int kCommands[] = {
    cspkg::CS_CMD_CLUB,           cspkg::CS_CMD_DECORATION,  cspkg::CS_CMD_SHOP,
    cspkg::CS_CMD_USEITEM,        cspkg::CS_CMD_FRIEND_LIST, cspkg::CS_CMD_GUEST_SCORE,
    cspkg::CS_CMD_WINE_MAKING,    cspkg::CS_CMD_TASK,        cspkg::CS_CMD_CHARACTER,
    cspkg::CS_CMD_HIRE,           cspkg::CS_CMD_MESSAGE,     cspkg::CS_CMD_HIRE_SKILL,
    cspkg::CS_CMD_CHARGE,         cspkg::CS_CMD_DAY_FREEZB,  cspkg::CS_CMD_TMP_ACT,
    cspkg::CS_CMD_EXCHANGE_PRIZE, cspkg::CS_CMD_VIP_RIGHTS,  cspkg::CS_CMD_DAY_GIFT,
    cspkg::CS_CMD_VIP_GIFT,       cspkg::CS_CMD_FRD_GARDEN};

class Trouble : public testing::TestWithParam<int>, protected Playing {
 protected:
  static constexpr std::uint32_t kFriend = 640320001;

  // The remainder lies between 0 and end - 1, so end must not be 0. Each call moves the generator
  // on: one draw more or less changes all that follows in a run.
  std::uint32_t below(std::uint32_t end) { return static_cast<std::uint32_t>(random_() % end); }
  // An empty bag offers no choice, so a fixed id stands in, and the deed still asks for something,
  // though the player doesn't have it.
  std::uint32_t item() {
    return user().bagItems.empty() ? 10501 : user().bagItems[below(user().bagItems.size())].id;
  }

  void behave(Manner manner) {
    for (const int command : kCommands) servers->game.behave(command, manner);
  }

  // One draw out of five: a purchase, a recycling and a discard have one chance each, and saving
  // has the two left over.
  void furnish() {
    Building& building = rt::the<Building>();
    BuildingEditor& editor = rt::the<BuildingEditor>();
    const auto& pieces = InterfaceMgr::g_map->getFurnitureList();
    switch (below(5)) {
      case 0:
        building.buy(23001, {static_cast<int>(below(12)), static_cast<int>(below(12))});
        if (editor.piece()) editor.ok();
        return;
      case 1:
        // An empty list must not reach below, which would divide by zero. The next line asks the
        // editor and not the list, so a piece still in hand can be recycled even when none was
        // selected here.
        if (!pieces.empty()) editor.select(pieces[below(pieces.size())]);
        if (editor.piece()) editor.recycle();
        return;
      case 2:
        return building.discard();
      default:
        return building.save(below(2) == 0);
    }
  }

  /// In the own garden, or in that of the friend who is visited.
  void tend() {
    GardenMgr& garden = rt::the<GardenMgr>();
    const GardenInfo& info = rt::the<GardenInfo>();
    constexpr std::uint32_t kLastOperation = cspkg::CS_FLOWER_GARDEN_UPDATE, kFirstSeed = 13001;
    // Operations run from 1 up to and including kLastOperation, seeds from 13001 to 13011. Neither
    // draw looks at what the place holds, so a request may well not fit it.
    const std::uint32_t operation = 1 + below(kLastOperation), seed = kFirstSeed + below(11);
    const auto idAt = [&](const auto& places, std::size_t at) {
      return places[at].id ? places[at].id : seed;
    };
    // One index serves both lists. It is drawn below the length of the show list, which must
    // therefore have entries, and planting needs at least as many.
    const std::size_t at = below(info.show.show.size());
    if (!InterfaceMgr::g_buddy->isAtHome()) {
      return garden.sendDealFrdFlowerReq(1 + below(2), static_cast<int>(below(3)));
    }
    switch (below(5)) {
      case 0:
        return garden.onUseLoveWater(640320016, 1 + below(2));
      case 1:
        return garden.sendDealShowAreaReq(operation, idAt(info.show.show, at), static_cast<int>(at));
      default:
        return garden.sendDealPlantAreaReq(operation, idAt(info.planting.planting, at), static_cast<int>(at));
    }
  }

  void act() {
    // The screens allow nothing else while the club is furnished.
    if (InterfaceMgr::g_ui->getUI(UIDefines::UIID_PENDING)) return;
    if (InterfaceMgr::g_controller->isBuilding()) return furnish();
    Scope& scope = InterfaceMgr::g_ui->scope;
    ClubWine& wine = rt::the<ClubWine>();
    HireManager& staff = rt::the<HireManager>();
    const int drink = static_cast<int>(1 + below(16)), post = static_cast<int>(below(5));
    // Of the 28 numbers, 0 to 24 have a case; 25, 26 and 27 fall to the default, so tend gets
    // three draws in 28.
    switch (below(28)) {
      case 0:
        return wine.mixWine(drink);
      case 1:
        return wine.cancelMixing(static_cast<int>(below(3)));
      case 2:
        return wine.finishAllWineMixing(wine.getAllWineMixFshGold());
      case 3:
        if (!wine.mayAddStock(drink)) wine.upWineStock(drink);
        return;
      case 4:
        return sendBuyItemsVec(scope, {{10501, 2}}, BuyWith::Gold);
      case 5:
        return sendSellItem(scope, {item(), 1});
      case 6:
        return sendBuyFrn(scope, {20005, 1}, BuyWith::Gold);
      case 7:
        return InterfaceMgr::g_bag->useItem(item());
      case 8:
        // A filled post is cleared and an empty one filled, so a run can do both. The friends
        // asked are 640320001 to 640320020.
        staff.own().at(post) ? staff.dismiss(post) : staff.hire(post, below(2) ? 1 : kFriend + below(20));
        return;
      case 9:
        return staff.canFinishMixing() ? staff.finishMixing() : void();
      case 10:
        return rt::the<dressUp>().buy(*ResManager::row<cspkg::CSResAvatar>(12), dressUp::Gold, true);
      case 11:
        return rt::the<ExchangeManager>().sendExchange(1 + below(5));
      case 17:
        return rt::the<ExchangeManager>().sendExchange(41 + below(5));
      case 18:
        return rt::the<FinancialMgr>().sendBuyFinnacial(below(4));
      case 19:
        return rt::the<FinancialMgr>().sendGetReturn(below(4));
      case 20:
        return HalloweenActivity::instance().onGetGift(below(2) == 0, 1 + static_cast<int>(below(5)));
      case 21:
        return rt::the<Membership>().buy(MemberRules::Month, 1);
      case 22:
        return rt::the<DailyLottery>().draw();
      case 23:
        if (below(2) == 0) return rt::the<VipGiftMgr>().claimActivity();
        return rt::the<VipGiftMgr>().sendGiftReq(cspkg::CS_VIP_TYPE_KXVIP + below(2));
      case 12:
        return rt::the<MsgGiftMgr>().sendFetchAll();
      case 13:
        return rt::the<GiftClaims>().fetchPackage(1 + below(2));
      case 14:
        rt::the<Recharge>().pay(Recharge::Coins, 300);
        return;
      case 15:
        return InterfaceMgr::g_headIcons->collectAll(user().actorHP);
      case 16:
        if (InterfaceMgr::g_buddy->isAtHome())
          g_visits->enterBuddyHome(kFriend + below(20), "");
        else
          g_visits->returnHome();
        return;
      case 24:
        // If the club is being furnished from then on, act hands the next turns to furnish, so
        // this one draw can open a whole series of deeds.
        return rt::the<Building>().enter();
      default:
        return tend();
    }
  }

  /// Nothing is under way any more, and the player is at home in an open club.
  void comeToRest() {
    // This has to come first: what is under way, the way home and whatever is asked again all need
    // a proper answer.
    behave(Manner::Answering);
    settle(40);
    // Pieces placed but not saved would still stand on the map, from which belongings reads the
    // furniture, and be missing after the restart.
    if (InterfaceMgr::g_controller->isBuilding()) rt::the<Building>().discard();
    if (!InterfaceMgr::g_buddy->isAtHome()) g_visits->returnHome();
    until([] { return false; }, 25);  // what was not answered is asked for again
  }

  /// What the player has, in words. Stock and paper money, which change by themselves, are left out.
  std::map<std::string, std::string> belongings() {
    std::map<std::string, std::string> all;
    // Appends one record: add("bag", 10501, 2) puts "10501 2 | " at the end of the text for bag.
    // The bar shows where a record ends.
    const auto add = [&all](const std::string& kind, auto... numbers) {
      ((all[kind] += std::to_string(numbers) + " "), ...);
      all[kind] += "| ";
    };
    // The list is taken by value, so the game's own keeps its order. Sorting by id and then by end
    // of use keeps a mere change of order between two sign-ins from looking like a loss.
    const auto sorted = [](auto list) {
      std::ranges::sort(list, {}, [](const auto& each) { return std::pair(each.id, each.endUseTime); });
      return list;
    };
    add("gold", user().clubGold);
    // Counts are summed by id: stacks of 2 and 3 of one thing read as 5, however they are split
    // later.
    std::map<std::uint32_t, std::uint32_t> bag;
    for (const auto& each : user().bagItems) bag[each.id] += each.number;
    for (const auto& [id, count] : bag) add("bag", id, count);
    for (const auto& each : sorted(user().buildItems)) add("storage", each.id, each.number, each.endUseTime);
    for (const auto& each : sorted(ClubContent::capture(*InterfaceMgr::g_map).layout.items)) {
      add("furniture", each.id, each.endUseTime);
    }
    for (const auto& each : rt::the<dressUp>().character().list)
      add("outfits", each.avatarId, each.endUseTime);
    for (const auto& each : rt::the<ClubWine>().getWineStoreInfo()) {
      // While a drink is being stocked up, the amount it grows to is taken, since the one reached
      // so far depends on the moment.
      if (!each.isLocked) add("drinks", each.id, each.level, each.isStockUp ? each.growsTo : each.stockCount);
    }
    for (const auto& each : rt::the<HireManager>().own().workers) add("staff", each.jobType, each.uin());
    add("tips", rt::the<HireManager>().feeStartTime());
    add("messages", rt::the<MsgGiftMgr>().getMsgNum());
    for (const auto& each : rt::the<FinancialMgr>().vceFinancialPlan()) {
      add("plans", each.type, each.returnCountLeft, each.lastReturnTime);
    }
    const GardenInfo& garden = rt::the<GardenInfo>();
    for (const auto& each : garden.planting.planting) {
      add("pots", each.id, each.endTime, each.lastWaterTime, each.lastFertilizeTime, each.fertilizeCount);
    }
    for (const auto& each : garden.show.show) add("flowers on show", each.id, each.endTime);
    std::map<std::uint32_t, std::uint32_t> basket;
    for (const auto& each : garden.basket.basket) basket[each.id] += each.num;
    for (const auto& [id, count] : basket) add("basket", id, count);
    add("helps", garden.helpCount);
    const CloseFriendsMgr& friends = rt::the<CloseFriendsMgr>();
    for (std::uint32_t i = 0; i < friends.getFriendsNum(); ++i) {
      const auto& each = friends.getCloseFriendByIndex(i);
      add("close friends", each.kx, each.degree);
    }
    const auto& rights = user().vipRights;
    add("membership", rights.type, rights.level, rights.exp, rights.finishedTime.value());
    add("draws", rt::the<MemberGifts>().lottoTime);
    add("member gifts", VipGiftMgr::hasGot(cspkg::CS_VIP_TYPE_KXVIP),
        VipGiftMgr::hasGot(cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT));
    add("halloween", user().halloweenGift);
    add("candies won", user().candyData.candyCount);
    for (std::uint32_t id = 1; id <= 5; ++id)
      add("exchanges", rt::the<ExchangeManager>().getExchangeCount(id));
    return all;
  }

  std::mt19937 random_{static_cast<unsigned>(GetParam())};
};

TEST_P(Trouble, LosesAndDoublesNothing) {
  constexpr Manner kManners[] = {Manner::Failing, Manner::Rubbish, Manner::Unheard, Manner::Late,
                                 Manner::Answering};
  ASSERT_TRUE(enterClub("66666"));
  rt::the<GardenMgr>();  // begins with the first who asks
  for (int i = 0; i < kDeeds; ++i) {
    // About one turn in four draws a manner, which holds until the next such turn, so several
    // deeds can meet the same trouble.
    if (below(4) == 0) behave(kManners[below(std::size(kManners))]);
    act();
    settle(1 + static_cast<int>(below(3)));
  }
  comeToRest();
  const auto before = belongings();
  std::ranges::shuffle(featureStarts(), random_);  // who hears first of a reply must not matter
  restart();
  ASSERT_TRUE(enterClub("66666"));
  for (const auto& [kind, all] : belongings()) EXPECT_EQ(before.at(kind), all) << kind;
}

std::vector<int> runs() {
  const char* many = std::getenv("TROUBLE_RUNS");
  if (!many) return {1, 2, 3, 5};
  // atoi gives 0 for text that is no number, and a negative count would turn into a huge size;
  // both become a single run.
  std::vector<int> all(std::max(std::atoi(many), 1));
  std::iota(all.begin(), all.end(), 1);
  return all;
}
// googletest numbers the instances by their place in the list, from 0, and not by the seed: with
// the default list, the test ending in /3 plays run 5.
INSTANTIATE_TEST_SUITE_P(Runs, Trouble, testing::ValuesIn(runs()));

}  // namespace
}  // namespace velora
