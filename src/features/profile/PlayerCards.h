#pragma once

// The cards of players: asks for what stands on one, shows it, and saves what the player has written on the
// own one. One card is open at a time.

#include "features/profile/IPlayerCards.h"
#include "features/profile/profile.schema.h"
#include "shell/Act.h"

namespace velora {

class UIPersonalInfo;

class PlayerCards : public IPlayerCards {
 public:
  static constexpr std::uint32_t NICK_NAME_CARD = 12004;

  void showCard(std::uint32_t uin) override;
  void showOwnCard(Page page = PROFILE) override;
  bool addPhoto() override;

  /// What a new name costs where there is no card for it.
  static std::uint32_t renamingPrice();
  static bool hasRenameCard();

  /// Sends the own profile, one at a time. The outcome is told to the player, also when the card has closed
  /// meanwhile; `saved` is called when the profile is the new one.
  void save(Scope& scope, const cspkg::CSPersonalInfo& info, std::function<void()> saved);

 private:
  void open(const std::function<void(UIPersonalInfo&)>& fill);

  Busy saving_;
  Scope asking_, scope_;
};

}  // namespace velora
