/*
 * Puts buttons in the place of display objects that a screen already has; the list and the group
 * are built by toButton(), one skin at a time.
 */
#include "ui/zk/ButtonUtil.h"

#include "base/Log.h"

namespace velora::zk {

Ref<BaseButton> ButtonUtil::toButton(rt::DisplayObject* skin, bool toggle) {
  if (!skin) trace("a button without a skin");
  const Ref<rt::DisplayObject> held(skin);
  const auto button = make<BaseButton>();
  // Comes before setSkin(), which moves the skin into the button: after that the skin's parent and
  // index in the screen are lost.
  if (rt::Container* parent = skin ? skin->parent() : nullptr) parent->addAt(button, parent->indexOf(skin));
  button->setSkin(held);
  button->setToggle(toggle);
  return button;
}

std::vector<Ref<BaseButton>> ButtonUtil::toButtons(bool toggle,
                                                   const std::vector<rt::DisplayObject*>& skins) {
  std::vector<Ref<BaseButton>> buttons;
  for (rt::DisplayObject* skin : skins) buttons.push_back(toButton(skin, toggle));
  return buttons;
}

Ref<ButtonGroup> ButtonUtil::toGroupButtons(const std::vector<rt::DisplayObject*>& skins) {
  const auto group = make<ButtonGroup>();
  for (const auto& button : toButtons(true, skins)) group->append(button);
  return group;
}

}  // namespace velora::zk
