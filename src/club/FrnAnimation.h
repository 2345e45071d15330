#pragma once

// A moving part of a piece of furniture. It plays for as long as the piece is there, one frame for each call
// of updateFrame(). Frames that only copy the one before are skipped, five at most, so that a long row of
// them holds the picture.

#include "club/FrnRes.h"
#include "runtime/display/Container.h"

namespace velora {

class FrnAnimation : public rt::Container {
 public:
  /// Plays the element's animation, at its place and mirrored if it is. It may be unknown: nothing shows
  /// then.
  FrnAnimation(std::shared_ptr<const FrnRes> res, const FrnResElement& element);

  void updateFrame();

 private:
  static constexpr int kMostCopies = 5, kNothing = -1;

  void created() override;
  void show(int frame);

  std::shared_ptr<const FrnRes> res_;
  const std::vector<FrnResFrame>* frames_ = nullptr;  // of res_
  std::vector<std::vector<Ref<rt::Picture>>> pictures_;
  bool mirrored_;
  int frame_ = 0, shown_ = kNothing;
};

}  // namespace velora
