#pragma once

// A picture shown large over everything, for as long as the pointer rests on its small one. It stands in the
// middle of the stage, or beside the small one if it would cover that.

#include "runtime/display/Picture.h"

namespace velora {

class LargePicture {
 public:
  LargePicture() = default;
  LargePicture(const LargePicture&) = delete;
  ~LargePicture() { hide(); }

  /// `small` is the small one with its buttons, on the stage.
  void show(rt::Stage& stage, const Ref<rt::PictureData>& data, const rt::Rect& small);
  void hide();

 private:
  Ref<rt::Container> shown_;
};

}  // namespace velora
