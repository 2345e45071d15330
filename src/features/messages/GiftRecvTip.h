#pragma once

// Shows what answering all messages at once has brought.

#include "features/messages/GiftRecvTipUI.h"
#include "features/messages/messages.schema.h"

namespace velora {

class GiftRecvTip : public GiftRecvTipUI {
 public:
  void showInfo(const cspkg::CSGetAllRsp& got);

 private:
  void onCompCreated() override;
  /// For as many rewards, up to two rows of them.
  void fit(int rewards);
  void showPage();
  void tellRest();

  bool hasHelped_ = false;
};

}  // namespace velora
