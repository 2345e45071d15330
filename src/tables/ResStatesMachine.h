#pragma once

// Which of the two states answers for the tables. A run begins with the local one.

#include "tables/ResLocalStates.h"
#include "tables/ResTempState.h"

namespace velora {

class ResStatesMachine {
 public:
  static constexpr const char* RES_STATE_TEMP = "ResStateTemp";
  static constexpr const char* RES_STATE_LOCAL = "ResStateLocal";

  static ResStatesMachine& instance();

  IResState& curState() { return *current_; }
  /// False, and nothing changes, when that state is the current one already.
  bool turnState(std::string_view stateID);

 private:
  ResTempState reply_;
  ResLocalStates local_;
  IResState* current_ = &local_;
};

}  // namespace velora
