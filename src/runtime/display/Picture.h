#pragma once

// Shows a picture, whole or through a window that moves over it. Many can share one PictureData.

#include "runtime/display/DisplayObject.h"

namespace velora::rt {

class Picture : public DisplayObject {
 public:
  explicit Picture(Ref<PictureData> data = nullptr) { setData(std::move(data)); }

  const Ref<PictureData>& data() const { return data_; }
  /// None shows nothing. The window goes with the old picture.
  void setData(Ref<PictureData> data);
  /// Shows only this part, with its corner at the object's origin.
  void setWindow(std::optional<Rect> part);
  const std::optional<Rect>& window() const { return window_; }

  /// Whether the picture is solid where this place of the stage lies on it.
  bool solidAt(Point stage) const { return covers(stage, true); }

 protected:
  void paint(Canvas& canvas, const Matrix& matrix, double alpha) const override;
  Rect contentBounds() const override;
  bool contentCovers(Point local, bool exactly) const override;
  bool coversItsBounds() const override { return true; }
  bool reactsToPointer() const override { return false; }
  void noticeEdits() override;

 private:
  Ref<PictureData> data_;
  std::optional<Rect> window_;
  std::uint64_t versionSeen_ = 0;
};

}  // namespace velora::rt
