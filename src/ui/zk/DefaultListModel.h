#pragma once

// What a list shows, and which of it is selected.

#include "base/Signal.h"
#include "ui/zk/Value.h"

namespace velora::zk {

class IListModel : public Counted {
 public:
  /// Other data have taken the place of the old ones.
  Signal<> change;

  virtual int count() const = 0;
  /// None past the end.
  virtual Value getDataByIndex(int index) const = 0;

  /// -1 for no selection. Any number can be set.
  int selectedIndex = -1;
  /// None without a selection.
  Value selectedData() const { return getDataByIndex(selectedIndex); }
  /// Selects the first row that is equal; without one the selection stays.
  void setSelectedData(const Value& row) {
    for (int i = 0; i < count(); ++i) {
      if (getDataByIndex(i) == row) {
        selectedIndex = i;
        return;
      }
    }
  }
};

/// Shows the rows of a sequence that stays the screen's own:
///
///   list->setModel(make<DefaultListModel>(scope_, rows_));
///   rows_.push_back(...);                              // in place, as often as it likes
///   list->updateItem(false);
///
/// Once the scope has ended the model is empty.
class DefaultListModel : public IListModel {
 public:
  template <class Rows>
  DefaultListModel(Scope& owner, const Rows& rows) {
    use(owner, rows);
  }
  template <class Rows>
  DefaultListModel(Scope& owner, const Rows&& temporary) = delete;

  template <class Rows>
  void setData(Scope& owner, const Rows& rows) {
    use(owner, rows);
    change.send();
  }
  template <class Rows>
  void setData(Scope& owner, const Rows&& temporary) = delete;

  int count() const override { return owned_.active() ? size_() : 0; }
  Value getDataByIndex(int index) const override {
    return index >= 0 && index < count() ? row_(index) : Value();
  }

 private:
  template <class Rows>
  void use(Scope& owner, const Rows& rows) {
    owned_ = owner.hold(Subscription::open());
    size_ = [&rows] { return static_cast<int>(rows.size()); };
    row_ = [&rows](int index) { return Value(rows[index]); };
  }

  Subscription owned_;
  std::function<int()> size_;
  std::function<Value(int)> row_;
};

}  // namespace velora::zk
