#pragma once

// A list of an older screen that is turned over by two buttons, with "2/5" between them, or by the wheel.

#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"
#include "ui/trelis/Wheel.h"
#include "ui/zk/ButtonUtil.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

template <class Cell, class Row>
class Pages {
 public:
  struct Buttons {
    const char *back = "btn_shangyiye", *on = "btn_xiayiye";
  };
  /// The cells fill `area`, with `gap` between the rows; `turns` holds the buttons, and the label if there is
  /// one.
  Pages(rt::Container& parent, const char* area, rt::Container& turns, const char* label, int gap = 6,
        Buttons buttons = {})
      : list_(make<zk::SimpleTileList>(0, gap)), label_(turns.child<rt::TextField>(label)) {
    list_->setModel(make<zk::DefaultListModel>(scope_, rows));
    list_->template setCellRenderer<Cell>();
    list_->setRectTarget(parent.child(area));
    const auto ground = make<rt::Shape>();  // the wheel turns between the cells, too
    ground->rect({0, 0, list_->width(), list_->height()}, {.fillAlpha = 0});
    list_->addAt(ground, 0);
    list_->on(scope_, rt::PointerEvent::Click, [this](rt::PointerEvent& event) {
      const int index = list_->getIndexByPoint(event.local());
      if (tapped && index >= 0 && index < static_cast<int>(rows.size())) tapped(index);
    });
    trelis::onWheel(scope_, *list_, [this](int notches) { turn(notches); });
    for (const int step : {-1, 1}) {
      buttons_.push_back(zk::ButtonUtil::toButton(turns.child(step < 0 ? buttons.back : buttons.on)));
      buttons_.back()->on(scope_, rt::PointerEvent::Click, [this, step] { turn(step); });
    }
  }
  ~Pages() { list_->dispose(); }

  /// Shows them again, from the first page on.
  void reset() {
    page_ = 0;
    turn(0);
  }
  /// Shows what they are now, and stays on the page as far as there is one.
  void update() { turn(0); }
  /// Marks it, on its page.
  void select(int index) {
    list_->setSelectedIndex(index);
    page_ = index / perPage();
    turn(0);
  }

  int perPage() const { return std::max(list_->itemCount(), 1); }
  int first() const { return page_ * perPage(); }
  /// How many pages the rows fill.
  int count() const { return static_cast<int>(pagesOf(rows.size())); }

  std::vector<Row> rows;
  std::size_t total = 0;  // of rows, where others are still to come
  std::function<void(int index)> tapped;
  /// Other rows are shown.
  std::function<void()> turned;

 private:
  std::size_t pagesOf(std::size_t number) const {
    const auto each = static_cast<std::size_t>(perPage());
    return std::max<std::size_t>((number + each - 1) / each, 1);
  }
  void turn(int step) {
    page_ = std::clamp(page_ + step, 0, count() - 1);
    list_->setFirstindex(first());
    list_->updateItem(false);
    const std::size_t all = pagesOf(std::max(total, rows.size()));
    if (label_) label_->setText(std::to_string(page_ + 1) + "/" + std::to_string(all));
    if (turned) turned();
  }

  Scope scope_;
  const Ref<zk::SimpleTileList> list_;
  Ref<rt::TextField> label_;
  std::vector<Ref<zk::BaseButton>> buttons_;
  int page_ = 0;
};

}  // namespace velora
