#pragma once

// The first gift package that the player can fetch.

#include "features/membership/ActViewUI.h"
#include "features/membership/IGiftView.h"

namespace velora {

class ActView : public ActViewUI, public IGiftView {
 public:
  bool isDone() const override;
  bool isHide() const override;
  const Ref<trelis::Button>& getButton() const override { return tabbutton; }

 private:
  void onCompCreated() override;
  std::uint32_t _curActid = 0;
};

}  // namespace velora
