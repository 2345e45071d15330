#include "runtime/net/HostLookup.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <mutex>
#include <system_error>
#include <thread>

namespace velora::rt {

namespace {

/// Asks the system, which may take many seconds for a host that it doesn't know. A numeric address costs
/// nothing.
std::vector<std::string> ask(const std::string& host, HostLookup::Kind kind, bool numeric) {
  addrinfo wanted{};
  wanted.ai_family = kind == HostLookup::Kind::IPv4 ? AF_INET : AF_UNSPEC;
  wanted.ai_socktype = SOCK_STREAM;
  wanted.ai_flags = numeric ? AI_NUMERICHOST : 0;
  addrinfo* found = nullptr;
  std::vector<std::string> addresses;
  if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return addresses;
  for (const addrinfo* each = found; each; each = each->ai_next) {
    char text[NI_MAXHOST];
    if (getnameinfo(each->ai_addr, each->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0) {
      addresses.push_back(text);
    }
  }
  freeaddrinfo(found);
  return addresses;
}

}  // namespace

struct HostLookup::Answers {
  struct Answer {
    int question;
    std::vector<std::string> addresses;
  };
  std::mutex mutex;
  std::vector<Answer> found;

  void add(int question, std::vector<std::string> addresses) {
    const std::lock_guard lock(mutex);
    found.push_back({question, std::move(addresses)});
  }
};

HostLookup::HostLookup() : answers_(std::make_shared<Answers>()) {}

HostLookup::~HostLookup() = default;

Subscription HostLookup::find(Scope& scope, std::string host, Done done, Kind kind) {
  const int question = ++asked_;
  Subscription subscription = scope.hold(Subscription::open());
  questions_[question] = {subscription, std::move(done)};
  auto numeric = ask(host, kind, true);
  if (!numeric.empty() || host.empty()) {
    answers_->add(question, std::move(numeric));
    return subscription;
  }
  // The system's look-up can't be broken off, so each has a thread of its own that nobody waits for. It
  // touches nothing but the list of answers.
  try {
    std::thread([answers = answers_, question, host = std::move(host), kind] {
      answers->add(question, ask(host, kind, false));
    }).detach();
  } catch (const std::system_error&) {
    answers_->add(question, {});
  }
  return subscription;
}

void HostLookup::poll() {
  std::vector<Answers::Answer> found;
  {
    const std::lock_guard lock(answers_->mutex);
    found.swap(answers_->found);
  }
  for (Answers::Answer& answer : found) {
    const auto held = questions_.extract(answer.question);
    if (!held || !held.mapped().subscription.active()) continue;
    held.mapped().subscription.end();
    held.mapped().done(std::move(answer.addresses));
  }
}

}  // namespace velora::rt
