#pragma once

// One message as a row. It belongs to its message for good: once that has been answered, the row says so,
// rises and fades.

#include "features/messages/MessageItemUI.h"
#include "features/messages/MessageTexts.h"
#include "features/messages/MsgGiftMgr.h"

namespace velora {

class MessageItem : public MessageItemUI {
 public:
  /// Shows the message as it is now.
  void setMessage(const cspkg::CSMessage& message);
  bool shows(const cspkg::CSMessage& message) const {
    return message_.msgType == message.msgType && message_.msgId == message.msgId;
  }
  /// Says what became of it and goes, then calls.
  void setStateOver(MsgGiftMgr::Outcome outcome, std::function<void()> gone);
  bool isOver() const { return over_; }

 protected:
  void onCompCreated() override;

 private:
  void accept();
  void ignore();

  cspkg::CSMessage message_;
  MessageTexts::Action action_ = MessageTexts::Nothing;
  std::int64_t restsUntil_ = 0;  // the button does something else now than what was tapped
  bool over_ = false;
};

}  // namespace velora
