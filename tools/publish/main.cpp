// Publishes a new version of the game: makes the key that releases are signed with, and signs with it.

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "start/UpdateRunner.h"
#include "start/VersionData.h"

namespace {

using namespace velora;

constexpr const char* kUsage =
    "Usage: publish key FILE                     makes a private key\n"
    "       publish update KEY VERSION PACKAGE   writes versionData.dat beside the package\n";

int fail(const std::string& reason) {
  std::cerr << reason << '\n';
  return 1;
}

std::optional<std::string> contentOf(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  return std::string{std::istreambuf_iterator<char>(in), {}};
}

// Creating the file and writing the key go through one descriptor: O_EXCL refuses a path that
// exists already, so an older key is never overwritten, and 0600 gives only the owner access from
// the first moment.
int makeKey(const std::string& path) {
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (file < 0) return fail("Cannot make a new file " + path);
  const UpdateKey key;
  const std::string text = key.write() + "\n";
  const bool written = write(file, text.data(), text.size()) == static_cast<ssize_t>(text.size());
  // close() comes first in the test so that the descriptor is closed after a failed or short write
  // too. The file itself stays behind then and has to be removed before the same path can be tried
  // again.
  if (close(file) != 0 || !written) return fail("Cannot write " + path);
  std::cout << "Keep " << path << " safe and to yourself. Games check with its public half,\n"
            << "kReleaseKey in src/start/VersionData.h:\n"
            << key.publicHalf() << '\n';
  return 0;
}

int signUpdate(const std::string& keyFile, const std::string& version, const std::string& packageFile) {
  const auto key = UpdateKey::read(contentOf(keyFile).value_or(""));
  if (!key) return fail(keyFile + " holds no key");
  const auto package = contentOf(packageFile);
  if (!package || package->empty()) return fail("Cannot read " + packageFile);
  // Only the last part of the path changes: `out/game.zip` gives `out/versionData.dat`.
  const auto out = std::filesystem::path(packageFile).replace_filename("versionData.dat");
  const std::string data = rt::textOf(VersionData::of(version, rt::bytesOf(*package), *key).write());
  // The flush makes the stream report a full disk here, before success is announced; otherwise the
  // text could still sit in the buffer when the state is tested.
  if (!(std::ofstream(out, std::ios::binary) << data << std::flush))
    return fail("Cannot write " + out.string());
  std::cout << "Put " << out.string() << " on the file server, and the package as " << UpdateRunner::kPackage
            << '\n';
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  // The program's own name is skipped, so `publish key FILE` makes two words and `publish update
  // KEY VERSION PACKAGE` four. Wrong usage ends with 2, failed work with 1.
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.size() == 2 && words[0] == "key") return makeKey(words[1]);
  if (words.size() == 4 && words[0] == "update") return signUpdate(words[1], words[2], words[3]);
  std::cerr << kUsage;
  return 2;
}
