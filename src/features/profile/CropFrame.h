#pragma once

// Where the frame lies with which a player cuts a portrait out of a photograph. All places are the stage's.
//
// The frame is a window with a border around it. The window shows what the portrait will hold, and stays on
// the photograph.

#include "runtime/display/Geometry.h"

namespace velora {

struct CropFrame {
  static constexpr double PHOTO_WIDTH = 150,
                          PHOTO_HEIGHT = 220;  // of the portrait, and of the window at zoom 1
  static constexpr double BOUND_THICKNESS = 27;
  static constexpr double kSmallestZoom = 0.2;

  rt::Rect photo;         // as it is shown
  double photoScale = 1;  // of what is shown to the picture's own size
  double x = 0, y = 0;    // the border's upper left corner
  double zoom = 1;

  double width() const { return PHOTO_WIDTH * zoom + 2 * BOUND_THICKNESS; }
  double height() const { return PHOTO_HEIGHT * zoom + 2 * BOUND_THICKNESS; }
  rt::Rect bounds() const { return {x, y, width(), height()}; }
  /// The part of the picture in the window, in its own units.
  rt::Rect part() const;

  /// At zoom 1 in the middle of the photograph.
  void centre();
  /// Whether a press at this place of the frame takes the corner by which it is resized.
  bool hitInCorner(rt::Point local) const;
  void dragTo(rt::Point corner);
  /// Resizes it to where the pointer is. Far outside the photograph nothing happens.
  void scaleTo(rt::Point pointer);
  /// The nearest zoom that is possible, with the upper left corner where it is.
  void setZoom(double wanted);
  /// By the keys. The far edges keep a unit's distance.
  void moveBy(double dx, double dy);
  void shrink(double by);
};

}  // namespace velora
