/*
 * Puts a picture's colours under a mask's alpha and shows the result as one bitmap. The setters
 * keep what they get and call composed, which leads to updateMask(); without a mask nothing is
 * drawn. Mask and picture are each looked up as a symbol first and then loaded as a file, with a
 * subscription of their own, so a newer choice ends the load of the older one.
 */
#include "ui/trelis/MaskedImage.h"

#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/LoaderProxy.h"

namespace velora::trelis {

const Properties& MaskedImage::properties() {
  static const Properties table(&Component::properties(), {property("skin", &MaskedImage::setSkin),
                                                           property("url", &MaskedImage::setUrl),
                                                           property("whole", &MaskedImage::setWhole)});
  return table;
}

void MaskedImage::createChildren() {
  bitmap_ = make<rt::Picture>();
  add(bitmap_);
}

void MaskedImage::setSkin(const std::string& skin) {
  if (skin.empty() || skin == skin_) return;
  skin_ = skin;
  maskLoad_.end();
  if (App::asset().hasClass(skin)) return setMaskBitmapData(App::asset().getBitmapData(skin));
  maskLoad_ = App::loader().loadBMD(scope, skin, [this](const auto& picture) { setMaskBitmapData(picture); });
}

// Null is ignored and the mask before stays. A width or height of 0 is taken from the mask, each
// by itself.
void MaskedImage::setMaskBitmapData(const Ref<rt::PictureData>& mask) {
  if (!mask) return;
  mask_ = mask;
  if (explicitWidth() == 0) setWidth(mask->width());
  if (explicitHeight() == 0) setHeight(mask->height());
  composed();
}

void MaskedImage::setUrl(const std::string& url) {
  if (url.empty() || url == url_) return;
  url_ = url;
  pictureLoad_.end();
  if (App::asset().hasClass(url)) return show(App::asset().getBitmapData(url));
  // Must come before the load: a picture at hand is delivered within loadBMD(), and clearing
  // afterwards would wipe it out. It also keeps the old picture from showing under the new
  // address.
  show(nullptr);
  pictureLoad_ = App::loader().loadBMD(scope, url, [this](const auto& picture) {
    show(picture);
    sendEvent(UIEvent::IMAGE_LOADED.name);
  });
}

void MaskedImage::setBitmapData(const Ref<rt::PictureData>& picture) {
  pictureLoad_.end();
  // Without this, setUrl() with the former address would return early and the picture would not
  // come back.
  url_.clear();
  show(picture);
}

void MaskedImage::setWhole(bool whole) {
  whole_ = whole;
  composed();
}

void MaskedImage::show(const Ref<rt::PictureData>& picture) {
  picture_ = picture;
  composed();
}

void MaskedImage::updateMask() {
  if (!mask_) return;
  const Ref<rt::PictureData> shown = mask_->clone();  // a smaller picture leaves nothing of the one before
  if (picture_) {
    Ref<rt::PictureData> picture = picture_;
    if (whole_) {
      // The larger ratio wins, so both sides are covered. A 30 by 20 picture in a 60 by 60 mask
      // has ratios 2 and 3; it becomes 90 by 60, and 15 are cut off on the left and on the right.
      const double scale = std::max(mask_->width() / picture->width(), mask_->height() / picture->height());
      picture = picture->scaled(picture->width() * scale, picture->height() * scale);
    }
    // The common size, cut from the picture's middle and laid on the mask's. A 40 by 100 picture
    // on a 60 by 60 mask gives a part of 40 by 60, taken from (0, 20) and put at (10, 0).
    const double width = std::min(mask_->width(), picture->width()),
                 height = std::min(mask_->height(), picture->height());
    const rt::Rect part{std::floor((picture->width() - width) / 2),
                        std::floor((picture->height() - height) / 2), width, height};
    const rt::Point to{(mask_->width() - width) / 2, (mask_->height() - height) / 2};
    // Alpha is not copied: the clone keeps the mask's, and that gives the picture its shape.
    for (const auto channel : {rt::Channel::Red, rt::Channel::Green, rt::Channel::Blue}) {
      shown->copyChannel(*picture, part, to, channel, channel);
    }
  } else {
    shown->copyChannel(*mask_, mask_->rect(), {}, rt::Channel::Alpha, rt::Channel::Green);
  }
  bitmap_->setData(shown);
}

void MaskedImage::setDataSource(const Value& data) {
  if (data.isBool()) return setVisible(data.truth());
  Component::setDataSource(data);
  // setUrl() ignores an empty text, so clearing has to go through setBitmapData().
  if (data.isText()) data.text().empty() ? setBitmapData(nullptr) : setUrl(data.text());
}

}  // namespace velora::trelis
