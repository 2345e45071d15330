#pragma once

// Asks the file server for the newest version before the player signs in, and offers to install it.
//
// "versionData.dat" holds the version, the size and the digest of the newest package. A newer first number
// means that the player has to update; any other newer version can be skipped. Whatever cannot be had, the
// game goes on.

#include <functional>
#include <optional>
#include <string>

#include "runtime/files/Bytes.h"
#include "start/BeforeLoginDialogUI.h"

namespace velora {

struct VersionData {
  std::string newestProgramVersion;  // numbers with dots between them
  std::string md5;                   // of the package, in hexadecimal
  std::uint32_t size = 0;            // of the package, in bytes

  /// What to publish for a package.
  static VersionData of(const std::string& version, const rt::Bytes& package);
  rt::Bytes write() const;
  static std::optional<VersionData> read(const rt::Bytes& file);
  bool fits(const rt::Bytes& package) const;
};

enum class Update { None, Possible, Must };
Update compareVersions(const std::string& current, const std::string& newest);

class UpdateCheckDialog : public BeforeLoginDialogUI {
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
