/*
 * Turns the frames of one animation into pictures once, then swaps them as children of this
 * container. created() builds one list of pictures per frame and shows the first; each
 * updateFrame() picks a frame and hands it to show(), which changes the children only when the
 * frame differs.
 */
#include "club/FrnAnimation.h"

namespace velora {

FrnAnimation::FrnAnimation(std::shared_ptr<const FrnRes> res, const FrnResElement& element)
    : res_(std::move(res)), mirrored_(element.isFlip) {
  setPosition(element.xpos, element.ypos);
  const auto found = res_->animations.find(element.animationID);
  // Points into res_, which keeps the frames alive.
  if (found != res_->animations.end()) frames_ = &found->second;
}

void FrnAnimation::created() {
  if (!frames_ || frames_->empty()) return;
  for (const FrnResFrame& frame : *frames_) {
    auto& pictures = pictures_.emplace_back();
    for (FrnResElement element : frame.vecElement) {
      // Two mirrorings cancel out.
      element.isFlip = element.isFlip != mirrored_;
      if (auto picture = res_->picture(element)) {
        // A mirrored animation turns about its own middle line: a picture keeps its left edge there.
        if (mirrored_ && !element.isFlip) picture->setX(picture->x() - picture->data()->width());
        pictures.push_back(std::move(picture));
      }
    }
  }
  show(0);
}

void FrnAnimation::updateFrame() {
  if (pictures_.empty()) return;
  const auto state = [&] { return (*frames_)[frame_].frameState; };
  // Four copies after a key are passed in one call; a fifth ends the search there.
  for (int i = 0; i < kMostCopies; ++i) {
    frame_ = (frame_ + 1) % static_cast<int>(frames_->size());
    if (state() != FrnResFrame::FRAMESTATE_COPY) break;
  }
  if (state() == FrnResFrame::FRAMESTATE_COPY) return;
  show(state() == FrnResFrame::FRAMESTATE_KEY ? frame_ : kNothing);
}

void FrnAnimation::show(int frame) {
  if (std::exchange(shown_, frame) == frame) return;
  removeChildren();
  if (frame == kNothing) return;
  for (const auto& picture : pictures_[frame]) add(picture);
}

}  // namespace velora
