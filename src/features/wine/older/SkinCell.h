#pragma once

// What the older drink screens need of their skins beyond IUIModule: cells with named parts, and pictures in
// the places of placeholders.

#include <functional>
#include <string>

#include "runtime/text/TextField.h"
#include "ui/trelis/Image.h"
#include "ui/zk/BaseButton.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

/// A picture where a placeholder was, as large as that. Its data source is an address, "" for none.
Ref<trelis::Image> pictureFor(rt::DisplayObject& placeholder);
/// Of the parts "pic_lv1", "pic_lv2" and so on only the first ones are there.
void showFirst(rt::DisplayObject* skin, const std::string& prefix, int count);

template <class Cell, class Rows>
void fillList(zk::SimpleTileList& list, Scope& scope, const Rows& rows, rt::DisplayObject& place) {
  list.setModel(make<zk::DefaultListModel>(scope, rows));
  list.setCellRenderer<Cell>();
  list.setRectTarget(&place);
}

class SkinCell : public zk::ListItem {
 protected:
  explicit SkinCell(std::string skin) : skin_(std::move(skin)) {}
  void initView() override;

  rt::DisplayObject& part(std::string_view name) const;
  void say(std::string_view name, const std::string& text) const;
  Ref<zk::BaseButton> button(std::string_view name, std::function<void()> tapped);

 private:
  const std::string skin_;
};

}  // namespace velora
