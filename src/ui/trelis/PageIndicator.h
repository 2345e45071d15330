#pragma once

// Shows for a moment which page of a list is in view: a bar as long as all pages, on which a mark slides to
// the present one and then goes.

#include "ui/trelis/Image.h"

namespace velora::trelis {

class PageIndicator : public Component {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// The mark's symbol; the bar's is the same name followed by "$bg".
  void setSkin(const std::string& skin);
  void setSizeGrid(const std::string& margins);
  void setCurPage(int page) { updatePage(page, totalPage_); }
  void setTotalPage(int pages) { updatePage(curPage_, pages); }
  void setDirection(const std::string& direction);
  void updatePage(int cur, int max);
  Image& getIndicator() const { return *indicator_; }
  void setBgHide() { background_->setAlpha(0); }

 protected:
  void createChildren() override;
  void changeSize() override { pageChanged(); }

 private:
  void redraw();
  Later pageChanged{*this, [this] { redraw(); }};

  int curPage_ = 0, totalPage_ = 1;
  std::string skin_, direction_ = "horizon";
  Ref<Image> background_, indicator_;
  Scope slide_;
};

}  // namespace velora::trelis
