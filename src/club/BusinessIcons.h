#pragma once

// What is shown above a piece that earns money: how long until it can be collected, that it can, or that the
// piece is broken. A tap on the last two collects the money and repairs the piece.

#include "club/Furniture.h"
#include "club/SignTap.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Shape.h"

namespace velora {

/// How the business of a piece stands.
struct BusinessFrn {
  enum Status { RUNNING = 1, BROKEN = 2 };
  int status = RUNNING;
  int leftSeconds = 0;   // until the money can be collected
  int gatherPeriod = 0;  // minutes from one time to the next
  std::uint32_t income = 0;
};

class BusinessIcons {
 public:
  explicit BusinessIcons(Furniture& piece);
  ~BusinessIcons();

  void update(const BusinessFrn& state);

 private:
  /// Shows this icon, made when it is first needed, in place of the one before; none for an empty name.
  void show(const std::string& symbol);
  void watchPointer(bool watch);
  void updateTimeLeft();
  void showWhole(rt::DisplayObject& tip);
  void onTap(SignTap& tap);
  void collect();
  void repair();

  Furniture& piece_;
  BusinessFrn state_;
  std::map<std::string, Ref<rt::Clip>> icons_;
  std::string shown_;
  Ref<rt::Container> area_;  // where the pointer makes the time left appear
  Scope scope_;
};

}  // namespace velora
