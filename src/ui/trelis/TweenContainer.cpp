/*
 * Plays each effect on a picture that stands in the box's parent just above the box, while the box
 * itself is hidden. The public play methods check for a stage and a parent, then go through
 * play(), which clears the last effect, takes a snapshot, sets where it starts and hands the tween
 * to effect_. When the tween ends, dispose() removes the picture and the callback given to play()
 * settles the box. moving_, playing_ and effect_ belong to the running effect; held_ is the old
 * look kept beneath a refresh.
 */
#include "ui/trelis/TweenContainer.h"

#include "runtime/display/Picture.h"

namespace velora::trelis {

namespace {

// "ease_smooth" has no line of its own: like every unknown name it gets the default.
rt::Ease easeOf(const std::string& name) {
  if (name == "ease_backin") return rt::Ease::BackIn;
  if (name == "ease_backout") return rt::Ease::BackOut;
  if (name == "ease_backinout") return rt::Ease::BackInOut;
  return rt::Ease::Default;
}

/// Where the picture of a box comes from, or goes to. `middle` is that of what can be seen of it.
std::vector<rt::TweenTarget> offset(const std::string& direction, const rt::Rect& box, rt::Point middle) {
  using namespace rt::prop;
  // The way is one box size, not the distance to the edge of the screen: a box at y 100 and 40
  // high gives y 60 for "top" and 140 for "bottom".
  if (direction == "top") return {{y, box.y - box.height}};
  if (direction == "bottom") return {{y, box.y + box.height}};
  if (direction == "left") return {{x, box.x - box.width}};
  if (direction == "right") return {{x, box.x + box.width}};
  if (direction == "inside") return {{x, middle.x}, {y, middle.y}, {scaleX, 0}, {scaleY, 0}};
  if (direction == "outside")
    return {{x, box.x - box.width}, {y, box.y - box.height}, {scaleX, 3}, {scaleY, 3}};
  // With "none" or an unknown word nothing is moved, yet play() still runs for its full time, the
  // picture standing at its place.
  return {};
}

}  // namespace

/// The picture that moves in place of a box. While the box comes, taps are for what will lie there: a hurried hand
/// knows the place, and nobody aims at what still swings.
class TweenContainer::Moving : public rt::Picture {
 public:
  Moving(const Ref<rt::PictureData>& picture, TweenContainer& box) : rt::Picture(picture), box_(&box) {
    setPosition(box.realX(), box.realY());
  }

 protected:
  // During Coming the stage point is converted by the box from its resting place, so the picture's
  // present position and scale do not count. The box is held weakly; once it is gone the picture
  // answers for itself.
  rt::DisplayObject* hitInside(rt::Point local, rt::Point stage, Cover& cover) override {
    const Ref<TweenContainer> box = box_.get();
    return box && box->playing_ == Effects::Coming ? box->hitInside(box->fromStage(stage), stage, cover)
                                                   : rt::Picture::hitInside(local, stage, cover);
  }

 private:
  WeakRef<TweenContainer> box_;
};

const Properties& TweenContainer::properties() {
  static const Properties table = [] {
    std::vector<Property> all;
    const auto add = [&](const char* direction, const char* ease, const char* time,
                         Effect TweenContainer::*effect) {
      // The member pointer picks one of the four effects, so the same three setters serve them
      // all.
      const auto of = [effect](Component& c) -> Effect& { return static_cast<TweenContainer&>(c).*effect; };
      all.push_back({direction, [of](Component& c, const Value& value) { of(c).direction = value.text(); },
                     Property::Kind::Word, effectDirections()});
      all.push_back({ease,
                     [of](Component& c, const Value& value) { of(c).ease = value.text(); },
                     Property::Kind::Word,
                     {"ease_smooth", "ease_backin", "ease_backout", "ease_backinout"}});
      all.push_back({time, [of](Component& c, const Value& value) { of(c).seconds = value.number(); },
                     Property::Kind::Number});
    };
    add("appearEffectDirection", "appearEaseFunc", "appearEffectTime", &TweenContainer::appear);
    add("disappearEffectDirection", "disappearEaseFunc", "disappearEffectTime", &TweenContainer::disappear);
    add("refreshEffectDirection", "refreshEaseFunc", "refreshEffectTime", &TweenContainer::refresh);
    add("customEffectDirection", "customEaseFunc", "customEffectTime", &TweenContainer::custom);
    all.push_back(
        {"autoTriggerEffect",
         [](Component& c, const Value& v) { static_cast<TweenContainer&>(c).autoTriggerEffect = v.truth(); },
         Property::Kind::YesOrNo});
    all.push_back({"qualityLevel",
                   [](Component& c, const Value& v) {
                     // snapshot() divides by this, so 0, negative numbers and texts that are no
                     // number (integer() makes them 0) become 1.
                     static_cast<TweenContainer&>(c).qualityLevel = std::max(1, v.integer());
                   },
                   Property::Kind::Number});
    return Properties(&Adaptive::properties(), std::move(all));
  }();
  return table;
}

void TweenContainer::setVisible(bool visible) {
  if (!autoTriggerEffect) {
    if (playing_ != Effects::Leaving) dispose();
    return showPlainly(visible);
  }
  // The box is hidden while its picture moves, so visible() alone would say no during Coming. Here
  // Coming counts as shown and Leaving as hidden: a second setVisible(true) while it comes does
  // nothing, and setVisible(false) turns it round.
  const bool goesTo = this->visible() || (playing_ != Effects::None && playing_ != Effects::Leaving);
  if (visible != goesTo) visible ? playAppearEffect() : playDisappearEffect();
}

Ref<rt::DisplayObject> TweenContainer::snapshot() {
  validate();
  const rt::Rect area = localBounds();
  // Each side is at least 2, even for an empty box. At a stage density of 2, a qualityLevel of 2
  // gives a picture of density 1.
  auto picture = rt::PictureData::create(std::max(1.0, area.right()) + 1, std::max(1.0, area.bottom()) + 1, 0,
                                         rt::Runtime::current().stage().density() / qualityLevel);
  picture->draw(*this);
  return make<Moving>(picture, *this);
}

// Leaves held_ and the visibility of the box as they are; the callers settle those.
void TweenContainer::dispose() {
  effect_.end();
  if (moving_) moving_->remove();
  moving_ = nullptr;
  playing_ = Effects::None;
}

// Kept apart from dispose() because play() must clear the last effect without losing the picture
// that a refresh comes over.
void TweenContainer::dropHeld() {
  if (held_) held_->remove();
  held_ = nullptr;
}

// Needs a parent, which the callers check before they come here.
void TweenContainer::play(const Effect& effect, Effects kind, std::function<void()> end) {
  // Must be worked out before dispose(), which resets playing_ and moving_; `before` keeps the old
  // picture alive to be read further down.
  const bool turns = (playing_ == Effects::Coming && kind == Effects::Leaving) ||
                     (playing_ == Effects::Leaving && kind == Effects::Coming);
  const Ref<rt::DisplayObject> before = turns ? moving_ : nullptr;  // the new picture goes on from its place
  dispose();
  // Only a refresh comes over the old look; any other effect would leave it lying there.
  if (kind != Effects::Refresh) dropHeld();
  showPlainly(true);
  moving_ = snapshot();
  // Straight above the box, or above the held picture when there is one: with the box at 3 and
  // held_ at 4, the new picture goes to 5.
  parent()->addAt(moving_, parent()->indexOf(this) + (held_ ? 2 : 1));
  const rt::Rect box{realX(), realY(), width(), height()};
  const rt::Stage& stage = App::stage();
  // The screen in the parent's coordinates, so that "inside" shrinks towards the middle of the
  // part in view when a box reaches beyond the edge.
  const rt::Rect screen =
      parent()->rootMatrix().inverse().bounds({0, 0, stage.stageWidth(), stage.stageHeight()});
  auto away = offset(effect.direction, box, moving_->bounds().intersect(screen).centre());
  if (kind == Effects::Coming || kind == Effects::Leaving) away.push_back({rt::prop::alpha, 0.5});
  std::vector<rt::TweenTarget> home;
  // The fresh picture's own values are noted as home before those of the old picture overwrite
  // them. In the other order a box that turns round would take the turning point for its home.
  for (const auto* p : {&rt::prop::x, &rt::prop::y, &rt::prop::scaleX, &rt::prop::scaleY, &rt::prop::alpha}) {
    home.push_back({*p, p->get(*moving_)});
    if (before) p->set(*moving_, p->get(*before));
  }
  // For a box at x 100, 50 wide, with "left": coming starts at 50 and runs to 100, leaving starts
  // at 100 and runs to 50. One that turns round at 70 starts at 70 either way.
  if (!before && kind != Effects::Leaving) {
    for (const rt::TweenTarget& target : away) target.property.set(*moving_, target.to);
  }
  rt::TweenOptions options{.ease = easeOf(effect.ease), .onEnd = [this, end = std::move(end)] {
                             const auto last = end;  // disposing ends the scope that holds this call
                             dispose();
                             last();
                           }};
  rt::Runtime::current().tweens().to(effect_, moving_, static_cast<std::int64_t>(effect.seconds * 1000),
                                     kind == Effects::Leaving ? std::move(away) : std::move(home),
                                     std::move(options));
  // Set only now, since dispose() above has reset it. The box is hidden last, after its picture
  // was taken.
  playing_ = kind;
  showPlainly(false);
}

void TweenContainer::playAppearEffect() {
  if (appear.direction == "none" || !stage() || !parent()) {
    if (playing_ != Effects::Leaving) dispose();
    return showPlainly(true);
  }
  // The box takes over where the picture came to rest, fully opaque whatever its alpha was before.
  play(appear, Effects::Coming, [this] {
    showPlainly(true);
    setAlpha(1);
  });
}

void TweenContainer::playDisappearEffect() {
  if (disappear.direction == "none" || !stage() || !parent()) {
    dispose();
    dropHeld();
    return showPlainly(false);
  }
  // Nothing is left to do at the end: play() has already hidden the box and dispose() takes the
  // picture away.
  play(disappear, Effects::Leaving, [] {});
}

// To be called before the contents change, while the box can still be drawn as it was. An earlier
// held picture is dropped first, so that they do not pile up.
void TweenContainer::refreshEffectLock() {
  if (!stage() || !parent()) return;
  dispose();
  dropHeld();
  showPlainly(true);
  held_ = snapshot();
  parent()->addAt(held_, parent()->indexOf(this) + 1);
}

void TweenContainer::playRefreshEffect() {
  if (!stage() || !parent()) return;
  // The new contents show before the old picture goes. Without refreshEffectLock() beforehand
  // there is no held picture, and the new one simply moves in.
  play(refresh, Effects::Refresh, [this] {
    showPlainly(true);
    dropHeld();
  });
}

void TweenContainer::playCustomEffect(const Handler& callback) {
  if (!stage() || !parent()) {
    dispose();
    showPlainly(true);
    // Off the stage there is nothing to see, but the callback still comes after the same time: 0.5
    // seconds make 500 milliseconds. The wait belongs to effect_, so the next dispose() ends it.
    rt::Runtime::current().timers().after(effect_, static_cast<std::int64_t>(custom.seconds * 1000),
                                          [callback] { callback.execute(); });
    return;
  }
  play(custom, Effects::Custom, [this, callback] {
    // Shown before the call, so that the callback has the last word on whether the box stays
    // visible.
    showPlainly(true);
    callback.execute();
  });
}

void TweenContainer::setDataSource(const Value& data) {
  // Lock, change, play: the order matters, as the held picture must show the old data and the
  // moving one the new. Off the stage both effect calls return at once and only the data changes.
  refreshEffectLock();
  if (auto* inner = child<Component>("innerView")) {
    inner->setDataSource(data);
  } else {
    Box::setDataSource(data);
  }
  playRefreshEffect();
}

void TweenContainer::setSize(double width, double height) {
  auto* inner = child<Component>("innerView");
  if (!inner) return Adaptive::setSize(width, height);
  // The child takes the size in place of the box, whose own is set to 0 by 0 without the Adaptive
  // step.
  inner->setSize(width, height);
  Box::setSize(0, 0);
}

}  // namespace velora::trelis
