#pragma once

// The older message boxes: a notice (UIID_MBTOP_OK), a question (UIID_MBTOP_YESNO) and two questions with an
// amount (UIID_MONEY_YESNO, UIID_MONEY_YESNO_VIP). Which buttons and signs a box has is up to its skin. New
// code asks by GameUtil.
//
// Texts are marked up. A button only calls; whoever opened the box hides it.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIMBTop : public IUIModule {
 public:
  using Call = std::function<void()>;

  void show(Ref<rt::DisplayObject> skin) override;
  void setContext(const std::string& content, Call yes, Call no = {});
  /// Shows an amount of paper money or gold. A cost is below 0.
  void setMoneyGold(std::int64_t amount, bool bMoney = true);
  /// The cost that is shown at present, for prices that change.
  int goldUsed() const { return goldUsed_; }

 private:
  Call yes_, no_;
  int goldUsed_ = 0;
};

}  // namespace velora
