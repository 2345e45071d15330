/*
 * Tests DesktopNative against small shell scripts that take the place of xdg-open and zenity. PATH
 * leads to a temporary folder alone, so a program exists only once install() has written it. Each
 * script leaves its arguments in a file that called() waits for, reads and removes, while settle()
 * keeps polling until an expected effect shows.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

#include "runtime/TestRuntime.h"
#include "runtime/native/DesktopNative.h"

using namespace velora;
using namespace velora::rt;
using testing::ElementsAre;

namespace {

/// A desktop whose programs only write down how they were called.
struct DesktopTest : testing::Test {
  TemporaryFolder folder;
  // Read before the constructor's body changes PATH. The destructor puts it back, and the scripts
  // need it to find commands such as mv.
  const std::string path = std::getenv("PATH");
  DesktopNative native;

  DesktopTest() { setenv("PATH", folder.path().c_str(), 1); }
  ~DesktopTest() override { setenv("PATH", path.c_str(), 1); }

  void install(const std::string& program, const std::string& then) {
    const auto file = folder.path() / program;
    // The arguments go to `new` first and are then renamed, so called() can't read a half-written
    // list.
    std::ofstream(file) << "#!/bin/sh\nPATH='" << path << "'\ncd '" << folder.path().string() << "'\n"
                        << "for each in \"$@\"; do echo \"$each\"; done > new && mv new called\n"
                        << then << "\n";
    std::filesystem::permissions(file, std::filesystem::perms::owner_all);
  }
  /// What the program was called with, one line for each argument.
  std::vector<std::string> called() {
    const auto file = folder.path() / "called";
    // Waits about three seconds at least; after that the list is simply empty and the caller's
    // expectation fails.
    for (int i = 0; i < 3000 && !std::filesystem::exists(file); ++i) usleep(1000);
    std::vector<std::string> lines;
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) lines.push_back(line);
    in.close();
    // Otherwise the next call would find the old arguments.
    std::filesystem::remove(file);
    return lines;
  }
  // Running out of time is no failure here, so an expectation has to follow.
  void settle(const std::function<bool()>& condition, int milliseconds = 3000) {
    for (int i = 0; i < milliseconds && !condition(); ++i) {
      usleep(1000);
      native.poll();
    }
  }
};

TEST_F(DesktopTest, OpensWebAddressesWithoutAShell) {
  EXPECT_FALSE(native.openAddress("http://host/"));  // no browser
  install("xdg-open", "ls /proc/self/fd | wc -l > files");
  // dup() gives a descriptor that programs inherit. If start() didn't close it, the count below
  // would be 5.
  const int open = dup(0);  // such as a connection to a server
  EXPECT_TRUE(native.openAddress("http://host/?a=$(touch x);b&c='d e'"));
  // The command in the address arrives as plain text, with only its spaces encoded.
  EXPECT_THAT(called(), ElementsAre("http://host/?a=$(touch%20x);b&c='d%20e'"));
  int files = 0;
  // The file exists before wc has written into it, so it is read again until it holds a number.
  settle([&] { return std::ifstream(folder.path() / "files") >> files && files > 0; });
  EXPECT_EQ(files, 4);  // the three usual ones, and the folder that ls reads
  close(open);
  // The browser is installed by now, so the refusal comes from the address.
  for (const char* bad : {"file:///etc/passwd", "--help", "/bin/sh", ""})
    EXPECT_FALSE(native.openAddress(bad));
}

TEST_F(DesktopTest, InstallsPackagesOnly) {
  install("xdg-open", "");
  // The endings mislead on purpose: the content decides.
  const auto package = folder.path() / "new.apk_kept", script = folder.path() / "new.deb";
  std::ofstream(package) << "!<arch>\ndebian-binary   1342943816  0     0     100644  4         `\n2.0\n";
  std::ofstream(script) << "#!/bin/sh\n";
  EXPECT_FALSE(native.installPackage(script));
  EXPECT_FALSE(native.installPackage(folder.path() / "missing"));
  EXPECT_TRUE(native.installPackage(package));
  EXPECT_THAT(called(), ElementsAre(package.string()));
}

TEST_F(DesktopTest, LetsThePlayerChooseAFile) {
  const FileDialog::Kind kind{"Images (*.jpg)", {"jpg", "png"}};
  Scope scope;
  std::string chosen;
  const auto choose = [&] {
    return native.choose(scope, kind, [&](const std::filesystem::path& file) { chosen = file.string(); });
  };
  EXPECT_FALSE(choose()) << "there is no dialog";
  // The pause keeps the dialog open for the second choose() and the check that nothing has come
  // yet.
  install("zenity", "sleep .05; echo '/home/me/我的 照片.JPG'");
  EXPECT_TRUE(choose());
  EXPECT_TRUE(choose()) << "one is open already";
  EXPECT_EQ(chosen, "");
  settle([&] { return !chosen.empty(); });
  EXPECT_EQ(chosen, "/home/me/我的 照片.JPG");
  EXPECT_THAT(called(), ElementsAre("--file-selection",
                                    "--file-filter=Images (*.jpg) | *.[jJ][pP][gG] *.[pP][nN][gG]"));
  chosen.clear();
  install("zenity", "touch ended; exit 1");
  EXPECT_TRUE(choose());
  settle([&] { return std::filesystem::exists(folder.path() / "ended"); });
  // This is meant to run out: fifty more polls give a wrong callback the chance to show itself.
  settle([&] { return !chosen.empty(); }, 50);
  EXPECT_EQ(chosen, "") << "nothing was chosen";
}

}  // namespace
