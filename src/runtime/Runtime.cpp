#include "runtime/Runtime.h"

#include <malloc.h>

#include <cassert>

#include "runtime/KeptPicture.h"

namespace velora::rt {

namespace {
Runtime* running = nullptr;
}

Runtime::Runtime(Outside outside)
    : clock_(outside.clock),
      random_(outside.seed),
      timers_(clock_),
      tweens_(clock_),
      stage_(make<Stage>()),
      input_(*stage_, clock_),
      files_(std::move(outside.folders)),
      http_(clock_),
      tcp_(clock_),
      network_(clock_, std::move(outside.networkInterfaces)),
      sound_(clock_),
      native_(outside.native) {
  assert(!running);
  running = this;
  ::mallopt(M_MMAP_THRESHOLD, 256 << 10);  // the memory of a picture goes back to the system with the picture
}

Runtime::~Runtime() {
  clear();
  running = nullptr;
}

bool Runtime::renew() {
  if (!startsAgain_) return false;
  clear();
  frameRate_ = kFrameRate;
  startsAgain_ = quitting_ = false;
  return true;
}

void Runtime::clear() {
  stage_->removeChildren();
  {  // what moves or waits may hold the last of a screen, which needs the services to end
    const Tweens moving = std::move(tweens_);
    const Timers waiting = std::move(timers_);
  }
  while (!order_.empty()) {
    const auto last = order_.back();
    order_.pop_back();
    const auto service = services_[last];  // lives until nothing uses it any more
    services_.erase(last);
  }
}

Runtime& Runtime::current() {
  assert(running);
  return *running;
}

void Runtime::setFrameRate(int framesPerSecond) {
  frameRate_ = std::clamp(framesPerSecond, 1, 60);
}

void Runtime::frame() {
  const Subscription& kept = service<KeptPicture>().until;
  const bool wasKept = kept.active();
  frameStart.send();
  timers_.run();
  tweens_.step();
  files_.poll();
  http_.poll();
  tcp_.poll();
  network_.poll();
  sound_.poll();
  native_.poll();
  if (wasKept || kept) input_.nothingSeen();
  input_.deliver();
  frameEnd.send();
  stage_->tellRender();
}

}  // namespace velora::rt
