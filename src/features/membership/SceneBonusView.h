#pragma once

// The day's bonus for a club that has left the first scene: a share of what its drinks have brought.

#include "features/membership/IGiftView.h"
#include "features/membership/SceneBonusViewUI.h"

namespace velora {

class SceneBonusView : public SceneBonusViewUI, public IGiftView {
 public:
  bool isDone() const override;
  bool isHide() const override;
  const Ref<trelis::Button>& getButton() const override { return tabbutton; }
  void onClick() override;

 private:
  void onCompCreated() override;
  void onStage() override;
  void offStage() override;
  void updateInfo(std::uint32_t add);
  void collect();

  std::uint32_t m_addMoney = 0;
};

}  // namespace velora
