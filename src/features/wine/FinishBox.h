#pragma once

// Asks whether to pay gold for what time would bring. The price falls while the question is up, and with
// nothing left to pay for it closes.
//
//   finish_.ask([] { return wine().getAllWineMixFshGold(); }, "您的金币不够",
//               [](int gold) { wine().finishAllWineMixing(gold); });

#include <functional>
#include <string>

#include "base/Scope.h"
#include "shell/DynamicMoneyMsgbox.h"

namespace velora {

class FinishBox {
 public:
  /// `poor` is said to who has less than the price.
  void ask(std::function<int()> price, const std::string& poor, std::function<void(int gold)> pay);

 private:
  void update();

  std::function<int()> price_;
  WeakRef<DynamicMoneyMsgbox> box_;
  Scope scope_, asking_;
};

}  // namespace velora
