#pragma once

// Shows a picture from a file where a skin leaves room for it:
//
//   icon_.show(control("pic_icon1"), "res/icon/item/10601.png");
//
// It lies right below the placeholder, in its middle and as large as fits. A new one takes the place of the
// old one at once, also while that is still on its way.

#include <string>

#include "base/Scope.h"
#include "runtime/display/Picture.h"

namespace velora {

class PictureAt {
 public:
  PictureAt() = default;
  PictureAt(const PictureAt&) = delete;
  ~PictureAt() { clear(); }

  /// The same again changes nothing; "" shows none.
  void show(rt::DisplayObject& place, const std::string& address);
  void clear();

 private:
  std::string address_;
  Ref<rt::Picture> picture_;
  Scope scope_;
};

}  // namespace velora
