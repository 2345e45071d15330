#pragma once

// Shows one picture: a symbol of the packs at once, a file when it has arrived.

#include <optional>

#include "runtime/display/Picture.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

class Image : public Component {
 public:
  explicit Image(const std::string& url = {}) : firstUrl_(url) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// A symbol's name or a file's address. An empty one changes nothing. A file that arrives after another
  /// picture was asked for is not shown.
  const std::string& url() const { return url_; }
  void setUrl(const std::string& url);
  /// Shows this picture and takes its size, unless one is set. None shows nothing and keeps the size.
  void setBitmapData(const Ref<rt::PictureData>& picture);
  const Ref<rt::PictureData>& bitmapData() const { return source_; }

  /// Margins "left,top,right,bottom" that keep their size when the picture is stretched; missing ones are 4.
  void setSizeGrid(const std::string& margins);
  std::string sizeGrid() const;

  void setBorder(double x, double y, double width, double height) override;
  /// A text is an address, and an empty one shows nothing, so that the row of a list does not keep the
  /// picture of another entry. A picture is shown, a yes or no makes it visible.
  void setDataSource(const Value& data) override;

  rt::Picture& bitmap() { return *bitmap_; }

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  void stretch();
  void show(const Ref<rt::PictureData>& picture);

  std::string firstUrl_, url_;
  std::optional<SizeGrid> sizeGrid_;
  Ref<rt::PictureData> source_;  // as it came
  Ref<rt::Picture> bitmap_;
  Subscription load_;
};

}  // namespace velora::trelis
