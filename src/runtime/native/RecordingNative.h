#pragma once

// The native calls in tests: keeps what was asked for, and gives the answers that the test wants.

#include <string>
#include <utility>
#include <vector>

#include "runtime/native/Native.h"
#include "runtime/net/WebAddress.h"

namespace velora::rt {

class RecordingNative : public Native {
 public:
  struct Call {
    std::string name;  // "askToLeave", "showMessage", "shareText", "openAddress" or "installPackage"
    std::string text;  // its first argument
    bool operator==(const Call&) const = default;
  };
  std::vector<Call> calls;

  /// What every later call finds: false stands for a device that has none of this.
  bool present = true;

  /// The player answers the question that stands.
  void answer(bool yes) {
    auto leave = std::exchange(leave_, {});
    if (yes && leave) leave();
  }

  bool askToLeave(Scope& scope, const std::string& question, std::function<void()> leave) override {
    if (present) leave_ = scope.guard(std::move(leave));
    return record("askToLeave", question);
  }
  bool showMessage(const std::string& text) override { return record("showMessage", text); }
  bool shareText(const std::string& text, const std::string&) override { return record("shareText", text); }
  bool openAddress(const std::string& address) override {
    return webAddress(address) && record("openAddress", address);
  }
  bool installPackage(const std::filesystem::path& package) override {
    return record("installPackage", package.string());
  }

 private:
  bool record(const char* name, const std::string& text) {
    if (present) calls.push_back({name, text});
    return present;
  }
  std::function<void()> leave_;
};

}  // namespace velora::rt
