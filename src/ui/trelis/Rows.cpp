#include "ui/trelis/Rows.h"

namespace velora::trelis {

namespace {

/// What undoes for a part of a row what the last entry said and the present one does not.
Value::Record takenBack(const Component& part, const Value::Record& last, const Value::Record* now) {
  Value::Record back;
  for (const auto& [name, value] : last) {
    const auto* child = dynamic_cast<const Box*>(&part) ? part.child<Component>(name) : nullptr;
    const Value* next = now && now->contains(name) ? &now->at(name) : nullptr;
    if (const Value::Record* inner = value.record(); inner && child) {
      if (auto undone = takenBack(*child, *inner, next ? next->record() : nullptr); !undone.empty())
        back[name] = std::move(undone);
    } else if (next) {
      continue;
    } else if (value.isBool()) {
      back[name] = !value.truth();  // entries only say what differs from the layout
    } else if (value.is<Handler>()) {
      back[name] = Handler();
    } else if (child) {
      back[name] = "";
    }
  }
  return back;
}

}  // namespace

void showEntry(Component& row, const Value& entry) {
  if (const Value last = row.dataSource(); last.record()) {
    if (auto back = takenBack(row, *last.record(), entry.record()); !back.empty()) row.setDataSource(back);
  }
  row.setDataSource(entry);
}

}  // namespace velora::trelis
