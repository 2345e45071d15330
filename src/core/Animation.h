#pragma once

// Plays a sequence of frames, timed in milliseconds and anchored at a hot point: how people are seen to move.
//
// The frames either carry a picture each, or all lie in one sheet that the animation looks at through a
// moving window; then many animations share the sheet and the frame list. The hot point stands at the
// animation's x and y.
//
// Every animation is known to the frame scheduler, which moves it on once a frame while it is on the stage
// and visible. A due time counts from the last change: an animation that is called late goes on later and
// skips nothing.

#include <memory>
#include <vector>

#include "core/Containers.h"
#include "runtime/display/Picture.h"

namespace velora {

struct AnimationFrameData {
  int delay = 0;  // ms until the next frame
  int stay = 0;   // carried from the files, not used
  int offsetX = 0, offsetY = 0;
  int width = 0, height = 0;
  int posX = 0, posY = 0;        // the frame's corner in the sheet
  Ref<rt::PictureData> bd = {};  // its own picture, without a sheet
};

class Animation : public rt::Picture {
 public:
  using Frames = std::shared_ptr<const std::vector<AnimationFrameData>>;

  explicit Animation(double x = 0, double y = 0);
  /// Every animation that lives.
  static WeakVector<Animation>& all_animations();

  /// Delivers the frames, again and again if need be. Shows frame 0; starts if play() was called before the
  /// first delivery. A delivery without a frame is ignored.
  void setDataLoaded(rt::Point hotPoint, int numFrames, Frames loadedData, Ref<rt::PictureData> bd = nullptr);

  void play(bool bRepeat = false, std::function<void()> playOverFunc = {});
  /// Ends playing. The picture stays; the next start counts from frame 0.
  void stop(bool callOverFunc = false);
  void stopAtFrame(int frame);
  bool playing() const { return bPlaying_; }
  int currentFrame() const { return currFrame_; }

  /// Shows the figure only where this picture, placed beside the animation, is opaque. None shows it whole.
  void setAlphaMask(Ref<rt::Picture> mask);

  // Where the hot point stands, in whole units.
  double x() const override { return currPosX_; }
  double y() const override { return currPosY_; }
  void setX(double x) override;
  void setY(double y) override;

  /// Shows the next frame when its time has come.
  void onEnterFrame();

 private:
  void created() override;
  void paint(rt::Canvas& canvas, const rt::Matrix& matrix, double alpha) const override;
  void show(int frame);
  void place();

  bool bLoop_ = true, bPlaying_ = false, m_playAfterLoad_ = false;
  std::int64_t nextTime_ = 0;
  int currFrame_ = 0, totalFrames_ = 0;
  int currPosX_, currPosY_, hotPointX_ = 0, hotPointY_ = 0;
  std::function<void()> m_playOverFunc_;
  Frames frameData_;
  Ref<rt::PictureData> sheet_;
  Ref<rt::Picture> mask_;
};

}  // namespace velora
