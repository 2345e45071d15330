#pragma once

// The rooms of the party server, and who is in them.
//
// A room is one state, whoever looks at it: the record that builds it in a game. Each accepted request
// changes it and goes to all members in one order; who comes later gets the state, then every later event.
// Rooms are not written. What has to outlast the servers (whose party it is, since when, its heat) is.
//
// What is asked in a room is answered by features, in files of their own in sandbox/answers/:
//
//   on(&CSTcpPkgBody::player, &CSPlayerUnion::praiseReq,
//      [this](Room& room, CSPlayer& who, const CSPlayerPraiseReq&) {
//        auto& rooms = this->world().the<OpenRooms>();
//        rooms.tellAll(room, &CSBroadcastEventUnion::praiseEvent, {.praise = ++room.info().praise});
//        return true;
//      });
//
// Answers.h names what features hear of rooms: roomOpened, roomEntered, roomLeft, roomSecond. What a game in
// a room needs to remember is a state of that room, declared like others, with kUnwritten.

#include <map>
#include <memory>
#include <optional>

#include "club/TileGrid.h"
#include "features/party/codes.schema.h"
#include "features/party/events.schema.h"
#include "features/party/room.schema.h"
#include "sandbox/Lines.h"

namespace velora::sandbox {

struct Room {
  rtppkg::CSRoomData data;
  std::shared_ptr<const TileGrid> tiles;  // what the furniture leaves free
  States states;
  std::map<std::uint32_t, std::int64_t> walksSince;  // in ms of the world, by account
  std::vector<std::uint32_t> banned, praisedBy;      // banned: thrown out by the host
  std::map<std::uint32_t, std::uint32_t> brought;    // to the heat bar since it was full, by account
  /// Paper money that the host has got of what others spent.
  struct Takings {
    std::uint32_t treats = 0, games = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Takings, treats, games)
  } takings;
  std::uint32_t second = 0;  // the last that features had

  rtppkg::CSRoomInfo& info() { return data.roomInfo; }
  const rtppkg::CSRoomInfo& info() const { return data.roomInfo; }
  std::uint32_t id() const { return data.roomInfo.id; }
  std::uint32_t owner() const { return data.roomInfo.creatorUin.low(); }
  std::vector<rtppkg::CSPlayer>& members() { return data.memberList.player; }
  const std::vector<rtppkg::CSPlayer>& members() const { return data.memberList.player; }
  rtppkg::CSPlayer* member(std::uint32_t uin);
  bool isFull() const { return members().size() >= data.roomInfo.maxMemberCount; }

  /// Where somebody is, or arrives.
  static RoomTile tileOf(const rtppkg::CSPlayer& who);
  /// Whether somebody else than these stands there, or is on the way there.
  bool isTaken(RoomTile tile, std::initializer_list<std::uint32_t> but = {}) const;
  /// Whether the furniture leaves it free, and a way to it from the door.
  bool canBeReached(RoomTile tile) const;
};

class OpenRooms {
 public:
  static constexpr std::uint32_t kOfficialRoom = 1;
  static constexpr std::uint32_t kSilence = 15;  // s without a heartbeat that end a stay

  OpenRooms() = default;
  explicit OpenRooms(World& world) : world_(&world) {}
  virtual ~OpenRooms() = default;

  // --- who is where ---

  std::vector<std::uint32_t> all();
  /// To be changed in this step; none when there is no such room.
  Room* room(std::uint32_t id);
  /// Only to look at.
  const Room* see(std::uint32_t id);
  /// Where a player is; 0 for nowhere.
  std::uint32_t whereIs(std::uint32_t uin);
  Room* roomOf(std::uint32_t uin) { return room(whereIs(uin)); }
  /// Whether a player is there, and not only the world's people.
  bool isPlayed(const Room& room);
  /// The party that a player gives; 0 for none.
  std::uint32_t partyOf(std::uint32_t uin);

  // --- which parties there are ---

  /// Ends those whose hour is over, and lets others begin. To be asked before any of the above.
  virtual void update() {}
  /// Opens one that begins at `info.createTime`; it costs nothing here. The number is given to it.
  virtual Room* openParty(const rtppkg::CSRoomInfo& /*info*/, Player& /*host*/) { return nullptr; }

  // --- coming and going ---

  /// The player as others see them. `outfit` is worn if it is theirs.
  rtppkg::CSPlayer figureOf(Player& player, std::uint32_t outfit = 0);
  /// 0, or why a room does not take a player, wherever they are now: ERROR_ROOM_.
  std::uint32_t whyNot(Player& player, const Room& to, const std::string& password);
  /// 0, or why a player can't come in, who must be nowhere else.
  std::uint32_t obstacle(Player& player, const Room& to, const std::string& password);
  /// Puts somebody in who is nowhere else, at or beside the door, and tells the others. The newcomer's game gets
  /// the room by `enterRoomRsp`, unless `answer` tells it in another way.
  void enter(Room& room, rtppkg::CSPlayer who, const std::function<void()>& answer = {});
  /// Tells all members, the leaver included, and takes them out.
  void leave(std::uint32_t uin, std::uint32_t type = rtppkg::LEAVE_TYPE_ACTIVE);
  /// The room as it is now, for somebody who comes.
  rtppkg::CSRoomData snapshot(const Room& room);

  // --- what everybody sees ---

  /// Announces an event to all members.
  template <class Event>
  void tellAll(const Room& room, Event rtppkg::CSBroadcastEventUnion::*event,
               std::type_identity_t<typename Event::Value> value) {
    rtppkg::CSTcpPkg package;
    wire::choose(wire::choose(package, &rtppkg::CSTcpPkgBody::broadcastEvent).emplace(), event) =
        std::move(value);
    tellAll(room, std::move(package));
  }
  /// The same for what is no event.
  template <class Feature, class Cmd, class Member>
  void tellAll(const Room& room, wire::Arm<Feature> rtppkg::CSTcpPkgBody::*feature, Member Cmd::*member,
               std::type_identity_t<typename Member::Value> value) {
    rtppkg::CSTcpPkg package;
    wire::choose(wire::choose(package, feature).emplace(), member) = std::move(value);
    tellAll(room, std::move(package));
  }
  void tellAll(const Room& room, rtppkg::CSTcpPkg package);
  /// To one player, wherever.
  template <class Feature, class Cmd, class Member>
  void tell(std::uint32_t uin, wire::Arm<Feature> rtppkg::CSTcpPkgBody::*feature, Member Cmd::*member,
            std::type_identity_t<typename Member::Value> value) {
    lines().tell(uin, feature, member, std::move(value));
  }
  Lines<PartyWire>& lines() { return world_->the<Lines<PartyWire>>(); }

  /// Somebody sets off, as the room sees it. False for a way that nobody can walk.
  bool walk(Room& room, rtppkg::CSPlayer& who, rtppkg::CSPath path);
  /// Whether somebody is not on the way any more.
  bool hasArrived(const Room& room, const rtppkg::CSPlayer& who) const;
  void stand(Room& room, rtppkg::CSPlayer& who, rtppkg::CSLocation tile);
  /// False when the piece is no seat, or others have all its places.
  bool hasPlace(const Room& room, const rtppkg::CSTcpClubDecorationItem& seat,
                const rtppkg::CSPlayer& who) const;
  bool sit(Room& room, rtppkg::CSPlayer& who, rtppkg::CSStatusSit seat);
  void say(Room& room, const rtppkg::CSPlayer& who, const std::string& line, std::uint32_t colour = 0);
  /// Somebody has earned charm, or wears something else: tells a new level, and who is most charming.
  void showCharm(Room& room, rtppkg::CSPlayer& who);
  /// Adds to the room's heat. `payer` counts with the rights of a member. A bar that is full pays credit to
  /// everybody there for what they brought, and goes on with what is over.
  void heat(Room& room, std::uint32_t degree, std::uint32_t payer);
  /// Somebody has spent paper money, of which the host of a party gets a tenth.
  void spent(Room& room, std::uint32_t payer, std::uint64_t money, std::uint32_t Room::Takings::*on);

 protected:
  /// All rooms, not written.
  struct Rooms {
    static constexpr const char* kName = "party rooms";
    static constexpr bool kUnwritten = true;
    std::map<std::uint32_t, std::shared_ptr<Room>> all;
    std::map<std::uint32_t, std::uint32_t> where;  // by account
    bool begun = false;
  };
  Rooms& rooms();
  /// Opens what is there from the start.
  virtual void openFirst() {}
  Room& open(const rtppkg::CSRoomInfo& info, Player& host, const cspkg::CSClubDecorationList& furniture);
  void close(std::uint32_t id);
  void payOut(Room& room);
  /// Tiles of the way that somebody has behind them.
  std::size_t walked(const Room& room, const rtppkg::CSPlayer& who) const;
  static rtppkg::CSEventCharmChangedRsp mostCharming(const Room& room);
  void tellMostCharming(const Room& room, std::optional<std::uint32_t> only = {});

  World* world_ = nullptr;
};

}  // namespace velora::sandbox
