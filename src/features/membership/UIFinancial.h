#pragma once

// The plans that pay gold back: a page to buy them, and one to collect their returns.

#include "features/membership/FinancialMgr.h"
#include "runtime/input/DoubleClick.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITabGroup.h"

namespace velora {

class UIFinancial : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void showPlans();
  void showReturns(std::size_t type);
  void buy(std::size_t type);

  UITabGroup tabs_;
  bool due_[kPlans.size()] = {};
  rt::DoubleClick taps_[kPlans.size()];
};

}  // namespace velora
