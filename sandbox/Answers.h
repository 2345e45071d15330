#pragma once

// The server's side of one feature: its rules, and what it keeps of each player.
//
// Each feature has one file in sandbox/answers/, which joins the server by existing:
//
//   class MessageBoard : public Answers {
//    public:
//     explicit MessageBoard(World& world) : Answers(world) {
//       on(&CSPkgBody::message, &CSMessageCmd::delFrdMsgReq, &CSMessageCmd::delFrdMsgRsp,
//          [this](Player& player, const CSNewDelFrdMsg& asked, std::uint32_t& result) {
//            result = remove(player.of<Board>(), asked);
//            return result == 0;
//          });
//     }
//     void signIn(Player& player, CSClubRsp& club) override { club.frdMsgNew = ...; }
//   };
//   const Joins<MessageBoard> joins;
//
// What belongs to no player is a state of the world, declared the same way: world().of<Broadcasts>().
//
// An answer says whether the request is accepted. What a refused one has changed is undone, in the whole
// world; its reply goes out all the same, with the code that says why. Where a reply has no such code and
// stays empty, the general refusal goes out instead; refuse() says it from anywhere. Lists in replies count
// themselves.
//
// What players ask the stream servers for (party rooms, chat, room manager) comes here, too. It has no reply
// of its own. What is to be said goes out by Lines.h, also to others, and refuse(code) says why not:
//
//   on(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
//      [this](Player& player, const auto& asked) { ... });
//
// One thread at a time runs in here.

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "app/GameUser.h"
#include "app/poll.schema.h"
#include "base/Claims.h"
#include "sandbox/World.h"
#include "wire/TcpJVTUtil.h"
#include "wire/game.schema.h"

namespace cspkg {
struct CSFriendListOneFriendDetailInfo;
}

namespace rtppkg {
struct CSPlayer;
}

namespace velora::sandbox {

class WebServer;
struct Room;

/// The stream servers, and which one a package's body belongs to.
enum class Stream { Party, Chat, Rooms };
template <class Body>
inline constexpr Stream kStreamOf = Stream::Party;
template <>
inline constexpr Stream kStreamOf<ChatWire> = Stream::Chat;
template <>
inline constexpr Stream kStreamOf<RoomWire> = Stream::Rooms;

template <class Body>
struct WireOf;
template <>
struct WireOf<rtppkg::CSTcpPkgBody> : std::type_identity<PartyWire> {};
template <>
struct WireOf<chatsvrpkg::CSChatSvrPkgBody> : std::type_identity<ChatWire> {};
template <>
struct WireOf<rmpkg::CSRoomPkgBody> : std::type_identity<RoomWire> {};

/// Why a request to a stream server is refused, by the codes of its protocol.
struct Refusal : std::runtime_error {
  explicit Refusal(std::uint32_t code, std::uint32_t value = 0)
      : std::runtime_error("refused by code " + std::to_string(code)), code(code), value(value) {}
  std::uint32_t code, value;
};

class Answers {
 public:
  explicit Answers(World& world) : world_(world) {}
  virtual ~Answers() = default;
  Answers(const Answers&) = delete;
  Answers& operator=(const Answers&) = delete;

  // --- what happens without being asked for; each does nothing by itself ---

  /// A player has come into being.
  virtual void begin(Player&) {}
  /// Lets happen what happens by itself, from player.seen until now: a moment, or years that the player was
  /// away.
  virtual void passTime(Player&, std::uint32_t /*now*/) {}
  /// The player's first moment on another day. Days begin at local midnight.
  virtual void newDay(Player&) {}
  /// Adds its part to the reply that opens the club, and to that of each minute.
  virtual void signIn(Player&, cspkg::CSClubRsp&) {}
  virtual void poll(Player&, cspkg::CSOnTimerRsp&) {}
  /// Adds its part to what a visitor is shown of the host's club.
  virtual void showClub(Player& /*host*/, Player& /*visitor*/, cspkg::CSFriendListOneFriendDetailInfo&) {}
  /// Adds its part to the club's comfort.
  virtual void comfort(Player&, GameUser::ComfortParts&) {}
  /// Adds its pages to the file server, which knows its address already and starts afterwards. Other threads
  /// ask for them.
  virtual void offer(WebServer&) {}
  /// A second of the world has begun. Comes only while somebody is connected to a stream server; seconds may
  /// be missing.
  virtual void second(std::uint32_t /*now*/) {}
  /// A player's connection to a stream server has ended, or another one has taken its place.
  virtual void hungUp(Stream, std::uint32_t /*uin*/) {}
  /// Of party rooms (OpenRooms.h): one has opened, somebody has come or gone, a second has passed in a room
  /// with players. Seconds come in turn, none twice.
  virtual void roomOpened(Room&) {}
  virtual void roomEntered(Room&, rtppkg::CSPlayer&) {}
  virtual void roomLeft(Room&, std::uint32_t /*uin*/) {}
  virtual void roomSecond(Room&, std::uint32_t /*now*/) {}
  /// Hears of every request that was accepted, from whichever feature.
  virtual void accepted(Player&, const cspkg::CSPkg& /*asked*/, const cspkg::CSPkg& /*reply*/) {}

  // --- for the server ---

  /// Answers a request, and says whether it is accepted.
  using Answer = std::function<bool(Player&, const cspkg::CSPkg& asked, cspkg::CSPkg& reply)>;
  /// None when the request is not for this feature.
  const Answer* answerTo(const cspkg::CSPkg& asked) const;
  /// Answers what is asked of a stream server. `selector` is the request's in its union.
  template <class Wire>
  struct Asked {
    std::string name;
    std::int32_t selector;
    std::function<bool(const typename Wire::Package&)> isMeant;
    std::function<bool(std::uint32_t uin, const typename Wire::Package&)> call;
  };
  template <class Wire>
  const Asked<Wire>* answerTo(const typename Wire::Package& asked) const {
    for (const auto& each : std::get<std::vector<Asked<Wire>>>(asked_)) {
      if (each.isMeant(asked)) return &each;
    }
    return nullptr;
  }
  /// What a tester's word does: it sets a number of the player, and answers what it is now. `kind` tells the
  /// game which one.
  struct Word {
    std::string word;
    std::uint32_t kind;
    std::function<std::uint32_t(Player&, std::uint32_t value)> set;
    bool needsNumber = true;
  };
  const std::vector<Word>& words() const { return words_; }
  /// Claims all that is answered here.
  void claim(Claims& requests) const;

 protected:
  World& world() const { return world_; }

  /// `call(player, asked, answer)` answers a member of the feature's union with another one.
  template <class Feature, class Cmd, class Request, class Reply, class Call>
  void on(wire::Arm<Feature> cspkg::CSPkgBody::*feature, Request Cmd::*request, Reply Cmd::*answer,
          Call call) {
    on(feature, request,
       [answer, call = std::move(call)](Player& player, const typename Request::Value& asked,
                                        Feature& reply) {
         typename Reply::Value value{};
         const bool accepted = call(player, asked, value);
         if (!accepted && value == typename Reply::Value{}) refuse("refused without a code");
         wire::choose(reply, answer) = std::move(value);
         return accepted;
       });
  }
  /// `call(player, asked, reply)` fills the feature's whole package: wire::choose(reply, &Cmd::member) = ...
  template <class Feature, class Cmd, class Request, class Call>
  void on(wire::Arm<Feature> cspkg::CSPkgBody::*feature, Request Cmd::*request, Call call) {
    const auto asks = [feature, request](const cspkg::CSPkg& asked) {
      const Feature* package = wire::chosen(asked, feature);
      return package ? wire::chosen(*package, request) : nullptr;
    };
    requests_.push_back({nameOf<cspkg::CSPkg>(feature, request),
                         [asks](const cspkg::CSPkg& asked) { return asks(asked) != nullptr; },
                         [asks, feature, call = std::move(call)](Player& player, const cspkg::CSPkg& asked,
                                                                 cspkg::CSPkg& reply) {
                           return call(player, *asks(asked), wire::choose(reply, feature).emplace());
                         }});
  }

  /// `call(player, asked)` answers what is asked of a stream server, `call(room, who, asked)` what is asked
  /// by somebody in a party room. One who is in none is not heard.
  template <class Body, class Feature, class Cmd, class Request, class Call>
  requires(!std::is_same_v<Body, cspkg::CSPkgBody>) void on(wire::Arm<Feature> Body::*feature,
                                                            Request Cmd::*request, Call call) {
    using Wire = typename WireOf<Body>::type;
    using Package = typename Wire::Package;
    const auto asks = [feature, request](const Package& asked) {
      const Feature* package = wire::chosen(asked, feature);
      return package ? wire::chosen(*package, request) : nullptr;
    };
    std::get<std::vector<Asked<Wire>>>(asked_).push_back(
        {nameOf<Package>(feature, request), wire::findChoice(Feature(), request).arm->selector,
         [asks](const Package& asked) { return asks(asked) != nullptr; },
         [this, asks, call = std::move(call)](std::uint32_t uin, const Package& asked) {
           const auto& value = *asks(asked);
           if constexpr (std::is_invocable_v<Call, Room&, rtppkg::CSPlayer&, decltype(value)>) {
             return inRoom(uin, [&](Room& room, rtppkg::CSPlayer& who) { return call(room, who, value); });
           } else {
             return call(world_.player(uin), value);
           }
         }});
  }

  /// The same for a package that holds a single value.
  template <class Body, class Single, class Call>
  void on(Single Body::*single, Call call) {
    using Wire = typename WireOf<Body>::type;
    std::get<std::vector<Asked<Wire>>>(asked_).push_back(
        {nameOf<typename Wire::Package>(single), 0,
         [single](const typename Wire::Package& asked) { return wire::chosen(asked, single) != nullptr; },
         [this, single, call = std::move(call)](std::uint32_t uin, const typename Wire::Package& asked) {
           return call(world_.player(uin), *wire::chosen(asked, single));
         }});
  }

  /// Refuses a request by the answer that fits every one: that the server could not do it.
  [[noreturn]] static void refuse(const std::string& why) { throw std::runtime_error(why); }
  /// Refuses what was asked of a stream server.
  [[noreturn]] static void refuse(std::uint32_t code, std::uint32_t value = 0) { throw Refusal(code, value); }

  void onWord(Word word) { words_.push_back(std::move(word)); }

 private:
  struct Request {
    std::string name;
    std::function<bool(const cspkg::CSPkg&)> isMeant;
    Answer answer;
  };
  /// As the schemas have it, such as "cspkg hire.getHireInfoReq".
  template <class Package, class Body, class Single>
  static std::string nameOf(Single Body::*single) {
    const wire::Choice choice = wire::findChoice(Package(), single);
    return std::string(wireType(static_cast<const Package*>(nullptr)).protocol) + " " + choice.arm->name;
  }
  template <class Package, class Body, class Feature, class Cmd, class Request>
  static std::string nameOf(wire::Arm<Feature> Body::*feature, Request Cmd::*request) {
    return nameOf<Package>(feature) + "." + wire::findChoice(Feature(), request).arm->name;
  }
  /// False for who is in no party room.
  bool inRoom(std::uint32_t uin, const std::function<bool(Room&, rtppkg::CSPlayer&)>& call) const;

  World& world_;
  std::vector<Request> requests_;
  std::tuple<std::vector<Asked<PartyWire>>, std::vector<Asked<ChatWire>>, std::vector<Asked<RoomWire>>>
      asked_;
  std::vector<Word> words_;
};

/// Lets a feature's answers join every server that starts.
using MakeAnswers = std::unique_ptr<Answers> (*)(World&);
std::vector<MakeAnswers>& allAnswers();
template <class Feature>
struct Joins {
  Joins() {
    allAnswers().push_back(
        [](World& world) -> std::unique_ptr<Answers> { return std::make_unique<Feature>(world); });
  }
};

}  // namespace velora::sandbox
