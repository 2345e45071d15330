#pragma once

// Fills any list from the game's own records. The rows are the layout that the list repeats:
//
//   <FlingList var="list" repeatX="1" repeatY="4" ...><RowCard name="frender"/></FlingList>
//
//   showRows<RowCardUI>(*list, friends, [this](RowCardUI& row, const Friend& of) {
//     row.label_name->setText(of.name);
//     row.button_visit->setVisible(of.clubOpen);
//     row.button_visit->setClickHandler([this, id = of.id] { visit(id); });
//   });
//
// A list has fewer rows than entries and draws each again for the next entry, so `draw` says everything that
// differs from one entry to another, also what is not there.

#include "ui/trelis/Component.h"

namespace velora::trelis {

/// For lists: gives a row its entry. What the entry before said and this one does not is taken back, so that
/// no text, picture or click handler of another entry stays.
void showEntry(Component& row, const Value& entry);

template <class Row, class ListClass, class Entry, class Draw>
void showRows(ListClass& list, std::vector<Entry> entries, Draw draw) {
  const Value::List places(entries.size(), Value(Value::Record{}));
  list.renderHandler = [entries = std::move(entries), draw = std::move(draw)](Component& cell, int index) {
    draw(dynamic_cast<Row&>(cell), entries[index]);
  };
  list.setDataSource(places);
}

}  // namespace velora::trelis
