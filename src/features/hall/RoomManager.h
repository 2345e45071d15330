#pragma once

// The parties that the player can go to: lists of them from the room manager, and the ways into one.
//
//   rt::the<RoomManager>().show(RoomManager::Hottest);
//   listen(scope, EventDef::GET_ROOM_LIST, [this] { fill(rt::the<RoomManager>().list()); });
//
// A list comes in batches. Whoever shows it asks for more() in time; each answer, and whatever else changes
// the list, fires GET_ROOM_LIST. An answer counts only for the list that asked for it.
//
// A join has up to three steps: which room it is, its password, and the way there. What the player waits for
// is asked on a way that PartySession owns, and ends with it.

#include "app/Servers.h"
#include "features/hall/IPartyHall.h"
#include "features/hall/RoomLink.h"
#include "features/hall/codes.schema.h"
#include "features/hall/rooms.schema.h"
#include "shell/Obstacle.h"

namespace velora {

class RoomManager : public IPartyHall {
 public:
  using Room = rmpkg::RoomInfoBrief;
  RoomManager();

  // --- lists ---

  enum Kind { Hottest = rmpkg::ROOM_LIST_ORDER_BY_HOT, Newest, OfCity, OfFriends, Official, Found };
  struct List {
    Kind kind = Found;
    PartyCity city = {};
    std::vector<Room> rooms = {};
    std::size_t total = 0;  // with those that have not come yet
    enum { Here, Asked, Failed } state = Here;
  };
  const List& list() const { return list_; }
  /// Another list, or the same from the beginning.
  void show(Kind kind, PartyCity city = {});
  /// Its next rooms, unless they are on their way or there are none.
  void more();
  /// No list, and no connection for as long as nobody joins.
  void clear();

  // --- joining ---

  /// From a list. Asks for the password, or for the costume that is missing. What the list knows to be in the
  /// way is said at once, so that nobody leaves a party for it.
  void join(const Room& room);
  /// Looks for the room that a player has typed, and shows it as a list of its own.
  void search(const std::string& number);
  /// Straight away.
  void enter(const Room& room, const std::string& password, int enterType = rtppkg::ROOM_ENTER_TYPE_NORMAL);

  void searchAndJoinParty(std::uint32_t room) override { find(room, false); }
  void quickJoin(int enterType, std::optional<std::uint32_t> theme = {}) override;
  void connectAndGetTZoneList(Next next) override;

  // --- windows ---

  void openRooms();
  static void createParty();
  void selectCity() override { selectCity(false); }
  /// With an entry for the whole of each province, and the first one for all.
  void selectCity(bool wholeProvinces);
  bool isShowAllCity() const { return isShowAllCity_; }
  std::string nameOf(const PartyCity& city) const override;

  std::uint32_t partyOutfit() const override { return outfit_; }
  void setPartyOutfit(std::uint32_t outfit) { outfit_ = outfit; }

  /// One of the party servers, the usual one as long as none are known.
  Servers::Address getRandomTZone() const;

 private:
  void find(std::uint32_t room, bool isShown);
  void take(const rmpkg::RoomList* batch);
  /// The room is full, or takes only who has come further.
  static Obstacle obstacleTo(const Room& room);
  static bool suits(const Room& room);

  List list_;
  std::optional<std::vector<Servers::Address>> servers_;
  std::uint32_t outfit_ = 0;
  bool isShowAllCity_ = false;
  RoomLink link_;
  Scope listing_, opening_, scope_;
};

}  // namespace velora
