#pragma once

// The bar along the lower edge that shows and steers the club's music. It is a thin front of MusicLogic: its
// buttons only call it, and it is drawn anew when MusicLogic tells of a change.

#include "features/hud/MainHudMusicUI.h"
#include "ui/trelis/DragBehavior.h"

namespace velora {

class MainMusicPartController {
 public:
  explicit MainMusicPartController(MainHudMusicUI& ui);

 private:
  void updateUi();
  /// What the title says: the state and the track.
  static std::string title();
  void run();
  /// A title that is too long slides to and fro.
  void resetPos();

  static constexpr int kStep = 5;  // units a frame
  MainHudMusicUI& mui_;
  double x_ = 0;
  bool pointTo_ = true;  // towards the title's end
  Subscription clock_, sliding_;
  std::unique_ptr<trelis::DragBehavior_Util> swipe_;
  Scope scope_;
};

}  // namespace velora
