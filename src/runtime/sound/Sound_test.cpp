/*
 * Plays silent WAV files through Sound under a clock that the tests move by hand. SDL's dummy
 * driver stands for a machine without a device, where the clock alone brings the end. Its disk
 * driver stands for a real device, which consumes the sound in its own time and leaves a recording
 * to measure.
 */
#include "runtime/sound/Sound.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <fstream>
#include <thread>

#include "runtime/TestRuntime.h"
#include "runtime/sound/TestSound.h"

using namespace velora;
using namespace velora::rt;

namespace {

struct SoundTest : testing::Test {
  TemporaryFolder folder;
  ManualClock clock;
  Scope scope;
  int ends = 0;

  // Set anew for each test, because device() changes the driver for the whole process.
  SoundTest() { setenv("SDL_AUDIODRIVER", "dummy", 1); }

  std::filesystem::path silence(int milliseconds) const {
    const std::filesystem::path path = folder.path() / (std::to_string(milliseconds) + ".wav");
    std::ofstream(path, std::ios::binary) << silentTrack(milliseconds);
    return path;
  }
  /// A device for SDL, which writes into a file what it hears, as fast as it is asked to.
  std::filesystem::path device(const char* name) const {
    const std::filesystem::path file = folder.path() / name;
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "10", 1);  // ms for each buffer, or a slow machine hears seconds of silence
    return file;
  }
  std::function<void()> count() {
    return [this] { ++ends; };
  }
};

TEST_F(SoundTest, RunsByTheClockWithoutADevice) {
  Sound sound(clock);
  EXPECT_TRUE(sound.play(scope, silence(1000), 200, count()).active());
  clock.advance(300);
  EXPECT_EQ(sound.position(), 500);
  sound.pause();
  clock.advance(5000);
  sound.poll();
  EXPECT_EQ(sound.position(), 500);
  EXPECT_FALSE(sound.playing());
  // The 5000 ms of the pause don't count: 500 + 499 is 999, one short of the end.
  sound.resume();
  clock.advance(499);
  sound.poll();
  EXPECT_EQ(ends, 0);
  clock.advance(1);
  sound.poll();
  sound.poll();
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(sound.playing());
  EXPECT_EQ(sound.position(), 0);
}

TEST_F(SoundTest, OnlyAPlayedEndIsTold) {
  Sound sound(clock);
  sound.play(scope, silence(100), 0, count());                                               // replaced
  // The callback starts a new piece from within poll(), which must survive the end of the old one.
  sound.play(scope, silence(200), 0, [&] { sound.play(scope, silence(100), 0, count()); });  // plays the next
  clock.advance(200);
  sound.poll();
  EXPECT_TRUE(sound.playing());
  EXPECT_EQ(ends, 0);
  sound.stop();

  std::ofstream(folder.path() / "broken.mp3") << "no music";
  for (const char* bad : {"broken.mp3", "missing.ogg"}) {
    EXPECT_FALSE(sound.play(scope, folder.path() / bad, 0, count()).active());
    EXPECT_FALSE(sound.playing());
  }
  {
    Scope owner;
    sound.play(owner, silence(100), 0, count());
  }
  EXPECT_FALSE(sound.playing());
  clock.advance(1000);
  sound.poll();
  EXPECT_EQ(ends, 0);
}

TEST_F(SoundTest, ADeviceThatComesLaterIsHeardWithTheNextPiece) {
  // SDL can't create its file while the folder "later" is missing, so opening the device fails
  // until the test creates it.
  const std::filesystem::path heard = device("later/heard");
  Sound sound(clock);
  for (int piece = 1; piece <= 2; ++piece) {
    ASSERT_TRUE(sound.play(scope, silence(200), 0, count()).active());
    clock.advance(200);
    sound.poll();
    EXPECT_EQ(ends, piece) << "it goes by the clock";
  }
  std::filesystem::create_directory(heard.parent_path());
  sound.play(scope, silence(20'000), 0, count());
  EXPECT_TRUE(std::filesystem::exists(heard));
  // The clock is at the end at once, but 20 s are some 215 buffers of 4096 samples, which take the
  // device over 2 s at 10 ms each.
  clock.advance(20'000);
  sound.poll();
  EXPECT_EQ(ends, 2) << "the device decides";
}

TEST_F(SoundTest, ADeviceDecidesWhenTheEndIsReached) {
  const std::filesystem::path recording = device("heard");
  Sound sound(clock);
  ASSERT_TRUE(sound.play(scope, silence(3000), 1000, count()).active());
  clock.advance(10'000);
  sound.poll();
  EXPECT_EQ(ends, 0);
  EXPECT_EQ(sound.position(), 3000);
  // Two seconds are about 22 buffers, so some 220 ms suffice; the limit only keeps a failure from
  // hanging.
  for (int i = 0; i < 3000 && ends == 0; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    sound.poll();
  }
  EXPECT_EQ(ends, 1);
  // Two seconds of two 16-bit channels at 44100 Hz, and no more than some buffers around them.
  const auto heard = static_cast<double>(std::filesystem::file_size(recording));
  EXPECT_NEAR(heard / (44100 * 4), 2, 1);
}

}  // namespace
