#pragma once

// The gold of a new player's first six days. Only the day that it is now can be tapped.

#include "features/membership/IGiftView.h"
#include "features/membership/NewbieGoldViewUI.h"

namespace velora {

class NewbieGoldView : public NewbieGoldViewUI, public IGiftView {
 public:
  bool isDone() const override;
  bool isHide() const override { return isDone(); }
  const Ref<trelis::Button>& getButton() const override { return tabbutton; }
  void onClick() override { showDays(); }

 private:
  enum State { STATE_LINGQU, STATE_DONELINGQU, STATE_CANNOTLINGQU };  // frames: now, collected, to come
  void onCompCreated() override;
  void showDays();
};

}  // namespace velora
