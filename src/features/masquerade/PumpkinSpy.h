#pragma once

// The pumpkin-spy game of masquerades. The server says who looks like which pumpkin, and when it is over; the
// look that nobody shares is the spy's. Who leaves meanwhile stays as a pumpkin until the end.

#include <map>
#include <optional>

#include "actors/Actor.h"
#include "features/masquerade/IPumpkinSpy.h"
#include "features/masquerade/PumpkinRules.h"
#include "features/masquerade/theme-party.schema.h"

namespace velora {

class PumpkinSpy : public IPumpkinSpy, public PumpkinRules {
 public:
  PumpkinSpy();

  bool isThemeGaming() const override { return !game_.guestList.guests.empty(); }
  std::string state() const override;
  void themeGameClick(std::uint32_t uin) override;
  /// By the host.
  static void sendThemeGameStart();
  /// Seconds since the last game began, very many when there was none.
  std::int64_t sinceBegin() const;

 private:
  void onPumpkinBegin(const rtppkg::CSPumpkinSpyGame& game);
  void onPumpkinEnd(const rtppkg::CSGamePumpkinSpyEndEvent& end);
  static void onReward(const rtppkg::CSEventGamePumpkinSpyEndRsp& reward);
  /// Everybody is what the game says, also who comes back, and who has gone.
  void updateThemeGameView();
  void clear();
  const rtppkg::CSPumpkinGuest* guest(std::uint32_t uin) const;
  std::optional<std::uint32_t> spysLook() const;

  rtppkg::CSPumpkinSpyGame game_;
  bool hasCaught_ = false;
  struct Guest {
    Ref<Actor> actor;
    bool isGone = false;  // a pumpkin stands in the place of who has left
  };
  std::map<std::uint32_t, Guest> guests_;
  Scope time_, scope_;
};

}  // namespace velora
