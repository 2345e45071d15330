#pragma once

// A picture shown large over everything, for as long as the pointer rests on its small one. It stands in the
// middle of the stage, or at the left of the pointer if it were under it.

#include "runtime/display/Picture.h"

namespace velora {

class LargePicture {
 public:
  LargePicture() = default;
  LargePicture(const LargePicture&) = delete;
  ~LargePicture() { hide(); }

  void show(rt::Stage& stage, const Ref<rt::PictureData>& data, rt::Point pointer);
  void follow(rt::Point pointer);
  void hide();

 private:
  Ref<rt::Container> shown_;
  rt::Point size_;
};

}  // namespace velora
