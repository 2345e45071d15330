#pragma once

// Asks for the password of a party, and goes there with it. The party server says whether it was right.

#include "features/hall/rooms.schema.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UIPartyPassword : public IUIModule {
 public:
  /// Its skin has to be there.
  static void open(const rmpkg::RoomInfoBrief& room);

 private:
  void show(Ref<rt::DisplayObject> skin) override;
  void enter();

  rmpkg::RoomInfoBrief room_;
};

}  // namespace velora
