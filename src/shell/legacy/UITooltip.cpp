/*
 * Shows a text beside an object after the pointer has rested there. addTip() claims the object in
 * a table that all tips share, a roll-over starts the wait, show() builds the tip and leave()
 * fades it. Whatever belongs to one visit of the pointer hangs on stay_, so ending that scope
 * cancels the wait, the following and the timeout together.
 */
#include "shell/legacy/UITooltip.h"

#include <algorithm>
#include <unordered_map>

#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Picture.h"
#include "runtime/text/TextField.h"
#include "ui/trelis/AssetManager.h"
#include "ui/zk/BaseButton.h"
#include "ui/zk/Reflection.h"

namespace velora {

namespace {

constexpr int kFadeTime = 500;
constexpr trelis::SizeGrid kSheetGrid{14, 14, 14, 14};

/// Fading tips go on when their descriptions are gone.
struct Shared {
  // The weak reference tells whether the object still lives, so an entry left by a dead one does
  // not block a new one at the same address.
  std::unordered_map<const rt::DisplayObject*, WeakRef<rt::DisplayObject>> targets;
  Scope fading;
};

rt::Runtime& game() {
  return rt::Runtime::current();
}

}  // namespace

void UITooltip::addTip(const Ref<rt::DisplayObject>& on, std::function<void()> refresh) {
  if (!on) return;
  Ref<rt::DisplayObject> target = on;
  // Goes on to the top, so with buttons inside buttons the outermost gets the tip.
  for (rt::Container* in = on->parent(); in; in = in->parent()) {
    if (dynamic_cast<zk::BaseButton*>(in)) target = Ref<rt::DisplayObject>(in);
  }
  auto& taken = rt::the<Shared>().targets[target.get()];
  // Also holds for this tip's own target: adding it again changes nothing, not even `refresh`.
  if (!taken.expired()) return;
  removeTip();
  taken = target;
  target_ = target;
  refresh_ = std::move(refresh);
  target->on(scope_, rt::PointerEvent::RollOver, [this] { enter(); });
}

void UITooltip::removeTip() {
  if (holder_) leave();
  stay_.end();
  scope_.end();
  if (const auto target = target_.get()) rt::the<Shared>().targets.erase(target.get());
  target_ = nullptr;
}

void UITooltip::enter() {
  const auto target = target_.get();
  target->on(stay_, rt::PointerEvent::RollOut, [this] { leave(); });
  // The target itself takes no taps by that.
  game().stage().pointer.listen(stay_, [this](const rt::PointerEvent& event) {
    if (event.type() == rt::PointerEvent::Press.name) leave();
  });
  // If the pointer leaves or presses before this, stay_ ends and no tip comes.
  game().timers().after(stay_, kWaitShowTime, [this] { show(); });
}

void UITooltip::show() {
  const auto target = target_.get();
  // The target may have left the stage during the wait.
  if (!target || !target->stage()) return;
  if (refresh_) refresh_();
  if (msg.empty()) return;

  const auto text = zk::Reflection::getTextField("label_tips3");
  text->setPosition(12, 10);
  text->setWordWrap(false);
  text->setAutoSize(rt::TextField::AutoSize::Left);
  if (color) text->setColour(*color);
  useHtml ? text->setMarkup(msg) : text->setText(msg);
  holder_ = make<rt::Container>();
  // Otherwise the tip could come under the pointer and count as leaving the target.
  holder_->setTakesPointer(false);
  holder_->setChildrenTakePointer(false);
  if (const auto sheet = rt::Symbols::shared().picture("wnd_tips3")) {
    holder_->add(make<rt::Picture>(
        trelis::BitmapUtils::scale9Bmd(sheet, kSheetGrid, static_cast<int>(text->textWidth() + 30),
                                       static_cast<int>(text->textHeight() + 22))));
  }
  holder_->add(text);
  holder_->setAlpha(0);
  target->stage()->add(holder_);

  if (isFollow) {
    put(game().input().pointer());
    target->on(stay_, rt::PointerEvent::Move, [this] { follow(); });
  } else {
    const rt::Rect at = target->boundsIn(*target->stage());
    const double width = holder_->localBounds().right(), height = holder_->localBounds().bottom();
    const rt::Point middle = at.centre() - rt::Point{width / 2, height / 2};
    rt::Point place = showArea == SHOW_NORTH  ? rt::Point{middle.x, at.y - height}
                      : showArea == SHOW_EAST ? rt::Point{at.right(), middle.y}
                      : showArea == SHOW_WEST ? rt::Point{at.x - width, middle.y}
                                              : rt::Point{middle.x, at.bottom()};
    // A target that ends at 800 on a stage of 800 pushes an eastern tip back by its full width. A
    // tip wider than the stage starts at 0.
    place.x = std::clamp(place.x, 0.0, std::max(0.0, game().stage().stageWidth() - width));
    place.y = std::clamp(place.y, 0.0, std::max(0.0, rt::Stage::kHeight - height));
    holder_->setPosition(place.x, place.y);
  }
  game().tweens().to(stay_, holder_, kFadeTime, {{rt::prop::alpha, 1}});
  game().timers().after(stay_, kWaitDestroyTime, [this] { leave(); });
}

void UITooltip::follow() {
  put(game().input().pointer() + rt::Point{2, 2});
}

void UITooltip::put(rt::Point place) {
  const double width = holder_->localBounds().right(), height = holder_->localBounds().bottom();
  // Turns to the other side of the pointer: at 780 a tip 60 wide would end at 840, so it starts at
  // 719 and ends just before the pointer.
  if (place.x + width > game().stage().stageWidth()) place.x -= width + 1;
  if (place.y + height > rt::Stage::kHeight) place.y -= height + 1;
  holder_->setPosition(place.x, place.y);
}

void UITooltip::leave() {
  stay_.end();
  // Emptied at once, so a new tip can show while the old one fades in the shared scope, even after
  // this object is gone.
  const auto holder = std::exchange(holder_, nullptr);
  if (!holder) return;
  game().tweens().to(rt::the<Shared>().fading, holder, kFadeTime, {{rt::prop::alpha, 0}},
                     {.onEnd = [holder = holder.get()] { holder->remove(); }});
}

}  // namespace velora
