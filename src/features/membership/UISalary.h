#pragma once

// The older screen of a new player's gold. The edition on a web page shows it once the first steps are done.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UISalary : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void showDays();
};

}  // namespace velora
