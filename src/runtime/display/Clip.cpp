/*
 * Builds display objects from the clip data of asset packs and moves them through their frames. A
 * clip makes its parts once, nested clips included, and keeps them for good; show() then only adds
 * them to the container or takes them out as the frame demands. Playing means calling show() at
 * the start of a game frame, and the jumps go through show() too, so listeners hear of a frame by
 * the same path.
 */
#include "runtime/display/Clip.h"

#include "runtime/Runtime.h"
#include "runtime/display/Picture.h"
#include "runtime/display/Shape.h"
#include "runtime/text/InputField.h"

namespace velora::rt {

Symbols& Symbols::shared() {
  return the<Symbols>();
}

Pack* Symbols::find(std::string_view name) const {
  for (const auto& pack : packs_) {
    if (pack->has(name)) return pack.get();
  }
  return nullptr;
}

Ref<PictureData> Symbols::picture(std::string_view name) const {
  const Pack* pack = find(name);
  return pack ? pack->picture(name) : nullptr;
}

Ref<Clip> Clip::create(std::string_view symbol) {
  return create(symbol, Ref<Pack>(Symbols::shared().find(symbol)));
}

Ref<Clip> Clip::create(std::string_view symbol, const Ref<Pack>& pack) {
  auto data = pack ? pack->clip(symbol) : nullptr;
  return data ? make<Clip>(std::move(data), pack) : nullptr;
}

Clip::Clip(std::shared_ptr<const ClipData> data, Ref<Pack> pack)
    : data_(std::move(data)), pack_(std::move(pack)) {}

void Clip::created() {
  for (const auto& child : data_->children) parts_.push_back(build(child));
  // The first frame has to be shown before play(), which stays idle for a clip of one frame.
  show(1);
  play();
}

Ref<DisplayObject> Clip::build(const ClipData::Child& child) const {
  Ref<DisplayObject> object;
  if (child.text) {
    const auto field = child.input ? Ref<TextField>(make<InputField>()) : make<TextField>();
    field->setFormat({.size = child.size,
                      .colour = child.colour,
                      .bold = child.bold,
                      .align = child.align == "center"  ? TextAlign::Centre
                               : child.align == "right" ? TextAlign::Right
                                                        : TextAlign::Left});
    if (child.outline) field->setOutline(TextField::Outline{.colour = *child.outline});
    field->setWidth(child.width);
    field->setHeight(child.height);
    field->setEndsEarly(!child.input);
    field->setText(child.value);
    object = field;
  } else if (child.area) {
    auto shape = make<Shape>();
    shape->rect({0, 0, child.width, child.height}, {.fill = 0, .fillAlpha = 0});
    auto box = make<Container>();
    box->add(shape);
    object = box;
  } else {
    // The clip's own pack goes before the shared ones, and a picture before a clip of the same
    // name.
    const Ref<Pack> pack = pack_->has(child.symbol) ? pack_ : Ref<Pack>(Symbols::shared().find(child.symbol));
    if (auto picture = pack ? pack->picture(child.symbol) : nullptr) {
      object = make<Picture>(picture);
    } else {
      object = create(child.symbol, pack);
    }
    if (!object) object = make<Container>();  // keeps the place of a symbol that is missing
  }
  object->setName(child.name);
  object->setPosition(child.x, child.y);
  object->setScaleX(child.scaleX);
  object->setScaleY(child.scaleY);
  object->setRotation(child.rotation);
  object->setAlpha(child.alpha);
  object->setVisible(child.visible);
  return object;
}

int Clip::frameOf(std::string_view label) const {
  for (const auto& [frame, name] : data_->labels) {
    if (name == label) return frame;
  }
  return 0;
}

void Clip::play() {
  if (playing() || frames() < 2) return;
  // With three frames, 1 leads to 2, 2 to 3, and 3 % 3 + 1 back to 1.
  playing_ = Runtime::current().frameStart.listen(scope_, [this] { show(frame_ % frames() + 1); });
}

void Clip::gotoAndPlay(int frame) {
  show(frame);
  play();
}

void Clip::gotoAndStop(int frame) {
  // Stopping first lets a listener of the new frame call play() without being stopped again.
  stop();
  show(frame);
}

void Clip::show(int frame) {
  // Listeners may drop the last other reference to the clip while this runs.
  const Ref<Clip> self(this);
  frame = std::clamp(frame, 1, frames());
  // Going to the current frame again calls no listeners.
  if (frame_ == frame) return;
  const int before = std::exchange(frame_, frame);
  int place = 0;
  for (std::size_t i = 0; i < parts_.size(); ++i) {
    const auto& child = data_->children[i];
    // A `last` of 0 means that the child stays to the end.
    const auto in = [&](int f) { return f >= child.first && (child.last == 0 || f <= child.last); };
    if (!in(frame)) {
      removeChild(parts_[i]);
    } else if (parts_[i]->parent() == this) {
      place = indexOf(parts_[i].get()) + 1;   // whoever added something between the parts keeps it there
    } else if (before == 0 || !in(before)) {  // what somebody took out in the meantime stays away
      addAt(parts_[i], place++);
    }
  }
  reached_.send(frame);
}

Subscription Clip::onFrame(Scope& scope, int frame, std::function<void()> call) {
  return reached_.listen(scope, [frame, call = std::move(call)](int reached) {
    if (reached == frame) call();
  });
}

}  // namespace velora::rt
