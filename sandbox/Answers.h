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
// One thread at a time runs in here.

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/GameUser.h"
#include "app/poll.schema.h"
#include "sandbox/World.h"
#include "wire/game.schema.h"

namespace cspkg {
struct CSFriendListOneFriendDetailInfo;
}

namespace velora::sandbox {

class WebServer;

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
  /// Adds its part to what a visitor is shown of this player's club.
  virtual void showClub(Player& /*host*/, cspkg::CSFriendListOneFriendDetailInfo&) {}
  /// Adds its part to the club's comfort.
  virtual void comfort(Player&, GameUser::ComfortParts&) {}
  /// Adds its pages to the file server, which knows its address already and starts afterwards. Other threads
  /// ask for them.
  virtual void offer(WebServer&) {}
  /// Hears of every request that was accepted, from whichever feature.
  virtual void accepted(Player&, const cspkg::CSPkg& /*asked*/, const cspkg::CSPkg& /*reply*/) {}

  // --- for the server ---

  /// Answers a request, and says whether it is accepted.
  using Answer = std::function<bool(Player&, const cspkg::CSPkg& asked, cspkg::CSPkg& reply)>;
  /// None when the request is not for this feature.
  const Answer* answerTo(const cspkg::CSPkg& asked) const;
  /// What a tester's word does: it sets a number of the player, and answers what it is now. `kind` tells the
  /// game which one.
  struct Word {
    std::string word;
    std::uint32_t kind;
    std::function<std::uint32_t(Player&, std::uint32_t value)> set;
    bool needsNumber = true;
  };
  const std::vector<Word>& words() const { return words_; }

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
    requests_.push_back({[asks](const cspkg::CSPkg& asked) { return asks(asked) != nullptr; },
                         [asks, feature, call = std::move(call)](Player& player, const cspkg::CSPkg& asked,
                                                                 cspkg::CSPkg& reply) {
                           return call(player, *asks(asked), wire::choose(reply, feature).emplace());
                         }});
  }

  /// Refuses a request by the answer that fits every one: that the server could not do it.
  [[noreturn]] static void refuse(const std::string& why) { throw std::runtime_error(why); }

  void onWord(Word word) { words_.push_back(std::move(word)); }

 private:
  struct Request {
    std::function<bool(const cspkg::CSPkg&)> isMeant;
    Answer answer;
  };
  World& world_;
  std::vector<Request> requests_;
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
