/*
 * Matches the rows on screen to a new list of messages. A row that already shows a message is used
 * again, and a finished one stays until it has faded.
 */
#include "features/messages/OneMessageTypeView.h"

#include <algorithm>

namespace velora {

void OneMessageTypeView::setMsg(const MsgGiftMgr::Messages& messages) {
  std::vector<Ref<MessageItem>> rows;
  for (const auto& message : messages) {
    MessageItem* known = getMsgItem(message);
    rows.push_back(known ? Ref<MessageItem>(known) : make<MessageItem>());
    rows.back()->setMessage(message);
  }
  for (std::size_t i = 0; i < rows_.size(); ++i) {
    if (std::ranges::find(rows, rows_[i]) != rows.end()) continue;
    if (rows_[i]->isOver() && rows_[i]->alpha() > 0) {
      // Goes back to its old index, capped at the end: from index 4 among two rows it lands at 2.
      rows.insert(rows.begin() + std::min(i, rows.size()), rows_[i]);
    } else {
      removeChild(rows_[i]);
    }
  }
  rows_ = std::move(rows);
  for (std::size_t i = 0; i < rows_.size(); ++i) {
    if (!rows_[i]->parent()) addElement(rows_[i], 0, 0);
    // Finished rows keep their y; the others follow their index, so index 2 stands at 208.
    if (!rows_[i]->isOver()) rows_[i]->setY(TITLE_HEIGHT + ONE_ITEM_HEIGHT * static_cast<double>(i));
  }
  label_title->setText(name_ + "(" + std::to_string(messages.size()) + ")");
}

MessageItem* OneMessageTypeView::getMsgItem(const cspkg::CSMessage& message) const {
  // Finished rows don't match, so a message that is listed again gets a new row.
  const auto found =
      std::ranges::find_if(rows_, [&](const auto& row) { return row->shows(message) && !row->isOver(); });
  return found == rows_.end() ? nullptr : found->get();
}

}  // namespace velora
