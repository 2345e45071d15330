/*
 * Ends the current state before pointing current_ at the next, which the caller has to start
 * itself. An unknown name stands for the current state and so gives false.
 */
#include "tables/ResStatesMachine.h"

namespace velora {

ResStatesMachine& ResStatesMachine::instance() {
  static ResStatesMachine machine;
  return machine;
}

bool ResStatesMachine::turnState(std::string_view stateID) {
  IResState* next = stateID == RES_STATE_TEMP    ? static_cast<IResState*>(&reply_)
                    : stateID == RES_STATE_LOCAL ? &local_
                                                 : current_;
  if (next == current_) return false;
  current_->end();
  current_ = next;
  return true;
}

}  // namespace velora
