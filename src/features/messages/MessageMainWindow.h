#pragma once

// The window of the player's messages, behind the HUD's message button.

#include "features/messages/MessageMainWindowUI.h"
#include "features/messages/OneMessageTypeView.h"

namespace velora {

class MessageMainWindow : public MessageMainWindowUI {
 protected:
  void onCompCreated() override;
  void onStage() override;

 private:
  enum Tab { All, Friends, Gifts, Packages };
  void updateMessages();
  void onAnswered(const cspkg::CSMessage& message, MsgGiftMgr::Outcome outcome);

  std::array<Ref<OneMessageTypeView>, 3> sections_;
  Later changed_{*this, [this] { updateMessages(); }};
};

}  // namespace velora
