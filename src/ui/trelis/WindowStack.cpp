/*
 * Queues requests to open and close windows, runs them in order once the loading bar has closed,
 * and keeps the top window sized and placed on the stage. put() lays a window on top and passes
 * the previous one to cover(), which leaves it in view until reveal() takes it off. take() removes
 * the top window and puts the one below back. Both begin with reveal(), which ends a wait that is
 * still going on.
 */
#include "ui/trelis/WindowStack.h"

#include "runtime/display/Shape.h"
#include "ui/trelis/Image.h"
#include "ui/trelis/Layers.h"

namespace velora::trelis {

namespace {

constexpr int kLongest = 400;  // ms that a window waits for its pictures

/// Whether a picture that can be seen there is still to come.
bool waitsForPictures(const rt::Container& in) {
  // An Image counts while it has a url but no bitmap; other containers are searched inside. An
  // invisible child is passed over with all it holds.
  return std::ranges::any_of(in.children(), [](const Ref<rt::DisplayObject>& child) {
    const auto* container = dynamic_cast<const rt::Container*>(child.get());
    if (!container || !child->visible()) return false;
    const auto* image = dynamic_cast<const Image*>(container);
    return image ? !image->url().empty() && !image->bitmapData() : waitsForPictures(*container);
  });
}

}  // namespace

windowStackProxy& App::windowStack() {
  return layer<windowStackProxy>();
}

void windowStackProxy::createChildren() {
  appear.ease = "ease_backout";
  appear.seconds = disappear.seconds = 0.6;
  App::stage().on(scope, rt::Event::Resize, [this] { fit(); });
}

void windowStackProxy::showWindow(const Ref<NitekoWindow>& window, bool mask) {
  request([this, window, mask] { put(window, mask); });
}

void windowStackProxy::hideWindow(const Ref<NitekoWindow>& window) {
  request([this, window] { take(window); });
}

void windowStackProxy::hideWindows(std::function<bool(const NitekoWindow&)> goes) {
  request([this, goes = std::move(goes)] {
    // Works on a copy, since take() changes windows_. It goes from the bottom up: with A, B and C
    // open and B and C to go, B is erased first, so closing C brings back A.
    for (const auto all = windows_; const auto& window : all) {
      if (goes(*window)) take(window);
    }
  });
}

void windowStackProxy::request(std::function<void()> what) {
  requests_.push_back(std::move(what));
  if (!waiting_) next();
}

void windowStackProxy::next() {
  waiting_ = true;
  // waiting_ stays true while the queue runs, so a request made by another request is appended and
  // carried out by this same loop.
  const auto carryOut = [this] {
    while (!requests_.empty()) {
      const auto what = std::move(requests_.front());
      requests_.pop_front();
      what();
    }
    waiting_ = false;
  };
  closeLoadingDlg ? closeLoadingDlg(carryOut) : carryOut();
}

void windowStackProxy::put(const Ref<NitekoWindow>& window, bool mask) {
  if (top() == window.get()) return;
  reveal();
  const Ref<NitekoWindow> before(top());
  windows_.push_back(window);
  if (mask && !mask_) {
    auto shape = make<rt::Shape>();
    shape->rect({0, 0, 1, 1}, {.fill = 0, .fillAlpha = 0x70 / 255.0});
    mask_ = shape;
  }
  if (mask) {
    addAt(mask_, 0);
  } else if (mask_) {
    mask_->remove();
  }
  add(window);
  if (!window->holds(App::stage().focus())) App::stage().setFocus(nullptr);
  fit();
  window->validate();
  cover(before);
  appear.direction = "none";
  playAppearEffect();
  opened.send(*window);
}

void windowStackProxy::take(const Ref<NitekoWindow>& window) {
  if (top() != window.get()) {
    std::erase(windows_, window);
    return;
  }
  reveal();
  disappear.direction = window->disappearEffectDirection();
  playDisappearEffect();
  window->remove();
  windows_.pop_back();
  if (mask_) mask_->remove();
  if (windows_.empty()) return;
  const Ref<NitekoWindow> below = windows_.back();
  // put() pushes the window again and returns early for one already on top, so it has to leave the
  // stack first.
  windows_.pop_back();
  put(below, false);
  reveal();  // nothing else could be seen while it waits
}

/// The window on display comes whole: until it has its pictures, the one before can still be seen.
void windowStackProxy::cover(const Ref<NitekoWindow>& before) {
  covered_ = before;
  if (!waitsForPictures(*top())) return reveal();
  top()->setAlpha(0);
  rt::Runtime& game = rt::Runtime::current();
  // The timer and the frame listener share coming_, so whichever calls reveal() first ends both.
  game.timers().after(coming_, kLongest, [this] { reveal(); });
  game.frameEnd.listen(coming_, [this] {
    if (!waitsForPictures(*top())) reveal();
  });
}

void windowStackProxy::reveal() {
  coming_.end();
  if (top()) top()->setAlpha(1);
  if (covered_) covered_->remove();
  covered_ = nullptr;
}

void windowStackProxy::whenSeen(std::function<void()> then) {
  awaited_.end();
  awaited_ = rt::Runtime::current().frameEnd.listen(scope, [this, then = std::move(then)] {
    // Alpha 0 marks a window that cover() still hides. Once the timer has revealed it, missing
    // pictures no longer delay the call.
    if (top() && top()->alpha() == 0 && waitsForPictures(*top())) return;
    const auto now = then;  // ending it may end this call's own
    awaited_.end();
    now();
  });
}

void windowStackProxy::fit() {
  if (!top()) return;
  const double width = App::stage().stageWidth(), height = App::stage().stageHeight();
  NitekoWindow& window = *top();
  window.setSize(width, height);
  window.setPosition(0, 0);
  const rt::Point corner = window.fullScreen() ? rt::Point{} : centred(window);
  setPosition(corner.x, corner.y);
  if (!mask_) return;
  // The layer itself moves to centre the window, so the mask moves back by as much: with the layer
  // at 200, 100 it stands at -200, -100. Its shape is one unit wide and high, so the scale is the
  // stage's size.
  mask_->setPosition(-x(), -y());
  mask_->setScaleX(width);
  mask_->setScaleY(height);
}

}  // namespace velora::trelis
