#include "runtime/Runtime.h"

#include <cassert>

namespace velora::rt {

namespace {
Runtime* running = nullptr;
}

Runtime::Runtime(const Clock& clock, std::uint64_t seed)
    : clock_(clock),
      random_(seed),
      timers_(clock),
      tweens_(clock),
      stage_(make<Stage>()),
      input_(*stage_, clock) {
  assert(!running);
  running = this;
}

Runtime::~Runtime() {
  stage_->removeChildren();
  while (!order_.empty()) {
    const auto last = order_.back();
    order_.pop_back();
    const auto service = services_[last];  // lives until nothing uses it any more
    services_.erase(last);
  }
  running = nullptr;
}

Runtime& Runtime::current() {
  assert(running);
  return *running;
}

void Runtime::setFrameRate(int framesPerSecond) {
  frameRate_ = std::clamp(framesPerSecond, 1, 60);
}

void Runtime::frame() {
  frameStart.send();
  timers_.run();
  tweens_.step();
  input_.deliver();
  frameEnd.send();
  stage_->tellRender();
}

}  // namespace velora::rt
