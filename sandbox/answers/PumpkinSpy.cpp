// The game of masquerades: for half a minute all guests are pumpkins, and one of them looks like no other.
// The first three who find it get credit.
//
// The host begins it, at most every three minutes. Where one of the world's people gives the party, it begins
// by itself. They play along, and one of them is the spy if any are there; one place among the winners they
// leave to players until the end is near.

#include <algorithm>

#include "app/PartyRules.h"
#include "features/masquerade/PumpkinRules.h"
#include "features/masquerade/codes.schema.h"
#include "features/masquerade/theme-party.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSPlayer;
using rtppkg::CSTcpPkgBody;
using rtppkg::CSThemePartyUnion;

constexpr std::uint32_t kLooks = 13;
constexpr std::size_t kFewest = 8, kWinners = 3;
constexpr std::uint32_t kLasts = PumpkinRules::kLasts, kByItself = 240;  // s
constexpr std::uint32_t kCredit = 50, kMostCreditADay = 300;

/// Of a room. Guests, looks and the last beginning are in the room's data.
struct SpyGame {
  static constexpr const char* kName = "pumpkin spy";
  static constexpr bool kUnwritten = true;
  std::vector<std::uint32_t> winners;
  std::vector<std::string> names;                              // of the winners, who may have left at the end
  std::vector<std::pair<std::uint32_t, std::uint32_t>> finds;  // when which of the world's people will
};

/// Of a player.
struct Caught {
  static constexpr const char* kName = "spies caught";
  std::uint32_t credit = 0;  // today
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Caught, credit)
};

class PumpkinSpyAnswers : public Answers {
 public:
  explicit PumpkinSpyAnswers(World& world) : Answers(world) {
    on(&CSTcpPkgBody::themeParty, &CSThemePartyUnion::pumpkinGameBeginReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSThemePartyPumpkinGameBeginReq&) {
         if (room.owner() != who.uin.low()) refuse(rtppkg::CS_THEME_PARTY_ERROR_ONLY_ROOMOWNER_START_GAME);
         if (isOn(room)) refuse(rtppkg::CS_THEME_PARTY_ERROR_GAME_BEGIN);
         if (room.info().themePartyID != PartyRules::kMasquerade || room.members().size() < kFewest) {
           refuse(rtppkg::CS_THEME_PARTY_ERROR_NOT_ENOUGH_MEMBER);
         }
         if (this->world().now() - room.data.pumpkinSpy.beginTime < PumpkinRules::kPause) {
           refuse(rtppkg::CS_THEME_PARTY_ERROR_IN_COLD_TIME);
         }
         begin(room, this->world().now());
         return true;
       });
    on(&CSTcpPkgBody::themeParty, &CSThemePartyUnion::pumpkinGameCatchReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSThemePartyPumpkinGameCatchReq&) {
         if (!isOn(room)) return false;
         if (!isGuest(room, who.uin.low())) refuse(rtppkg::CS_THEME_PARTY_ERROR_NOT_PLAYER);
         const auto& winners = room.states.of<SpyGame>().winners;
         if (std::ranges::find(winners, who.uin.low()) != winners.end()) {
           refuse(rtppkg::CS_THEME_PARTY_ERROR_HAS_BEEN_WINNER);
         }
         caught(room, who);
         return true;
       });
  }

  void newDay(Player& player) override { player.of<Caught>().credit = 0; }

  void roomSecond(Room& room, std::uint32_t now) override {
    if (room.info().themePartyID != PartyRules::kMasquerade) return;
    if (isOn(room)) {
      const auto finds = room.states.of<SpyGame>().finds;
      for (const auto& [when, uin] : finds) {
        const CSPlayer* who = when == now && isOn(room) ? room.member(uin) : nullptr;
        if (who) caught(room, *who);
      }
      if (isOn(room) && now >= room.data.pumpkinSpy.beginTime + kLasts) end(room);
    } else if (livesHere(room.owner()) && (now - room.info().createTime) % kByItself == 0 &&
               room.members().size() >= kFewest) {
      begin(room, now);
    }
  }

 private:
  using Answers::begin;
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }
  static bool isOn(const Room& room) { return !room.data.pumpkinSpy.guestList.guests.empty(); }
  static bool isGuest(const Room& room, std::uint32_t uin) {
    const auto& guests = room.data.pumpkinSpy.guestList.guests;
    return std::ranges::find(guests, uin, &rtppkg::CSPumpkinGuest::uin) != guests.end();
  }

  void begin(Room& room, std::uint32_t now) {
    std::vector<std::uint32_t> guests;
    for (const CSPlayer& each : room.members()) {
      if (each.uin.low() != room.owner()) guests.push_back(each.uin.low());
    }
    auto chance = chanceOf(world(), "pumpkin spy", {room.id(), now});
    std::ranges::shuffle(guests, chance);
    std::ranges::stable_partition(guests, livesHere);  // the first one is the spy
    std::vector<std::uint32_t> looks(kLooks);
    for (std::uint32_t look = 0; look < kLooks; ++look) looks[look] = look;
    std::ranges::shuffle(looks, chance);

    SpyGame& game = room.states.of<SpyGame>() = {};
    rtppkg::CSPumpkinSpyGame& told = room.data.pumpkinSpy = {.beginTime = now};
    const std::size_t pairs = (guests.size() - 1) / 2;
    for (std::size_t i = 0; i < guests.size(); ++i) {
      // Two and two alike; who is left over joins the last pair.
      const std::size_t look = i == 0 ? 0 : 1 + std::min((i - 1) / 2, pairs - 1) % (kLooks - 1);
      told.guestList.guests.push_back({.uin = guests[i], .type = looks[look]});
      if (i > 0 && livesHere(guests[i])) {
        constexpr std::uint32_t kSoonest = 10,
                                kPlayers = 25;  // s: so long there is something to win for them
        const auto [from, until] =
            game.finds.size() < kWinners - 1 ? std::pair(kSoonest, kPlayers) : std::pair(kPlayers, kLasts);
        game.finds.emplace_back(now + from + static_cast<std::uint32_t>(chance() % (until - from)),
                                guests[i]);
      }
    }
    std::ranges::shuffle(told.guestList.guests, chance);
    rooms().tellAll(room, &rtppkg::CSBroadcastEventUnion::pumpkinSpyBeginEvent, {.pumpkinSpy = told});
  }

  void caught(Room& room, const CSPlayer& by) {
    SpyGame& game = room.states.of<SpyGame>();
    game.winners.push_back(by.uin.low());
    game.names.push_back(by.name);
    if (game.winners.size() == kWinners) end(room);
  }

  void end(Room& room) {
    const SpyGame game = room.states.of<SpyGame>();
    rtppkg::CSGamePumpkinSpyEndEvent told{.winners = game.winners,
                                          .nickName = game.names,
                                          .hotDegree = room.info().hotDegree,
                                          .totalHotDegree = room.info().totalHotDegree,
                                          .beginTimeOfGame = room.data.pumpkinSpy.beginTime};
    room.data.pumpkinSpy.guestList.guests.clear();
    rooms().tellAll(room, &rtppkg::CSBroadcastEventUnion::pumpkinSpyEndEvent, std::move(told));
    for (const std::uint32_t uin : game.winners) reward(uin);
  }

  void reward(std::uint32_t uin) {
    Player& player = world().player(uin);
    std::uint32_t& today = player.of<Caught>().credit;
    const std::uint32_t credit = std::min(kCredit, kMostCreditADay - std::min(today, kMostCreditADay));
    today += credit;
    player.credit = clampedSum(player.credit, credit);
    rooms().tell(uin, &CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::pumpkinSpyEndEvent,
                 {.addCredit = credit, .curCredit = player.credit, .hintToDayCandy = credit < kCredit});
  }
};

const Joins<PumpkinSpyAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
