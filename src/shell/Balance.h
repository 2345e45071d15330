#pragma once

// What the player owns, as it stands under every list that sells something. It follows each change by itself;
// a layout only names it:
//
//   <Balance x="25" y="433" posBehavior="HM,B"/>

#include "core/EventCenter.h"
#include "shell/BalanceUI.h"

namespace velora {

class Balance : public BalanceUI, public IActionListener {
 public:
  void onAction(const IEvent&) override { update(); }

 protected:
  void onCompCreated() override;

 private:
  void update();
};

}  // namespace velora
