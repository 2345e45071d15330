#pragma once

// Lists what answering all messages at once has brought.

#include "features/messages/messages.schema.h"
#include "features/messages/GiftRecvTipUI.h"

namespace velora {

class GiftRecvTip : public GiftRecvTipUI {
 public:
  void showInfo(const cspkg::CSGetAllRsp& got);
};

}  // namespace velora
