#pragma once

// Finds the addresses of a host by its name, without holding up the frame.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Scope.h"

namespace velora::rt {

class HostLookup {
 public:
  enum class Kind { IPv4, Any };
  /// Addresses as text, in the order in which they should be tried; empty when the host isn't known.
  using Done = std::function<void(std::vector<std::string> addresses)>;

  HostLookup();
  ~HostLookup();
  HostLookup(const HostLookup&) = delete;
  HostLookup& operator=(const HostLookup&) = delete;

  Subscription find(Scope& scope, std::string host, Done done, Kind kind = Kind::IPv4);

  /// Calls back for what was found. The runtime does this once a frame.
  void poll();

 private:
  struct Question {
    Subscription subscription;
    Done done;
  };
  struct Answers;
  std::shared_ptr<Answers> answers_;  // shared with look-ups under way, which may outlive this object
  std::map<int, Question> questions_;
  int asked_ = 0;
};

}  // namespace velora::rt
