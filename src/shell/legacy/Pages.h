#pragma once

// A list of an older screen that is turned over by two buttons, with "2/5" between them.

#include "runtime/text/TextField.h"
#include "ui/zk/ButtonUtil.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

template <class Cell, class Row>
class Pages {
 public:
  /// The cells fill `area`, with `gap` between the rows; `turns` holds btn_shangyiye, btn_xiayiye and the
  /// label.
  Pages(rt::Container& parent, const char* area, rt::Container& turns, const char* label, int gap = 6)
      : list_(make<zk::SimpleTileList>(0, gap)), label_(turns.child<rt::TextField>(label)) {
    list_->setModel(make<zk::DefaultListModel>(scope_, rows));
    list_->template setCellRenderer<Cell>();
    list_->setRectTarget(parent.child(area));
    list_->on(scope_, rt::PointerEvent::Click, [this](rt::PointerEvent& event) {
      const int index = list_->getIndexByPoint(event.local());
      if (tapped && index >= 0 && index < static_cast<int>(rows.size())) tapped(index);
    });
    for (const int step : {-1, 1}) {
      buttons_.push_back(zk::ButtonUtil::toButton(turns.child(step < 0 ? "btn_shangyiye" : "btn_xiayiye")));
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

  int perPage() const { return std::max(list_->itemCount(), 1); }
  int first() const { return page_ * perPage(); }
  int count() const { return std::max((static_cast<int>(rows.size()) + perPage() - 1) / perPage(), 1); }

  std::vector<Row> rows;
  std::function<void(int index)> tapped;
  /// Other rows are shown.
  std::function<void()> turned;

 private:
  void turn(int step) {
    page_ = std::clamp(page_ + step, 0, count() - 1);
    list_->setFirstindex(first());
    list_->updateItem(false);
    label_->setText(std::to_string(page_ + 1) + "/" + std::to_string(count()));
    if (turned) turned();
  }

  Scope scope_;
  const Ref<zk::SimpleTileList> list_;
  Ref<rt::TextField> label_;
  std::vector<Ref<zk::BaseButton>> buttons_;
  int page_ = 0;
};

}  // namespace velora
