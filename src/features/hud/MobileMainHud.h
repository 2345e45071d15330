#pragma once

// What the player reads and taps all the time in the own club: five regions, each with a controller of its
// own, and the buttons for friends and music.
//
// Of menu and music panel one is open at a time, the one that was tapped last; opening either closes the
// friends' bar. What is shown and hidden while the club is furnished or a friend is visited is the same HUD:
// it goes on listening and is up to date when it comes back.

#include "features/hud/MainBottomControl.h"
#include "features/hud/MainMusicPartController.h"
#include "features/hud/MainTop1Control.h"
#include "features/hud/MainTop2Control.h"
#include "features/hud/MainTop3Control.h"
#include "features/hud/MobileMainHudUI.h"
#include "features/hud/TaskStrip.h"
#include "shell/HudButton.h"

namespace velora {

class MobileMainHud : public MobileMainHudUI {
 public:
  /// Opens the menu, or closes it and the music panel.
  void showMenu(bool open);
  /// Leaves only stamina, gold and money, until the own club is shown again.
  void setInParty(bool inParty);
  void onShow() override {
    if (!inParty_) HudPanel::showAll();
  }
  void onHide() override { HudPanel::hideAll(); }

 private:
  void onCompCreated() override;
  void uiPartToggle(trelis::Folder& changed, trelis::Folder& other);
  void showMusicButton();

  bool inParty_ = false;
  std::optional<MainTop1Control> mainTop1Con_;
  std::optional<MainTop2Control> mainTop2Con_;
  std::optional<MainTop3Control> mainTop3Con_;
  std::optional<MainBottomControl> mainBottomCon_;
  std::optional<MainMusicPartController> mainHudMusicCon_;
  std::optional<TaskStrip> tasks_;
};

}  // namespace velora
