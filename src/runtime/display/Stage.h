#pragma once

// The top of the display tree: the game's window.
//
// The stage is always 480 units high and as wide as the window's shape asks; pictures and text are drawn at
// the window's true density. It is drawn only when something on it has changed.

#include "base/Signal.h"
#include "runtime/display/Container.h"

namespace velora::rt {

class Stage : public Container {
 public:
  static constexpr double kHeight = 480;

  /// Whatever is still on it leaves while it is whole.
  ~Stage() override { removeChildren(); }

  double stageWidth() const { return width_; }
  double stageHeight() const { return kHeight; }
  /// Pixels of the window for each unit.
  double density() const { return density_; }
  /// The window has another size now. Sends Event::Resize.
  void fit(int pixelWidth, int pixelHeight);

  /// Whether the game fills the whole screen. The window follows what is asked for if it can, and reports
  /// what has become of it; that is when fullScreen() changes and Event::FullScreen is sent.
  bool fullScreen() const { return fullScreen_; }
  void askFullScreen(bool whole) { fullScreenAsked.send(whole); }
  Signal<bool> fullScreenAsked;
  void reportFullScreen(bool whole);

  /// Asks for a notice before the next drawing, for layouts that wait until all changes of a frame are in.
  void askRender() { renderAsked_ = true; }
  Signal<> render;

  /// Something looks different; the next frame draws.
  void drawAgain() { stale_ = true; }
  bool needsDrawing();
  void draw(Canvas& canvas);
  /// Sends the render notice, if one was asked for. The runtime does this once a frame.
  void tellRender();

  /// Every press, move and release, once the objects have heard of it, wherever it was. What follows a finger
  /// listens here: an object may have kept the event from those above it.
  Signal<const PointerEvent&> pointer;

  /// The object that keys go to, or none. It is told by FocusIn and FocusOut.
  DisplayObject* focus() const { return focus_.get().get(); }
  void setFocus(DisplayObject* object);

  Pixel background = 0xFF1B0F2E;

 private:
  double width_ = 800;
  double density_ = 1;
  bool fullScreen_ = false;
  bool renderAsked_ = false;
  bool stale_ = true;
  std::uint64_t editsSeen_ = 0;
  WeakRef<DisplayObject> focus_;

  friend Ref<Stage> velora::make<Stage>();
  void created() override { setStage(this); }
};

}  // namespace velora::rt
