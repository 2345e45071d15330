/*
 * Turns the back key into a click on a button, and finds who gets the key by searching a screen
 * from its last child to its first, insides before the container.
 */
#include "runtime/input/Back.h"

#include <algorithm>

namespace velora::rt {

void pressedByBack(Scope& scope, DisplayObject& button) {
  button.on(scope, Back, [&button] {
    const Rect area = button.localBounds();
    // The key is used up even so, as goBack() asks only who hears it.
    if (!button.takesPointer() || area.empty()) return;
    button.send(PointerEvent(PointerEvent::Click, button.toStage(area.centre()), false));
  });
}

bool goBack(const Container& screen) {
  for (int i = screen.count(); i-- > 0;) {
    const Ref<DisplayObject> child(screen.childAt(i));
    if (!child->visible()) continue;
    if (const auto* inside = dynamic_cast<const Container*>(child.get()); inside && goBack(*inside))
      return true;
    if (!child->hears(Back.name)) continue;
    child->send(Event(Back.name));
    return true;
  }
  return false;
}

}  // namespace velora::rt
