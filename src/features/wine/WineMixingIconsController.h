#pragma once

// The ten places of the mixing queue, in a row: what is being mixed fills from below. A tap takes a drink
// out; holding a special place tells what it is for.

#include "features/wine/ClubWine.h"
#include "features/wine/Part_DuilieUI.h"

namespace velora {

class WineMixingIconsController {
 public:
  /// The box holds item0 to item9.
  explicit WineMixingIconsController(trelis::Box& places);

  void update();
  /// Only how far the first drink has come.
  void updateProgress();
  /// Where the next drink lands, in the coordinates of the box.
  rt::Point getWineMixingLength() const;

  /// What a special place does; empty for others.
  static std::string textOf(const cspkg::CSSpecialWineQueueElement& mark);
  /// Shows what the next glass takes, or why it is not to be had yet.
  static void expandMixingGlass();

 private:
  void show(Part_DuilieUI& place, const WineMixingInfo& slot);
  void showMark(Part_DuilieUI& place, const WineMixingInfo& slot);

  std::vector<Part_DuilieUI*> places_;
  std::int64_t pressedAt_ = 0;
  Scope scope_;
};

}  // namespace velora
