#pragma once

// The older box that tells what a visit has brought, and fades away by itself. Nothing opens it: the display
// over a friend's club shows the gift now.

#include "app/InterfaceMgr.h"
#include "features/hud/IHuds.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UIVisitFriend : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// Stays until it is closed.
  void showNoTween(Ref<rt::DisplayObject> skin) override;
  /// `ok` is for the button, which the box hides.
  void setContext(const VisitPrizeInfo& prize, std::function<void()> ok = {});

 private:
  void showPicture(std::string_view place, const std::string& address, int size);

  std::function<void()> ok_;
};

}  // namespace velora
