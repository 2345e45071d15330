/*
 * Displays a picture that comes from the packs, from a loaded file or straight from the caller.
 * All three ways meet in show(), which keeps the untouched picture in source_ and asks for a new
 * layout. changeSize() then fits it, by plain scaling or, with a size grid, by building a picture
 * of the wanted size.
 */
#include "ui/trelis/Image.h"

#include "ui/trelis/App.h"
#include "ui/trelis/LoaderProxy.h"
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

const Properties& Image::properties() {
  static const Properties table(&Component::properties(),
                                {property("url", &Image::setUrl),
                                 property("sizeGrid", &Image::setSizeGrid).as(Property::Kind::Numbers),
                                 // Every picture is smoothed.
                                 {"smoothing", [](Component&, const Value&) {}}});
  return table;
}

void Image::createChildren() {
  bitmap_ = make<rt::Picture>();
  add(bitmap_);
  // The constructor could only store the address, since bitmap_ did not exist yet.
  setUrl(firstUrl_);
}

void Image::setUrl(const std::string& url) {
  if (url.empty() || url == url_) return;
  url_ = url;
  // Ends the load of the former address, so that its file cannot replace the new picture when it
  // arrives late.
  load_.end();
  if (App::asset().hasClass(url)) {
    show(App::asset().getBitmapData(url));
    return;
  }
  // Blank until the file arrives, so the former picture does not stand under the new address.
  // IMAGE_LOADED is sent for files only, not for pack symbols.
  show(nullptr);
  load_ = App::loader().loadBMD(scope, url, [this](const Ref<rt::PictureData>& picture) {
    show(picture);
    sendEvent(UIEvent::IMAGE_LOADED.name);
  });
}

void Image::setBitmapData(const Ref<rt::PictureData>& picture) {
  load_.end();
  // Forgetting the address lets a later setUrl() with the same one through its check for repeats.
  url_.clear();
  show(picture);
}

void Image::show(const Ref<rt::PictureData>& picture) {
  source_ = picture;
  bitmap_->setData(picture);
  if (!picture) return;
  contentWidth = picture->width();
  contentHeight = picture->height();
  sizeChanged();
}

void Image::setSizeGrid(const std::string& margins) {
  sizeGrid_ = StringUtils::fillArray(SizeGrid{4, 4, 4, 4}, margins);
}

std::string Image::sizeGrid() const {
  if (!sizeGrid_) return {};
  std::string text;
  for (double margin : *sizeGrid_) text += (text.empty() ? "" : ",") + Value(margin).text();
  return text;
}

void Image::stretch() {
  if (!source_) return;
  // Starts from the source, as the bitmap may hold another picture. A source 50 wide in a width of
  // 200 gets a scale of 4.
  bitmap_->setData(source_);
  bitmap_->setScaleX(width() / source_->width());
  bitmap_->setScaleY(height() / source_->height());
}

void Image::changeSize() {
  if (!source_) return;
  if (sizeGrid_) {
    // The grid picture already has its final size; a scale left by stretch() would enlarge it a
    // second time.
    bitmap_->setScale(1);
    bitmap_->setData(BitmapUtils::scale9Bmd(source_, *sizeGrid_, static_cast<int>(width()),
                                            static_cast<int>(height()),
                                            App::asset().hasClass(url_) ? url_ : ""));
  } else {
    stretch();
  }
  Component::changeSize();
}

void Image::setBorder(double x, double y, double width, double height) {
  Component::setBorder(x, y, width, height);
  if (!sizeGrid_) stretch();
}

void Image::setDataSource(const Value& data) {
  if (data.isText()) return data.text().empty() ? setBitmapData(nullptr) : setUrl(data.text());
  if (const auto* picture = data.as<Ref<rt::PictureData>>()) return setBitmapData(*picture);
  if (data.isBool()) return setVisible(data.truth());
  Component::setDataSource(data);
}

}  // namespace velora::trelis
