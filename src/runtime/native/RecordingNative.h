#pragma once

// The native calls in tests: keeps what was asked for.

#include <string>
#include <vector>

#include "runtime/native/FileDialog.h"
#include "runtime/native/Native.h"
#include "runtime/net/WebAddress.h"

namespace velora::rt {

class RecordingNative : public Native, public FileDialog {
 public:
  struct Call {
    std::string name;  // "shareText", "openAddress", "installPackage" or "choose"
    std::string text;  // its first argument
    bool operator==(const Call&) const = default;
  };
  std::vector<Call> calls;

  /// What the player chooses in a file dialog; empty: nothing.
  std::filesystem::path choice;

  /// What every later call finds: false stands for a device that has none of this.
  bool present = true;

  bool shareText(const std::string& text, const std::string&) override { return record("shareText", text); }
  bool openAddress(const std::string& address) override {
    return webAddress(address) && record("openAddress", address);
  }
  bool installPackage(const std::filesystem::path& package) override {
    return record("installPackage", package.string());
  }
  bool choose(Scope& scope, const Kind& kind, Chosen chosen) override {
    if (!record("choose", kind.name)) return false;
    if (!choice.empty()) chosen_ = scope.guard(std::move(chosen));
    return true;
  }
  void poll() override {
    if (const Chosen chosen = std::exchange(chosen_, nullptr)) chosen(choice);
  }

 private:
  Chosen chosen_;
  bool record(const char* name, const std::string& text) {
    if (present) calls.push_back({name, text});
    return present;
  }
};

}  // namespace velora::rt
