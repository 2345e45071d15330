#pragma once

// The panel at the right edge of a party room: how hot the party is, who is there, and the games.
//
// The server says when the bar is full. Then it empties, and cards with the player's credit fly out of it.
// What was not thrown counts all the same.
//
// Games claim their buttons like those of the HUD: "club_redu/btn_zhuanpan", and what belongs beside them
// comes from ITurntable and IPumpkinSpy.

#include <optional>

#include "features/party/room.schema.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIItemPlayer;

class UIPartyHot : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// Empties the bar, and throws the credit that the player gets for it.
  void startHotDegreeDown(std::uint32_t credit);

 private:
  void release() override { addRest(); }
  void setUpGames();
  void showGames();
  void setUpGuests();
  void showGuests();
  void slideGuests(bool in);
  void showHeat();
  void hotDegreeDownUpdate();
  /// Counts what is not thrown yet.
  void addRest();

  std::optional<UIBarview> bar_;
  UITooltip tip_;
  std::unique_ptr<Pages<UIItemPlayer, rtppkg::CSPlayer>> guests_;
  bool isSliding_ = false;
  int stepsLeft_ = 0;
  std::uint32_t credit_ = 0;  // still to be thrown
  Scope burst_;
};

}  // namespace velora
