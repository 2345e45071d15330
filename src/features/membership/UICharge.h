#pragma once

// The older recharge screen. Nothing opens it; it buys by the same rules as the recharge dialog.

#include "features/membership/Recharge.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITabGroup.h"

namespace velora {

class UICharge : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void OnPayChanelGroupClick(int index);
  void OnBuyGoldGroupClick(int index);
  void onTextInput();
  void updatePayAmout();
  void onChargeRsp(const Recharge::Outcome& outcome);
  void showGroup(std::string_view name);

  UITabGroup m_payChanelGroup, m_buyGoldGroup;
  int m_buyGoldNum = 300, m_payChannel = Recharge::Coins;
};

}  // namespace velora
