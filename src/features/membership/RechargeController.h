#pragma once

// The recharge dialog: the player buys gold. Every question about missing gold leads here.

#include "features/membership/Recharge.h"
#include "features/membership/RechargeControllerUI.h"

namespace velora {

class RechargeController : public RechargeControllerUI {
 private:
  void onCompCreated() override;
  void onSelectMode();
  void onSelectGold();
  void onTextInput();
  int typedGold() const;
  void updatePayAmout();
  void updateGold();
  void sendChargeReq();
  void onChargeRsp(const Recharge::Outcome& outcome);
  void showBox(const Ref<trelis::Box>& box);

  int m_buyGoldNum = 300, m_payChannel = Recharge::Coins;
};

}  // namespace velora
