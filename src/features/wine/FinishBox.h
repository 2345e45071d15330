#pragma once

// Asks whether to pay gold for what time would bring. The price falls while the question is up, and with
// nothing left to pay for it closes.
//
//   finish_.ask([] { return wine().getAllWineMixFshGold(); },
//               [](int gold) { wine().finishAllWineMixing(gold); });

#include <functional>

#include "base/Scope.h"
#include "shell/DynamicMoneyMsgbox.h"

namespace velora {

class FinishBox {
 public:
  void ask(std::function<int()> price, std::function<void(int gold)> pay);

 private:
  void update();

  std::function<int()> price_;
  WeakRef<DynamicMoneyMsgbox> box_;
  Scope scope_, asking_;
};

}  // namespace velora
