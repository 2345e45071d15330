// What the shop, the bag, the wardrobe and the trader do with what a player owns.

#include "actors/codes.schema.h"
#include "app/GDef.h"
#include "club/FurnitureLimits.h"
#include "features/building/FurnitureLists.h"
#include "features/building/FurnitureSale.h"
#include "features/garden/codes.schema.h"
#include "features/garden/garden.schema.h"
#include "features/messages/codes.schema.h"
#include "features/messages/messages.schema.h"
#include "features/profile/profile.schema.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "features/shop/exchange.schema.h"
#include "features/shop/outfits.schema.h"
#include "features/shop/using.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/Costumes.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;
using cspkg::CSShopCmd;

// Plays player 10001 against the sandbox server and checks what buying, selling, using, wearing
// and exchanging do to the player's belongings. Tests write the player's state straight into the
// world, send requests as the game would, and then read the state back to compare it with the
// replies. The steps of a test share one player and one clock, so their order matters. A second
// fixture builds on the first and tries out the goods on show one by one.
constexpr std::uint32_t kPotion = 10501, kLemon = 10601, kHolyWater = 12005;
constexpr std::uint32_t kDay = 24 * 60 * 60;

class Shop : public AskingTest {
 protected:
  /// The player, changed as a test needs it.
  void have(const std::function<void(Player&)>& change) {
    server.change([&](World& world) { change(world.player(10001)); });
  }
  // Carries a value out of a callback that returns nothing. The optional spares the type a default
  // constructor, but the call must return a value and not a reference, which an optional cannot
  // hold. It also counts on the change being made before have returns.
  template <class Call>
  auto see(Call call) {
    std::optional<decltype(call(std::declval<Player&>()))> seen;
    have([&](Player& player) { seen = call(player); });
    return *seen;
  }
  // Gives one line such as "money 1000 gold 20 credit 0 10601x5". Items stand in the order of the
  // bag, so expected texts have to list a newly bought item after those already there.
  std::string owned() {
    return see([](const Player& player) {
      std::string all = "money " + std::to_string(player.money) + " gold " + std::to_string(player.gold) +
                        " credit " + std::to_string(player.credit);
      for (const auto& item : player.bag.items) {
        all += " " + std::to_string(item.id) + "x" + std::to_string(item.number);
      }
      return all;
    });
  }
  cspkg::CSClubRsp signIn() {
    return *answer(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
  }

  /// The sub-command that answers a deal, with what failed and what was done.
  std::string deal(std::vector<cspkg::CSBuyGoodsInfo> buy, std::vector<cspkg::CSSellGoodsInfo> sell = {}) {
    std::string said;
    bool over = false;
    ask(scope, &CSPkgBody::shop, &CSShopCmd::dealMaterialReq,
        {.buyGoodsInfo = std::move(buy), .sellGoodsInfo = std::move(sell)},
        [&](const cspkg::CSShopPkg* reply) {
          // Set before the reply is looked at, so that a missing one also ends the wait; the text
          // then stays empty and matches no case.
          over = true;
          if (!reply) return;
          said = std::to_string(reply->shopCmdID);
          // A deal refused as a whole carries no dealRsp, and the text is the sub-command alone,
          // such as "4".
          const auto* deal = wire::chosen(*reply, &CSShopCmd::dealRsp);
          if (!deal) return;
          // The parts always come in this order: not bought, not sold, bought, sold. "7 no 12032
          // +1" is a deal in which 12032 failed and one piece of another item was bought. The
          // numbers count what changed hands, not what is left: selling 2 of 5 lemons gives "-2".
          for (const auto id : deal->buyErrorGoodsId) said += " no " + std::to_string(id);
          for (const auto id : deal->sellErrorGoodsId) said += " keeps " + std::to_string(id);
          for (const auto& line : deal->buySuccessGoodsId) said += " +" + std::to_string(line.newNumber);
          for (const auto& line : deal->sellSuccessGoodsId) said += " -" + std::to_string(line.newNumber);
        });
    EXPECT_TRUE(game.until([&] { return over; }));
    return said;
  }

  cspkg::CSUseItemRsp use(std::uint32_t item) {
    return answer(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, {.id = item, .count = 1},
                  &cspkg::CSUseItemUnion::UseItemRsp)
        .value_or(cspkg::CSUseItemRsp{.result = 99});
  }
  cspkg::CSBuyAvatarRsp buyOutfit(std::uint32_t outfit, std::uint32_t with) {
    return answer(&CSPkgBody::character, &cspkg::CSCharacterCmd::buyAvatarReq,
                  {.buyType = with, .avatarId = outfit}, &cspkg::CSCharacterCmd::buyAvatarRsp)
        .value_or(cspkg::CSBuyAvatarRsp{.res = 99});
  }
  // Any refusal counts as false, since only a changeAvatarRsp gives a value here.
  bool wear(std::uint32_t outfit) {
    return answer(&CSPkgBody::character, &cspkg::CSCharacterCmd::changeAvatarReq, {.avatarId = outfit},
                  &cspkg::CSCharacterCmd::changeAvatarRsp)
        .has_value();
  }
  /// 0, or the code of the refusal.
  std::uint32_t exchange(std::uint32_t id) {
    // Starts at 99 so that a missing reply is not taken for success. A reply without
    // exchangeErrorRsp gives 0.
    std::uint32_t code = 99;
    bool over = false;
    ask(scope, &CSPkgBody::exchangePrize, &cspkg::CSChangePrizeCmd::exchangeReq, {.exchangeId = id},
        [&](const cspkg::CSExchangePrizePkg* reply) {
          over = true;
          if (!reply) return;
          const auto* error = wire::chosen(*reply, &cspkg::CSChangePrizeCmd::exchangeErrorRsp);
          code = error ? error->result : 0;
        });
    EXPECT_TRUE(game.until([&] { return over; }));
    return code;
  }
};

TEST_F(Shop, DealsByPriceLevelAndRoom) {
  constexpr std::uint32_t kMoney = cspkg::CS_SHOP_BUY_METHOD_PAPER_MONEY,
                          kGold = cspkg::CS_SHOP_BUY_METHOD_GOLD;
  // Replies 4, 5 and 6 refuse the whole deal, while 7 carries it out and names the lines that
  // failed. Potions cost 2 gold, as 20 down to 16 for two shows. Lines are added up before paying:
  // 6 and 5 potions cost 12 and 10, either of which 20 gold would cover, but 22 together is too
  // much.
  const struct {
    const char* what;
    std::vector<cspkg::CSBuyGoodsInfo> buy;
    std::vector<cspkg::CSSellGoodsInfo> sell;
    const char *said, *owned;
  } cases[] = {
      {"two potions", {{kPotion, kGold, 2}}, {}, "7 +2", "money 1000 gold 16 credit 0 10601x5 10501x2"},
      {"not for that money", {{kPotion, kMoney, 1}}, {}, "4", "money 1000 gold 20 credit 0 10601x5"},
      {"unknown, and nothing else is bought",
       {{kPotion, kGold, 1}, {999, kGold, 1}},
       {},
       "4",
       "money 1000 gold 20 credit 0 10601x5"},
      {"too dear in all",
       {{kPotion, kGold, 6}, {kPotion, kGold, 5}},
       {},
       "6",
       "money 1000 gold 20 credit 0 10601x5"},
      {"too dear in paper money", {{13001, kMoney, 4}}, {}, "5", "money 1000 gold 20 credit 0 10601x5"},
      {"a level too high fails alone",
       {{12032, kGold, 1}, {kPotion, kGold, 1}},
       {},
       "7 no 12032 +1",
       "money 1000 gold 18 credit 0 10601x5 10501x1"},
      {"so does a seed for closer friends",
       {{13004, kMoney, 1}},
       {},
       "7 no 13004",
       "money 1000 gold 20 credit 0 10601x5"},
      {"and what has no room",
       {{12014, kGold, 1}},
       {},
       "7 no 12014",
       "money 1000 gold 20 credit 0 10601x5 12014x9999"},
      {"sells for the price of its row", {}, {{kLemon, 0, 2}}, "7 -2", "money 1200 gold 20 credit 0 10601x3"},
      {"sells no more than there is",
       {},
       {{kLemon, 0, 6}},
       "7 keeps 10601",
       "money 1000 gold 20 credit 0 10601x5"},
      {"takes nothing back that has no price",
       {},
       {{12014, 0, 1}},
       "7 keeps 12014",
       "money 1000 gold 20 credit 0 10601x5 12014x9999"},
  };
  for (const auto& c : cases) {
    // Each case starts from the same belongings, so that its result does not depend on the cases
    // before it.
    have([&](Player& player) {
      player.money = 1000, player.gold = 20, player.level = 1;
      player.bag.items.clear();
      player.addToBag(kLemon, 5);
      // The expected text also decides the start: cases that end with a full stack of 12014 begin
      // with one. 9999 is the most the bag takes, so buying one more fails for want of room.
      if (std::string(c.owned).ends_with("12014x9999")) player.addToBag(12014, 9999);
    });
    EXPECT_EQ(deal(c.buy, c.sell), c.said) << c.what;
    EXPECT_EQ(owned(), c.owned) << c.what;
  }
}

TEST_F(Shop, UsesWhatTheRowSaysAndKeepsWhatIsRefused) {
  have([](Player& player) {
    player.level = 10, player.stamina = 470;
    for (const std::uint32_t item : {kPotion, kHolyWater, kLemon, 12111u, 12112u, 12121u})
      player.addToBag(item, 3);
  });
  // Three different refusals: 999 is no item at all, 12014 is one the player does not have, and
  // lemons are there but cannot be used.
  EXPECT_EQ(use(999).result, cspkg::CS_USEITEM_RESULT_NOT_EXIST);
  EXPECT_EQ(use(12014).result, cspkg::CS_USEITEM_RESULT_NOT_FIND);
  EXPECT_EQ(use(kLemon).result, cspkg::CS_USEITEM_RESULT_CANNOT_USE);
  EXPECT_EQ(see([](Player& player) { return player.inBag(kLemon); }), 3u);

  const auto drunk = use(kPotion);
  ASSERT_TRUE(drunk.addEffect.value.addStatus);
  // From 470 the potion fills stamina up to 500, the most at this level, which is why the next one
  // is refused and stays in the bag.
  EXPECT_EQ(drunk.addEffect.value.addStatus->Status.at(0).value.sp.valueOr(0), 500u);
  EXPECT_EQ(use(kPotion).result, cspkg::CS_USEITEM_RESULT_SP_IS_FULL);
  EXPECT_EQ(see([](Player& player) { return player.inBag(kPotion); }), 2u);

  // The clock is not moved between the two uses, so the second finishing time is exactly one day
  // after the first.
  const std::uint32_t until = use(kHolyWater).addEffect.value.holyWaterFinishTime.valueOr(0);
  EXPECT_EQ(use(kHolyWater).addEffect.value.holyWaterFinishTime.valueOr(0), until + kDay)
      << "adds to what is left";

  // The first card has none to give back, hence addItemId 0. The second gives back 12111, whose
  // number goes from 3 to 2 when used and to 3 again here.
  EXPECT_EQ(*use(12111).addEffect.value.changeScene, (cspkg::CSChangeScene{.addItemId = 0, .backgrdId = 3}));
  EXPECT_EQ(use(12111).result, cspkg::CS_USEITEM_RESULT_HAS_USED);
  EXPECT_EQ(*use(12112).addEffect.value.changeScene,
            (cspkg::CSChangeScene{.addItemId = 12111, .backgrdId = 5}));
  EXPECT_EQ(see([](Player& player) { return player.inBag(12111); }), 3u) << "the card before has come back";
  EXPECT_EQ(signIn().backgrdId, 5u);

  const std::string before = owned();
  const auto box = use(12121);
  ASSERT_TRUE(box.addEffect.value.treasures);
  EXPECT_EQ(box.addEffect.value.treasures->id.size(), 1u);
  EXPECT_EQ(see([](Player& player) { return player.inBag(12121); }), 2u);
}

/// Whatever the shop shows, a new player at the right level can do something with it.
class ShopWindow : public Shop {
 protected:
  static constexpr std::uint32_t kNeighbour = 640320001, kGardener = 66666;

  // Prepares a player whom little can hold back: the highest level, gold to spend, no stamina, so
  // that a drink has something to fill, and nothing but this item in the bag. The ways are tried
  // in turn until one works.
  bool isOfUse(const cspkg::CSResPackage& item) {
    have([&](Player& player) {
      player.level = GDef::MAX_LV, player.gold = 1000, player.stamina = 0;
      player.bag.items.clear();
      player.addToBag(item.id, 1);
    });
    return canBeUsed(item.id) || canBeGiven(item.id) || paysForAName(item.id) || canBePlanted(item.id);
  }
  bool canBeUsed(std::uint32_t item) {
    const auto used = use(item);
    // More helps are for the gardens of close friends, and new players have none.
    return used.result == cspkg::CS_USEITEM_RESULT_OK &&
           !wire::chosen(used.addEffect, &cspkg::CSUseItemEffectUnion::HelpCount);
  }
  bool canBeGiven(std::uint32_t item) {
    // Each present goes to another neighbour, 640320001, then 640320002 and so on. A missing
    // answer is an empty optional, which does not equal 0 and so counts as a failure.
    return answer(&CSPkgBody::message, &cspkg::CSMessageCmd::newMsgReq,
                  {.targetUin = {kNeighbour + gifts_++},
                   .msgType = cspkg::CS_MSGTYPE_SENDPRESENT,
                   .itemType = cspkg::CS_MSGITEMTYPE_ITEM,
                   .itemId = item},
                  &cspkg::CSMessageCmd::newMsgRsp) == 0;
  }
  bool paysForAName(std::uint32_t item) {
    const auto held = [&] { return see([item](Player& player) { return player.inBag(item); }); };
    const std::uint32_t before = held();
    // Two changes are needed, because a single one could go through without costing the item.
    // Whether it pays is then seen from the bag, not from the replies.
    for (const char* name : {"一", "二"}) {  // the first is free
      cspkg::CSPersonalInfoChangeReq asked;
      asked.info.partyNickName = name;
      asked.info.birthday = {1990, 1, 1};
      answer(&CSPkgBody::personalInfo, &cspkg::CSPersonalInfoUnion::changeReq, asked,
             &cspkg::CSPersonalInfoUnion::changeRsp);
    }
    return held() < before;
  }
  bool canBePlanted(std::uint32_t item) {
    constexpr std::uint16_t kEmptyPot = 7;
    server.change([item](World& world) { world.player(kGardener).addToBag(item, 1); });
    // Planting is asked as another player, who has been given the item too. The user must be set
    // back to 10001 before returning, or the requests that follow would be sent as the gardener.
    JVTUtil::instance().setUserInfo(kGardener, accounts.signIn(kGardener));
    const auto garden = [&](int what) {
      return answer(&CSPkgBody::garden, &cspkg::CSFrdGardenUnion::doPlantAreaReq,
                    {.type = static_cast<std::uint8_t>(what), .id = item, .position = kEmptyPot},
                    &cspkg::CSFrdGardenUnion::doPlantAreaRsp)
          .has_value();
    };
    // Digging up what was planted empties the pot for the next item. It is asked only if planting
    // worked, and both have to succeed.
    const bool grows = garden(cspkg::CS_FLOWER_GARDEN_PLANT) && garden(cspkg::CS_FLOWER_GARDEN_DELETE);
    JVTUtil::instance().setUserInfo(10001, accounts.signIn(10001));
    return grows;
  }

  /// The building mode offers it, and some club is large enough for one.
  static bool canBePlaced(const cspkg::CSResDecoration& piece, const cspkg::CSResourceRsp& tables) {
    // A negative place means that no list of the building mode shows this type. A piece without a
    // kind has no limit; otherwise most points to the column of the expansion rows that holds the
    // limit, and one row above 0 is enough.
    const int type = static_cast<int>(piece.TypeID);
    const auto* kind = FurnitureKind::of(type, static_cast<int>(piece.SubTypeID));
    return FurnitureLists::placeOf(type).second >= 0 && piece.requireClubLevel <= GDef::MAX_LV &&
           (!kind ||
            std::ranges::any_of(tables.expansion, [kind](const auto& size) { return size.*kind->most > 0; }));
  }

  /// Every day, or to a party with its theme.
  bool canBeWorn(const cspkg::CSResAvatar& outfit) {
    // Starts with a wardrobe of outfit 1 alone and the sex the outfit is made for, so that neither
    // the sex nor an outfit tried before decides the result.
    have([&](Player& player) {
      player.character = {.sex = outfit.sex, .avatarId = 1, .list = {{.avatarId = 1}}};
      player.addOutfit(outfit.id);
    });
    bool suitsAParty = false;
    server.change([&](World& world) {
      suitsAParty =
          outfit.themePartyType != 0 && world.the<Costumes>().has(world.player(10001), outfit.themePartyType);
    });
    return wear(outfit.id) || suitsAParty;
  }

 private:
  std::uint32_t gifts_ = 0;
};

TEST_F(ShopWindow, HoldsNothingThatIsOfNoUse) {
  const auto tables = loadTables();
  // Sets, because the same goods can be both priced in a table and recommended, and one try is
  // enough.
  std::set<std::uint32_t> items, furniture;
  for (const auto& item : tables->resPackage) {
    if (item.isShowInShop && (item.priceInGold || item.priceInPaperMoney)) items.insert(item.id);
  }
  for (const auto& piece : tables->decoration) {
    if (sale::price(piece) != 0) furniture.insert(piece.ID);
  }
  constexpr std::uint32_t kRecommended = 1, kFurniture = 3;
  // A recommended slot can hold two goods, each with its own type; a second id of 0 means there is
  // none. Whatever is not of type 3 is tried as an item.
  for (const auto& slot : tables->shopHome) {
    if (slot.posType != kRecommended) continue;
    (slot.itemType == kFurniture ? furniture : items).insert(slot.itemId);
    if (slot.itemId2 != 0) (slot.itemType2 == kFurniture ? furniture : items).insert(slot.itemId2);
  }
  // Without these limits, empty or wrongly read tables would pass, as the loops would have nothing
  // to check.
  ASSERT_GT(items.size(), 20u);
  ASSERT_GT(furniture.size(), 50u);
  for (const std::uint32_t id : items) {
    const auto item = std::ranges::find(tables->resPackage, id, &cspkg::CSResPackage::id);
    ASSERT_NE(item, tables->resPackage.end()) << id;
    EXPECT_TRUE(isOfUse(*item)) << id << " " << item->name;
  }
  for (const std::uint32_t id : furniture) {
    const auto piece = std::ranges::find(tables->decoration, id, &cspkg::CSResDecoration::ID);
    ASSERT_NE(piece, tables->decoration.end()) << id;
    EXPECT_TRUE(canBePlaced(*piece, *tables)) << id << " " << piece->Name;
  }
  int outfits = 0;
  for (const auto& outfit : tables->avatar) {
    // The flag reads the other way round than for items: outfits are tried where it is 0, items
    // where it is set.
    if (outfit.isShowInShop != 0) continue;
    EXPECT_TRUE(canBeWorn(outfit)) << outfit.id << " " << outfit.name;
    ++outfits;
  }
  EXPECT_GT(outfits, 5);
}

TEST_F(Shop, SellsOutfitsToWhomTheySuit) {
  constexpr std::uint32_t kCredit = cspkg::CS_CHARACTER_BUY_AVATAR_BY_CREDIT,
                          kGold = cspkg::CS_CHARACTER_BUY_AVATAR_BY_ZB,
                          kMoney = cspkg::CS_CHARACTER_BUY_AVATAR_BY_MONEY;
  have([](Player& player) {
    player.character = {.sex = cspkg::CS_CHARACTER_SEX_MALE, .avatarId = 1, .list = {{.avatarId = 1}}};
    player.gold = 45, player.credit = 799;
  });
  // The purchases follow on each other. Outfit 12 costs 30 of the 45 gold, so a second try finds
  // it owned, and the 15 left are too little for outfit 11. Outfit 15 takes 400 of the 799 credit,
  // which leaves 399.
  const struct {
    std::uint32_t outfit, with, code;
  } cases[] = {
      {97, kGold, cspkg::CS_CHARACTER_CREATE_ERROR_ADD_AVATAR},  // a gift
      {1, kGold, cspkg::CS_CHARACTER_CREATE_ERROR_ADD_AVATAR},
      {14, kGold, cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_SEX},
      {11, kMoney, cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_BUY_TYPE},
      {12, kCredit, cspkg::CS_CHARACTER_CREATE_ERROR_NOT_ENOUGH_CREDIT},
      {12, kGold, 0},
      {12, kGold, cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_AVATAR},
      {11, kGold, cspkg::CS_CHARACTER_CREATE_ERROR_NOT_ENOUGH_ZB},
      {15, kCredit, 0},
  };
  for (const auto& c : cases)
    EXPECT_EQ(buyOutfit(c.outfit, c.with).res, c.code) << c.outfit << " with " << c.with;
  EXPECT_EQ(owned(), "money 5000 gold 15 credit 399");
  EXPECT_EQ(signIn().partyData.totalCharm, 10u + 120 + 80);

  EXPECT_FALSE(wear(11)) << "not owned";
  // The outfit is owned since the last purchase, so the refusal is about the occasion.
  EXPECT_FALSE(wear(15)) << "only for the masquerade";
  const auto week = buyOutfit(17, kGold);
  EXPECT_EQ(week.res, 0u);
  EXPECT_TRUE(wear(17));
  // A week later it is gone, which the game still tells, and the first outfit that is left is worn.
  clock.advance((7 * std::int64_t{kDay} + 2) * 1000);
  const auto club = signIn();
  EXPECT_EQ(club.charater.avatarId, 1u);
  // Outfits 1, 12, 15 and the expired 17. The last one is still listed but adds no charm, so the
  // sum is the same as before it was bought.
  EXPECT_EQ(club.charater.list.size(), 4u);
  EXPECT_EQ(club.partyData.totalCharm, 10u + 120 + 80);
}

TEST_F(Shop, ExchangesAndCountsCups) {
  const auto comfort = [this] {
    std::uint32_t comfort = 0;
    server.change([&](World& world) { comfort = world.comfort(world.player(10001)); });
    return comfort;
  };
  have([](Player& player) {
    player.character.sex = cspkg::CS_CHARACTER_SEX_FEMALE;
    player.money = 0;
    player.addToBag(10602, 14), player.addToBag(10606, 15);
  });
  const std::uint32_t before = comfort();
  EXPECT_EQ(exchange(99), cspkg::CS_EXCHANGE_PRIZE_ERROR_INVALID_ID);
  // Each exchange takes 3 of 10602 and 3 of 10606 and pays 3000. Four of them leave 2 and 3, so
  // the fifth fails for a single 10602, and the one added below is just enough. Comfort does not
  // move for four but rises with the fifth, when the cup comes.
  for (int i = 0; i < 4; ++i) EXPECT_EQ(exchange(2), 0u);
  EXPECT_EQ(exchange(2), cspkg::CS_EXCHANGE_PRIZE_ERROR_NO_ENOUGH_PROP);
  EXPECT_EQ(owned(), "money 12000 gold 20 credit 0 10602x2 10606x3") << "nothing is taken for a refusal";
  EXPECT_EQ(comfort(), before);
  have([](Player& player) { player.addToBag(10602, 1); });
  EXPECT_EQ(exchange(2), 0u);
  EXPECT_GT(comfort(), before) << "a copper cup";
  EXPECT_EQ(signIn().exchangeInfo.Cups,
            (std::vector<cspkg::CSPropExchangeInfoItem>{{.id = 2, .currentCount = 5}}));

  // Party credit is a material like others; an outfit comes for the player's sex, once.
  have([](Player& player) {
    player.credit = 150;
    player.addToBag(10611, 8), player.addToBag(10612, 8);
  });
  EXPECT_EQ(exchange(9), 0u);
  EXPECT_EQ(exchange(9), cspkg::CS_EXCHANGE_PRIZE_ERROR_NO_ENOUGH_PROP);
  EXPECT_EQ(exchange(33), 0u);
  // Outfit 14 is the one refused to a male player when outfits are sold; this player is female.
  EXPECT_TRUE(see([](Player& player) { return player.ownsOutfit(14); }));
  EXPECT_EQ(exchange(33), cspkg::CS_EXCHANGE_PRIZE_ERROR_MAX_STOCK_REACHED);

  have([](Player& player) {
    player.addToBag(10609, 6), player.addToBag(10610, 6);
    // Adding tops up what is there, so the present number is taken off to reach exactly 9999. The
    // other two materials are supplied first, so that the full stack is the reason for the
    // refusal.
    player.addToBag(10612, 9999 - player.inBag(10612));
  });
  EXPECT_EQ(exchange(8), cspkg::CS_EXCHANGE_PRIZE_ERROR_PACKAGE_FULL);
}

TEST_F(Shop, TheTraderComesFromTheBeginning) {
  // Nothing is done before signing in, so guest 21 has to be unlocked for a new player already.
  EXPECT_EQ(signIn().unlockedSpecialGuest, std::vector<std::uint32_t>{21});
}

}  // namespace
}  // namespace velora::sandbox
