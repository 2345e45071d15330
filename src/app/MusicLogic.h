#pragma once

// The club's background music: all tracks of the list in a shuffled order, again and again.
//
// While a track plays the next one is fetched; one that is not there in time is left out until the next
// shuffling. The music stands still while the game is in the back, which changes nothing about the player's
// choice to hear it or not. Every change of the track or the pause fires MOBILE_MUSIC_CHANGE.

#include <deque>
#include <optional>

#include "app/MusicList.h"
#include "base/Scope.h"
#include "runtime/Runtime.h"

namespace velora {

class MusicLogic {
 public:
  static constexpr const char* kList = "music/defaultmusic.xml?ver=Ver.Niteko1.012Demo0_Build116";

  MusicLogic();

  /// Loads the list and begins.
  void musicInit();
  void NextMusic();
  /// Back to the track before, at most to the first one since the last shuffling.
  void PrevMusic();
  /// The player's choice, kept in the settings.
  void pauseCurrentMusic() { choose(false); }
  void resumeMusic() { choose(true); }
  void setOn(bool on);

  /// None before the first one has been played.
  const MusicDesc* getCurMusic() const { return current_ ? &*current_ : nullptr; }
  bool sounding() const { return on_ && inFront_ && playing_.active(); }
  /// How far the current one has come, in ms.
  std::int64_t position() const { return playing_.active() ? rt::Runtime::current().sound().position() : 0; }

 private:
  void choose(bool on);
  void startCycle();
  void fetchFirst();
  void play(const MusicDesc& track);
  void stop();
  void setPaused();
  static void tellChange();

  std::vector<MusicDesc> list_;
  std::deque<MusicDesc> toPlay_;
  std::vector<MusicDesc> played_;
  std::optional<MusicDesc> current_;
  bool begun_ = false;  // the current one, and it is not among the played ones yet
  bool on_ = true, inFront_ = true;
  int damaged_ = 0;  // tracks in a row that could not be played
  Subscription playing_;
  Scope fetch_, scope_;
};

}  // namespace velora
