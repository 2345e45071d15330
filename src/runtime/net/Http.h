#pragma once

// Requests to web servers.
//
//   http.send(scope, {.url = "http://host/data", .body = bytes}, [](HttpReply reply) {
//     if (reply.ok()) use(reply.body); else trace(reply.error);
//   });
//
// Every request ends in exactly one reply, whatever happens to it, unless its scope or subscription ends
// first: then it is broken off and nothing is called. Replies and progress come in poll(), never inside
// send(). Any number of requests run side by side; whoever wants fewer counts them.
//
// A request with a body is sent once: it takes a connection of its own, so that nothing repeats it.
//
// Only http and https addresses are fetched, redirected ones included, and no https address leads to an http
// one. The servers of https addresses are checked by the system's certificates.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/Scope.h"
#include "runtime/files/Bytes.h"
#include "runtime/time/Clock.h"

namespace velora::rt {

struct HttpRequest {
  std::string url;
  std::vector<std::pair<std::string, std::string>> headers = {};
  std::optional<Bytes> body = {};               // makes it a POST
  std::int64_t timeout = 30'000;                // the longest silence, in ms by the game's clock
  std::size_t largest = std::size_t{64} << 20;  // the longest body that is accepted, in bytes
  /// Bytes received, and how many are expected; 0 while that isn't known.
  std::function<void(std::int64_t received, std::int64_t expected)> onProgress = {};
};

struct HttpReply {
  enum class End {
    Ok,           // a whole reply with a status of 200 to 299
    Status,       // a whole reply with another status
    BadAddress,   // no address that may be fetched, or one that leads to such
    Unreachable,  // no such host, nobody answers there, or nobody who can be trusted
    TimedOut,
    Cut,  // the connection broke before the reply was whole
    TooLarge,
  };
  End end = End::Cut;
  int status = 0;                              // 0 when no reply began
  std::map<std::string, std::string> headers;  // names in lower case
  Bytes body;                                  // whole for Ok and Status, else empty
  std::string error;                           // for the trace; empty for Ok

  bool ok() const { return end == End::Ok; }
};

class Http {
 public:
  using Done = std::function<void(HttpReply)>;

  explicit Http(const Clock& clock);
  ~Http();
  Http(const Http&) = delete;
  Http& operator=(const Http&) = delete;

  Subscription send(Scope& scope, HttpRequest request, Done done);

  /// Moves all requests on and calls back for what has happened. The runtime does this once a frame.
  void poll();
  /// How many requests have not ended yet.
  std::size_t underWay() const;
  /// Waits in real time until something arrives, at most so long. For tests, whose clock stands still
  /// meanwhile.
  void wait(int milliseconds);

 private:
  struct Transfer;
  struct Loop;
  std::shared_ptr<Loop> loop_;
};

}  // namespace velora::rt
