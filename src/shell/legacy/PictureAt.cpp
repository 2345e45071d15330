/*
 * Loads one picture at a time and puts it below its placeholder when the data arrive. address_ is
 * set before loading starts, so a repeated show() is recognised while the picture is still on its
 * way.
 */
#include "shell/legacy/PictureAt.h"

#include <algorithm>

#include "core/MobileLoaderManager.h"
#include "runtime/display/Container.h"

namespace velora {

void PictureAt::clear() {
  // Ends the wait for a picture that was asked for earlier, so that it can't arrive after a newer
  // one.
  scope_.end();
  address_.clear();
  if (picture_) picture_->remove();
  picture_ = nullptr;
}

void PictureAt::show(rt::DisplayObject& place, const std::string& address) {
  if (address == address_) return;
  clear();
  address_ = address;
  if (address.empty()) return;
  MobileLoaderManager::getBitmapLoader(
      scope_, address,
      [this,
       room = WeakRef<rt::DisplayObject>(Ref<rt::DisplayObject>(&place))](const Ref<rt::PictureData>& data) {
        const auto place = room.get();
        if (!place || !place->parent()) return;
        picture_ = make<rt::Picture>(data);
        picture_->setTakesPointer(false);
        const double width = picture_->width(), height = picture_->height();
        // A picture of 200 by 100 in a room of 50 by 50 gets 0.25, and stands 12.5 down.
        const double fit = std::min(place->width() / width, place->height() / height);
        picture_->setScale(fit);
        picture_->setPosition(place->x() + (place->width() - width * fit) / 2,
                              place->y() + (place->height() - height * fit) / 2);
        place->parent()->addAt(picture_, place->parent()->indexOf(place.get()));
      });
}

}  // namespace velora
