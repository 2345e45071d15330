#pragma once

// A question with a price that changes while it is up.

#include "shell/DynamicMoneyMsgboxUI.h"

namespace velora {

class DynamicMoneyMsgbox : public DynamicMoneyMsgboxUI {
 public:
  /// What is shown is a change of the balance: a cost is below 0.
  void setMoneyGold(std::int64_t value, bool bMoney = true);
  /// The cost that is shown at present.
  int curMoney() const { return curMoney_; }

 private:
  int curMoney_ = 0;
};

}  // namespace velora
