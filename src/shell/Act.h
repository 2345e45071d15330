#pragma once

// Asking the server to change something: ask() asks, act() changes.
//
//   act(scope_, &CSPkgBody::hire, &CSHireCmd::fireNPCReq, {.position = worker.position},
//       &CSHireCmd::fireNPCRsp,
//       {.busy = &busy_,
//        .take = [this](const cspkg::CSHireFireRsp& told) { take(told.items); },
//        .isDone = [this, post] { return !own_.at(post); },
//        .refused = "对不起，解雇NPC失败！"});
//
// What can go wrong is the same for all of them, and decided here:
//
//   not sent    the player hears that there is no connection, and nothing has happened
//   refused     the player hears the reason. Where it shows that the game was wrong, as when money is missing
//               for what could be bought, all that the player owns is read anew
//   lost        nobody knows whether it was done. All is read anew, every feature hears of it, and isDone()
//               tells; if that fails, too, the next act() reads before it does anything
//
// While it is under way, the button that does it is grey, whatever else the screen says of it:
//
//   btn_fire->greyWhile(staff.busy());
//
// A deed belongs to its scope: with it ends the interest in the outcome, not the deed. What has to outlast a
// screen is the manager's.

#include <functional>
#include <source_location>
#include <string>

#include "app/GameServer.h"
#include "base/Busy.h"
#include "shell/Obstacle.h"
#include "wire/Said.h"

namespace velora {

/// Why the server refused: a text, or a function that finds one (or an Obstacle) by what was answered. None
/// means that nothing had to be done any more.
class Reason {
 public:
  Reason() = default;
  Reason(const char* text) : find_([text](wire::Said) { return Obstacle{.text = text}; }) {}
  Reason(std::string text) : find_([text](wire::Said) { return Obstacle{.text = text}; }) {}
  template <class Find>
  requires std::is_invocable_v<Find, wire::Said> Reason(Find find)
      : find_([find = std::move(find)](wire::Said said) -> Obstacle {
          if constexpr (std::is_same_v<std::invoke_result_t<Find, wire::Said>, Obstacle>) {
            return find(said);
          } else {
            return {.text = find(said)};
          }
        }) {}
  explicit operator bool() const { return bool(find_); }
  Obstacle of(wire::Said said) const { return find_(said); }

 private:
  std::function<Obstacle(wire::Said)> find_;
};

/// Reads anew what a deed is about, and tells whether that came.
using Reading = std::function<void(std::function<void(bool read)>)>;

/// What differs from deed to deed. All of it may be left out.
struct AnyDeed {
  Busy* busy = nullptr;            // one at a time: meanwhile act() says so, and does nothing. It belongs to
                                   // who holds the scope, or it stays so for ever
  std::function<bool()> isDone;    // no answer came, and all has been read anew: was it done?
  Reason refused;                  // without one the player is asked to try again
  std::function<void(bool)> over;  // always and last, with whether it was done
  bool aloud = true;               // false for what the game asks by itself: nothing is told
  std::uint32_t fine = 0;          // results up to this one mean success
  Reading read;                    // in place of all that the player owns, for what no club's reply tells
};
template <class Answer>
struct Deed {
  Busy* busy = nullptr;
  std::function<void(const Answer&)> take;  // the server has done it, and says this
  std::function<bool()> isDone;
  Reason refused;
  std::function<void(bool)> over;
  bool aloud = true;
  std::uint32_t fine = 0;
  Reading read;
};

/// Where there is no connection, everybody says so in these words.
inline constexpr const char* kNoServer = "没有连上服务器，请再试一次。";
/// For a second press while the first is still under way.
inline constexpr const char* kStillBusy = "还在处理中，请稍候";
/// Where nothing else can be said.
inline constexpr const char* kTryAgain = "没有成功，请再试一次";

/// Whether the deed may go out. If not, the player has been told.
bool mayAct(Scope& scope, const AnyDeed& deed);
/// `taken` says that the answer was the one hoped for.
void endDeed(Scope& scope, const AnyDeed& deed, ServerReply::End end, bool taken, wire::Said said);

/// False when nothing was sent: over() is not called then.
template <class Feature, class Cmd, class Request, class Answer>
bool act(Scope& scope, wire::Arm<Feature> cspkg::CSPkgBody::*feature, Request Cmd::*request,
         std::type_identity_t<typename Request::Value> value, Answer Cmd::*answer,
         std::type_identity_t<Deed<typename Answer::Value>> deed,
         std::source_location caller = std::source_location::current()) {
  AnyDeed rest{deed.busy, std::move(deed.isDone), std::move(deed.refused), std::move(deed.over), deed.aloud,
               deed.fine, std::move(deed.read)};
  if (!mayAct(scope, rest)) return false;
  ask(
      scope, feature, request, std::move(value),
      [&scope, answer, take = std::move(deed.take), rest = std::move(rest)](const Feature* reply,
                                                                            ServerReply::End end) {
        const auto* told = reply ? wire::chosen(*reply, answer) : nullptr;
        const wire::Said said = reply ? wire::saidBy(*reply) : wire::Said();
        const bool taken = told && said.code <= rest.fine;
        if (taken && take) take(*told);
        endDeed(scope, rest, end, taken, said);
      },
      caller);
  return true;
}

}  // namespace velora
