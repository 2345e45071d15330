// Party rooms: who may enter and give a party, and what goes on there that needs no other feature.
//
// The official room is always open. A player's party lasts for an hour, also while its host is away or the
// servers rest; then its heat is paid out. Who asks for room 0 wants company: the own party, else the newest
// of another player that lets them in, else the official room.

#include <algorithm>

#include "app/GDef.h"
#include "app/PartyRules.h"
#include "base/Text.h"
#include "club/FurnitureRow.h"
#include "features/party/actions.schema.h"
#include "features/party/chat.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Charm.h"
#include "sandbox/Clubs.h"
#include "sandbox/Costumes.h"
#include "sandbox/Members.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Tables.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSChatUnion;
using rtppkg::CSPlayer;
using rtppkg::CSPlayerUnion;
using rtppkg::CSRoomInfo;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

/// What the servers remember of players' parties.
struct Parties {
  static constexpr const char* kName = "parties";
  // The stored form of a party. The Room is its live form: open() builds the room from this record
  // and remember() copies back what changes while it is played.
  struct Party {
    std::uint32_t id = 0, owner = 0, begun = 0;
    std::string name, password;
    std::uint32_t clubLevel = 0, charmLevel = 0, places = 0, city = 0, theme = 0;
    bool inOwnClub = true;  // else in the host's party room
    std::uint32_t heat = 0, totalHeat = 0, praise = 0;
    std::vector<std::uint32_t> banned, praisedBy;
    std::map<std::uint32_t, std::uint32_t> brought;
    Room::Takings takings;
    // Only fields listed here are stored. A field missing from stored data takes its default, so a
    // world written before the field existed can still be read.
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Party, id, owner, begun, name, password, clubLevel,
                                                charmLevel, places, city, theme, inOwnClub, heat, totalHeat,
                                                praise, banned, praisedBy, brought, takings)
  };
  // Counted up before use, so the first party gets 1001. Numbers are not given twice, and choose()
  // relies on a higher number meaning a newer party.
  std::uint32_t last = 1000;  // number given to a room
  std::vector<Party> all;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Parties, last, all)
};

/// Of a host.
struct Hosting {
  static constexpr const char* kName = "hosting";
  std::int64_t day = 0;                     // of the latest party
  std::array<std::uint8_t, 3> usedRooms{};  // those of the player's party rooms that held one
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Hosting, day, usedRooms)
};

// Handlers registered in the constructor answer requests, and the overridden hooks keep parties
// going without one. Each player's party exists twice: as a record in Parties, which outlasts a
// restart, and as a Room in OpenRooms. Whatever changes one has to reach the other, through open()
// and remember(), and endParties() has to remove both.
class PartyAnswers : public Answers, public OpenRooms {
 public:
  // Registers the handlers and opens no room yet; that happens in openFirst() when the rooms are
  // first needed.
  explicit PartyAnswers(World& world) : Answers(world), OpenRooms(world) {
    answerGuests();
    answerHosts();
    answerMoves();
    answerTalk();
  }

  // --- what is asked ---

  void answerGuests() {
    on(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq,
       [this](Player& player, const rtppkg::CSEnterRoomReq& asked) {
         // Comes first so that nobody enters a party whose hour is already over.
         update();
         Room* to = room(asked.roomId != 0 ? asked.roomId : choose(player));
         // The code relies on refuse() not returning: the next line dereferences the room.
         if (!to) refuse(rtppkg::ERROR_ROOM_CANNOT_FIND_ROOM);
         if (const std::uint32_t why = obstacle(player, *to, asked.password)) refuse(why);
         enter(*to, figureOf(player, asked.awatarId));
         return true;
       });
    on(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq,
       [this](Player& player, const rtppkg::CSLeaveRoomReq&) {
         leave(player.uin);
         return true;
       });
  }
  void answerHosts() {
    on(&CSTcpPkgBody::room, &CSRoomUnion::kickRoomReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSKickRoomReq& asked) {
         const std::uint32_t uin = asked.uin.low();
         // Only the host can send somebody out, and not themselves.
         if (room.owner() != who.uin.low() || uin == room.owner()) return false;
         if (!room.member(uin)) refuse(rtppkg::ERROR_ROOM_CANNOT_FIND_PLAYER);
         // The ban is kept in the room, from where remember() copies it into the stored party, so
         // it also holds after a restart.
         room.banned.push_back(uin);
         leave(uin, rtppkg::LEAVE_TYPE_BE_KICKED);
         return true;
       });
    on(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomReq,
       [this](Player& player, const rtppkg::CSPreCreateRoomReq&) {
         update();
         if (const std::uint32_t why = hostObstacle(player)) refuse(why);
         // A copy, so the mark set below goes into the answer but not into the stored Hosting.
         auto used = player.of<Hosting>().usedRooms;
         if (partyRoomOf(player)) used[0] = 1;  // nothing is left to furnish there
         // The count has to match the length of usedRooms, one entry for each party room.
         tell(player.uin, &CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomRsp,
              {.result = 1, .count = 3, .isUsedStyle = {used.begin(), used.end()}});
         return true;
       });
    on(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
       [this](Player& player, const rtppkg::CSCreateRoomReq& asked) {
         update();
         give(player, asked);
         return true;
       });
    // A party is not ended on request. update() closes those whose hour is over, and endParties()
    // then sends destroyRoomRsp to a host who is in the room; before that time the request changes
    // nothing for the party.
    on(&CSTcpPkgBody::room, &CSRoomUnion::destroyRoomReq, [this](Player&, const rtppkg::CSDestroyRoomReq&) {
      update();
      return true;
    });
  }
  void answerMoves() {
    on(&CSTcpPkgBody::player, &CSPlayerUnion::MoveReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerMoveReq& asked) {
         return walk(room, who, asked.movePath);
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::standReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerStandReq& asked) {
         const auto& tile = asked.curLocation;
         // The tile comes from the player, so it is checked against the room before stand() passes
         // it on.
         if (!room.tiles->inRoom({static_cast<int>(tile.xpos), static_cast<int>(tile.ypos)})) return false;
         stand(room, who, tile);
         return true;
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::sitReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerSitReq& asked) {
         return sit(room, who, asked.sitStatus);
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::changeAvatarReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerChangeAvatarReq& asked) {
         if (!this->world().player(who.uin.low()).ownsOutfit(asked.avatarId)) return false;
         // The old outfit has to be kept here because the event names both the one before and the
         // one after.
         const std::uint32_t before = std::exchange(who.avatarId, asked.avatarId);
         // The room's info holds its own copy of the host's outfit, which would go stale if it
         // were not changed along with the figure.
         if (who.uin.low() == room.owner()) room.info().ownerAvatarId = asked.avatarId;
         tellAll(
             room, &rtppkg::CSBroadcastEventUnion::playerChangeAvatarEvent,
             {.uin = who.uin.low(), .avatarIdBeforeChange = before, .avatarIdAfterChange = asked.avatarId});
         showCharm(room, who);
         return true;
       });
  }
  void answerTalk() {
    on(&CSTcpPkgBody::chat, &CSChatUnion::publicChatReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSChatPublicReq& asked) {
         if (asked.content.empty()) return false;
         say(room, who, asked.content, asked.color);
         return true;
       });
    on(&CSTcpPkgBody::chat, &CSChatUnion::privateChatReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSChatPrivateReq& asked) {
         if (asked.content.empty() || !room.member(asked.toUin.low())) return false;
         const rtppkg::CSChatPrivateRsp line{
             .content = asked.content, .fromUin = who.uin, .toUin = asked.toUin, .color = asked.color};
         // The sender gets the line too, as the answer to the request; both receive the same
         // numbers for from and to.
         for (const auto& to : {who.uin, asked.toUin}) {
           tell(to.low(), &CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp, line);
         }
         this->world().the<Company>().addressed(room, asked.toUin.low(), who.uin.low(), Company::Call::Line);
         return true;
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::praiseReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerPraiseReq&) {
         const std::uint32_t uin = who.uin.low();
         if (uin == room.owner()) return false;
         // One praise for each player and party. The list is stored with the party, so leaving the
         // room or a restart doesn't allow a second one.
         if (std::ranges::find(room.praisedBy, uin) != room.praisedBy.end()) {
           refuse(rtppkg::ERROR_PLAYER_ONLY_GREATE_ONCE);
         }
         room.praisedBy.push_back(uin);
         // Counted up before it is read, so the event carries the new total.
         tellAll(room, &rtppkg::CSBroadcastEventUnion::praiseEvent,
                 {.praise = ++room.info().praise, .uin = uin});
         return true;
       });
  }

  // --- what happens by itself ---

  void second(std::uint32_t now) override {
    // First who is gone: after a night's sleep that is everybody.
    for (const std::uint32_t id : all()) {
      // The silent are collected first and sent out afterwards, because leave() changes the list
      // of members that this loop walks over.
      std::vector<std::uint32_t> silent;
      for (const CSPlayer& each : see(id)->members()) {
        const std::uint32_t uin = each.uin.low();
        // Players who live here have no line that could be heard, so silence doesn't count against
        // them.
        if (!livesHere(uin) && lines().heard(uin) + kSilence < now) silent.push_back(uin);
      }
      for (const std::uint32_t uin : silent) {
        lines().end(uin, Stop::Silent);
        leave(uin);
      }
    }
    // Parties that are over are closed before any room is played, which is why the loop below asks
    // for the rooms afresh.
    update();
    for (const std::uint32_t id : all()) {
      if (!isPlayed(*see(id))) continue;
      Room& played = *room(id);
      // After a long pause at most the last kSilence seconds are made up for: a room last played
      // at second 100 goes on at 5000 - kSilence when now is 5000. The inner min keeps the
      // unsigned subtraction from wrapping when now is smaller than kSilence.
      played.second = std::max(played.second, now - std::min(now, kSilence));
      // Missed seconds are played one by one and in order, and each of them is offered to the
      // answers of all features, not just to this class.
      while (played.second < now) {
        ++played.second;
        for (const auto& each : this->world().answers()) each->roomSecond(played, played.second);
      }
      // Written once after catching up, so the stored party has the state of the latest second
      // played.
      remember(played);
    }
  }
  void hungUp(Stream stream, std::uint32_t uin) override {
    if (stream == Stream::Party) leave(uin);
  }
  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    // Done before the lookup, so that the player isn't pointed to a party that has just run out.
    // The number stays 0 if there is none.
    update();
    club.partyData.ownerRoomId = partyOf(player.uin);
    if (const auto* room = partyRoomOf(player)) club.partyDecoration.list = {*room};
  }
  void poll(Player&, cspkg::CSOnTimerRsp&) override { update(); }

  void update() override {
    endParties();
    this->world().the<Hosts>().giveParties();
  }
  // Takes the wishes as they come: unlike give() it checks no obstacle, asks no price and leaves
  // Hosting alone. Praise and bans start empty, and inOwnClub keeps its default, so without a
  // theme the room looks like the host's club.
  Room* openParty(const CSRoomInfo& info, Player& host) override {
    return &openParty(Parties::Party{.owner = host.uin,
                                     .begun = info.createTime,
                                     .name = info.name,
                                     .password = info.password,
                                     .clubLevel = info.requireClubLv,
                                     .charmLevel = info.requireCharmLv,
                                     .places = info.maxMemberCount,
                                     .city = info.city,
                                     .theme = info.themePartyID,
                                     .heat = info.hotDegree,
                                     .totalHeat = info.totalHotDegree});
  }

 private:
  void openFirst() override {
    Player& mirelle = this->world().player(GDef::TECHER_MIREL);
    furnish(mirelle, this->world().tables());  // a world from before has her club as it was then
    // The official room has no record in Parties. So it is opened anew from these values at each
    // start, endParties() doesn't find it, and remember() passes it over.
    open({.id = kOfficialRoom,
          .name = "官方派对",
          .roomType = rtppkg::ROOM_TYPE_SYSTEM,
          .createTime = this->world().now(),
          .requireClubLv = GDef::PARTY_JOIN_LEVEL,
          .maxMemberCount = rtppkg::MAX_MEMBER_COUNT},
         mirelle, mirelle.decoration);
    // Walks over a copy of the list, so the loop holds even if opening a room changes the stored
    // one.
    for (const Parties::Party& party : std::vector(this->world().of<Parties>().all)) open(party);
  }

  // Serves new parties as well as those found after a start. What a room should keep over a
  // restart has to be set here and also written in remember().
  Room& open(const Parties::Party& party) {
    Player& host = this->world().player(party.owner);
    Room& opened = OpenRooms::open({.id = party.id,
                                    .name = party.name,
                                    .roomType = rtppkg::ROOM_TYPE_PRIVATE,
                                    .hotDegree = party.heat,
                                    .createTime = party.begun,
                                    .masterName = figureOf(host).name,
                                    .password = party.password,
                                    .requireClubLv = party.clubLevel,
                                    .requireCharmLv = party.charmLevel,
                                    .maxMemberCount = party.places,
                                    .praise = party.praise,
                                    .totalHotDegree = party.totalHeat,
                                    .city = party.city,
                                    .themePartyID = party.theme},
                                   host, furnitureFor(party, host));
    // These four are kept in the Room itself and not in its info, so they are handed over after
    // opening.
    opened.banned = party.banned;
    opened.praisedBy = party.praisedBy;
    opened.brought = party.brought;
    opened.takings = party.takings;
    return opened;
  }
  using OpenRooms::open;
  Room& openParty(Parties::Party party) {
    // Must come before the party is added to the list. Otherwise openFirst() could find the new
    // record there and open it, and the open() below would do so a second time.
    all();  // opens the rooms after a start
    Parties& parties = this->world().of<Parties>();
    party.id = ++parties.last;
    // Stored with its number already set, since remember() and endParties() match record and room
    // by it.
    parties.all.push_back(party);
    return open(party);
  }

  /// The furniture of a player's first party room; none as long as it has not been furnished.
  const cspkg::CSClubDecorationList* partyRoomOf(const Player& player) const {
    return roleOf(player.uin) == Role::Everything ? &masqueradeRoom() : nullptr;
  }
  const cspkg::CSClubDecorationList& masqueradeRoom() const {
    // Read once, at the first use, and kept until the program ends. A changed plan shows only
    // after a restart, and references to the room stay valid.
    static const auto room =
        readClubs(dataFolder() / "Clubs.plan", this->world().tables()).at(kMasqueradeRoom);
    return room;
  }
  /// An unfurnished party room looks like the club.
  cspkg::CSClubDecorationList furnitureFor(const Parties::Party& party, const Player& host) const {
    // A theme comes first and brings its room whatever the host chose. Without one, the club or a
    // party room not yet furnished gives no room here, and the club's decoration is used
    // unchanged.
    const auto* room = party.theme != 0 ? &masqueradeRoom() : party.inOwnClub ? nullptr : partyRoomOf(host);
    if (!room) return host.decoration;
    cspkg::CSClubDecorationList furniture = *room;
    for (const auto& piece : host.decoration.items) {
      const auto* row = this->world().row<cspkg::CSResDecoration>(piece.id);
      // The room's furniture is completed with those club pieces that are part of the room itself.
      // Pieces without a row in the tables are left out.
      if (row && FurnitureRow::isPartOfRoom(*row)) furniture.items.push_back(piece);
    }
    return furniture;
  }

  /// Writes down what has come of a party so far.
  void remember(const Room& room) {
    // Other rooms have no record to write to.
    if (room.info().roomType != rtppkg::ROOM_TYPE_PRIVATE) return;
    for (Parties::Party& party : this->world().of<Parties>().all) {
      if (party.id != room.id()) continue;
      party.heat = room.info().hotDegree;
      party.totalHeat = room.info().totalHotDegree;
      party.praise = room.info().praise;
      party.banned = room.banned;
      party.praisedBy = room.praisedBy;
      party.brought = room.brought;
      party.takings = room.takings;
    }
  }

  std::uint32_t choose(Player& player) {
    // The own party is returned without asking for obstacles.
    if (const std::uint32_t own = partyOf(player.uin)) return own;
    std::uint32_t best = kOfficialRoom;
    for (const std::uint32_t id : all()) {
      const Room* each = see(id);
      // Parties of neighbours and strangers are not proposed. The others are tried with an empty
      // password, as somebody who names no room has given none.
      if (roleOf(each->owner()) != Role::Neighbour && roleOf(each->owner()) != Role::Stranger &&
          obstacle(player, *each, "") == 0) {
        // The highest number is the newest: of 1004 and 1007 it is 1007. The official room is the
        // start value, so its number has to be below those of the parties.
        best = std::max(best, id);
      }
    }
    return best;
  }

  /// 0, or why a player can't give a party today.
  std::uint32_t hostObstacle(Player& player) {
    // The order decides which reason the player hears if several apply. Asked before the form is
    // shown and again in give(), since things may have changed in between.
    if (whereIs(player.uin) != 0) return rtppkg::ERROR_ROOM_PLAYER_IS_INROOM;
    if (partyOf(player.uin) != 0) return rtppkg::ERROR_ROOM_ROOM_IS_EXIST;
    if (player.level < PartyRules::kHostLevel) return rtppkg::ERROR_ROOM_LOW_CLUB_LEVEL;
    // Compares day numbers, not hours passed, so a new day allows a new party however late the
    // last one began.
    if (player.of<Hosting>().day == World::day(this->world().now()))
      return rtppkg::ERROR_ROOM_OVER_CREATE_TIMES;
    return 0;
  }
  std::uint32_t mostPlaces(Player& player) const {
    const auto& rights = this->world().the<Members>().rightsOf(player);
    // A limit from the membership, if not 0, goes before that of the club's size.
    if (rights.maxMemberCount != 0) return rights.maxMemberCount;
    const auto& sizes = this->world().tables().expansion;
    const auto size = std::ranges::find(sizes, player.expansion, &cspkg::CSResExpansion::ExpansionID);
    // An unknown size gives 0. With that limit give() refuses any number of places, because it
    // asks for at least 2.
    return size == sizes.end() ? 0 : size->MaxMemberCount;
  }

  void give(Player& player, const rtppkg::CSCreateRoomReq& asked) {
    const CSRoomInfo& wish = asked.roomInfo;
    // All that can be refused is checked before paying, so no money has to be given back.
    if (const std::uint32_t why = hostObstacle(player)) refuse(why);
    if (isBlank(wish.name)) refuse(rtppkg::ERROR_ROOM_MAX_NAME_LEN);
    if (!this->world().the<Costumes>().has(player, wish.themePartyID)) {
      refuse(rtppkg::ERROR_ROOM_NON_THEME_PARTY_AVATAR_DRESSED);
    }
    const std::uint32_t places = wish.maxMemberCount;
    if (places < 2 || places > std::min<std::uint32_t>(mostPlaces(player), rtppkg::MAX_MEMBER_COUNT)) {
      refuse(rtppkg::ERROR_ROOM_OVER_MAX_ROOM_COUNT);
    }
    // The price counts places and not guests: at a cost of 50, ten places take 500 however many
    // come.
    const std::uint32_t price = this->world().level(player.level).partyCost * places;
    if (!player.pay(price)) {
      refuse(rtppkg::ERROR_ROOM_NOT_ENOUGH_MONEY);
    }
    auto& hosting = player.of<Hosting>();
    // Set after payment, so a refused attempt doesn't use up the day.
    hosting.day = World::day(this->world().now());
    // Style 0 is the club and uses up no party room. The index comes from the player and is
    // checked against the array before it is used.
    if (asked.style != 0 && asked.subStyle < hosting.usedRooms.size()) hosting.usedRooms[asked.subStyle] = 1;

    // The party room's furniture is used only for a style other than 0 with subStyle 0. The other
    // party rooms have none of their own and count as the club.
    Room& opened = openParty(Parties::Party{.owner = player.uin,
                                            .begun = this->world().now(),
                                            .name = wish.name,
                                            .password = wish.password,
                                            .clubLevel = wish.requireClubLv,
                                            .charmLevel = wish.requireCharmLv,
                                            .places = places,
                                            .city = wish.city,
                                            .theme = wish.themePartyID,
                                            .inOwnClub = asked.style == 0 || asked.subStyle != 0});
    // The answer goes out from the callback given to enter(), and the snapshot is taken at that
    // moment, not beforehand. The money shown is what is left after paying.
    enter(opened, figureOf(player, asked.awatarId), [&, price] {
      tell(player.uin, &CSTcpPkgBody::room, &CSRoomUnion::createRoomRsp,
           {.roomData = snapshot(opened), .needMoney = price, .totalMoney = player.money});
    });
  }

  /// Ends all parties whose hour is over.
  void endParties() {
    const std::uint32_t now = this->world().now();
    const auto isOver = [now](const Parties::Party& party) {
      // A party is over in the very second in which its time is full, not one later.
      return party.begun + PartyRules::kLasts <= now;
    };
    // This is asked at each update, so the usual case, with nothing to end, leaves before the
    // rooms are needed or the list is copied.
    if (std::ranges::none_of(this->world().of<Parties>().all, isOver)) return;
    all();  // opens the rooms after a start
    // A copy, because paying out and closing happen while walking over it; the records themselves
    // go at the end.
    const auto parties = this->world().of<Parties>().all;
    for (const Parties::Party& party : parties) {
      if (!isOver(party)) continue;
      const Room& ending = *see(party.id);
      // Taken from the live room, as the record is only as new as the last remember().
      const std::uint32_t heat = ending.info().totalHotDegree;
      Player& host = this->world().player(party.owner);
      // Worked out before the host is paid and gains fame, so it rests on the level held until
      // then.
      const std::uint32_t income = incomeOf(host, ending);
      host.earn(income);
      this->world().the<Charm>().gainFame(host, heat);
      // A host who is elsewhere is paid as well but gets no message. This has to be asked before
      // close(), after which nobody is in the room.
      if (whereIs(party.owner) == party.id) {
        tell(party.owner, &CSTcpPkgBody::room, &CSRoomUnion::destroyRoomRsp,
             {.roomHotDegree = heat,
              .great = ending.info().praise,
              .incomeByWine = ending.takings.treats,
              .incomeByGame = ending.takings.games,
              .incomeByHotDegree = income});
      }
      // Comes last because ending refers to the room that is closed here.
      close(party.id);
    }
    // Uses the same now as the loop, so the records removed are those whose rooms were just
    // closed.
    std::erase_if(this->world().of<Parties>().all, isOver);
  }
  std::uint32_t incomeOf(const Player& host, const Room& room) const {
    const auto& grades = this->world().tables().partyScore;
    const std::uint32_t heat = room.info().totalHotDegree;
    // The first grade whose bound lies above the heat counts, so the rows must be in ascending
    // order. With bounds 100 and 500, a heat of 99 takes the first and 100 the second. Beyond the
    // last bound the last row counts, which needs a table that isn't empty.
    const auto grade = std::ranges::find_if(grades, [heat](const auto& row) { return heat < row.hotDegree; });
    const auto& reached = grade == grades.end() ? grades.back() : *grade;
    const auto* theme = this->world().row<cspkg::CSResThemeParty>(room.info().themePartyID);
    constexpr std::uint64_t kWhole = 10'000;  // of the parts in which grades and themes count
    // Multiplied in 64 bits and divided once at the end, so no fraction is lost on the way. With
    // coefficients 2000 and 5000 and a theme adding 2000 it is 2000 * 5000 * 12000 / 100,000,000 =
    // 1200, and without a theme 1000. The product before dividing is far beyond 32 bits.
    return static_cast<std::uint32_t>(this->world().level(host.level).rewardCoefficient *
                                      std::uint64_t{reached.rewardCoefficent} *
                                      (kWhole + (theme ? theme->addMoney : 0)) / (kWhole * kWhole));
  }
};

const Joins<PartyAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
