#pragma once

// What all lists of the shop, the wardrobe and the bag have in common: a bar that shows which page is in
// view, and cells that explain themselves when they are pressed. A cell's tag is its marked-up text.

#include "shell/legacy/mui_ToolTip.h"
#include "ui/trelis/FlingList.h"
#include "ui/trelis/PageIndicator.h"

namespace velora {

inline void bindTip(Scope& scope, trelis::Component& cell) {
  mui_ToolTip::bindToolTip(scope, cell, {[&cell] { return cell.tag.text(); }, true});
}

inline void setUpPages(Scope& scope, trelis::FlingList& list, trelis::PageIndicator& pager) {
  for (int i = 0; trelis::Component* cell = list.getOneComponent(i); ++i) bindTip(scope, *cell);
  list.on(scope, rt::Event::Change, [&list, &pager] {
    mui_ToolTip::hideToolTip();
    pager.updatePage(list.curPageIndex(), list.totalPage());
  });
}

}  // namespace velora
