/*
 * Shows which of several pages is open by a thumb that slides along a nearly invisible bar. The
 * setters keep page, count and direction and call pageChanged; redraw() turns them into the
 * thumb's length and place. Pages count from 0 here.
 */
#include "ui/trelis/PageIndicator.h"

#include "base/Log.h"
#include "ui/trelis/App.h"
#include "ui/trelis/TweenProxy.h"

namespace velora::trelis {

namespace {
constexpr double kFaint = 0.01;  // the bar is there to be touched, not to be seen
constexpr double kShortest = 24;
}  // namespace

const Properties& PageIndicator::properties() {
  static const Properties table(
      &Component::properties(),
      {property("skin", &PageIndicator::setSkin),
       property("sizeGrid", &PageIndicator::setSizeGrid).as(Property::Kind::Numbers),
       property("curPage", &PageIndicator::setCurPage), property("totalPage", &PageIndicator::setTotalPage),
       property("direction", &PageIndicator::setDirection).oneOf({"horizon", "vertical"})});
  return table;
}

void PageIndicator::createChildren() {
  background_ = make<Image>();
  indicator_ = make<Image>();
  background_->setAlpha(kFaint);
  // Stays hidden until redraw() finds more than one page.
  indicator_->setVisible(false);
  add(background_);
  add(indicator_);
}

void PageIndicator::setSkin(const std::string& skin) {
  if (skin == skin_) return;
  skin_ = skin;
  // A missing symbol is only reported; both images still get their addresses. The bar's is the
  // skin's name with "$bg" added, and it gives the size where none was set.
  if (!App::asset().hasClass(skin) || !App::asset().hasClass(skin + "$bg"))
    trace("page Indicator has no resource!");
  indicator_->setUrl(skin);
  background_->setUrl(skin + "$bg");
  if (explicitWidth() == 0) setWidth(background_->width());
  if (explicitHeight() == 0) setHeight(background_->height());
}

void PageIndicator::setSizeGrid(const std::string& margins) {
  background_->setSizeGrid(margins);
  indicator_->setSizeGrid(margins);
}

void PageIndicator::setDirection(const std::string& direction) {
  direction_ = direction;
  pageChanged();
}

void PageIndicator::updatePage(int cur, int max) {
  curPage_ = cur;
  totalPage_ = max;
  pageChanged();
}

// With 200 to fill and 5 pages the thumb is 40 long and moves by 160 / 4 = 40, so page 2 lies at
// 80. With 20 pages it would be 10 long but is held at 24. It never gets longer than the bar.
void PageIndicator::redraw() {
  // A slide still running is ended first, before the thumb gets a new size and target.
  slide_.end();
  indicator_->setVisible(totalPage_ > 1);
  background_->setAlpha(kFaint);
  // Keeps a count of 0 from the division below; the thumb is hidden by then.
  if (totalPage_ <= 0 || (direction_ != "horizon" && direction_ != "vertical")) return;
  const bool across = direction_ == "horizon";
  const double whole = across ? width() : height();
  const double length = std::min(whole, std::max(kShortest, whole / totalPage_));
  // One page leaves no steps to divide by, so the thumb stays at 0.
  const double step = totalPage_ == 1 ? 0 : (whole - length) / (totalPage_ - 1);
  background_->setSize(width(), height());
  indicator_->setSize(across ? length : width(), across ? height() : length);
  // A page past the end is shown at the last place.
  App::tween().to(slide_, indicator_, 0.6,
                  {{across ? rt::prop::x : rt::prop::y, step * std::min(curPage_, totalPage_ - 1)}},
                  TweenProxy::BACK_EASENONE);
}

}  // namespace velora::trelis
