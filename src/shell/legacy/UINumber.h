#pragma once

// A number made of digit pictures, which overlap by the gap that belongs to their skin.
//
//   const auto gain = make<UINumber>("num_moneyadd", -8);
//   gain->show(50, true);                                                    // "+50"
//   g_ui->addFlyObjectExisted(scope_, gain, place, UIManager::FLYTYPE_TIP);
//
// A number skin has the digits 1 to 9 in its frames 1 to 9, then 0, plus, minus and the decimal point.

#include "runtime/display/Container.h"

namespace velora {

class UINumber : public rt::Container {
 public:
  enum Align { ALIGN_LEFT = 1, ALIGN_MID, ALIGN_RIGHT };

  explicit UINumber(std::string skin, int gap = 0, Align align = ALIGN_LEFT, int rectWidth = 0)
      : skin_(std::move(skin)), gap_(gap), align_(align), rectWidth_(rectWidth) {}

  /// Takes the place and the width of a child of a screen, which leaves it.
  void setRectTarget(rt::DisplayObject& placeholder);
  /// A negative value shows its minus only with the sign.
  void show(double value, bool sign = false);
  double value() const { return value_; }

 private:
  void layOut();

  std::string skin_;
  int gap_;
  Align align_;
  int rectWidth_;  // of the box in which it is aligned
  double value_ = 0;
};

}  // namespace velora
