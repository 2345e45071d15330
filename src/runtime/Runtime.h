#pragma once

// The running game: its stage, its time and its doors to the outside, all driven by frame().
//
// main makes one from the real clock, folders and network; a test makes one from its own and calls frame()
// itself. There is one at a time, Runtime::current(). Whatever exists once for the whole game is a service of
// it: made on first use, gone with the runtime, in the reverse order.

#include <functional>
#include <memory>
#include <random>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Signal.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Files.h"
#include "runtime/input/Input.h"
#include "runtime/native/Native.h"
#include "runtime/net/Http.h"
#include "runtime/net/NetworkState.h"
#include "runtime/net/Tcp.h"
#include "runtime/sound/Sound.h"
#include "runtime/time/Clock.h"
#include "runtime/time/Timers.h"
#include "runtime/time/Tween.h"

namespace velora::rt {

class Runtime {
 public:
  static constexpr int kFrameRate = 12;  // frames a second, until somebody sets another one

  /// What the game finds around it. All of it outlives the runtime.
  struct Outside {
    const Clock& clock;
    std::uint64_t seed;  // of its random numbers
    Folders folders;
    Native& native;
    NetworkState::Look networkInterfaces = NetworkState::ofSystem;
  };

  explicit Runtime(Outside outside);
  ~Runtime();
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;

  static Runtime& current();

  const Clock& clock() const { return clock_; }
  Stage& stage() { return *stage_; }
  Input& input() { return input_; }
  Timers& timers() { return timers_; }
  Tweens& tweens() { return tweens_; }
  std::mt19937_64& random() { return random_; }
  Files& files() { return files_; }
  Http& http() { return http_; }
  Tcp& tcp() { return tcp_; }
  NetworkState& network() { return network_; }
  Sound& sound() { return sound_; }
  Native& native() { return native_; }

  int frameRate() const { return frameRate_; }
  void setFrameRate(int framesPerSecond);
  /// Milliseconds from one frame to the next.
  std::int64_t frameLength() const { return 1000 / frameRate_; }

  /// One frame: its start is told; timers, tweens, network and input have their turn; its end is told;
  /// layouts that asked are made. Drawing comes after it, when the stage needs it.
  void frame();
  Signal<> frameStart, frameEnd;

  /// The game comes to the front, or goes to the back.
  Signal<> activated, deactivated;
  /// The person closes the window. Whoever hears it decides; nobody: the game ends.
  Signal<> closing;
  void askToClose() { closing.heard() ? closing.send() : quit(); }
  /// Asks the main loop to end.
  void quit() { quitting_ = true; }
  bool quitting() const { return quitting_; }
  /// Asks it to end the game and to begin another one.
  void startAgain() { startsAgain_ = quitting_ = true; }
  /// After the game has ended: whether another one begins. All that the last one has left is gone then.
  bool renew();

  /// The one T of this game.
  template <class T>
  T& service() {
    auto& slot = services_[std::type_index(typeid(T))];
    if (!slot) {
      auto made = std::make_shared<T>();
      services_[std::type_index(typeid(T))] = made;  // making it may have made others
      order_.push_back(std::type_index(typeid(T)));
      return *made;
    }
    return *static_cast<T*>(slot.get());
  }

 private:
  void clear();

  const Clock& clock_;
  std::mt19937_64 random_;
  int frameRate_ = kFrameRate;
  bool quitting_ = false, startsAgain_ = false;
  Timers timers_;
  Tweens tweens_;
  Ref<Stage> stage_;
  Input input_;
  Files files_;
  Http http_;
  Tcp tcp_;
  NetworkState network_;
  Sound sound_;
  Native& native_;
  std::unordered_map<std::type_index, std::shared_ptr<void>> services_;
  std::vector<std::type_index> order_;
};

/// The one T of the running game.
template <class T>
T& the() {
  return Runtime::current().service<T>();
}

}  // namespace velora::rt
