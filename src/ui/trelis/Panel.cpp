/*
 * Lays out a container that scrolls its content and a frame built of tiles. In a Panel the content
 * moves behind a clipped window: changeSize() decides which bars are wanted, clips the window and
 * gives the bars their ranges, and a bar's Change then leads to scroll(), which shifts the
 * content. A Background keeps only its skin's name and builds its pictures anew whenever its size
 * or skin is worked in.
 */
#include "ui/trelis/Panel.h"

#include <cmath>

#include "runtime/display/Picture.h"

namespace velora::trelis {

const Properties& Panel::properties() {
  static const Properties table(&Box::properties(), {property("vScrollBarSkin", &Panel::setVScrollBarSkin),
                                                     property("hScrollBarSkin", &Panel::setHScrollBarSkin)});
  return table;
}

void Panel::createChildren() {
  // The bars become children of the panel and not of the window, so the window's clipping does not
  // cut them off.
  window_ = make<Box>();
  content_ = make<Box>();
  window_->add(content_);
  add(window_);
  vertical_ = make<VScrollBar>();
  horizontal_ = make<HScrollBar>();
  for (const auto& bar : {vertical_, horizontal_}) {
    add(bar);
    bar->on(scope, rt::Event::Change, [this] { scroll(); });
  }
  on(scope, rt::PointerEvent::Wheel,
     [this](rt::PointerEvent& event) { vertical_->setValue(vertical_->value() - event.wheel); });
  setSize(100, 100);
}

void Panel::use(const Ref<ScrollBar>& bar, const std::string& skin) {
  bar->setSkin(skin);
  sizeChanged();
}

void Panel::scroll() {
  // The content moves against the value, in whole units: 30.4 puts it at -30.
  content_->setPosition(-std::round(horizontal_->value()), -std::round(vertical_->value()));
}

void Panel::changeSize() {
  const rt::Rect all = content_->localBounds();
  // A bar is wanted only if it has a breadth and the content reaches past the panel. With a panel
  // of 100 × 100, a vertical bar 10 wide and content of 90 × 300, the window becomes 90 × 100 and
  // the vertical range 0 to 200.
  const bool down = vertical_->width() > 0 && all.bottom() > height(),
             across = horizontal_->height() > 0 && all.right() > width();
  const double shownWidth = width() - (down ? vertical_->width() : 0),
               shownHeight = height() - (across ? horizontal_->height() : 0);
  window_->setScrollRect(rt::Rect{0, 0, shownWidth, shownHeight});
  vertical_->setVisible(down);
  vertical_->setX(shownWidth);
  vertical_->setHeight(shownHeight);
  // The value 0 sends the content back to its start with each new layout.
  vertical_->setScroll(0, std::max(0.0, all.bottom() - shownHeight), 0);
  horizontal_->setVisible(across);
  horizontal_->setY(shownHeight);
  horizontal_->setWidth(shownWidth);
  horizontal_->setScroll(0, std::max(0.0, all.right() - shownWidth), 0);
  Box::changeSize();
}

// ---- Background

const Properties& Background::properties() {
  static const Properties table(&Box::properties(), {property("skin", &Background::setSkin)});
  return table;
}

void Background::setSkin(const std::string& skin) {
  skin_ = skin;
  sizeChanged();
}

void Background::changeSize() {
  removeChildren();
  const char* const suffixes[3][3] = {
      {"", "$top", "$rightTop"}, {"$left", "$center", "$right"}, {"$leftBottom", "$bottom", "$rightBottom"}};
  Ref<rt::PictureData> pieces[3][3];
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      pieces[row][column] = App::asset().getBitmapData(skin_ + suffixes[row][column]);
      // One missing piece leaves the whole background empty, since the old tiles are already gone.
      if (!pieces[row][column]) return;
    }
  }
  const double left = pieces[0][0]->width(), right = width() - pieces[0][2]->width();
  const double top = pieces[0][0]->height(), bottom = height() - pieces[2][0]->height();
  // With corners 10 wide and a width of 100, the columns are divided at 0, 10, 90 and 100. Below a
  // width of 20 the middle is negative and gets no tiles.
  const double edges[2][4] = {{0, left, right, width()}, {0, top, bottom, height()}};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const auto& piece = pieces[row][column];
      const rt::Rect area{edges[0][column], edges[1][row], edges[0][column + 1] - edges[0][column],
                          edges[1][row + 1] - edges[1][row]};
      for (double y = 0; y < area.height; y += piece->height()) {
        for (double x = 0; x < area.width; x += piece->width()) {  // the last one lies flush with the edge
          auto tile = make<rt::Picture>(piece);
          // An area 80 wide gets pieces of 30 at 0, 30 and 50, the last overlapping the one
          // before. A piece larger than its area starts at 0 and sticks out.
          tile->setPosition(area.x + std::max(0.0, std::min(x, area.width - piece->width())),
                            area.y + std::max(0.0, std::min(y, area.height - piece->height())));
          add(tile);
        }
      }
    }
  }
  Box::changeSize();
}

}  // namespace velora::trelis
