#pragma once

// Shows what answering all messages at once has brought.

#include "features/messages/messages.schema.h"
#include "features/messages/yijianchuliUI.h"

namespace velora {

class GiftRecvTip : public yijianchuliUI {
 public:
  void showInfo(const cspkg::CSGetAllRsp& got);

 private:
  void onCompCreated() override;
};

}  // namespace velora
