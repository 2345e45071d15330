/*
 * Keeps the questions to the room manager in the order they were asked and gives each answer to
 * the first one it fits. A question is sent at once, or when the connection stands.
 */
#include "features/hall/RoomLink.h"

#include <algorithm>

#include "features/hall/codes.schema.h"
#include "runtime/Runtime.h"

namespace velora {

void RoomLink::ask(Question question) {
  released_ = false;
  waiting_.push_back(std::move(question));
  // Only the first question starts the timer; later ones must not put it off while the server is
  // silent.
  if (waiting_.size() == 1) await();
  if (link_.isConnected()) {
    link_.send(waiting_.back().package);
  } else if (!link_.isConnecting()) {
    link_.connect();
  }
}

void RoomLink::await() {
  patience_.end();
  if (waiting_.empty()) return;
  patience_ = rt::Runtime::current().timers().after(scope_, link_.kPatience, [this] { fail(); });
}

void RoomLink::release() {
  released_ = true;
  if (waiting_.empty()) link_.disconnect();
}

/// Nothing is asked again by itself.
void RoomLink::fail() {
  link_.disconnect();
  patience_.end();
  // The queue is emptied first, so whoever is called here may ask again without losing the new
  // question.
  for (auto& each : std::exchange(waiting_, {})) each.answer(nullptr);
}

void RoomLink::take(const rmpkg::RMSRV_CSPkg& package) {
  if (package.head.cmd == rmpkg::CS_ROOM_CMD_NONE) return;
  const bool isRefusal = package.head.cmd == rmpkg::CS_ROOM_CMD_ERROR_RESULT;
  // With A, B and C waiting and an answer that fits B, A is called with none, B gets the package,
  // and C waits on with a fresh timer. A refusal ends the first in the queue.
  const auto meant = std::ranges::find_if(
      waiting_, [&](const Question& each) { return isRefusal || each.isAnswer(package); });
  if (meant == waiting_.end()) return;
  // What the server has passed over gets no answer any more.
  const std::vector<Question> over(std::make_move_iterator(waiting_.begin()),
                                   std::make_move_iterator(meant + 1));
  waiting_.erase(waiting_.begin(), meant + 1);
  await();
  for (const Question& each : over) {
    each.answer(&each == &over.back() && !isRefusal ? &package : nullptr);
  }
  if (released_) release();
}

}  // namespace velora
