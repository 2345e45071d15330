#pragma once

// The older way to present a special guest who starts to come. The game shows UnlockCustomer.

#include "shell/legacy/IUIModule.h"
#include "tables/figures.schema.h"

namespace velora {

class UINewNPCUnlock : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void setGuest(const cspkg::CSResSpecialGuest& guest);

 private:
  void share();
  std::string picture_, name_;
};

}  // namespace velora
