#pragma once

// Tells that a vampire has reached a new level, and lets the player share it. With the first vampire's second
// level come its tutorial and some money.

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "tables/figures.schema.h"

namespace velora {

class UIVamPireExpUp : public IUIModule {
 public:
  /// The first vampire at its second level. The world has booked its money; the player gets it with the news.
  static constexpr std::uint32_t kFirstGrown = 2, kMoney = 1000;

  /// Shows it when its turn among the boxes has come.
  static void announce(std::uint32_t vampire);

  void show(Ref<rt::DisplayObject> skin) override;
  void setVampire(const cspkg::CSResNeutralVampireAttr& vampire);

 private:
  void release() override;
  void share();

  std::uint32_t id_ = 0;
  std::string shareDesc_, sharePicture_;
  PictureAt picture_;
};

}  // namespace velora
