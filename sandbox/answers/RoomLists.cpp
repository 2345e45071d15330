// The room manager: lists of the party server's rooms, and one by its number. The photographs beside a list
// come from the party server, also to who has not signed in there.

#include <algorithm>
#include <set>

#include "app/PartyRules.h"
#include "base/Bits.h"
#include "features/hall/codes.schema.h"
#include "features/hall/rooms.schema.h"
#include "features/turntable/TurntableRules.h"
#include "sandbox/Answers.h"
#include "sandbox/Charm.h"
#include "sandbox/Mixing.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/Profiles.h"

namespace velora::sandbox {

namespace {

using rmpkg::CSRoomPkgBody;
using rmpkg::RoomInfoBrief;
using rmpkg::RoomListUnion;

// Told as both address and host name, for each room and in the server list, so a client looks for
// the party server on its own machine.
constexpr const char* kHost = "127.0.0.1";
constexpr std::uint32_t kEverywhere = 1 << 16;  // the table's first province is the whole country
constexpr std::size_t kPhotos = 3;

// Keeps no state of its own. Each answer reads the rooms from OpenRooms at that moment, and what
// must outlast an answer, the photographs already shown, lies in the world under Shown.
class RoomLists : public Answers {
 public:
  explicit RoomLists(World& world) : Answers(world) {
    on(&CSRoomPkgBody::roomList, &RoomListUnion::roomListReq,
       [this](Player& player, const rmpkg::RoomListReq& asked) {
         tell(player, &RoomListUnion::roomListRep, inOrder(asked), asked.StartSeqNo);
         return true;
       });
    on(&CSRoomPkgBody::roomList, &RoomListUnion::friendRoomListReq,
       [this](Player& player, const rmpkg::CSFriendRoomListReq& asked) {
         const auto& friends = asked.friendUin;
         tell(player, &RoomListUnion::friendRoomListRsp, rooms([&](const Room& room) {
                return isPrivate(room) && std::ranges::find(friends, room.owner()) != friends.end();
              }),
              asked.StartSeqNo);
         return true;
       });
    on(&CSRoomPkgBody::roomList, &RoomListUnion::officialRoomListReq,
       [this](Player& player, const rmpkg::CSOfficialRoomListReq& asked) {
         tell(player, &RoomListUnion::officialRoomListRsp, rooms(std::not_fn(isPrivate)), asked.StartSeqNo);
         return true;
       });
    on(&CSRoomPkgBody::roomQuery, &rmpkg::RoomQueryUnion::roomQueryReq,
       [this](Player& player, const rmpkg::RoomQueryReq& asked) {
         // Brings the rooms up to date before one is looked up, as rooms() does before it makes a
         // list.
         parties().update();
         rmpkg::RoomQueryRep reply;
         if (const Room* room = parties().see(asked.roomId)) {
           // This replaces the whole reply, so the details have to be filled in after it. A number
           // without a room skips the block, and result is not set to 1.
           reply = {.mainRoomInfo = describe(*room), .result = 1};
           reply.detailRoomInfo.desc = room->info().desc;
           auto& members = reply.detailRoomInfo.playerKXList;
           for (const auto& each : room->members()) members.push_back(each.uin);
           // The list goes out at one fixed length: a small party is filled up with empty entries
           // behind its members.
           members.resize(rmpkg::MAX_MEMBER_COUNT);
         }
         lines().tell(player.uin, &CSRoomPkgBody::roomQuery, &rmpkg::RoomQueryUnion::roomQueryRep,
                      std::move(reply));
         return true;
       });
    on(&CSRoomPkgBody::tzoneListReq, [this](Player& player, std::uint32_t) {
      rmpkg::RMSRV_CSPkg reply;
      wire::choose(reply, &CSRoomPkgBody::tzoneListRep)
          .emplace()
          .addrList.push_back({.ip = kHost, .hostName = kHost, .port = partyPort()});
      lines().tell(player.uin, std::move(reply));
      return true;
    });
    // This question arrives on the party server's wire, so its answer goes back through parties()
    // and not through lines().
    on(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::getRandomPlayerReq,
       [this](Player& player, const rtppkg::CSRoomGetRandomPlayerReq& asked) {
         parties().tell(player.uin, &rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::getRandomPlayerRsp,
                        {.players = photos(player, asked)});
         return true;
       });
  }

 private:
  OpenRooms& parties() const { return world().the<OpenRooms>(); }
  Lines<RoomWire>& lines() const { return world().the<Lines<RoomWire>>(); }
  std::uint32_t partyPort() const { return world().the<Lines<PartyWire>>().port; }
  // What is not private counts as official, since the official list is made with the negation of
  // this.
  static bool isPrivate(const Room& room) { return room.info().roomType == rtppkg::ROOM_TYPE_PRIVATE; }

  // --- lists ---

  using List = std::vector<const Room*>;
  // The pointers lead to rooms that OpenRooms owns. Each list is used up within the answer it was
  // made for and must not be kept across an update().
  template <class Which>
  List rooms(Which which) const {
    parties().update();
    List found;
    for (const std::uint32_t id : parties().all()) {
      const Room* room = parties().see(id);
      if (which(*room)) found.push_back(room);
    }
    return found;
  }
  List inOrder(const rmpkg::RoomListReq& asked) const {
    // The whole country has to be excepted here: its number has no city part, and would otherwise
    // be read as all of province 1.
    const bool byCity = asked.orderType == rmpkg::ROOM_LIST_ORDER_BY_CITY && asked.CityId != kEverywhere;
    // The province stands in the upper 16 bits and the city in the lower. 5 << 16 = 327680 asks
    // for all of province 5, and 327681 for its city 1 alone.
    const bool wholeProvince = (asked.CityId & 0xFFFF) == 0;
    List found = rooms([&](const Room& room) {
      const std::uint32_t city = room.info().city;
      return !byCity || (wholeProvince ? city >> 16 == asked.CityId >> 16 : city == asked.CityId);
    });
    const bool byTime = asked.orderType == rmpkg::ROOM_LIST_ORDER_BY_TIME;
    // Highest value first. A list by city is sorted by heat as well, and rooms of equal value keep
    // the order in which all() gave them.
    std::ranges::stable_sort(found, std::greater(), [byTime](const Room* room) {
      return byTime ? room->info().createTime : room->info().hotDegree;
    });
    return found;
  }
  // Sends one batch of `all`, beginning at index `start`, which counts from 0. The total is that
  // of the whole list, so the asker can tell whether to go on.
  template <class Arm>
  void tell(const Player& player, Arm RoomListUnion::*arm, const List& all, std::uint32_t start) const {
    rmpkg::RoomList batch{.curStartSeqNo = start, .allRoomsTotal = static_cast<std::uint32_t>(all.size())};
    // A start at or behind the end runs no round and gives an empty batch, not an error.
    for (std::size_t i = start; i < all.size() && batch.roomList.size() < rmpkg::MAX_PAGE_ROOMS_NUMBER; ++i) {
      batch.roomList.push_back(describe(*all[i]));
    }
    const auto count = static_cast<std::uint32_t>(batch.roomList.size());
    // The end is the index of the last room sent, not one past it: 29 rooms from 50 on end at 78.
    // An empty batch ends where it starts, which keeps the unsigned number from wrapping below
    // zero.
    batch.curEndSeqNo = start + (count > 0 ? count - 1 : 0);
    // The general list is the batch itself, while the friends' and official answers wrap it in a
    // field. The choice is made when compiling, because the other branch would not fit the arm's
    // type.
    if constexpr (std::is_same_v<typename Arm::Value, rmpkg::RoomList>) {
      lines().tell(player.uin, &CSRoomPkgBody::roomList, arm, std::move(batch));
    } else {
      lines().tell(player.uin, &CSRoomPkgBody::roomList, arm, {.roomList = std::move(batch)});
    }
  }

  RoomInfoBrief describe(const Room& room) const {
    // Lists and the query by number share this, so a room looks the same in both. Of the password
    // it tells just whether there is one.
    const rtppkg::CSRoomInfo& info = room.info();
    return {.roomId = info.id,
            .createTime = info.createTime,
            .roomType = info.roomType,
            .curMemberCount = static_cast<std::uint32_t>(room.members().size()),
            .totalMemberCount = info.maxMemberCount,
            .Port = partyPort(),
            .creatorPhotoUrl = info.masterHeadUrl,
            .creatorName = info.masterName,
            .IP = kHost,
            .name = info.name,
            .isSetPasswd = !info.password.empty(),
            .requireClubLv = info.requireClubLv,
            .requireCharmLv = info.requireCharmLv,
            .uinCreator = room.owner(),
            .hostName = kHost,
            .goodsInfo = goodsOf(room),
            .CityId = info.city,
            .vipLevel = info.vipLevel,
            .partyType = info.partyType,
            .themePartyID = info.themePartyID};
  }
  /// The host's best drinks, and the games that stand in the room.
  rmpkg::CSGoodsInfo goodsOf(const Room& room) const {
    rmpkg::CSGoodsInfo goods;
    // Has to come before the loop, which writes into wineList and wineLvList by index and takes
    // the size of the first as its bound.
    wire::makeReady(goods);
    cspkg::CSMixingGlass glass;
    cspkg::CSWineCabinet cabinet;
    world().the<Mixing>().tellCellar(world().player(room.owner()), glass, cabinet);
    // The higher level goes first, and among equals the higher id: level 3 id 7, level 3 id 5,
    // then level 2 id 9. With fewer wines than places, the remaining places stay as they were
    // made.
    std::ranges::stable_sort(cabinet.wineList, std::greater(),
                             [](const cspkg::CSWine& wine) { return std::pair(wine.level, wine.id); });
    for (std::size_t i = 0; i < std::min(goods.wineList.size(), cabinet.wineList.size()); ++i) {
      goods.wineList[i] = cabinet.wineList[i].id;
      goods.wineLvList[i] = cabinet.wineList[i].level;
    }
    // Each kind has one bit, so a second table of the same kind changes nothing.
    for (const auto& piece : room.data.decorationList.items) {
      const int id = static_cast<int>(piece.id);
      if (TurntableRules::isOne(piece.id)) setBit(goods.Flag, rmpkg::FLAG_LOTTERY);
      if (PartyRules::isDiceTable(id)) setBit(goods.Flag, rmpkg::FLAG_DICE);
      if (PartyRules::isPoet(id)) setBit(goods.Flag, rmpkg::FLAG_QUESTION);
    }
    return goods;
  }

  // --- photographs ---

  /// Who has been shown last, by the player who saw them.
  struct Shown {
    static constexpr const char* kName = "photos shown";
    static constexpr bool kUnwritten = true;
    std::map<std::uint32_t, std::vector<std::uint32_t>> to;
  };

  /// People at parties: first those of the player's city, then of the province; as long as there are others,
  /// nobody twice. Those to whose party the player can't go come last.
  std::vector<rtppkg::CSRoomGetRandomPlayerItem> photos(Player& player,
                                                        const rtppkg::CSRoomGetRandomPlayerReq& asked) const {
    std::vector<rtppkg::CSRoomGetRandomPlayerItem> found;
    // Rooms the player would be refused in, and the one they are in already. Their people are not
    // dropped, just sorted behind the others.
    std::set<std::uint32_t> closed;
    // Nobody is to be recognised at a masquerade.
    for (const Room* room : rooms([](const Room& each) { return each.info().themePartyID == 0; })) {
      // The room's own password is passed in, so being locked does not by itself make a party
      // closed.
      const bool mayCome = parties().whyNot(player, *room, room->info().password) == 0;
      if (!mayCome || room->id() == parties().whereIs(player.uin)) closed.insert(room->id());
      for (const auto& each : room->members()) {
        const std::uint32_t uin = each.uin.low();
        Player& who = world().player(uin);
        const auto card = world().the<ProfileBook>().profileOf(who);
        const std::string photo = ProfileBook::photoOf(card);
        if (uin == player.uin || photo.empty()) continue;
        // The city is packed as in the room lists, province above 16 bits, so that the sorting
        // below can split it again.
        found.push_back({.uin = uin,
                         .roomId = room->id(),
                         .cityId = card.cityLocation.province << 16 | card.cityLocation.city,
                         .name = each.name,
                         .imageUrl = photo});
      }
    }
    // A reference into the world's state, empty for a player who asks for the first time. Clearing
    // and appending below change what the next question finds.
    auto& shown = world().of<Shown>().to[player.uin];
    const auto isNew = [&shown](const auto& item) {
      return std::ranges::find(shown, item.uin) == shown.end();
    };
    const auto others = std::ranges::count_if(
        found, [&](const auto& item) { return isNew(item) && !closed.contains(item.roomId); });
    // With fewer than three unseen people at open parties the memory starts anew. Of seven such
    // people two batches show six; one is left, so the third batch forgets and may repeat. This
    // must come before the sorting, since isNew reads the same list.
    if (others < std::ptrdiff_t{kPhotos}) shown.clear();
    std::ranges::stable_sort(found, std::greater(), [&](const auto& item) {
      const bool isNear = item.cityId >> 16 == asked.province;
      // Compared from left to right, true before false: an open party outweighs being new, and
      // being new outweighs being near. Someone new from afar thus comes before a neighbour
      // already shown.
      return std::tuple(!closed.contains(item.roomId), isNew(item),
                        isNear && (item.cityId & 0xFFFF) == asked.city, isNear);
    });
    // The smaller size is taken because resize would otherwise add blank people when fewer than
    // three were found.
    found.resize(std::min(found.size(), kPhotos));
    for (const auto& item : found) shown.push_back(item.uin);
    return found;
  }
};

const Joins<RoomLists> joins;

}  // namespace

}  // namespace velora::sandbox
