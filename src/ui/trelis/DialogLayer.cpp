/*
 * Stacks dialogs as children of one layer, above a dimming box that show() puts at the very back.
 * shown_ holds the dialogs that need the dimming, and remove() takes the box away and gives the
 * keys back when that list is empty. A change of the stage's size goes through fit(), which scales
 * the dialogs anew.
 */
#include "ui/trelis/DialogLayer.h"

#include "runtime/display/Shape.h"
#include "runtime/input/Back.h"

namespace velora::trelis {

DialogManageProxy& App::dialog() {
  return layer<DialogManageProxy>();
}

void DialogManageProxy::createChildren() {
  auto dim = make<rt::Shape>();
  dim->rect({0, 0, 1, 1}, {.fill = 0, .fillAlpha = 0x60 / 255.0});
  auto box = make<Box>();  // takes the touches, and the back key
  box->on(scope, rt::Back, [] {});
  box->add(dim);
  dim_ = box;
  App::stage().on(scope, rt::Event::Resize, [this] { fit(); });
}

void DialogManageProxy::show(const Ref<Dialog>& dialog, double x, double y) {
  if (!dim_->parent()) addAt(dim_, 0);
  stretchDim();
  if (std::find(shown_.begin(), shown_.end(), dialog) == shown_.end()) shown_.push_back(dialog);
  popup(dialog, x, y);
}

void DialogManageProxy::popup(const Ref<Dialog>& dialog, double x, double y) {
  // Taken out first, so that adding it again puts it in front even when it was up already.
  dialog->remove();
  add(dialog);
  if (x == 0 && y == 0) {
    centre(*dialog);
  } else {
    scale(*dialog);
    dialog->setPosition(x, y);
  }
  keys_.take(*dialog);
}

void DialogManageProxy::remove(const Ref<Dialog>& dialog) {
  removeChild(dialog);
  std::erase(shown_, dialog);
  if (!shown_.empty()) return;
  dim_->remove();
  keys_.giveBack();
}

void DialogManageProxy::removeAll() {
  shown_.clear();
  removeChildren();
}

void DialogManageProxy::scale(Dialog& dialog) {
  dialog.setScale(std::min(App::stage().stageWidth() / FittedScreen::kWidth,
                           App::stage().stageHeight() / FittedScreen::kHeight));
}

void DialogManageProxy::centre(Dialog& dialog) {
  scale(dialog);
  const rt::Point corner = centred(dialog);
  dialog.setPosition(corner.x, corner.y);
  dialog.centre_ = corner;
}

void DialogManageProxy::stretchDim() {
  dim_->setScaleX(App::stage().stageWidth());
  dim_->setScaleY(App::stage().stageHeight());
}

void DialogManageProxy::fit() {
  stretchDim();
  for (const auto& child : children()) {
    const auto dialog = child.as<Dialog>();
    if (!dialog) continue;
    // A dialog that still stands exactly where centre() last put it is centred anew; one that has
    // been moved since keeps its place and is just scaled.
    dialog->centre_ == rt::Point{dialog->x(), dialog->y()} ? centre(*dialog) : scale(*dialog);
  }
}

}  // namespace velora::trelis
