#include "runtime/display/Picture.h"

namespace velora::rt {

void Picture::setData(Ref<PictureData> data) {
  if (data_ == data && !window_) return;
  data_ = std::move(data);
  window_ = std::nullopt;
  versionSeen_ = data_ ? data_->version() : 0;
  changed();
}

void Picture::setWindow(std::optional<Rect> part) {
  if (window_ == part) return;
  window_ = part;
  changed();
}

void Picture::paint(Canvas& canvas, const Matrix& matrix, double alpha) const {
  if (data_) canvas.picture(*data_, window_ ? *window_ : data_->rect(), matrix, alpha);
}

Rect Picture::contentBounds() const {
  if (!data_) return {};
  return window_ ? Rect{0, 0, window_->width, window_->height} : data_->rect();
}

bool Picture::contentCovers(Point local, bool exactly) const {
  return !exactly ||
         data_->solidAt(local.x + (window_ ? window_->x : 0), local.y + (window_ ? window_->y : 0));
}

void Picture::noticeEdits() {
  if (!data_ || data_->version() == versionSeen_) return;
  versionSeen_ = data_->version();
  changed();
}

}  // namespace velora::rt
