/*
 * Gives a cell its view from a named symbol and keeps the view's text and frame in step with the
 * row and the mouse state.
 */
#include "ui/zk/ListItem.h"

#include "base/Log.h"
#include "ui/zk/Global.h"

namespace velora::zk {

void ListItem::createSkin(const std::string& symbol) {
  Ref<rt::Clip> made = Global::instance().getClassInstance(symbol);
  if (!made) {
    trace("Miss Asset:", symbol);
    // An empty clip takes the place of the missing one, because view() needs an object to refer
    // to.
    made = make<rt::Clip>(std::make_shared<const rt::ClipData>(), make<rt::Pack>());
  }
  setView(made);
}

void ListItem::updateView() {
  if (auto* field = view().child<rt::TextField>("tf")) field->setText(value()[labelName].text());
}

void ListItem::setState(MouseState state) {
  view().gotoAndStop(skinFrame(state, selected()));
}

}  // namespace velora::zk
