#pragma once

// Two containers for content of any size: a panel that scrolls it, and a background tiled from nine pieces.

#include "ui/trelis/ScrollBar.h"

namespace velora::trelis {

/// Shows as much of its content as fits, with scroll bars for the rest where their skins are set.
class Panel : public Box {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// What is to be scrolled goes in here.
  Box& content() const { return *content_; }
  void setVScrollBarSkin(const std::string& skin) { use(vertical_, skin); }
  void setHScrollBarSkin(const std::string& skin) { use(horizontal_, skin); }

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  void use(const Ref<ScrollBar>& bar, const std::string& skin);
  void scroll();

  Ref<Box> content_, window_;
  Ref<ScrollBar> vertical_, horizontal_;
};

/// Corners, edges and middle from the symbols skin, skin$top, skin$rightTop, skin$left, skin$center,
/// skin$right, skin$leftBottom, skin$bottom and skin$rightBottom; edges and middle are repeated.
class Background : public Box {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }
  void setSkin(const std::string& skin);

 protected:
  void changeSize() override;

 private:
  std::string skin_;
};

}  // namespace velora::trelis
