#pragma once

// Requests to the game server: one HTTP POST for each framed package, at most eight at a time.
//
//   sendMsg()   posts a package now, or says that all senders are busy
//   request()   the same, but waits for its turn, and always ends in exactly one outcome; what a screen locks
//               while it waits is unlocked by that
//
// A request that is not answered within 30 seconds ends as lost. Replies are for this run's screens: when the
// scope ends the request still runs, and nothing is called.
//
// When the network changes to one without Wi-Fi (event 314) the last request is offered for sending again
// (event 315), as long as it is unanswered. It is sent a second time only when the first certainly never
// reached the server, so that nothing is bought twice. One that had already ended as not sent ends anew then.

#include <deque>
#include <memory>
#include <optional>

#include "base/Signal.h"
#include "core/EventCenter.h"
#include "runtime/net/Http.h"

namespace velora {

struct NetEventDef {
  enum Code : std::uint32_t {
    NET_EVENT_OK = 0,      // on its way
    NET_EVENT_DATA = 1,    // there were no bytes to send
    NET_EVENT_THREAD = 2,  // all senders are busy; nothing is sent
  };
  static constexpr EventId<bool> NET_WIFI_CLOSE{314};  // whether there is Wi-Fi
};

class NetClient : public IActionListener {
 public:
  static constexpr int CACHE_NUM = 8;  // senders

  enum class Outcome {
    Reply,
    Refused,  // an HTTP status
    NotSent,  // no server was reached
    Lost
  };
  struct Answer {
    Outcome outcome;
    rt::Bytes body;  // of a reply
  };
  using OnRecv = std::function<void(const rt::Bytes& reply)>;
  using Done = std::function<void(const Answer& answer)>;

  /// The last request, in a copy of its own.
  struct Request {
    rt::Bytes buf;
    std::string descpt;  // for the trace
    Done done;
    bool changes = true;
    int number = 0;            // how many changes had gone out with it
    bool wasChanging = false;  // others were under way then
    enum class State { Waiting, Sent, Ended, NeverArrived } state = State::Waiting;
    bool again = false;  // the player wants it sent again, should it turn out never to have arrived
  };
  using LastRequest = std::shared_ptr<Request>;
  static constexpr EventId<LastRequest> SEND_AGAIN{315};  // whoever hears it may call sendAgain()

  NetClient();
  static NetClient& instance();

  /// The whole address that later requests are posted to.
  void setServerIP(const std::string& svrIP) { address_ = svrIP; }

  /// `onRecv` gets the body of a reply that has one; a request that fails is only traced.
  NetEventDef::Code sendMsg(Scope& scope, rt::Bytes buf, OnRecv onRecv, std::string descpt = {});
  /// `changes` says whether the server may do something for it, or only tells how things stand.
  void request(Scope& scope, rt::Bytes buf, Done done, std::string descpt = {}, bool changes = true);

  void sendAgain(const LastRequest& last);

  void onAction(const IEvent& event) override;
  int underWay() const { return busy_; }
  /// How many that may change something are under way.
  int changing() const { return changing_; }

  /// How an answer stands to changes that it has crossed.
  struct Crossing {
    bool happened = false;   // something else was being changed: it may tell how things were before
    bool overtaken = false;  // what changed later has been told already
  };
  /// That of the answer which is being told; none at any other time.
  const std::optional<Crossing>& crossing() const { return crossing_; }
  /// A change was told elsewhere, as by a stream server: answers under way have crossed it.
  void changedElsewhere() { answered_ = ++changes_; }

  /// How many requests were answered since the start, and whether one has gone out since the last answer.
  int heard() const { return heard_; }
  bool waits() const { return waits_; }
  /// The server doesn't take the session key, or no longer.
  Signal<> signedOut;

 private:
  void post(const LastRequest& request);
  void end(const LastRequest& request, rt::HttpReply reply);
  void next();

  std::string address_;
  int busy_ = 0, changing_ = 0, heard_ = 0;
  int changes_ = 0;   // have gone out since the start
  int answered_ = 0;  // the number of the latest one that was
  std::optional<Crossing> crossing_;
  bool waits_ = false;
  std::deque<LastRequest> waiting_;
  LastRequest last_;
  Scope scope_;
};

}  // namespace velora
