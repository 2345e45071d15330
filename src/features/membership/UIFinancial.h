#pragma once

// The plans that pay gold back: a page to buy them, and one to collect their returns.

#include "features/membership/FinancialMgr.h"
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
  std::int64_t paidAt_[kPlans.size()] = {};  // when a return has just come
};

}  // namespace velora
