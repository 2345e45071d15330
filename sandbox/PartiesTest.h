/*
 * Lets tests play several guests against a party server of their own, which works on the inherited
 * accounts and game server. The helpers send a request as one guest and pick the answer out of
 * what that guest has heard; when no answer came they give an empty result. Time moves through
 * pass(), which keeps the party server in step with the test's clock.
 */
#pragma once

// For tests of what goes on in party rooms: guests without a game, in rooms of a world whose clock the test
// moves.
//
//   const auto one = guest(kRich), other = guest(kMidway);
//   ASSERT_TRUE(enter(*one) && enter(*other));

#include "features/party/actions.schema.h"
#include "sandbox/AskingTest.h"
#include "sandbox/CallerTest.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

using Guest = Caller<PartyWire>;

inline constexpr std::uint32_t kRich = 88888, kEverything = 66666, kMidway = 55555;

class PartiesTest : public AskingTest {
 protected:
  PartiesTest() { company(false); }
  void company(bool comes) {
    server.change([comes](World& world) { world.the<Company>().comes = comes; });
  }

  std::unique_ptr<Guest> guest(std::uint32_t uin) { return std::make_unique<Guest>(party, accounts, uin); }
  // Gives a copy, so the room data stays as it was on entering, whatever the guest hears later.
  std::optional<rtppkg::CSRoomData> enter(Guest& who, std::uint32_t room = OpenRooms::kOfficialRoom,
                                          const std::string& password = "") {
    who.say(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::enterRoomReq,
            {.roomId = room, .password = password});
    const auto* entered = who.hears(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::enterRoomRsp);
    return entered ? std::optional(entered->roomData) : std::nullopt;
  }
  /// Why the latest request was refused; 0 when it was not.
  static std::uint32_t refusal(Guest& who) {
    for (const auto& each : who.heard()) {
      if (const auto* error = wire::chosen(each, &rtppkg::CSTcpPkgBody::error)) return error->result;
    }
    return 0;
  }
  template <class Event>
  static const typename Event::Value* event(Guest& who, Event rtppkg::CSBroadcastEventUnion::*event) {
    return who.hears(&rtppkg::CSTcpPkgBody::broadcastEvent, event);
  }
  // The result points into `room`, which must outlive it: keep what enter() gave in a variable
  // first.
  static const rtppkg::CSPlayer* find(const rtppkg::CSRoomData& room, std::uint32_t uin) {
    const auto& all = room.memberList.player;
    const auto found = std::ranges::find_if(all, [uin](const auto& each) { return each.uin.low() == uin; });
    return found == all.end() ? nullptr : &*found;
  }
  // Goes second by second instead of in one leap, and lets the server catch up after each. Those
  // in `alive` send a heartbeat in the first second and in every fifth after it: pass(12, {&one})
  // sends three, at i = 0, 5 and 10.
  void pass(std::int64_t seconds, std::initializer_list<Guest*> alive = {}) {
    for (std::int64_t i = 0; i < seconds; ++i) {
      clock.advance(1000);
      for (Guest* each : alive) {
        if (i % 5 != 0) continue;
        rtppkg::CSTcpPkg beat;
        wire::choose(beat, &rtppkg::CSTcpPkgBody::heartBeat).emplace();
        each->say(std::move(beat));
      }
      party.catchUp();
    }
  }
  /// A party for four of the rich account.
  rtppkg::CSCreateRoomRsp give(Guest& host, const std::string& password = "") {
    host.say(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::createRoomReq,
             {.roomInfo = {.name = "晚安", .password = password, .requireClubLv = 8, .maxMemberCount = 4}});
    const auto* created = host.hears(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::createRoomRsp);
    // Without an answer a record of defaults comes back, so look at refusal() as well.
    return created ? *created : rtppkg::CSCreateRoomRsp();
  }

  FrameServer<PartyWire> party{accounts, server};
};

}  // namespace velora::sandbox
