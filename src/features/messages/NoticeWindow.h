#pragma once

// The notices of the day, behind the HUD's notice button. The one in the middle counts as seen.

#include "features/messages/NoticeWindowUI.h"
#include "features/messages/SysMessageMgr.h"
#include "features/messages/gonggaoyeUI.h"

namespace velora {

class NoticeWindow : public NoticeWindowUI {
 protected:
  void onCompCreated() override;
  void onStage() override;

 private:
  void makeCards();
  void showCurrent();
  /// Of the card in the middle.
  int current() const { return list_notices->curPageIndex() + 1; }

  std::vector<cspkg::CSResNotice> notices_;
  std::vector<Ref<gonggaoyeUI>> pages_;
};

}  // namespace velora
