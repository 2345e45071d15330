#pragma once

// The daily draw. The server decides it, and has paid at once: what is won is held back until the reels have
// shown it, and comes all the same if nobody shows it.

#include <cstdint>

#include "runtime/display/Geometry.h"
#include "shell/Act.h"

namespace cspkg {
struct CSDayGiftRsp;
struct CSResDayGift;
}  // namespace cspkg

namespace velora {

class DailyLottery {
 public:
  /// How many draws are left today: one, and more for members.
  static int drawsLeft();

  void draw();
  /// Comes once for each draw, with the row. None after a refusal, and when nobody can tell: then there is
  /// nothing to show.
  Signal<const cspkg::CSResDayGift*> drawn;

  static constexpr std::uint32_t kSymbols = 4;
  std::uint32_t win() const { return win_; }
  /// Lets the win fly to the counter.
  void payOut(rt::Point from);
  /// Whoever shows the draw says so, and that it is over.
  void setShown(bool shown);

 private:
  void onDrawn(const cspkg::CSDayGiftRsp& reply);
  void collect();

  Busy drawing_;
  const cspkg::CSResDayGift* row_ = nullptr;
  std::uint32_t win_ = 0;  // not shown yet
  bool isShown_ = false;
  Scope scope_;
};

}  // namespace velora
