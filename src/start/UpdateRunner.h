#pragma once

// Asks the file server for the newest version before the player signs in, and offers to install it.
//
// A newer first number means that the player has to update; any other newer version can be skipped. Whatever
// cannot be had, the game goes on. Only what the publisher of the game has signed counts (VersionData.h), and
// only from an address that nobody can listen in on: https, or this machine.

#include <functional>
#include <optional>
#include <string>

#include "start/UpdateCheckDialogUI.h"
#include "start/VersionData.h"

namespace velora {

enum class Update { None, Possible, Must };
Update compareVersions(const std::string& current, const std::string& newest);

class UpdateCheckDialog : public UpdateCheckDialogUI {
 public:
  /// Adds a line. The last three are shown.
  void outPutLn(const std::string& line);

 private:
  std::vector<std::string> lines_;
};

class UpdateRunner {
 public:
  static constexpr const char* kPackage = "vantormobile_new.apk";

  explicit UpdateRunner(std::function<void()> goOn) : goOn_(std::move(goOn)) {}
  void start();

 private:
  void take(const std::optional<VersionData>& newest);
  void download();
  void install();
  void offer(bool skip, bool update);
  void showProgress(bool shown);
  void handOver();

  std::function<void()> goOn_;
  Ref<UpdateCheckDialog> dialog_;
  VersionData newest_;
  bool must_ = false;
  Scope download_, scope_;
};

}  // namespace velora
