/*
 * Moves a figure through a timed list of frames and can cut it with a mask while it is drawn.
 * Playing only sets a due time, which the call made once a frame compares with the runtime's
 * clock. Each change of frame first chooses the picture or the window in the sheet, then sets the
 * position again, since every frame brings its own offset. Masked figures go through one common
 * store, so a repeated movement is not cut anew.
 */
#include "core/Animation.h"

#include <deque>

#include "runtime/Runtime.h"
#include "runtime/display/Compose.h"

namespace velora {

namespace {
std::int64_t now() {
  return rt::Runtime::current().clock().now();
}
struct AllAnimations : WeakVector<Animation> {};

/// What masks leave of figures. Movements repeat, so the last ones are kept.
class Cuttings {
 public:
  /// `toFigure` leads from the mask to the figure, which is a part of the sheet.
  Ref<rt::PictureData> cut(const rt::PictureData& sheet, const rt::Rect& part, rt::Picture& mask,
                           const rt::Matrix& toFigure) {
    // Two pictures count as the same by version, not by address. The part and the matrix belong to
    // the key because one mask cuts each frame, and each place of it, differently.
    const Key key{sheet.version(), part, mask.data()->version(), toFigure};
    const auto known = std::ranges::find(last_, key, &Cutting::first);
    if (known != last_.end()) return known->second;
    const auto figure = sheet.cut(part);
    // The cover starts fully transparent, so the figure also vanishes where the mask does not
    // reach at all.
    const auto cover = rt::PictureData::create(part.width, part.height, 0, sheet.density());
    cover->draw(mask, toFigure);
    rt::multiplyAlpha(*figure, *cover);
    // The oldest entry goes first, however often it was used; a hit does not move it back.
    if (last_.size() == kKept) last_.pop_front();
    last_.emplace_back(key, figure);
    return figure;
  }

 private:
  static constexpr std::size_t kKept = 64;
  using Key = std::tuple<std::uint64_t, rt::Rect, std::uint64_t, rt::Matrix>;
  using Cutting = std::pair<Key, Ref<rt::PictureData>>;
  std::deque<Cutting> last_;
};
}  // namespace

WeakVector<Animation>& Animation::all_animations() {
  return rt::the<AllAnimations>();
}

Animation::Animation(double x, double y) : currPosX_(static_cast<int>(x)), currPosY_(static_cast<int>(y)) {}

void Animation::created() {
  all_animations().push(this);
}

void Animation::setDataLoaded(rt::Point hotPoint, int numFrames, Frames loadedData, Ref<rt::PictureData> bd) {
  // A refused delivery leaves the earlier frames as they are. A list longer than numFrames is
  // accepted, and its rest is not played.
  if (numFrames < 1 || !loadedData || static_cast<int>(loadedData->size()) < numFrames) return;
  hotPointX_ = static_cast<int>(hotPoint.x);
  hotPointY_ = static_cast<int>(hotPoint.y);
  totalFrames_ = numFrames;
  frameData_ = std::move(loadedData);
  sheet_ = std::move(bd);
  currFrame_ = 0;
  show(0);
  place();
  if (m_playAfterLoad_) play(bLoop_, m_playOverFunc_);
}

void Animation::play(bool bRepeat, std::function<void()> playOverFunc) {
  bLoop_ = bRepeat;
  m_playOverFunc_ = std::move(playOverFunc);
  if (!frameData_) {
    m_playAfterLoad_ = true;
    return;
  }
  nextTime_ = now() + (*frameData_)[currFrame_].delay;
  bPlaying_ = true;
}

void Animation::stop(bool callOverFunc) {
  bPlaying_ = false;
  currFrame_ = 0;
  if (!callOverFunc || !m_playOverFunc_) return;
  const auto over = m_playOverFunc_;  // it may start the animation again, with another one
  over();
}

void Animation::stopAtFrame(int frame) {
  // Before a delivery totalFrames_ is 0, so each frame is refused here and show() never meets a
  // missing list.
  if (frame < 0 || frame >= totalFrames_) return;
  // Has to come before the frame is set, because it puts currFrame_ back to 0.
  stop();
  currFrame_ = frame;
  show(frame);
  place();
}

void Animation::setAlphaMask(Ref<rt::Picture> mask) {
  if (mask_ == mask) return;
  mask_ = std::move(mask);
  changed();
}

void Animation::paint(rt::Canvas& canvas, const rt::Matrix& matrix, double alpha) const {
  if (!mask_ || !data()) return Picture::paint(canvas, matrix, alpha);
  // Mask and animation share a parent: the mask's matrix leads into it, the inverse one from there
  // into the figure.
  const auto figure = rt::the<Cuttings>().cut(*data(), window() ? *window() : data()->rect(), *mask_,
                                              this->matrix().inverse() * mask_->matrix());
  canvas.picture(*figure, figure->rect(), matrix, alpha);
}

void Animation::setX(double x) {
  currPosX_ = static_cast<int>(x);
  place();
}

void Animation::setY(double y) {
  currPosY_ = static_cast<int>(y);
  place();
}

void Animation::onEnterFrame() {
  if (!frameData_ || totalFrames_ == 1 || !bPlaying_ || now() < nextTime_) return;
  // Tested only when the last frame's own delay is over, so with 3 frames the third is shown in
  // full before the end.
  if (currFrame_ + 1 >= totalFrames_ && !bLoop_) {
    stop(true);  // the last frame stays
    return;
  }
  currFrame_ = (currFrame_ + 1) % totalFrames_;
  show(currFrame_);
  place();
  nextTime_ = now() + (*frameData_)[currFrame_].delay;
}

void Animation::show(int frame) {
  const AnimationFrameData& f = (*frameData_)[frame];
  setData(sheet_ ? sheet_ : f.bd);
  if (sheet_) {
    setWindow(rt::Rect{static_cast<double>(f.posX), static_cast<double>(f.posY), static_cast<double>(f.width),
                       static_cast<double>(f.height)});
  }
}

void Animation::place() {
  if (!frameData_) return;
  const AnimationFrameData& f = (*frameData_)[currFrame_];
  // The base class is named on purpose: the own setX() calls place() and would never come back.
  rt::Picture::setX(currPosX_ - hotPointX_ + f.offsetX);
  rt::Picture::setY(currPosY_ - hotPointY_ + f.offsetY);
}

}  // namespace velora
