#pragma once

// The messages of one kind, one below the other under a title that counts them.

#include "features/messages/MessageItem.h"
#include "features/messages/OneMessageTypeViewUI.h"

namespace velora {

class OneMessageTypeView : public OneMessageTypeViewUI {
 public:
  static constexpr int TITLE_HEIGHT = 36, ONE_ITEM_HEIGHT = 86;

  explicit OneMessageTypeView(std::string name) : name_(std::move(name)) {}
  /// Rows that are about to go keep their places until they are gone.
  void setMsg(const MsgGiftMgr::Messages& messages);
  MessageItem* getMsgItem(const cspkg::CSMessage& message) const;
  double height() const override {
    return TITLE_HEIGHT + ONE_ITEM_HEIGHT * static_cast<double>(rows_.size());
  }

 private:
  const std::string name_;
  std::vector<Ref<MessageItem>> rows_;
};

}  // namespace velora
