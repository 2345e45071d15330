/*
 * Puts things around a person and takes them away again. Name, speech, head icon, costume and
 * pointer area are children of the wrapper, while the health bar hangs on the current figure and
 * has to move when that changes. Glow, health and disguise are therefore kept as flags, which
 * figureShown applies to each new figure. The scopes hold what is still pending, so ending one
 * calls off its timer, loads or handlers. The code casts this object to Actor, so it must be the
 * base of one.
 */
#include "actors/ActorOverlays.h"

#include <algorithm>

#include "actors/Actor.h"
#include "actors/Speech.h"
#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Picture.h"
#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"

namespace velora {

namespace {

void setVisible(rt::Container& clip, std::string_view child, bool visible) {
  if (rt::DisplayObject* part = clip.child(child)) part->setVisible(visible);
}

void write(rt::TextField& field, const std::string& text, std::uint32_t colour) {
  field.setText(text);
  field.setEndsEarly(true);
  field.setOutline(rt::TextField::Outline{.colour = 0x2A1038});
  if (colour != 0) field.setColour(colour);
}

/// Fades away, and leaves its parent.
void fade(Ref<rt::DisplayObject> object, int milliseconds, double rise = 0) {
  struct Fading {
    Scope scope;
  };
  // The scope belongs to the shared Fading and not to the person, so a fade goes on when speaking_
  // ends or the person goes. The end handler keeps the object until it has left its parent.
  rt::Runtime::current().tweens().to(rt::the<Fading>().scope, object, milliseconds,
                                     {{rt::prop::alpha, 0}, {rt::prop::y, object->y() - rise}},
                                     {.onEnd = [object] { object->remove(); }});
}

}  // namespace

ActorOverlays::~ActorOverlays() {
  // Others may still hold the icon, which must not point to a person that is gone.
  if (headIcon_) headIcon_->setActor(nullptr);
}

void ActorOverlays::addWrapper(const Ref<rt::DisplayObject>& overlay) {
  // What is already in the wrapper is not added again and so keeps its depth.
  if (overlay && overlay->parent() != wrapper_.get()) wrapper_->add(overlay);
}

void ActorOverlays::delWrapper(const Ref<rt::DisplayObject>& overlay) {
  wrapper_->removeChild(overlay);
}

// --- name ---

void ActorOverlays::setActorName(const std::string& name, std::uint32_t nameColour, const ActorTitle& title) {
  // The old label goes first, so an empty name, or a clip that cannot be made, leaves none.
  if (const auto old = std::exchange(nameLabel_, nullptr)) old->remove();
  name_ = name;
  const Ref<rt::Clip> label = name.empty() ? nullptr : rt::Clip::create("label_playername");
  auto* field = label ? label->child<rt::TextField>("label_name") : nullptr;
  if (!field) return;
  label->setTakesPointer(false);
  label->setChildrenTakePointer(false);
  constexpr int kAboveBadge = 25;  // a guard wears one
  if (static_cast<Actor*>(this)->getType() == Actor::NPCTYPE_SECURITY) label->setY(-kAboveBadge);
  write(*field, name, nameColour);
  setVisible(*label, "label_meilizhi", false);
  if (auto* group = label->child<rt::Container>("group_chenghao")) {
    group->setVisible(!title.text.empty());
    setVisible(*group, "pic_chenghao", false);
    if (auto* shown = group->child<rt::TextField>("label_chenhao")) {
      write(*shown, title.text, title.colour);
      shown->setFilters({rt::Glow{.colour = title.board, .blurX = 4, .blurY = 4, .strength = 8}});
    }
  }
  nameLabel_ = label;
  addWrapper(nameLabel_);
}

// --- speech ---

void ActorOverlays::addChatInfo(const std::string& content) {
  // Stops the timer of the last speech, which would take the new bubble away too early.
  speaking_.end();
  if (const auto old = std::exchange(speech_, nullptr)) fade(old, 1000, 30);
  // Runs now and perhaps again when the emoticons have come, so it first takes away the bubble of
  // its own earlier run, without a fade.
  const auto say = [this, content] {
    if (speech_) speech_->remove();
    speech_ = speechBubble(content);
    // Lifts the bubble until its lower edge meets the top of the name, and does not lower it. With
    // the name's top at -130 and the bubble's bottom at -110, y is -20; with the bottom at -140
    // the difference is 10, and y is 0.
    if (nameLabel_) speech_->setY(std::min(0.0, nameLabel_->bounds().y - speech_->bounds().bottom()));
    addWrapper(speech_);
    static_cast<Actor*>(this)->switchWrapperTopmost();
  };
  say();
  if (Emoticons::all().empty()) Emoticons::load(speaking_, say);  // until then it shows their codes
  constexpr int kTime = 4000;
  rt::Runtime::current().timers().after(speaking_, kTime, [this] { removeChatInfo(); });
}

void ActorOverlays::removeChatInfo() {
  // Also calls off a pending load of emoticons, which would bring the bubble back.
  speaking_.end();
  if (const auto old = std::exchange(speech_, nullptr)) fade(old, 300);
}

// --- head icon ---

void ActorOverlays::addHeadIcon(const Ref<HeadIcon>& icon) {
  // The old icon is taken off first, so that it is told that it has no person any more. The new
  // one must not be null.
  removeHeadIcon();
  headIcon_ = icon;
  icon->setActor(this);
  addWrapper(icon->getRes());
  const bool isBadge = static_cast<Actor*>(this)->getType() == Actor::NPCTYPE_SECURITY;  // under the name
  if (nameLabel_ && icon->getRes() && !isBadge) {
    rt::DisplayObject& picture = *icon->getRes();
    // Moves the picture up from its own place, just as far as the name needs: a bottom at -100 and
    // a name that begins at -125 give -25. This is worked out once, with the name that is there
    // now.
    picture.setY(picture.y() + std::min(0.0, nameLabel_->bounds().y - picture.bounds().bottom()));
  }
}

void ActorOverlays::removeHeadIcon() {
  // The member is emptied before the icon is told, so a call back into here would find nothing to
  // do. The local reference keeps the icon alive until the end.
  const Ref<HeadIcon> icon = std::exchange(headIcon_, nullptr);
  if (!icon) return;
  delWrapper(icon->getRes());
  icon->setActor(nullptr);
}

void ActorOverlays::removeHeadIcon(const HeadIcon& icon) {
  if (headIcon_ == &icon) removeHeadIcon();
}

// --- the pointer ---

void ActorOverlays::regRollEvent(const rt::Rect& area, bool wholeWrapper) {
  // There is one area at a time. To change it, call unRegRollEvent first, as changePicView does.
  if (rollRect_) return;
  const auto shape = make<rt::Shape>();
  shape->rect(area, {.fillAlpha = 0});
  const auto rect = make<rt::Container>();
  rect->add(shape);
  rollRect_ = rect;
  // At the bottom, so that it does not cover names and icons.
  wrapper_->addAt(rect, 0);
  wrapper_->setTakesPointer(wholeWrapper);
  rt::DisplayObject& feels = wholeWrapper ? *wrapper_ : *rect;
  const auto tell = [this](EventId<Ref<Actor>> event) { fire(event, Ref<Actor>(static_cast<Actor*>(this))); };
  feels.on(rolling_, rt::PointerEvent::RollOver, [tell] { tell(EventDef::ACTOR_ROLL_OVER); });
  feels.on(rolling_, rt::PointerEvent::RollOut, [tell] { tell(EventDef::ACTOR_ROLL_OUT); });
}

void ActorOverlays::unRegRollEvent() {
  rolling_.end();
  if (const auto area = std::exchange(rollRect_, nullptr)) area->remove();
}

ActorAction* ActorOverlays::figure() const {
  // Relies on getCurrAction giving either an ActorAction or null.
  return static_cast<ActorAction*>(getCurrAction());
}

void ActorOverlays::setHighLight(bool on) {
  highLight_ = on;
  if (ActorAction* shown = figure()) figureShown(*shown);
}

void ActorOverlays::figureShown(ActorAction& figure) {
  // Filters are set only if there is a glow to add or an old filter to clear, so a plain figure is
  // left alone.
  if (highLight_ || !figure.filters().empty()) {
    figure.setFilters(highLight_ ? std::vector<rt::Filter>{rt::Glow{.colour = 0xFFD800}}
                                 : std::vector<rt::Filter>{});
  }
  figure.setVisible(!disguised_);
  // Hangs the bar on the new figure, with the flip that was asked for last.
  if (showHP_) setShowHP(true, flipHP_);
}

// --- fighting ---

rt::Clip* ActorOverlays::health() {
  // Made when it is first needed and then kept until releaseOverlays.
  if (health_) return health_.get();
  health_ = rt::Clip::create(isVampire() ? "jdt_xixueguihongse" : "jdt_xixueguilvse");
  if (!health_) return nullptr;
  health_->setY(isVampire() ? -122 : -110);
  health_->setTakesPointer(false);
  health_->setChildrenTakePointer(false);
  return health_.get();
}

void ActorOverlays::setShowHP(bool show, bool forceFlip) {
  showHP_ = show;
  flipHP_ = forceFlip;
  // Hiding takes the bar only if there is one and does not make it.
  rt::Clip* bar = show ? health() : health_.get();
  ActorAction* shown = figure();
  // The flags are set by now, so a figure that comes later gets its bar through figureShown.
  if (!bar || !shown) return;
  if (!show) return bar->remove();
  // As a child, the bar is mirrored along with the figure; a scale of -1 turns it back. The
  // condition is both flips together, either of which is enough.
  bar->setScaleX(forceFlip || static_cast<Actor*>(this)->isFlip() ? -1 : 1);
  if (bar->parent() != shown) shown->add(Ref<rt::DisplayObject>(bar));
}

void ActorOverlays::updateHP(int hp) {
  rt::Clip* clip = health();
  rt::DisplayObject* bar = clip ? clip->child(isVampire() ? "jdt_xixueguihong" : "jdt_xixueguilv") : nullptr;
  // 45 gives 0.45, while 130 gives 1 and -5 gives 0, so the bar stays within its frame.
  if (bar) bar->setScaleX(std::clamp(hp, 0, 100) / 100.0);
}

void ActorOverlays::updateHurtColor() {
  if (ActorAction* shown = figure()) shown->setColourOffset({.red = 100});
}

void ActorOverlays::updateNormalColor() {
  if (ActorAction* shown = figure()) shown->setColourOffset({});
}

// --- costume ---

void ActorOverlays::changePicView(int picture) {
  // Calls off the load of an earlier costume, which could otherwise arrive after this one.
  clearPicView();
  // Set before the picture is there, so figures shown meanwhile stay hidden too. Until it arrives
  // getLooks gives null.
  disguised_ = true;
  if (ActorAction* shown = figure()) shown->setVisible(false);
  MobileLoaderManager::getBitmapLoader(
      dressing_, "res/icon/themeparty/" + std::to_string(picture) + ".png",
      [this](const Ref<rt::PictureData>& data) {
        constexpr double kAboveFeet = 20;
        const auto costume = make<rt::Picture>(data);
        // Centred, with the lower edge 20 above the feet: a picture of 60 by 100 goes to -30,
        // -120.
        costume->setPosition(-costume->width() / 2, -costume->height() - kAboveFeet);
        costume_ = costume;
        addWrapper(costume_);
        // The old area has to go, or regRollEvent would do nothing. The new one is the picture
        // less 1 on each side.
        unRegRollEvent();
        regRollEvent({costume->x() + 1, costume->y() + 1, costume->width() - 2, costume->height() - 2},
                     false);
      });
}

void ActorOverlays::clearPicView() {
  // Without a costume the pointer area stays as it is.
  if (!disguised_) return;
  disguised_ = false;
  // A picture still on its way must not be put on after this.
  dressing_.end();
  if (ActorAction* shown = figure()) shown->setVisible(true);
  if (const auto costume = std::exchange(costume_, nullptr)) costume->remove();
  unRegRollEvent();
  regRollEvent({-13, -100, 26, 100}, false);
}

// Name, head icon and costume stay. showHP_ is not reset, so a figure shown later gets a new bar.
// Speech goes at once, without a fade.
void ActorOverlays::releaseOverlays() {
  unRegRollEvent();
  dressing_.end();
  if (const auto bar = std::exchange(health_, nullptr)) bar->remove();
  speaking_.end();
  if (const auto old = std::exchange(speech_, nullptr)) old->remove();
}

}  // namespace velora
