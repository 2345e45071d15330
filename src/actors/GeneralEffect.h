#pragma once

// An effect over the whole screen: a clip from a pack, shown a number of times with pauses between.
//
//   auto sparks = std::make_shared<GeneralEffect>(layer);
//   sparks->setDelay(1000);
//   sparks->setPlayTimes(2);
//   sparks->setWaitTime(500);
//   sparks->loadRes("res/effect/sparks.pack");   // 1000 ms of sparks, 500 ms of rest, 1000 ms of sparks
//
// The clip has the name of its pack.

#include <memory>
#include <string>
#include <vector>

#include "runtime/display/Container.h"

namespace velora {

class GeneralEffect {
 public:
  explicit GeneralEffect(Ref<rt::Container> layer) : layer_(std::move(layer)) {}
  ~GeneralEffect() { stop(); }

  // In ms
  void setDelay(int shown) { delay_ = shown; }
  void setWaitTime(int between) { waitTime_ = between; }
  void setPlayDelay(int before) { playDelay_ = before; }
  void setPlayTimes(int times) { playTimes_ = times; }

  void loadRes(const std::string& res);
  /// Takes it off the screen; it does not come back.
  void stop();
  /// It has stopped, or was over.
  std::function<void()> ended;

 private:
  void load(const std::string& res);
  void show();

  Ref<rt::Container> layer_;
  Ref<rt::DisplayObject> picture_;
  int delay_ = 0, playTimes_ = 0, waitTime_ = 0, playDelay_ = 0;
  Scope scope_;
};

class GeneralEffectMgr {
 public:
  ~GeneralEffectMgr() { reset(); }  // each that ends is taken off the list, which still has to be whole

  /// Keeps it until it ends.
  void hold(const std::shared_ptr<GeneralEffect>& effect);
  /// Stops them all.
  void reset();

 private:
  std::vector<std::shared_ptr<GeneralEffect>> effectVec_;
};

}  // namespace velora
