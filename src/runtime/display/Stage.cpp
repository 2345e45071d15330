/*
 * Fits the stage to its window, tells listeners of changes and decides whether a frame needs
 * drawing. New state is stored before its event goes out, so listeners already read the new
 * values.
 */
#include "runtime/display/Stage.h"

namespace velora::rt {

void Stage::fit(int pixelWidth, int pixelHeight) {
  if (pixelWidth < 1 || pixelHeight < 1) return;  // a minimised window
  // A window of 1280 by 960 has density 2 and is 640 units wide.
  const double density = pixelHeight / kHeight;
  const double width = pixelWidth / density;
  if (density == density_ && width == width_) return;
  density_ = density;
  width_ = width;
  drawAgain();
  send(Event(Event::Resize.name));
}

void Stage::reportFullScreen(bool whole) {
  if (std::exchange(fullScreen_, whole) != whole) send(Event(Event::FullScreen.name));
}

void Stage::tellRender() {
  if (!renderAsked_) return;
  // Cleared first, so that a listener can ask for the next notice.
  renderAsked_ = false;
  render.send();
}

bool Stage::needsDrawing() {
  if (editsSeen_ != PictureData::edits()) {
    editsSeen_ = PictureData::edits();
    noticeEdits();
  }
  return stale_;
}

void Stage::draw(Canvas& canvas) {
  // Takes in picture edits before the flag is cleared; otherwise they would cause a second,
  // needless drawing.
  needsDrawing();
  stale_ = false;
  canvas.clear(background);
  paint(canvas, Matrix::scale(density_, density_), 1);
}

/// One that is still on its way to the stage hears of it there.
void Stage::setFocus(DisplayObject* object) {
  const Ref<DisplayObject> before = focus_.get();
  if (before == object) return;
  focus_ = WeakRef<DisplayObject>(object);
  if (before) before->send(Event(Event::FocusOut.name));
  // A listener to FocusOut may have moved the focus on; then this object isn't told.
  if (object && object->stage() && focus() == object) object->send(Event(Event::FocusIn.name));
}

}  // namespace velora::rt
