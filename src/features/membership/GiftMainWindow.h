#pragma once

// The gift centre: a column of tabs, one for each kind of gift that can be collected when it opens.

#include "features/membership/GiftMainWindowUI.h"
#include "features/membership/IGiftView.h"

namespace velora {

class GiftMainWindow : public GiftMainWindowUI {
 public:
  /// Asks the server which packages are left, and opens it then.
  static void open();

 private:
  void onCompCreated() override;
  /// Those that have something to collect and are not there yet.
  void addPages();
  template <class Page>
  void addPage();
  void refresh();

  std::vector<IGiftView*> views_;  // held by the stack
};

}  // namespace velora
