#pragma once

// Plays music from MP3, OGG and WAV files, one at a time.
//
// Position and end follow the game's clock. On a machine without a sound device everything runs the same,
// only unheard, and each piece looks for one anew; so it does with SDL's "dummy" driver, which tests use.

#include <cstdint>
#include <filesystem>
#include <functional>

#include "base/Scope.h"
#include "runtime/time/Clock.h"

struct _Mix_Music;

namespace velora::rt {

class Sound {
 public:
  explicit Sound(const Clock& clock) : clock_(clock) {}
  ~Sound();
  Sound(const Sound&) = delete;
  Sound& operator=(const Sound&) = delete;

  /// Plays a file, `from` milliseconds after its beginning, in place of what sounded before. `onEnd` is
  /// called when it has played to its end, not when it is stopped or replaced. Ending the subscription stops
  /// it. A file that can't be played gives an ended subscription, and calls nothing.
  Subscription play(Scope& scope, const std::filesystem::path& file, std::int64_t from = 0,
                    std::function<void()> onEnd = {});
  void stop();

  void pause();
  void resume();
  /// Something sounds and isn't paused.
  bool playing() const { return subscription_.active() && !paused_; }
  /// Milliseconds since the beginning of the file; 0 when there is none.
  std::int64_t position() const;

  /// From 0 to 1; holds for all that is played.
  void setVolume(double volume);

  /// Tells the end. The runtime does this once a frame.
  void poll();

 private:
  bool open(const char* driver = nullptr);
  void close();
  bool load(const std::filesystem::path& file);
  bool measure(const std::filesystem::path& file);
  void release();

  const Clock& clock_;
  bool opened_ = false;  // the player's device, which stays open
  bool heard_ = false;   // it is no dummy
  double volume_ = 1;
  _Mix_Music* music_ = nullptr;  // none while there is no device
  Subscription subscription_;
  std::function<void()> onEnd_;
  bool paused_ = false;
  std::int64_t length_ = 0;    // ms
  std::int64_t position_ = 0;  // at `since_`
  std::int64_t since_ = 0;
};

}  // namespace velora::rt
