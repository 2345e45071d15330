#pragma once

// The upper left of the main HUD: head, level and experience, gift centre, notices and, in debug mode, a
// panel for testers.

#include "features/hud/MainHudTop1UI.h"

namespace velora {

class MainTop1Control {
 public:
  explicit MainTop1Control(MainHudTop1UI& ui);

 private:
  void updateAll();
  void updateHead();
  void updateExp();
  void updateGiftCentre();
  void updateNotices();
  void wireTesterPanel();
  void sendTesterLine();

  MainHudTop1UI& mUI_;
  Scope head_;
  Scope scope_;
};

}  // namespace velora
