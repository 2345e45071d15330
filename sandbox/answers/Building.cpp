// Furnishing, enlarging and moving the club.
//
// A player owns pieces; the layout says which of them stand in the club, and the rest is in storage. What may
// stand where, and how much of it, are the building mode's own rules: club/Placement.h and
// club/FurnitureLimits.h.

#include <algorithm>
#include <set>

#include "app/Rented.h"
#include "app/codes.schema.h"
#include "club/FurnitureLimits.h"
#include "club/Placement.h"
#include "features/building/FurnitureSale.h"
#include "features/building/codes.schema.h"
#include "features/building/decoration.schema.h"
#include "features/building/expansion.schema.h"
#include "features/building/scene.schema.h"
#include "features/guests/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Members.h"
#include "sandbox/answers/IBusiness.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using cspkg::CSClubDecorationItem;
using cspkg::CSPkgBody;
using cspkg::CSShopCmd;

/// Rented pieces that the player's game may not have told of yet: at sign-in they are still in its storage. A
/// game that asks each minute has told.
struct GoneBack {
  static constexpr const char* kName = "gone back";
  std::vector<cspkg::CSStorageDecorationItem> pieces;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(GoneBack, pieces)
};

// Answers four kinds of request: deals in furniture, layouts, a bigger room and a move to another
// scene. Pieces live in two lists, player.decoration for what stands in the club and
// player.storage for stacks of the rest, and the methods shift them between the two. A deal takes
// out what is sold, puts what is bought into storage, pays, and then tries the layout sent along
// through furnish, which a plain layout request uses too. passTime moves rented pieces that have
// run out to GoneBack, which signIn still shows and poll empties.
class Building : public Answers {
 public:
  // A handler returns false when it refuses. By then deal and furnish may already have moved
  // pieces, and Building_test.cpp expects the player to be unchanged after a refusal, so a new way
  // to refuse must return false as well.
  explicit Building(World& world) : Answers(world) {
    on(&CSPkgBody::shop, &CSShopCmd::dealReq,
       [this](Player& player, const cspkg::CSDealReq& asked, cspkg::CSShopPkg& reply) {
         return deal(player, asked, reply);
       });
    on(&CSPkgBody::decoration, &cspkg::CSDecorationUnion::decorationReq,
       &cspkg::CSDecorationUnion::decorationRsp,
       [this](Player& player, const cspkg::CSDecorationReq& asked, cspkg::CSDecorationRsp& reply) {
         reply.type = asked.type;
         reply.partyRoomId = asked.partyRoomId;
         reply.result = asked.type == cspkg::CS_DECORATION_TYPE_CLUB
                            ? furnish(player, asked.decoration.items)
                            : std::uint32_t{cspkg::CS_DECORATION_RESULT_INVALID_TYPE};
         if (reply.result != cspkg::CS_DECORATION_RESULT_OK) return false;
         // This has to run before the layout is copied into the reply, or the game would get new
         // business pieces without their uid.
         reply.commercialFurniture = this->world().the<IBusiness>().placed(player);  // gives new pieces a uid
         reply.clubDecoration = player.decoration;
         reply.decorations = player.storage;
         reply.comfort = this->world().comfort(player);
         reply.assets = assets(player);
         return true;
       });
    on(&CSPkgBody::expansion, &cspkg::CSExpansionUnion::expansionReq, &cspkg::CSExpansionUnion::expansionRsp,
       [this](Player& player, const cspkg::CSExpansionReq& asked, cspkg::CSExpansionRsp& reply) {
         // The size and the balances are read after the attempt, so a refusal reports the
         // unchanged values.
         reply.result = expand(player, asked);
         reply.id = player.expansion;
         reply.payType = asked.payType;
         reply.money = player.money;
         reply.ZB = player.gold;
         return reply.result == cspkg::CS_EXPANSION_RESULT_OK;
       });
    on(&CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::changeReq,
       [this](Player& player, const cspkg::CSChangeSceneReq& asked, cspkg::CSChangeScenePkg& reply) {
         const std::uint32_t error = move(player, asked.sceneId);
         if (error) {
           wire::choose(reply, &cspkg::CSChangeSceneUion::changeErrorRsp) =
               cspkg::CSChangeSceneErrorRsp{.money = player.money, .result = error};
         } else {
           wire::choose(reply, &cspkg::CSChangeSceneUion::changeRsp) =
               cspkg::CSChangeSceneRsp{.money = player.money};
         }
         return error == 0;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.clubDecoration = player.decoration;
    club.storageDecoration = player.storage;
    const auto& back = player.of<GoneBack>().pieces;
    // The pieces that have gone back are added to the answer alone. The player's own storage
    // doesn't get them again, and assets doesn't count them.
    club.storageDecoration.items.insert(club.storageDecoration.items.end(), back.begin(), back.end());
    auto& status = club.status.Status.emplace_back();
    status.type = cspkg::CS_ID_CLUB_ASSETS;
    status.value.clubAssets = assets(player);
  }

  /// Rented pieces go back when their time has run out.
  void passTime(Player& player, std::uint32_t now) override {
    // The test has a side effect: a piece that has run out is noted in GoneBack as it is found.
    // That works because std::erase_if asks once for each element.
    const auto goBack = [&player, now](const auto& item) {
      if (!Rented::isOver(item.endUseTime, now)) return false;
      player.of<GoneBack>().pieces.push_back({.id = item.id, .number = 1, .endUseTime = item.endUseTime});
      return true;
    };
    std::erase_if(player.storage.items, goBack);
    std::vector<std::uint32_t> gone;
    std::erase_if(player.decoration.items, [&](const auto& item) {
      if (!goBack(item)) return false;
      gone.push_back(item.id);
      return true;
    });
    for (const std::uint32_t id : gone) layStandIn(player, id);
  }
  void poll(Player& player, cspkg::CSOnTimerRsp&) override {
    if (!player.of<GoneBack>().pieces.empty()) player.of<GoneBack>().pieces.clear();
  }

 private:
  using Items = std::vector<CSClubDecorationItem>;

  // Only a part of the room, such as the floor, is replaced, and only by a stored piece with the
  // same TypeID. Other pieces leave their place empty, as does a part for which storage has
  // nothing.
  void layStandIn(Player& player, std::uint32_t gone) const {
    const auto* row = world().row<cspkg::CSResDecoration>(gone);
    if (!row || !FurnitureRow::isPartOfRoom(*row)) return;
    const auto next = Rented::standIn(player.storage.items, [&](std::uint32_t id) {
      const auto* other = world().row<cspkg::CSResDecoration>(id);
      return other && other->TypeID == row->TypeID;
    });
    if (next == player.storage.items.end()) return;
    player.decoration.items.push_back({.id = next->id});
    takeFrom(player.storage, player.decoration.items.back().id, 0);
  }

  // --- buying and selling ---

  /// All of it or nothing. The layout that the pieces are for is laid out at once, if it can be: a game that
  /// ends before it asks for that has no hole in the floor.
  bool deal(Player& player, const cspkg::CSDealReq& asked, cspkg::CSShopPkg& reply) {
    const auto refuse = [&reply](auto member) {
      wire::choose(reply, member) = 0;
      return false;
    };
    cspkg::CSDealRsp done;
    // Prices are widened to 64 bits before they are multiplied by the count, so a huge count can't
    // wrap around to a small sum.
    std::uint64_t money = 0, gold = 0, income = 0;
    const int earlier = static_cast<int>(world().the<Members>().rightsOf(player).goldfurniture);
    for (std::size_t i = 0; i < asked.sellGoodsId.size(); ++i) {
      const std::uint32_t id = asked.sellGoodsId[i];
      // The list of end times may be shorter than the list of ids. A missing entry counts as 0,
      // which is the end of a piece that was not rented.
      const std::uint32_t end = i < asked.sellGoodsEndUseTime.size() ? asked.sellGoodsEndUseTime[i] : 0;
      const auto* row = world().row<cspkg::CSResDecoration>(id);
      if (!row || !takeAway(player, id, end, asked.clubDecoration.items))
        return refuse(&CSShopCmd::padDealIdErrorRsp);
      income += row->SellPriceInPaperMoney;
      done.sellSuccessGoodsId.push_back({.ID = id, .number = 1, .endUseTime = end, .newNumber = 1});
    }
    for (const auto& line : asked.buyGoodsInfo) {
      const auto* row = world().row<cspkg::CSResDecoration>(line.ID);
      const bool forGold = line.buyMethod == cspkg::CS_SHOP_BUY_METHOD_GOLD;
      // The count may come in either field, and the larger one holds: number 1 with newNumber 0
      // buys one piece.
      const std::uint32_t count = std::max(line.number, line.newNumber);
      // The currency test refuses when both sides agree: a piece for money that is asked for in
      // gold gives true == true. A price of 0 means that the piece isn't sold, and isOffered wants
      // milliseconds, hence the factor of 1000.
      if (!row || sale::price(*row) == 0 || sale::isForMoney(*row) == forGold || count == 0 ||
          !sale::isOffered(*row, std::int64_t{world().now()} * 1000) ||
          sale::level(*row, earlier) > static_cast<int>(player.level)) {
        return refuse(&CSShopCmd::padDealIdErrorRsp);
      }
      (forGold ? gold : money) += std::uint64_t{sale::price(*row)} * count;
      const std::uint32_t end = sale::endUseTime(*row, world().now());
      // The pieces are added before they are paid for, so the refusals below rely on the player
      // being put back as before.
      player.addToStorage(line.ID, count, end);
      done.buySuccessGoodsId.push_back(
          {.ID = line.ID, .number = line.number, .endUseTime = end, .newNumber = count});
    }
    // This counts stacks, not single pieces, and does so before the layout takes anything out. A
    // deal can therefore fail here even if the layout would have made room.
    if (player.storage.items.size() > cspkg::CS_MAX_STORAGE_GRID)
      return refuse(&CSShopCmd::padDealIdErrorRsp);
    // Money is checked by itself first so that the right error is given: once it is enough, a
    // failing pay can only mean too little gold.
    if (!player.has(money)) return refuse(&CSShopCmd::padDealErrorOfPaperMoneyRsp);
    if (!player.pay(money, gold)) return refuse(&CSShopCmd::padDealErrorOfGoldRsp);
    // What is sold is credited after the payment, so it can't help to pay for the same deal. With
    // 2000 in hand, three stools at 900 cost 2700 and are refused, whatever is sold along with
    // them.
    player.earn(income);

    // furnish may stop halfway, with pieces in neither their old nor their new place. These copies
    // bring back the state just after the payment, so the deal stands and the bought pieces wait
    // in storage.
    const auto decoration = player.decoration;
    const auto storage = player.storage;
    // Without a layout the pieces are only for the storage.
    const auto& layout = asked.clubDecoration.items;
    // An empty layout must not reach furnish from here, since furnish would take it as a wish to
    // put the whole club into storage.
    if (!layout.empty() && furnish(player, layout) != cspkg::CS_DECORATION_RESULT_OK) {
      player.decoration = decoration;
      player.storage = storage;
    }
    done.totalMoneyInPaperLeft = wire::UInt64(std::uint64_t{player.money});
    done.totalMoneyInGoldLeft = wire::UInt64(std::uint64_t{player.gold});
    wire::choose(reply, &CSShopCmd::dealRsp) = std::move(done);
    return true;
  }

  /// Takes a piece that is sold out of storage, or else out of the club: one that the layout to come doesn't
  /// hold any more.
  static bool takeAway(Player& player, std::uint32_t id, std::uint32_t end, const Items& toCome) {
    if (takeFrom(player.storage, id, end)) return true;
    Items& standing = player.decoration.items;
    const auto isMeant = [&](const CSClubDecorationItem& piece) {
      return piece.id == id && piece.endUseTime == end;
    };
    const auto stays = [&](const CSClubDecorationItem& piece) {
      return std::ranges::any_of(toCome, [&](const CSClubDecorationItem& next) {
        // A piece with a uid is followed by it, even when it moves. One without is known by its
        // tile: if two stools stand in the club and the layout to come has none at 8, 5, the stool
        // on that tile is the one sold.
        const bool same =
            piece.uid ? next.uid == piece.uid : next.xpos == piece.xpos && next.ypos == piece.ypos;
        return next.id == id && same;
      });
    };
    auto sold =
        std::ranges::find_if(standing, [&](const auto& piece) { return isMeant(piece) && !stays(piece); });
    // Here the layout still holds every piece that matches, but the sale goes ahead. If furnish
    // then misses the sold piece, it refuses the layout and deal keeps the former one without that
    // piece.
    if (sold == standing.end()) sold = std::ranges::find_if(standing, isMeant);
    if (sold == standing.end()) return false;
    standing.erase(sold);
    return true;
  }

  // Pieces with the same id but different ends are separate stacks, so both must match. The last
  // piece takes its stack along, which leaves no empty stack to fill a place in storage.
  static bool takeFrom(cspkg::CSStorageDecorationList& storage, std::uint32_t id, std::uint32_t end) {
    const auto stack = std::ranges::find_if(
        storage.items, [&](const auto& each) { return each.id == id && each.endUseTime == end; });
    if (stack == storage.items.end()) return false;
    if (--stack->number == 0) storage.items.erase(stack);
    return true;
  }

  // --- the layout ---

  /// Lays out the club from what the player owns. Says why not; then part of it may be done.
  std::uint32_t furnish(Player& player, const Items& wanted) {
    // This comes before anything is moved. A piece in repair may change its tile, because it is
    // looked for by uid, but the layout has to contain it.
    for (const auto& piece : world().the<IBusiness>().placed(player).items) {
      const bool stays = std::ranges::any_of(wanted, [&](const auto& item) { return item.uid == piece.uid; });
      if (!stays && piece.status == cspkg::CS_COMMERCIAL_FURNITURE_STATUS_MAINTAINANCE)
        return cspkg::CS_DECORATION_RESULT_IN_REPAIR;  // it can't be put away before
    }
    // Everything standing goes into storage first and the wanted pieces are then taken out of it.
    // So one look into storage settles whether the player owns enough, and what the layout leaves
    // out is already put away.
    const Items before = std::exchange(player.decoration.items, {});
    for (const auto& piece : before) player.addToStorage(piece.id, 1, piece.endUseTime);

    // Sizes are numbered from 1, the table from 0: expansion 1 is row 0.
    const auto& expansion = world().tables().expansion.at(player.expansion - 1);
    TileGrid room;
    room.clearGrid({static_cast<int>(expansion.XPos), static_cast<int>(expansion.YPos)});
    FurnitureRows pieces;
    std::set<std::uint32_t> parts, uids;
    // The item is a copy because takeOut may fill in its end and the uid may be reset below.
    for (CSClubDecorationItem item : wanted) {
      const auto* row = world().row<cspkg::CSResDecoration>(item.id);
      if (!row) return cspkg::CS_DECORATION_RESULT_NOT_EXIST;
      if (!takeOut(player, item)) return cspkg::CS_DECORATION_RESULT_NOT_FIND;
      const bool known = std::ranges::any_of(
          before, [&](const auto& piece) { return piece.uid == item.uid && piece.id == item.id; });
      // A uid is kept only if a piece with the same id had it before, and only for the first item
      // that claims it. Otherwise it becomes 0, so that a layout can't make up a uid or use one
      // twice.
      if (!known || !uids.insert(item.uid).second) item.uid = 0;
      if (FurnitureRow::isPartOfRoom(*row)) {
        // The room has one part of each TypeID, so a second floor is refused. Parts block no tiles
        // and aren't counted against the limits below.
        if (!parts.insert(row->TypeID).second) return cspkg::CS_DECORATION_RESULT_NO_SPACE;
      } else {
        const RoomTile tile{static_cast<int>(item.xpos), static_cast<int>(item.ypos)};
        const int direction = FurnitureRow::directionAt(*row, tile, static_cast<int>(item.direction));
        if (!mayStandAt(room, *row, tile, direction)) return cspkg::CS_DECORATION_RESULT_NO_SPACE;
        // The tiles are blocked only after the check, or the piece would be in its own way. The
        // next pieces in the list then find them taken.
        blockTiles(room, *row, tile, FurnitureRow::sizeOf(*row, direction));
        pieces.push_back(row);
      }
      player.decoration.items.push_back(item);
    }
    // Putting much of the club away can overfill storage, so the stacks are counted once the
    // layout is complete.
    if (player.storage.items.size() > cspkg::CS_MAX_STORAGE_GRID) return cspkg::CS_DECORATION_RESULT_NO_SPACE;
    for (const FurnitureKind& kind : FurnitureKind::all()) {
      // The limits belong to the size of the room: kind.most points to the column of the expansion
      // row that holds the limit for this kind.
      if (static_cast<std::uint32_t>(kind.countIn(pieces)) > expansion.*kind.most)
        return cspkg::CS_DECORATION_RESULT_EXCEED_MAX_DECORATION_COUNT;
    }
    return cspkg::CS_DECORATION_RESULT_OK;
  }

  /// Takes a piece for the club. One that is asked for without the end of its use, as just after it was
  /// bought, gets it.
  static bool takeOut(Player& player, CSClubDecorationItem& item) {
    // An exact match comes first, so a request without an end gets a piece without one if storage
    // has it, and only then a rented one.
    if (takeFrom(player.storage, item.id, item.endUseTime)) return true;
    const auto stack = std::ranges::find(player.storage.items, item.id, &cspkg::CSStorageDecorationItem::id);
    if (item.endUseTime != 0 || stack == player.storage.items.end()) return false;
    item.endUseTime = stack->endUseTime;
    return takeFrom(player.storage, item.id, item.endUseTime);
  }

  /// What all pieces together would sell for.
  std::uint32_t assets(const Player& player) const {
    // Pieces whose id has no row add nothing. The sum is kept in 64 bits, as stacks multiply the
    // price, and is brought down to the 32 bits of the answer at the end.
    std::uint64_t sum = 0;
    const auto add = [&](std::uint32_t id, std::uint64_t count) {
      if (const auto* row = world().row<cspkg::CSResDecoration>(id))
        sum += row->SellPriceInPaperMoney * count;
    };
    for (const auto& piece : player.decoration.items) add(piece.id, 1);
    for (const auto& stack : player.storage.items) add(stack.id, stack.number);
    return clampedSum(0, static_cast<std::int64_t>(sum));
  }

  // --- more room ---

  std::uint32_t expand(Player& player, const cspkg::CSExpansionReq& asked) {
    const auto sizes = world().rows<cspkg::CSResExpansion>();
    // Sizes can't be skipped: from 1 only 2 may be asked for. The index below relies on this check
    // and the next.
    if (asked.id != player.expansion + 1) return cspkg::CS_EXPANSION_RESULT_EXPANDID_TOOLOW_OR_TOOHIGH;
    if (asked.id > sizes.size()) return cspkg::CS_EXPANSION_RESULT_NOT_EXIST;
    const auto& next = sizes[asked.id - 1];
    if (world().tables().scene.at(player.scene - 1).expansionId < asked.id)
      return cspkg::CS_EXPANSION_RESULT_SCENE_MAX_REACHED;
    // The membership counts as extra levels: a player at level 5 with an expansionLv of 2 may take
    // a size that requires 7.
    if (next.RequiredLevel > player.level + world().the<Members>().rightsOf(player).expansionLv)
      return cspkg::CS_EXPANSION_RESULT_LOW_LEVEL;
    // Payment in anything but money is answered as too little gold, whatever the player has.
    if (asked.payType != cspkg::CS_PAYTYPE_MONEY) return cspkg::CS_EXPANSION_RESULT_NOT_ENOUGH_ZB;
    // Paying comes last because it changes the player; the checks above have to be over by then.
    if (!player.pay(next.PaperMoneyConsumption)) return cspkg::CS_EXPANSION_RESULT_NOT_ENOUGH_MONEY;
    player.expansion = asked.id;
    return cspkg::CS_EXPANSION_RESULT_OK;
  }

  /// 0 when the club has moved.
  std::uint32_t move(Player& player, std::uint32_t scene) {
    const auto scenes = world().rows<cspkg::CSResScene>();
    if (scene == player.scene) return cspkg::CS_CHANGE_SCENE_ERROR_SAME_SCENE_ID;
    // Only the next scene is open, and it must have a row. That also keeps the index below within
    // the table.
    if (scene != player.scene + 1 || scene > scenes.size())
      return cspkg::CS_CHANGE_SCENE_ERROR_INVALID_SCENE_ID;
    const auto& next = scenes[scene - 1];
    if (next.requireClubLevel > player.level) return cspkg::CS_CHANGE_SCENE_ERROR_CLUB_LEVEL_NOT_REACHED;
    if (next.requireComfort > world().comfort(player)) return cspkg::CS_CHANGE_SCENE_ERROR_COMFORT_NOT_ENOUGH;
    // As with the room, the price is taken only when level and comfort are enough, so those two
    // errors cost nothing.
    if (!player.pay(next.requireMoney)) return cspkg::CS_CHANGE_SCENE_ERROR_MONEY_NOT_ENOUGH;
    player.scene = scene;
    return 0;
  }
};

const Joins<Building> joins;

}  // namespace

}  // namespace velora::sandbox
