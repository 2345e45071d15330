#include "shell/legacy/FacePicker.h"

namespace velora {

void UIItemFace::updateView() {
  const auto* icon = value().as<Emoticons::Icon>();
  if (!icon) return;
  if (place_) place_->remove();
  const auto picture = icon->show();
  picture->setPosition((width() - picture->width()) / 2, (height() - picture->height()) / 2);
  place_ = make<rt::Container>();
  place_->setTakesPointer(false);
  place_->add(picture);
  add(place_);
}

FacePicker::FacePicker(rt::Container& panel, const char* area, rt::Container& turns, const char* label)
    : pages_(panel, area, turns, label) {
  pages_.tapped = [this](int index) {
    if (chosen) chosen(pages_.rows[index].code);
  };
  Emoticons::load(scope_, [this] {
    for (const auto& icon : Emoticons::all()) {
      if (!icon.hidden) pages_.rows.push_back(icon);
    }
    pages_.reset();
  });
}

}  // namespace velora
