#pragma once

// Shows one frame of a sheet, and steps through them on a timer if asked: small animations, and pictures with
// states.
//
// The sheet is a symbol or a file, cut into clipX columns and clipY rows; frames count from 0, column by
// column.

#include "runtime/display/Picture.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

/// What clips of sheets and of symbols have in common: frames, and playing through them.
class Playing : public Component {
 public:
  static const Properties& properties();

  virtual int totalFrame() const = 0;
  int frame() const { return frame_; }
  /// One out of range is the first. Without frames the number waits for them.
  void setFrame(int frame);

  void play();
  void stop();
  bool isPlaying() const { return timer_.active(); }
  void gotoAndPlay(int frame);
  void gotoAndStop(int frame);
  /// Plays from one frame to another, stops there and runs `complete` once. -1 is the first, or the last.
  void playFromTo(int from = -1, int to = -1, const Handler& complete = {});

  /// Plays whenever it is on the stage.
  void setAutoPlay(bool autoPlay);
  void setInterval(int milliseconds);
  void setAutoStopAtRemoved(bool stops) { autoStopAtRemoved_ = stops; }

  /// A number is the frame.
  void setDataSource(const Value& data) override;

 protected:
  virtual void showFrame(int frame) = 0;
  virtual int lastFrame() const { return totalFrame() - 1; }
  void onStage() override;
  void offStage() override;

 private:
  int frame_ = 0, endFrame_ = -1;
  int interval_ = Config::current().MOVIE_INTERVAL;
  bool autoPlay_ = false, autoStopAtRemoved_ = true;
  Handler complete_;
  Subscription timer_;
};

class Clip : public Playing {
 public:
  explicit Clip(const std::string& url = {}, int clipX = 1, int clipY = 1)
      : clipX_(clipX), clipY_(clipY), firstUrl_(url) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  const std::string& url() const { return url_; }
  void setUrl(const std::string& url);
  void setClipX(int columns);
  void setClipY(int rows);
  /// Cuts this picture instead of one found by its address.
  void setBitmapData(const Ref<rt::PictureData>& sheet);
  /// Scales every frame to the clip's size, with margins that keep theirs.
  void setAutoSize(bool autoSize);
  void setSizeGrid(const std::string& margins);
  int totalFrame() const override { return frames_ ? static_cast<int>(frames_->size()) : 0; }

 protected:
  void createChildren() override;
  void changeSize() override;
  void showFrame(int frame) override;
  int lastFrame() const override { return clipX_ * clipY_ - 1; }  // also of a sheet that is still to come

 private:
  void changeClip();
  void take(Frames frames);
  Later cutChanged{*this, [this] { changeClip(); }};

  int clipX_, clipY_;
  std::string firstUrl_, url_;
  bool autoSize_ = false;
  SizeGrid sizeGrid_{4, 4, 4, 4};
  Frames frames_;
  Ref<rt::Picture> bitmap_;
  Subscription load_;
};

/// The same for a symbol with a timeline of its own.
class FrameClip : public Playing {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setSkin(const std::string& skin);
  int totalFrame() const override;

 protected:
  void showFrame(int frame) override;

 private:
  std::string skin_;
  Ref<rt::DisplayObject> symbol_;
};

}  // namespace velora::trelis
