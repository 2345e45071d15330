/*
 * Shows a tip near the pointer once it has rested for the configured delay. SHOW_TIP and HIDE_TIP
 * events on the stage drive it: the first clears what is there and starts the wait, after which
 * showTip() fills the layer and place() positions it. Two scopes divide the listeners: waiting_
 * has the delay and the watch on the target, shown_ the pointer tracking.
 */
#include "ui/trelis/TipManager.h"

#include "runtime/display/Seen.h"
#include "runtime/display/Shape.h"
#include "ui/trelis/Layers.h"
#include "ui/trelis/TimerManager.h"

namespace velora::trelis {

TipManager& App::tip() {
  return layer<TipManager>();
}

void TipManager::createChildren() {
  setTakesPointer(false);
  App::stage().on(scope, UIEvent::SHOW_TIP, [this](UIEvent& event) {
    clear();
    // The tip's data is copied into the callback, as the event is over by the time the delay ends.
    App::timer().doOnce(waiting_, Config::current().tipDelay, [this, tip = event.data] { showTip(tip); });
    // Nobody tells when it leaves from under the pointer.
    rt::Runtime::current().frameStart.listen(waiting_,
                                             [this, of = WeakRef<rt::DisplayObject>(event.target())] {
                                               const auto object = of.get();
                                               if (!object || !rt::isShown(*object)) clear();
                                             });
  });
  App::stage().on(scope, UIEvent::HIDE_TIP, [this] { clear(); });
}

void TipManager::clear() {
  waiting_.end();
  shown_.end();
  removeChildren();
}

void TipManager::showTip(const Value& tip) {
  // waiting_ is left running here, so the watch on the target still clears the tip after it has
  // appeared.
  shown_.end();
  removeChildren();
  if (const auto* handler = tip.as<Handler>()) handler->execute();
  if (tip.isText() && !tip.text().empty()) showDefaultTip(tip.text());
  setMouseChildren(false);
  if (Config::current().tipFollowMove) {
    App::stage().pointer.listen(shown_, [this](const rt::PointerEvent& event) {
      event.type() == rt::PointerEvent::Press.name ? clear() : place(event.stage);
    });
  }
  // Placed last, because place() needs the size of the finished contents.
  place(rt::Runtime::current().input().pointer());
}

void TipManager::showDefaultTip(const std::string& text) {
  auto field = make<rt::TextField>();
  field->setFormat({.size = 14, .colour = 0x2A1038});
  field->setAutoSize(rt::TextField::AutoSize::Left);
  field->setMarkup(text);
  field->setPosition(5, 5);
  auto box = make<rt::Shape>();
  box->roundRect({0.5, 0.5, field->width() + 10, field->height() + 10}, 4,
                 {.fill = 0xFFFFFF, .line = 1, .lineColour = 0xC0C0C0});
  add(box);
  add(field);
}

void TipManager::place(rt::Point pointer) {
  // On a stage 800 wide, a tip 120 wide with the pointer at 750 would start at 760 and is held at
  // 680. If the tip is larger than the stage, room is negative; raising it to 0 keeps the bounds
  // of std::clamp in order.
  const auto within = [](double at, double room) { return std::clamp(at, 0.0, std::max(0.0, room)); };
  setPosition(within(pointer.x + 10, App::stage().stageWidth() - realWidth()),
              within(pointer.y + 15, App::stage().stageHeight() - realHeight()));
}

}  // namespace velora::trelis
