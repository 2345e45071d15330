/*
 * Copies the emoticons that are not hidden into the pages once they have loaded, and turns a
 * tapped row into text in the input.
 */
#include "shell/legacy/FacePicker.h"

#include "runtime/Runtime.h"

namespace velora {

void UIItemFace::updateView() {
  const auto* icon = value().as<Emoticons::Icon>();
  if (!icon) return;
  tip_.msg = icon->code;
  // An item can be given another value, so the old picture goes first or the two would overlap.
  if (place_) place_->remove();
  const auto picture = icon->show();
  picture->setPosition((width() - picture->width()) / 2, (height() - picture->height()) / 2);
  place_ = make<rt::Container>();
  place_->setTakesPointer(false);
  place_->add(picture);
  add(place_);
}

FacePicker::FacePicker(rt::Container& panel, const char* area, rt::Container& turns, const char* label,
                       rt::InputField& input)
    : pages_(panel, area, turns, label) {
  // Panel and input are held by reference and must outlive the picker.
  pages_.tapped = [this, &panel, &input](int index) {
    input.setText(input.text() + pages_.rows[index].code);
    panel.setVisible(false);
    rt::Runtime::current().stage().setFocus(&input);
  };
  Emoticons::load(scope_, [this] {
    for (const auto& icon : Emoticons::all()) {
      if (!icon.hidden) pages_.rows.push_back(icon);
    }
    pages_.reset();
  });
}

}  // namespace velora
