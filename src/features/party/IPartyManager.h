#pragma once

// Party rooms, for other features: going there, and who and what is in the room.
//
//   g_partyManager->enterParty({.room = row.id, .password = typed, .server = {row.host, row.port}});
//   rt::the<PartyVisit>().entered.listen(scope_, [this](const rtppkg::CSRoomData& room) { begin(room); });
//
// What is done in a room goes out and comes back by PartyTcp (IPartyTcp.h). A feature's own screens and
// buttons there are claimed like those of the main HUD (shell/HudButton.h), by the name of their bar and
// their own:
//
//   const HudButton shake("club_yinyuekaiguan/btn_yaoyiyao", [] { ... });
//
// A line for the room's talk, marked up: fire(EventDef::UI_UPDATE_CHAT, line). Somebody in the room is chosen
// by fire(EventDef::CLICK_PLAYER, uin), and the ring of actions opens around them.

#include <map>
#include <string>
#include <vector>

#include "actors/Actor.h"
#include "app/InterfaceMgr.h"
#include "app/Servers.h"
#include "features/party/codes.schema.h"
#include "features/party/drinks.schema.h"
#include "features/party/room.schema.h"

namespace velora {

struct PartyTarget {
  std::uint32_t room = 0;
  std::string password = {};
  Servers::Address server = {};  // the usual one for none
  int enterType = rtppkg::ROOM_ENTER_TYPE_NORMAL;
};

struct PartyWish {
  std::string name, password;
  int clubLevel = 8, charmLevel = 2;  // that guests need
  int members = 0;
  std::uint32_t city = 0;   // the province in the high 16 bits
  std::uint32_t theme = 0;  // 0 for none
};

struct IPartyManager {
  virtual ~IPartyManager() = default;

  // --- coming and going. What becomes of it is shown.

  /// From the club, from a friend's, or from another room. Nothing happens while the player is on the way to
  /// one.
  virtual void enterParty(const PartyTarget&) {}
  /// A way there that begins with a question, such as which room it is. None when the player can't leave now,
  /// or is on the way already. The question is asked in this scope, which ends when the player gives up the
  /// way. An answer ends it by endJoin(), with a text for the player or "".
  virtual Scope* beginJoin() { return nullptr; }
  virtual void endJoin(const std::string& /*why*/) {}
  /// Asks whether the player may give a party, and shows the window for it.
  virtual void tryCreateParty() {}
  virtual void createParty(const PartyWish&) {}
  /// Back to the own club. It gives up a way to another party, too.
  virtual void exitParty() {}
  /// The player is on the way to a room, and a window says so. Neither a visit nor furnishing begins
  /// meanwhile.
  virtual bool isEnteringParty() const { return false; }

  // --- the room that the player is in

  /// Its id is 0 outside a room.
  virtual const rtppkg::CSRoomInfo& room() const {
    static const rtppkg::CSRoomInfo none;
    return none;
  }
  virtual bool isPartyOwner() const { return false; }
  /// After something that all see.
  virtual void setHotValue(std::uint32_t /*now*/, std::uint32_t /*total*/) {}

  /// What the player gets of a drink that was paid, or drunk, in a game: it falls at the feet.
  virtual void onDrinkActive(const rtppkg::CSPlayerDrinkActiveRsp&) {}
  virtual void onDrinkPassive(const rtppkg::CSPlayerDrinkPassiveRsp&) {}

  // --- who is there, the player too

  virtual const std::vector<rtppkg::CSPlayer>& getPlayerInfo() const {
    static const std::vector<rtppkg::CSPlayer> nobody;
    return nobody;
  }
  int getNumActors() const { return static_cast<int>(getPlayerInfo().size()); }
  /// None for somebody who isn't there.
  virtual Ref<Actor> findActor(std::uint32_t /*uin*/) const { return nullptr; }
  virtual Ref<Actor> getSelfActor() const { return nullptr; }
  /// Moves the view to somebody.
  virtual void lookAt(const Actor&) const {}
  /// Around whom the ring of actions lies, or none.
  virtual Ref<Actor> getRingActor() const { return nullptr; }
};

inline Slot<IPartyManager> g_partyManager;

struct PartyVisit {
  /// The room stands, and all are in it. Its bars come next.
  Signal<const rtppkg::CSRoomData&> entered;
  /// The player leaves it, for home or for another one. Nobody is in it any more.
  Signal<> left;
  /// The player was on the way to one, and wants to go there no more.
  Signal<> givenUp;
};

/// What waits for the player behind some buttons of the tool bar:
///   rt::the<PartyCounts>().set("group_chat", 3);
class PartyCounts {
 public:
  void set(const std::string& control, int waiting) {
    counts_[control] = waiting;
    changed.send();
  }
  int of(const std::string& control) const {
    const auto found = counts_.find(control);
    return found == counts_.end() ? 0 : found->second;
  }
  Signal<> changed;

 private:
  std::map<std::string, int> counts_;
};

}  // namespace velora
