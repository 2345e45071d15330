/*
 * Finds and fills the named parts of a skin for the cells of the older screens. initView makes the
 * skin, and part, say and button work on it, so a subclass calls SkinCell::initView before
 * anything else. part gives a reference in any case, which lets the others do without null checks.
 */
#include "features/wine/older/SkinCell.h"

#include "base/Log.h"
#include "shell/legacy/IUIModule.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

Ref<trelis::Image> pictureFor(rt::DisplayObject& placeholder) {
  const auto picture = make<trelis::Image>();
  picture->setSize(placeholder.width(), placeholder.height());
  picture->setPosition(placeholder.x(), placeholder.y());
  picture->setTakesPointer(false);
  placeholder.setVisible(false);
  if (placeholder.parent()) placeholder.parent()->add(picture);
  return picture;
}

void showFirst(rt::DisplayObject* skin, const std::string& prefix, int count) {
  // The first number that is missing ends the loop, so the parts have to be numbered from 1
  // without gaps.
  for (int i = 1; auto* part = IUIModule::find(skin, prefix + std::to_string(i)); ++i) {
    part->setVisible(i <= count);
  }
}

void SkinCell::initView() {
  createSkin(skin_);
}

rt::DisplayObject& SkinCell::part(std::string_view name) const {
  if (rt::DisplayObject* found = IUIModule::find(viewObject(), name)) return *found;
  trace("the skin ", skin_, " has no ", name);
  view().add(make<rt::Container>());  // stands in for it
  // The view holds the new child, so the reference outlives the handle that made it.
  return *view().children().back();
}

void SkinCell::say(std::string_view name, const std::string& text) const {
  if (auto* field = dynamic_cast<rt::TextField*>(&part(name))) field->setText(text);
}

Ref<zk::BaseButton> SkinCell::button(std::string_view name, std::function<void()> tapped) {
  const auto made = zk::ButtonUtil::toButton(&part(name));
  made->on(scope, rt::PointerEvent::Click, std::move(tapped));
  return made;
}

}  // namespace velora
