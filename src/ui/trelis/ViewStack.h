#pragma once

// Shows one of its pages at a time: the children named item0, item1 and so on.

#include "ui/trelis/Component.h"

namespace velora::trelis {

class ViewStack : public Box, public IItem {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void initItems() override;
  void setItems(const std::vector<Ref<rt::DisplayObject>>& pages);
  /// Names a child that was added last and makes it a page.
  void addItem(const Ref<rt::DisplayObject>& page);
  const std::vector<Ref<rt::DisplayObject>>& items() const { return items_; }

  int selectedIndex() const { return selectedIndex_; }
  /// An index without a page shows none.
  void setSelectedIndex(int index);
  rt::DisplayObject* selection() const;
  void setSelection(const rt::DisplayObject* page);
  /// For a tab bar: shows the page whose number it is given.
  Handler setIndexHandler;

  /// A number is the index.
  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;

 private:
  std::vector<Ref<rt::DisplayObject>> items_;
  int selectedIndex_ = 0;
};

/// The children named `prefix`0, `prefix`1 and so on, up to the first that is missing or no T.
template <class T>
std::vector<Ref<T>> numbered(const rt::Container& parent, const std::string& prefix) {
  std::vector<Ref<T>> found;
  while (T* child = parent.child<T>(prefix + std::to_string(found.size()))) found.emplace_back(child);
  return found;
}

}  // namespace velora::trelis
