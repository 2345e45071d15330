// The garden: pots where seeds grow, and places where the harvest is on show. It begins with the first close
// friend, and close friends help each other there.
//
// A plant is ripe after its row's growTime. Each watering brings that forward, each fertilising brings one
// more flower. Caring for an own plant takes stamina, for a friend's one of the day's helps. Moving plants is
// refused: the game has no way to ask for it.

#include <algorithm>
#include <utility>

#include "app/GDef.h"
#include "features/friends/visit.schema.h"
#include "features/garden/GardenRules.h"
#include "features/garden/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Closeness.h"
#include "sandbox/HelpPotions.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using cspkg::CSFlowerPlanting;
using cspkg::CSFrdGardenPkg;
using cspkg::CSPkgBody;
using cspkg::CSResSeed;
using Cmd = cspkg::CSFrdGardenUnion;

constexpr std::uint32_t kHelpsADay = 5;
// World time counts seconds, while the rows' growTime, waterAcce and life are in minutes and are
// multiplied by this.
constexpr std::uint32_t kMinute = 60;
constexpr std::uint8_t kOk = 0;

// Pots and places on show are equally many: they are created, filled and extended together. An id
// of 0 marks an empty pot or place, so positions stay the same when something is removed.
struct Flowers {
  static constexpr const char* kName = "garden";
  std::vector<CSFlowerPlanting> pots;
  std::vector<cspkg::CSFlowerShow> show;
  std::vector<cspkg::CSFlowerBasket> basket;
  std::vector<cspkg::CSGardenHelp> helped;  // by friends: the last help for each pot
  std::uint32_t helps = 0;                  // for friends, today
  bool played = false;                      // somebody has signed in with this account
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Flowers, pots, show, basket, helped, helps, played)
};

class Garden : public Answers {
 public:
  explicit Garden(World& world) : Answers(world) {
    answer(&Cmd::doPlantAreaReq, &Garden::tend);
    answer(&Cmd::doShowAreaReq, &Garden::arrange);
    answer(&Cmd::doFrdFlowerReq, &Garden::help);
    on(&CSPkgBody::garden, &Cmd::frdInfoReq, &Cmd::frdInfoRsp,
       [this](Player& player, std::uint32_t uin, cspkg::CSFrdGardenInfo& garden) {
         if (uin == player.uin || !this->world().knows(uin)) refuse("nobody can visit this garden");
         showTo(player, this->world().player(uin), garden);
         return true;
       });
    on(&CSPkgBody::garden, &Cmd::useMagicWaterReq, &Cmd::useMagicWaterRsp,
       [this](Player& player, const cspkg::CSUseMagicWaterReq& asked, std::uint32_t& result) {
         // The expression is true, hence 1, for a failure and 0, hence kOk, for success. The bag
         // comes last in the chain, so no water is taken when the number is 0 or the other isn't a
         // close friend.
         result = asked.num == 0 || !areClose(player, asked.uin) ||
                  !player.takeFromBag(GardenRules::kLoveWaterItem, asked.num);
         if (result == kOk) {
           this->world().the<Closeness>().grow(player, this->world().player(asked.uin),
                                               asked.num * GardenRules::kLoveWater);
         }
         return result == kOk;
       });
  }

  void newDay(Player& player) override { player.of<Flowers>().helps = 0; }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    // gardenOf() runs while played may still be false, so a neighbour signed in for the first time
    // finds freshly filled pots. Once the flag is set, ripe plants wait for the player to gather
    // them.
    Flowers& garden = gardenOf(player);
    garden.played = true;
    cspkg::CSGargenInfo& told = club.gardenInfo;
    told.basket.basket = garden.basket;
    told.show.show = garden.show;
    told.planting = potsFor(player, garden);
    told.frdHelp.help = garden.helped;
    told.helpCount = helpsLeft(player);
  }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    // Repeats what time and friends can change while the player is signed in. Basket and show
    // aren't sent here; they come with signIn() and with the replies to the player's own requests.
    Flowers& garden = gardenOf(player);
    state.planting = potsFor(player, garden);
    state.frdHelp.help = garden.helped;
    state.helpCount = helpsLeft(player);
  }
  void showClub(Player& host, Player& visitor, cspkg::CSFriendListOneFriendDetailInfo& club) override {
    showTo(visitor, host, club.frdGardenInfo);
  }
  void roomOpened(Room& room) override {
    // The room gets its copy of the host's flowers here. arrange() renews it when the show changes
    // during the party.
    if (world().knows(room.owner())) showInRoom(room, gardenOf(world().player(room.owner())));
  }
  void comfort(Player& player, GameUser::ComfortParts& parts) override {
    // The time is handed over with each question, so flowers stop counting once they have withered
    // without anything being changed in the garden.
    parts.flowers += GardenRules::comfort({.show = gardenOf(player).show}, world().now(),
                                          [this](std::uint32_t id) { return seed(id); });
  }

 private:
  /// `call(player, asked, reply)` returns an error, or kOk when it has filled the reply.
  template <class Request>
  void answer(Request Cmd::*request,
              std::uint8_t (Garden::*call)(Player&, const typename Request::Value&, CSFrdGardenPkg&)) {
    on(&CSPkgBody::garden, request,
       [this, call](Player& player, const typename Request::Value& asked, CSFrdGardenPkg& reply) {
         const std::uint8_t error = (this->*call)(player, asked, reply);
         if (error != kOk) {
           // Whatever the call had already written is dropped, so that the reply carries the error
           // alone.
           reply = {};
           wire::choose(reply, &Cmd::errorRsp) = error;
         }
         return error == kOk;
       });
  }

  const CSResSeed* seed(std::uint32_t id) const { return world().row<CSResSeed>(id); }
  bool areClose(Player& player, std::uint32_t uin) const {
    const auto friends = world().the<Closeness>().friendsOf(player);
    return std::ranges::find(friends, uin) != friends.end();
  }

  // --- what there is ---

  Flowers& gardenOf(Player& player) {
    Flowers& garden = player.of<Flowers>();
    // The garden is made on first use, once there has been a close friend. hadFriend() asks about
    // the past, and pots that exist are never taken away here. Callers have to come through this
    // method before they check a position, or a new garden would seem to have no pots.
    if (garden.pots.empty() && world().the<Closeness>().hadFriend(player)) {
      garden.pots.resize(GardenRules::kFirstPots);
      garden.show.resize(GardenRules::kFirstPots);
      if (roleOf(player.uin) == Role::Everything) plantEverything(player, garden);
    }
    // Neighbours look after their plants as long as nobody plays them, but for what friends can do.
    if (isNeighbour(player.uin) && !garden.played) {
      std::uint32_t kind = 13008;  // takes half a day and much water
      // The kind moves on with the pot even when a pot is left alone, so each pot keeps its kind:
      // 13008 in pot 0, 13009 in pot 1, 13010 in pot 2. Plants still growing aren't touched, which
      // preserves the care friends have given them.
      for (std::size_t i = 0; i < garden.pots.size(); ++i, ++kind) {
        if (garden.pots[i].id == 0 || GardenRules::isRipe(garden.pots[i], world().now())) {
          clear(garden, i) = planted(kind, 0);
        }
      }
    }
    return garden;
  }

  /// A plant of which so many hundredths of the growth are over.
  CSFlowerPlanting planted(std::uint32_t id, std::uint32_t grown) const {
    const CSResSeed* row = seed(id);
    if (!row) return {};
    // With a growTime of 60 minutes, time is 3600. Grown 60 puts the beginning 2160 seconds back
    // and leaves 1440 to go; grown 120 puts it 4320 back, so the plant has been ripe for 720
    // seconds.
    const std::uint32_t time = row->growTime * kMinute, begin = world().now() - time * grown / 100;
    return {.id = id, .beginTime = begin, .endTime = begin + time};
  }

  cspkg::CSFlowerShow shown(std::uint32_t id) const {
    const CSResSeed* row = seed(id);
    return row ? cspkg::CSFlowerShow{.id = id, .endTime = world().now() + row->life * kMinute}
               : cspkg::CSFlowerShow{};
  }

  /// Plants and flowers in every stage; a friend has just watered the second.
  void plantEverything(Player& player, Flowers& garden) const {
    const std::uint32_t now = world().now();
    // Replaces the first pots with eight, the last one empty. Those grown 120 are ripe, the others
    // still need time.
    garden.pots = {planted(13011, 5),   planted(13010, 20), planted(13009, 60), planted(13003, 120),
                   planted(13008, 120), planted(13007, 70), planted(13006, 10), {}};
    garden.pots[1].lastWaterTime = now;
    // Each round replaces the whole list, so one help remains, from the last friend in the list.
    // Position 1 is the pot whose lastWaterTime was set just above.
    for (const std::uint32_t uin : world().the<Closeness>().friendsOf(player)) {
      garden.helped = {{.uin = uin, .time = now, .type = cspkg::CS_FLOWER_GARDEN_WATER, .position = 1}};
    }
    // Ripe and fertilised twice, this plant yields 1 + 2 = 3 flowers.
    garden.pots[4].fertilizeCount = 2;
    garden.pots[5].lastWaterTime = garden.pots[5].lastFertilizeTime = now;
    garden.show.clear();
    for (const std::uint32_t id : {13001, 13004, 13009, 13005, 13011, 13002}) {
      garden.show.push_back(shown(id));
    }
    // Places 1 and 3, with 13004 and 13005, have withered a minute ago.
    garden.show[1].endTime = garden.show[3].endTime = now - kMinute;
    // Six flowers were put on show for eight pots; this adds two empty places to keep both lists
    // equally long.
    garden.show.resize(garden.pots.size());
    garden.basket = {{.id = 13001, .num = 3}, {.id = 13006, .num = 1}};
  }

  /// A party's guests see what its host has on show when they come.
  static void showInRoom(Room& room, const Flowers& garden) {
    auto& shown = room.data.show.show;
    shown.clear();
    // Empty places are copied too, so a position means the same in the room as in the garden.
    for (const auto& flower : garden.show) shown.push_back({.id = flower.id, .endTime = flower.endTime});
  }

  static CSFlowerPlanting& clear(Flowers& garden, std::size_t pot) {
    // The friends' marks go with the plant, or the next one in this pot would seem to have been
    // helped already.
    std::erase_if(garden.helped, [pot](const auto& help) { return help.position == pot; });
    return garden.pots[pot] = {};
  }

  static cspkg::CSGardenPlanting potsFor(const Player& player, const Flowers& garden) {
    // The stamina is that of the player who gets the reply, which on a visit isn't the owner of
    // the pots.
    return {.planting = garden.pots, .sp = static_cast<std::uint16_t>(player.stamina)};
  }
  std::uint16_t helpsLeft(Player& player) const {
    const std::uint32_t all = kHelpsADay + world().the<HelpPotions>().moreHelps(player);
    // Taking away at most `all` keeps the unsigned difference from wrapping when more helps were
    // used than are now allowed: 5 - min(5, 6) is 0. With 5 additional helps and 6 used, 4 are
    // left.
    return static_cast<std::uint16_t>(std::min(all - std::min(all, player.of<Flowers>().helps), 0xFFFFu));
  }
  void showTo(Player& visitor, Player& host, cspkg::CSFrdGardenInfo& told) {
    const Flowers& garden = gardenOf(host);
    told.show.show = garden.show;
    told.planting = potsFor(visitor, garden);
    told.helpCount = helpsLeft(visitor);
  }

  // --- the pots ---

  std::uint8_t tend(Player& player, const cspkg::CSDoFlowerReq& asked, CSFrdGardenPkg& reply) {
    Flowers& garden = gardenOf(player);
    const bool harvests = asked.type == cspkg::CS_FLOWER_GARDEN_GET;
    std::uint32_t flowers = 0;
    if (asked.type == cspkg::CS_FLOWER_GARDEN_UPDATE) {
      // Adding a pot looks at neither position nor id, so it comes before the checks of both.
      if (const std::uint8_t error = addPot(player, garden)) return error;
    } else {
      if (asked.position >= garden.pots.size()) return cspkg::CS_GARDEN_ERROR_POSITION;
      CSFlowerPlanting& plant = garden.pots[asked.position];
      if (asked.type == cspkg::CS_FLOWER_GARDEN_PLANT) {
        if (plant.id != 0) return cspkg::CS_GARDEN_ERROR_PLANTED;
        if (!seed(asked.id)) return cspkg::CS_GARDEN_ERROR_NOT_SEED_ID;
        // The seed is taken after every other check, so a refused planting doesn't cost one.
        if (!player.takeFromBag(asked.id, 1)) return cspkg::CS_GARDEN_ERROR_NO_GOODS;
        plant = planted(asked.id, 0);
      } else if (plant.id == 0 || plant.id != asked.id) {
        // The caller names the plant it believes to be there. An empty pot or another plant means
        // its picture is out of date, and nothing is done to the wrong plant.
        return harvests ? cspkg::CS_GARDEN_ERROR_GOTTEN : cspkg::CS_GARDEN_ERROR_DELETED;
      } else if (harvests) {
        if (!GardenRules::isRipe(plant, world().now())) return cspkg::CS_GARDEN_ERROR_NOT_TIME_GET;
        // Counted and gathered before clear(), which resets the very pot that `plant` refers to.
        // One fertilising gives 1 + 1 = 2 flowers.
        flowers = 1 + plant.fertilizeCount;
        gather(garden, plant.id, flowers);
        clear(garden, asked.position);
      } else if (asked.type == cspkg::CS_FLOWER_GARDEN_DELETE) {
        clear(garden, asked.position);
      } else {
        // care() has already changed the plant when the stamina turns out too low. This order
        // relies on a refused request leaving nothing behind, which the garden's test checks with
        // stamina 9 and then 10.
        if (const std::uint8_t error = care(plant, asked.type)) return error;
        if (!player.spendStamina(GardenRules::kStamina)) return cspkg::CS_GARDEN_ERROR_LOW_SP;
      }
    }
    if (harvests) {
      auto& harvest = wire::choose(reply, &Cmd::getPlantAreaRsp).emplace();
      harvest.basket.basket = garden.basket;
      harvest.planting = potsFor(player, garden);
      // The pot is empty by now, so the id comes from the request; it was compared with the
      // plant's above.
      harvest.id = asked.id;
      harvest.num = flowers;
      harvest.sp = harvest.planting.sp;
    } else {
      wire::choose(reply, &Cmd::doPlantAreaRsp) = potsFor(player, garden);
    }
    return kOk;
  }

  /// Waters or fertilises.
  std::uint8_t care(CSFlowerPlanting& plant, std::uint32_t how) const {
    // Shared by tend() and help(), which settle the price themselves: stamina or one of the day's
    // helps. Nothing on the plant changes until all checks for that kind of care have passed.
    const std::uint32_t now = world().now();
    const CSResSeed* row = seed(plant.id);
    if (!row) return cspkg::CS_GARDEN_ERROR_NOT_SEED_ID;
    if (how != cspkg::CS_FLOWER_GARDEN_WATER && how != cspkg::CS_FLOWER_GARDEN_FERTILIZE) {
      return cspkg::CS_GARDEN_ERROR_UNKNOW_TYPE;
    }
    if (GardenRules::isRipe(plant, now)) return cspkg::CS_GARDEN_ERROR_AFTER_HARVEST;
    if (how == cspkg::CS_FLOWER_GARDEN_WATER) {
      if (!GardenRules::isThirsty(plant, *row, now)) return cspkg::CS_GARDEN_ERROR_NOT_WATER_CD;
      // A plant that takes 60 minutes and gains 5 by watering goes from 3600 to 3300 seconds after
      // its beginning. The end never moves before the beginning, however much a watering brings.
      plant.endTime = std::max(plant.endTime - row->waterAcce * kMinute, plant.beginTime);
      plant.lastWaterTime = now;
    } else {
      if (!GardenRules::canGrowMore(plant, *row)) return cspkg::CS_GARDEN_ERROR_MAX_FERILIZE;
      if (!GardenRules::isHungry(plant, *row, now)) return cspkg::CS_GARDEN_ERROR_NOT_FERTILIZE_CD;
      ++plant.fertilizeCount;
      plant.lastFertilizeTime = now;
    }
    return kOk;
  }

  static void gather(Flowers& garden, std::uint32_t id, std::uint32_t count) {
    const auto held = std::ranges::find(garden.basket, id, &cspkg::CSFlowerBasket::id);
    if (held == garden.basket.end()) {
      garden.basket.push_back({.id = id, .num = count});
    } else {
      held->num = clampedSum(held->num, count);
    }
  }

  std::uint8_t addPot(Player& player, Flowers& garden) const {
    if (garden.pots.empty()) return cspkg::CS_GARDEN_ERROR_FAIL;  // that takes a close friend
    // The row's id is the number of the pot to be added: with 3 pots, row 4 gives its level and
    // price. Paying is the last check, so a refusal costs nothing.
    const auto* row = world().row<cspkg::CSResFlowerpot>(static_cast<std::uint32_t>(garden.pots.size() + 1));
    if (!row || garden.pots.size() >= GardenRules::kMostPots) return cspkg::CS_GARDEN_ERROR_UPDATE_FULL;
    if (player.level < row->level) return cspkg::CS_GARDEN_ERROR_LOW_LEVEL;
    if (!player.pay(row->money)) return cspkg::CS_GARDEN_ERROR_LOW_MONEY;
    garden.pots.emplace_back();
    garden.show.emplace_back();
    return kOk;
  }

  // --- the places where flowers are on show ---

  std::uint8_t arrange(Player& player, const cspkg::CSDoFlowerReq& asked, CSFrdGardenPkg& reply) {
    Flowers& garden = gardenOf(player);
    if (asked.position >= garden.show.size()) return cspkg::CS_GARDEN_ERROR_POSITION;
    cspkg::CSFlowerShow& place = garden.show[asked.position];
    if (asked.type == cspkg::CS_FLOWER_GARDEN_PLANT) {
      if (place.id != 0) return cspkg::CS_GARDEN_ERROR_PLANTED;
      const auto held = std::ranges::find(garden.basket, asked.id, &cspkg::CSFlowerBasket::id);
      if (held == garden.basket.end()) return cspkg::CS_GARDEN_ERROR_NO_GOODS;
      if (!seed(asked.id)) return cspkg::CS_GARDEN_ERROR_NOT_SEED_ID;
      // The seed's row is checked before this, so a flower doesn't leave the basket without
      // getting its place. A kind whose count reaches 0 loses its entry, and `held` must not be
      // used after that.
      if (--held->num == 0) garden.basket.erase(held);
      place = shown(asked.id);
    } else if (asked.type == cspkg::CS_FLOWER_GARDEN_DELETE) {
      if (place.id == 0 || place.id != asked.id) return cspkg::CS_GARDEN_ERROR_DELETED;
      // The flower is gone for good; it doesn't return to the basket.
      place = {};
    } else {
      return cspkg::CS_GARDEN_ERROR_UNKNOW_TYPE;
    }
    OpenRooms& rooms = world().the<OpenRooms>();
    // The room holds a copy, so a party that is going on has to be given the new show.
    if (Room* party = rooms.room(rooms.partyOf(player.uin))) showInRoom(*party, garden);
    wire::choose(reply, &Cmd::doShowAreaRsp).emplace().show = garden.show;
    return kOk;
  }

  // --- between friends ---

  std::uint8_t help(Player& player, const cspkg::CSDoFrdFlowerReq& asked, CSFrdGardenPkg& reply) {
    // Closeness is checked before the other player's garden is touched, so a stranger's request
    // can't plant or refill anything there.
    if (!areClose(player, asked.uin)) return cspkg::CS_GARDEN_ERROR_NOT_DEARFRIEND;
    if (helpsLeft(player) == 0) return cspkg::CS_GARDEN_ERROR_NO_HELPCOUNT;
    Player& host = world().player(asked.uin);
    Flowers& garden = gardenOf(host);
    if (asked.position >= garden.pots.size()) return cspkg::CS_GARDEN_ERROR_POSITION;
    if (garden.pots[asked.position].id == 0) return cspkg::CS_GARDEN_ERROR_DELETED;
    if (const std::uint8_t error = care(garden.pots[asked.position], asked.type)) return error;
    // Counted once care() has succeeded; a refused help leaves the day's number as it was. No
    // stamina is taken.
    ++player.of<Flowers>().helps;
    // A later help for the same pot replaces the earlier one, whoever gave it, so the list never
    // outgrows the pots.
    std::erase_if(garden.helped, [&](const auto& help) { return help.position == asked.position; });
    garden.helped.push_back(
        {.uin = player.uin, .time = world().now(), .type = asked.type, .position = asked.position});
    world().the<Closeness>().grow(player, host, 1);
    wire::choose(reply, &Cmd::doFrdFlowerRsp) = potsFor(player, garden);
    return kOk;
  }
};

const Joins<Garden> joins;

}  // namespace

}  // namespace velora::sandbox
