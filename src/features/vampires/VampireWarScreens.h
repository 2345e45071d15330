#pragma once

// The seconds that are left of a vampire war, and what winning it has brought.

#include "features/vampires/war.schema.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UINumber.h"

namespace velora {

class UIVWarTimer : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// Under the counters of the HUD.
  void setPos(int x, int y) override { IUIModule::setPos(x, y + 48); }

 private:
  void setSeconds(int seconds);
  Ref<UINumber> number_;
};

/// The player has it already.
class UIVWarPrize : public IUIModule {
 public:
  /// Shows it when its turn among the boxes has come. To be called before the reply's level is taken over.
  static void announce(const cspkg::CSKillEvilVampireRsp& prize);

  void show(Ref<rt::DisplayObject> skin) override;
  void setPrize(const cspkg::CSKillEvilVampireRsp& prize, int clubLevel);

 private:
  PictureAt icon_;
};

}  // namespace velora
