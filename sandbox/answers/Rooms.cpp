// The private rooms: what they cost, who stays in them, what a heart brings and who wins at dice.
//
// Parties come by themselves. Whenever a game reads all that its player owns, as it does after unlocking a
// room, one sits down in each that is free, for as long as its row in roomGuestAttr tells. Nobody can furnish
// a room: a save has to bring back what is in it.

#include <algorithm>

#include "club/PrivateRoom.h"
#include "features/friends/visit.schema.h"
#include "features/rooms/RoomRules.h"
#include "features/rooms/codes.schema.h"
#include "features/rooms/private-rooms.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/Members.h"
#include "sandbox/People.h"
#include "shell/GameUtil.h"

namespace velora::sandbox {

namespace {

using cspkg::CSGuest;
using cspkg::CSPkgBody;
using cspkg::CSRoom;
using cspkg::CSRoomSystemUnion;

// What one player's private rooms need between questions. A room's number is its position in the
// list plus one, so rooms are added at the end and never taken out.
struct PrivateRooms {
  static constexpr const char* kName = "private rooms";
  cspkg::CSRoomInfomation all;
  std::vector<cspkg::CSRoomSystemBeginDiceRsp> duels;  // under way, with the dice that were thrown
  std::uint32_t drawn = 0;                             // how often chance has decided
  // A stored state that lacks one of these fields loads with the default instead of failing.
  // Because `drawn` is stored too, the series of chances goes on where it stopped.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(PrivateRooms, all, duels, drawn)
};

// Each question runs through answer(), which calls one of the methods below and sends its code. A
// stay begins in seat() and ends in leave(); a duel begins in beginDice() and ends in endDice(),
// or with the stay.
class Rooms : public Answers {
 public:
  explicit Rooms(World& world) : Answers(world) {
    answer(&CSRoomSystemUnion::unlockRoomReq, &CSRoomSystemUnion::unlockRoomRsp, &Rooms::unlock);
    answer(&CSRoomSystemUnion::decorateReq, &CSRoomSystemUnion::decorateRsp, &Rooms::furnish);
    answer(&CSRoomSystemUnion::refreshGuestReq, &CSRoomSystemUnion::refreshGuestRsp, &Rooms::refresh);
    answer(&CSRoomSystemUnion::clickRedHeartReq, &CSRoomSystemUnion::clickRedHeartRsp, &Rooms::collectHeart);
    answer(&CSRoomSystemUnion::updateCurGuestReq, &CSRoomSystemUnion::updateCurGuestRsp, &Rooms::endStay);
    answer(&CSRoomSystemUnion::beginDiceReq, &CSRoomSystemUnion::beginDiceRsp, &Rooms::beginDice);
    answer(&CSRoomSystemUnion::diceResultReq, &CSRoomSystemUnion::diceResultRsp, &Rooms::endDice);
  }

  void begin(Player& player) override {
    PrivateRooms& rooms = player.of<PrivateRooms>();
    const auto styles = world().rows<cspkg::CSResRoomStyle>();
    // Neighbours get as many rooms as their level and expansion allow. The first room out of reach
    // ends the loop, since rooms are opened in order without gaps.
    for (int room = 0; isNeighbour(player.uin) && room < PrivateRoom::kMost; ++room) {
      const PrivateRoom& next = PrivateRoom::at(room);
      if (player.level < PrivateRoom::kClubLevel ||
          player.expansion < static_cast<std::uint32_t>(next.expansion))
        break;
      // Spreads the styles over neighbours and rooms. With five styles, 88888 % 5 = 3 gives the
      // first room index 3, the second 4 and the third 0.
      open(rooms, styles[(player.uin + room) % styles.size()].id);
    }
    if (roleOf(player.uin) != Role::Everything) return;
    const struct {
      std::uint32_t style, exp, stars;
    } held[] = {{PrivateRoom::kFirstStyle, 400, 1}, {36002, 2000, 3}, {36004, 50000, 5}};
    for (const auto& each : held) {
      CSRoom& room = open(rooms, each.style);
      room.exp = each.exp;
      // Level and experience are kept together: whoever sets exp has to set the level from it.
      room.level = levelOf(each.exp);
      // stayTime counts minutes, so these parties stay for more than an hour.
      seat(player, room, [&](const auto& row) { return row.level == each.stars && row.stayTime > 60; });
    }
    // Emptied first, so that each style is in the list once, whatever it held before.
    rooms.all.skinList.skinIdList.clear();
    for (const auto& style : styles) rooms.all.skinList.skinIdList.push_back(style.id);
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    PrivateRooms& rooms = player.of<PrivateRooms>();
    for (CSRoom& room : rooms.all.roomList.roomList) {
      // A party whose time is not over stays, with its heart and its dice as they were.
      if (leftStay(room) > 0) continue;
      // seat() would replace the party by itself but leave its duel behind, so the room is cleared
      // first.
      leave(rooms, room);
      seat(player, room, [](const auto&) { return true; });
    }
    rooms.all.orderList.unlockCount = 2;
    // Copied at the end, so that the answer already holds the parties seated above.
    club.room = rooms.all;
  }

  /// A visitor sees the rooms, but nobody in them.
  void showClub(Player& host, Player&, cspkg::CSFriendListOneFriendDetailInfo& club) override {
    club.room.roomList = host.of<PrivateRooms>().all.roomList;
    // Changes the copy in the answer; the host's own parties stay seated.
    for (CSRoom& room : club.room.roomList.roomList) room.curGuest = {};
  }

  void comfort(Player& player, GameUser::ComfortParts& parts) override {
    const auto& all = player.of<PrivateRooms>().all;
    for (const std::uint32_t id : all.skinList.skinIdList) {
      if (const auto* row = world().row<cspkg::CSResRoomStyle>(id)) {
        parts.rooms += static_cast<int>(row->addComfort);
      }
    }
    for (const CSRoom& room : all.roomList.roomList) {
      // Levels count from 1 and rows from 0, which is why a level must never be 0; open() and
      // levelOf() see to that. The value is in ten-thousandths: 500 adds 0.05.
      parts.roomFactor += world().tables().roomAttr.at(room.level - 1).addComfort / 10000.0;
    }
  }

 private:
  /// `call(player, asked, answer)` returns the code that the answer begins with.
  template <class Request, class Answer>
  void answer(Request CSRoomSystemUnion::*request, Answer CSRoomSystemUnion::*answer,
              std::uint32_t (Rooms::*call)(Player&, const typename Request::Value&,
                                           typename Answer::Value&)) {
    // Joins a question to its method. The money fields are filled in after the call, for answers
    // that have them, so they show what was just paid or earned, and are right after a refusal
    // too.
    on(&CSPkgBody::roomSys, request, answer,
       [=, this](Player& player, const typename Request::Value& asked, typename Answer::Value& reply) {
         reply.result = (this->*call)(player, asked, reply);
         if constexpr (requires { reply.curMoney; }) reply.curMoney = player.money;
         if constexpr (requires { reply.curZB; }) reply.curZB = wire::UInt64(std::uint64_t{player.gold});
         return reply.result == cspkg::CS_ROOM_SYS_ERROR_OK;
       });
  }

  // Null for a free room, whose guest has no row. The callers take that to mean that nobody is
  // there.
  const cspkg::CSResRoomGuestAttr* rowOf(const CSGuest& guest) const {
    return world().row<cspkg::CSResRoomGuestAttr>(guest.id);
  }
  static CSRoom* roomOf(PrivateRooms& rooms, std::uint32_t id) {
    auto& all = rooms.all.roomList.roomList;
    // Null for 0 and for numbers beyond the last room. The pointer leads into the list and is lost
    // when another room is added.
    return id >= 1 && id <= all.size() ? &all[id - 1] : nullptr;
  }

  // --- rooms ---

  CSRoom& open(PrivateRooms& rooms, std::uint32_t style) {
    // `style` must be in the table, as its row is read without a check. The returned reference
    // holds until the next call, which may move the list; begin() finishes each room before it
    // opens another.
    auto& all = rooms.all.roomList.roomList;
    CSRoom& room = all.emplace_back();
    room.id = static_cast<std::uint32_t>(all.size());
    room.level = 1;
    room.curSkinId = style;
    for (const auto& piece : world().row<cspkg::CSResRoomStyle>(style)->decorations) {
      // An id of 0 marks an empty place in the style's list of pieces.
      if (piece.id == 0) continue;
      room.list.items.push_back(
          {.id = piece.id, .xpos = piece.xPos, .ypos = piece.ypos, .direction = piece.direction});
    }
    return room;
  }

  std::uint32_t unlock(Player& player, const cspkg::CSRoomSystemUnlockReq& asked,
                       cspkg::CSRoomSystemUnlockRsp& reply) {
    PrivateRooms& rooms = player.of<PrivateRooms>();
    // Both the number of rooms held and the index of the next one. With two rooms, asking for 1 or
    // 2 is too late, 3 goes on to the checks below, and 4 skips one and is refused.
    const std::uint32_t next = static_cast<std::uint32_t>(rooms.all.roomList.roomList.size());
    reply.roomId = asked.roomId;
    if (asked.roomId >= 1 && asked.roomId <= next) return cspkg::CS_ROOM_SYS_ERROR_HAS_BEEN_UNLOCKED;
    if (asked.roomId != next + 1 || next >= PrivateRoom::kMost)
      return cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID;
    const PrivateRoom& room = PrivateRoom::at(static_cast<int>(next));
    if (player.level < PrivateRoom::kClubLevel) return cspkg::CS_ROOM_SYS_ERROR_LOW_CLUB_LEVEL;
    if (player.expansion < static_cast<std::uint32_t>(room.expansion))
      return cspkg::CS_ROOM_SYS_ERROR_LOW_EXPANSION_LV;
    // Paying comes last of the checks, so that no other refusal costs money.
    if (!player.pay(room.price)) return cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY;
    open(rooms, PrivateRoom::kFirstStyle);
    if (next == 0) {
      rooms.all.skinList.skinIdList = {PrivateRoom::kFirstStyle};
      // Starts the clock of the guest list: the first one can be had when kListTime has passed
      // since the first room was opened.
      rooms.all.lastRefreshTime = world().now();
    }
    return cspkg::CS_ROOM_SYS_ERROR_OK;
  }

  std::uint32_t furnish(Player& player, const cspkg::CSRoomSystemDecorateReq& asked,
                        cspkg::CSRoomSystemDecorateRsp& reply) {
    const auto& all = player.of<PrivateRooms>().all;
    reply.skinList = all.skinList;
    // Rooms have to come in the same order, but the pieces of a room may come in any. Nothing is
    // stored either way: a matching save is confirmed, another refused.
    const auto isSame = [](const CSRoom& wanted, const CSRoom& held) {
      return wanted.id == held.id && wanted.curSkinId == held.curSkinId &&
             std::ranges::is_permutation(
                 wanted.list.items, held.list.items, [](const auto& a, const auto& b) {
                   return a.id == b.id && a.xpos == b.xpos && a.ypos == b.ypos && a.direction == b.direction;
                 });
    };
    return std::ranges::equal(asked.list.roomList, all.roomList.roomList, isSame)
               ? cspkg::CS_ROOM_SYS_ERROR_OK
               : cspkg::CS_ROOM_SYS_ERROR_INVALID_FURNITURE_ID;
  }

  /// The last level whose experience is reached.
  std::uint32_t levelOf(std::uint32_t exp) const {
    const auto levels = world().rows<cspkg::CSResRoomAttr>();
    // Finds the first level that asks for more than `exp`; its index is the number of the level
    // before it. With thresholds 0, 100 and 500, an exp of 100 stops at index 2, which is level 2.
    // The rows have to be sorted by exp.
    const auto above = std::ranges::upper_bound(levels, exp, {}, &cspkg::CSResRoomAttr::exp);
    return std::max(1u, static_cast<std::uint32_t>(above - levels.begin()));
  }

  // --- guests ---

  /// Another number each time, the same in the same world.
  std::mt19937_64 chance(const Player& player, PrivateRooms& rooms) const {
    // The count is raised with each call, so two calls in a row never start from the same numbers.
    return chanceOf(world(), "private rooms", {player.uin, ++rooms.drawn});
  }
  template <class All>
  static auto oneOf(const All& all, std::mt19937_64& chance) {
    // `all` must not be empty, as the remainder is taken by its size.
    return all[chance() % all.size()];
  }

  /// A party of one of the rows that `allowed` lets through.
  template <class Allowed>
  CSGuest draw(Player& player, Allowed allowed) {
    std::mt19937_64 chance = Rooms::chance(player, player.of<PrivateRooms>());
    std::vector<const cspkg::CSResRoomGuestAttr*> rows;
    for (const auto& row : world().rows<cspkg::CSResRoomGuestAttr>()) {
      // `allowed` has to let at least one row through, because oneOf() needs something to choose
      // from.
      if (allowed(row)) rows.push_back(&row);
    }
    const auto& row = *oneOf(rows, chance);
    CSGuest party{.id = row.id};
    // Has to come before two() copies into the party's lists, which need their places by then.
    wire::makeReady(party);
    std::vector<std::uint32_t> outfits, neighbours, stars;
    for (const auto& outfit : world().rows<cspkg::CSResAvatar>()) {
      if (!outfit.isShow) outfits.push_back(outfit.id);
    }
    for (const Person& person : people()) {
      if (isNeighbour(person.uin)) neighbours.push_back(person.uin);
    }
    for (const auto& star : world().rows<cspkg::CSResStarGuestAttr>()) stars.push_back(star.id);
    // Takes two different entries. The list is passed by value, so that shuffling leaves the
    // caller's alone, and it must hold at least two.
    const auto two = [&](std::vector<std::uint32_t> all, auto& into) {
      std::ranges::shuffle(all, chance);
      std::copy_n(all.begin(), 2, into.begin());
    };
    two(outfits, party.avatarId);
    // Parties of level 3 and 4 are neighbours by number. Their own outfits replace the two drawn
    // above, in the same order as the numbers, so that each wears what belongs to them.
    if (row.level == 3 || row.level == 4) {
      two(neighbours, party.uin);
      std::ranges::transform(party.uin, party.avatarId.begin(),
                             [](std::uint32_t uin) { return findPerson(uin)->outfit; });
    }
    // Stars are named in addition; the outfits drawn by chance stay.
    if (row.level == 5) two(stars, party.famousId);
    return party;
  }

  template <class Allowed>
  void seat(Player& player, CSRoom& room, Allowed allowed) {
    room.curGuest = draw(player, allowed);
    // The stay is measured from here. It does not touch an earlier party's duel, so a room in use
    // goes through leave() first.
    room.curGuest.enterTime = world().now();
  }

  static void leave(PrivateRooms& rooms, CSRoom& room) {
    room.curGuest = {};
    // The dice belong to the party that threw them; left here, they would be found under the same
    // room number for the next one.
    std::erase_if(rooms.duels, [&](const auto& duel) { return duel.roomId == room.id; });
  }

  /// Seconds that the party stays on; 0 for a free room.
  std::uint32_t leftStay(const CSRoom& room) const {
    const auto* row = rowOf(room.curGuest);
    // stayTime is in minutes: entering at 1000 for 30 minutes ends at 2800, so at 2000 there are
    // 800 seconds left. The numbers are unsigned, hence the comparison before the subtraction.
    const std::uint32_t end = row ? room.curGuest.enterTime + row->stayTime * 60 : 0;
    return end > world().now() ? end - world().now() : 0;
  }

  std::uint32_t endStay(Player& player, const cspkg::CSRoomSystemUpdateCurGuestReq& asked,
                        cspkg::CSRoomSystemUpdateCurGuestRsp& reply) {
    PrivateRooms& rooms = player.of<PrivateRooms>();
    CSRoom* room = roomOf(rooms, asked.roomId);
    if (!room) return cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID;
    reply.roomId = asked.roomId;
    reply.leftStayTime = leftStay(*room);
    // A question asked too early is no error: it is told the time that remains, and the party
    // stays seated.
    if (reply.leftStayTime == 0) leave(rooms, *room);
    return cspkg::CS_ROOM_SYS_ERROR_OK;
  }

  /// Only the list that changes by itself: nobody pays for another one.
  std::uint32_t refresh(Player& player, const cspkg::CSRoomSystemRefreshGuestReq& asked,
                        cspkg::CSRoomSystemRefreshGuestRsp& reply) {
    auto& all = player.of<PrivateRooms>().all;
    reply.type = asked.type;
    // Set before the checks, so that a refusal also shows the list as it stands.
    reply.guestList = all.guestList;
    if (asked.type != cspkg::CS_RFRESH_TYPE_ON_TIME) return cspkg::CS_ROOM_SYS_ERROR_INVALID_REFRESH_TYPE;
    const std::size_t offered = RoomRules::offered(world().the<Members>().levelOf(player));
    auto& guests = all.guestList.guestList;
    if (all.lastRefreshTime + RoomRules::kListTime <= world().now()) {
      all.lastRefreshTime = world().now();
      // Without this the loop below would find the places taken and draw nobody new.
      guests.clear();
    } else if (guests.size() != 2 || offered == 2) {  // else the third place has just opened
      // Before its time a list changes in one case: two are in it and three are offered. Then the
      // loop below adds the third, the first two stay, and the time of the next full change is not
      // moved.
      return cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE;
    }
    while (guests.size() < offered) guests.push_back(draw(player, [](const auto&) { return true; }));
    reply.guestList = all.guestList;
    return cspkg::CS_ROOM_SYS_ERROR_OK;
  }

  std::uint32_t collectHeart(Player& player, const cspkg::CSRoomSystemClickRedHeartReq& asked,
                             cspkg::CSRoomSystemClickRedHeartRsp& reply) {
    CSRoom* room = roomOf(player.of<PrivateRooms>(), asked.roomId);
    if (!room) return cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID;
    const auto* row = rowOf(room->curGuest);
    if (!row) return cspkg::CS_ROOM_SYS_ERROR_NO_GUEST;
    if (room->curGuest.isClickRedHeart) return cspkg::CS_ROOM_SYS_ERROR_GUEST_IS_CLICKED;
    // The mark is part of the guest, so it goes when the party does, and each stay brings one
    // heart.
    room->curGuest.isClickRedHeart = 1;
    // Reckoned with the level before this heart's experience: 100 at level 2 brings 200, even if
    // the heart lifts the room to level 3. The higher level counts from the next heart on.
    reply.addMoney = row->addMoney * room->level;
    reply.addExp = row->addExp;
    player.earn(reply.addMoney);
    room->exp += row->addExp;
    room->level = levelOf(room->exp);
    reply.roomId = asked.roomId;
    reply.curExp = room->exp;
    reply.level = room->level;
    return cspkg::CS_ROOM_SYS_ERROR_OK;
  }

  // --- dice ---

  std::uint32_t beginDice(Player& player, const cspkg::CSRoomSystemBeginDiceReq& asked,
                          cspkg::CSRoomSystemBeginDiceRsp& reply) {
    PrivateRooms& rooms = player.of<PrivateRooms>();
    CSRoom* room = roomOf(rooms, asked.roomId);
    if (!room) return cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID;
    CSGuest& guest = room->curGuest;
    const auto* row = rowOf(guest);
    if (!row) return cspkg::CS_ROOM_SYS_ERROR_NO_GUEST;
    // A new party has no earlier time and passes. Within kDiceTime of a throw, the code tells
    // whether that duel is still open or is over and the party just won't play yet.
    if (guest.beginDiceTime + RoomRules::kDiceTime > world().now()) {
      return guest.IsBeginDice ? cspkg::CS_ROOM_SYS_ERROR_IN_DICE
                               : cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE;
    }
    // The stake has to be there but is not taken; endDice() settles it.
    if (!player.has(RoomRules::stake(row->level))) return cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY;
    guest.IsBeginDice = 1;
    guest.beginDiceTime = world().now();
    std::mt19937_64 chance = Rooms::chance(player, rooms);
    reply.roomId = asked.roomId;
    // Gives the hands their dice; the loop below fills only those that exist.
    wire::makeReady(reply);
    for (auto* hand : {&reply.myDice, &reply.opponentDice}) {
      for (std::uint32_t& die : *hand) die = throwDie(chance);
    }
    // A duel that was never finished may still be here once kDiceTime is over. It gives way, so
    // that a room has one at most.
    std::erase_if(rooms.duels, [&](const auto& duel) { return duel.roomId == asked.roomId; });
    // The answer itself is kept, so that endDice() goes on from the dice the player was shown.
    rooms.duels.push_back(reply);
    return cspkg::CS_ROOM_SYS_ERROR_OK;
  }

  std::uint32_t endDice(Player& player, const cspkg::CSRoomSystemDiceResultReq& asked,
                        cspkg::CSRoomSystemDiceResultRsp& reply) {
    PrivateRooms& rooms = player.of<PrivateRooms>();
    CSRoom* room = roomOf(rooms, asked.roomId);
    if (!room) return cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID;
    const auto* row = rowOf(room->curGuest);
    if (!row) return cspkg::CS_ROOM_SYS_ERROR_NO_GUEST;
    const auto duel = std::ranges::find(rooms.duels, asked.roomId, &cspkg::CSRoomSystemBeginDiceRsp::roomId);
    if (duel == rooms.duels.end() || !room->curGuest.IsBeginDice) return cspkg::CS_ROOM_SYS_ERROR_NOT_IN_DICE;
    std::mt19937_64 chance = Rooms::chance(player, rooms);
    for (std::size_t i = 0; i < duel->myDice.size() && i < asked.diceNum.size(); ++i) {
      // Marked dice are thrown once more, matched by position. The guests keep theirs.
      if (asked.diceNum[i]) duel->myDice[i] = throwDie(chance);
    }
    const auto rank = [](const auto& dice) { return GameUtil::getDiceResult(dice); };
    const int mine = rank(duel->myDice), guests = rank(duel->opponentDice);
    if (mine > guests) player.earn(RoomRules::stake(row->level));
    // Money may have been spent since the duel began, so the loser pays what is there at most:
    // with 300 left and a stake of 500, 300.
    if (mine < guests) player.pay(std::min(player.money, RoomRules::stake(row->level)));
    reply.diceResult = mine == guests ? Draw : mine > guests ? Won : Lost;
    reply.myDice = duel->myDice;
    reply.opponentDice = duel->opponentDice;
    reply.roomId = asked.roomId;
    // `duel` points into the list, so the dice are copied into the answer before this.
    rooms.duels.erase(duel);
    // beginDiceTime stays, so that the wait for the next duel runs from the start of this one.
    room->curGuest.IsBeginDice = 0;
    return cspkg::CS_ROOM_SYS_ERROR_OK;
  }

  // The answer carries these as numbers, so their order matters: 0 for a draw, 1 for won, 2 for
  // lost.
  enum Outcome { Draw, Won, Lost };
  static std::uint32_t throwDie(std::mt19937_64& chance) {
    // The remainder is 0 to 5, so a die shows 1 to 6.
    return 1 + static_cast<std::uint32_t>(chance() % 6);
  }
};

const Joins<Rooms> joins;

}  // namespace

}  // namespace velora::sandbox
