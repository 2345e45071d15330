#pragma once

// The base of what is drawn with lines and letters: shapes and texts. The content is drawn once at the
// density of the window and kept until it changes.

#include "runtime/display/Compose.h"
#include "runtime/display/DisplayObject.h"

namespace velora::rt {

class Drawing : public DisplayObject {
 protected:
  /// Draws the content in the object's own units.
  virtual void ink(cairo_t* cairo) const = 0;
  /// Where ink() draws, lines and outlines included.
  virtual Rect inkBounds() const = 0;
  /// The content is another one now.
  void redraw();

  void paint(Canvas& canvas, const Matrix& matrix, double alpha) const override;
  bool reactsToPointer() const override { return false; }

 private:
  mutable Rendering rendering_;
  mutable Point corner_;  // of the rendering
};

}  // namespace velora::rt
