#pragma once

// The native calls in tests: keeps what was asked for.

#include <string>
#include <vector>

#include "runtime/native/Native.h"
#include "runtime/net/WebAddress.h"

namespace velora::rt {

class RecordingNative : public Native {
 public:
  struct Call {
    std::string name;  // "shareText", "openAddress" or "installPackage"
    std::string text;  // its first argument
    bool operator==(const Call&) const = default;
  };
  std::vector<Call> calls;

  /// What every later call finds: false stands for a device that has none of this.
  bool present = true;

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
};

}  // namespace velora::rt
