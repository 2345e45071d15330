#pragma once

// A picture in the shape of another one: the round heads of the HUDs.
//
// It has the mask's size. The picture's colours are laid centred under the mask's alpha; where it does not
// reach, the mask's own colours show. Without a picture the mask itself is seen, its
// green replaced by its alpha. With `whole` the picture is scaled first, until it just fills the mask.

#include "runtime/display/Picture.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

class MaskedImage : public Component {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// The mask: a symbol or a file.
  const std::string& skin() const { return skin_; }
  void setSkin(const std::string& skin);
  void setMaskBitmapData(const Ref<rt::PictureData>& mask);
  /// The picture: a symbol or a file.
  const std::string& url() const { return url_; }
  void setUrl(const std::string& url);
  void setBitmapData(const Ref<rt::PictureData>& picture);
  void setWhole(bool whole);

  /// A text is the picture's address, an empty one none; a yes or no makes it visible.
  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;

 private:
  void show(const Ref<rt::PictureData>& picture);
  void updateMask();
  Later composed{*this, [this] { updateMask(); }};

  std::string skin_, url_;
  bool whole_ = false;
  Ref<rt::PictureData> mask_, picture_;
  Ref<rt::Picture> bitmap_;
  Subscription maskLoad_, pictureLoad_;
};

}  // namespace velora::trelis
