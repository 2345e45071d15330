#pragma once

// What each drink brings, and when it is sold out.

#include "features/wine/xiaoshouUI.h"

namespace velora {

class WineMixingInfoPart {
 public:
  explicit WineMixingInfoPart(xiaoshouUI& view);
  void updateData();
  void onPageChange();

 private:
  xiaoshouUI& view_;
  Scope scope_;
};

}  // namespace velora
