#pragma once

// A picture in the place of a skin's placeholder. One that arrives after another was asked for is not shown.

#include <algorithm>

#include "core/MobileLoaderManager.h"
#include "runtime/display/Container.h"
#include "runtime/display/Picture.h"

namespace velora {

class PlacedPicture {
 public:
  /// An empty address shows nothing.
  void show(rt::DisplayObject& placeholder, const std::string& address) {
    if (address == address_) return;
    address_ = address;
    load_.end();
    if (picture_) picture_->remove();
    picture_ = nullptr;
    if (address.empty()) return;
    MobileLoaderManager::getBitmapLoader(
        load_, address,
        [this, place = Ref<rt::DisplayObject>(&placeholder)](const Ref<rt::PictureData>& data) {
          if (!place->parent()) return;
          picture_ = make<rt::Picture>(data);
          const rt::Rect box{place->x(), place->y(), place->width(), place->height()};
          picture_->setScale(std::min(box.width / data->width(), box.height / data->height()));
          picture_->setPosition(box.centre().x - picture_->width() / 2,
                                box.centre().y - picture_->height() / 2);
          place->parent()->add(picture_);
        });
  }

 private:
  std::string address_;
  Ref<rt::Picture> picture_;
  Scope load_;
};

}  // namespace velora
