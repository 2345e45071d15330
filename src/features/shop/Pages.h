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

/// The bar is for lists that have pages to turn.
inline void showPage(const trelis::FlingList& list, trelis::PageIndicator& pager) {
  pager.setVisible(list.totalPage() > 1);
  pager.updatePage(list.curPageIndex(), list.totalPage());
}

inline void setUpPages(Scope& scope, trelis::FlingList& list, trelis::PageIndicator& pager) {
  for (int i = 0; trelis::Component* cell = list.getOneComponent(i); ++i) bindTip(scope, *cell);
  list.on(scope, rt::Event::Change, [&list, &pager] {
    mui_ToolTip::hideToolTip();
    showPage(list, pager);
  });
  // It also shows while a finger is on the list.
  list.on(scope, rt::PointerEvent::Press, [&pager] { pager.getIndicator().setVisible(true); });
  for (const auto& end : {rt::PointerEvent::Release, rt::PointerEvent::RollOut}) {
    list.on(scope, end, [&pager] { pager.getIndicator().setVisible(false); });
  }
}

}  // namespace velora
