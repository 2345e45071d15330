#pragma once

// The player's outfits: which they own and until when, which one they wear, and what the shop and the
// wardrobe list.
//
// What is bought is worn at once, wherever it was bought; an outfit of the masquerade is only worn there.
// When the time of the one worn is over, the next that is owned takes its place.
//
// Each change fires UI_DRESSUP_UPDATE. The figure in the club follows it.

#include <functional>
#include <vector>

#include "app/GameServer.h"
#include "app/InterfaceMgr.h"
#include "features/shop/IWardrobe.h"
#include "features/shop/outfits.schema.h"
#include "shell/Act.h"

namespace cspkg {
struct CSResAvatar;
}

namespace velora {

class dressUp : public IDressUp, public IWardrobe {
 public:
  using Row = cspkg::CSResAvatar;
  using Rows = std::vector<const Row*>;

  // --- for the game ---

  void onGetCharacter(const cspkg::CSCharacter& character);
  void initCharacterInfo(int sex, std::uint32_t outfit) override;
  void addToAvatar(std::uint32_t outfit, std::uint32_t endUseTime) override;
  void checkAvatarTimeout();

  // --- what is owned and worn ---

  int getSex() const override { return static_cast<int>(character_.sex); }
  bool owns(std::uint32_t outfit) const override { return getAvatarInfo(outfit) != nullptr; }
  std::uint32_t avatarId() const override { return character_.avatarId; }
  /// Puts it on without asking the server, unless it is one of the masquerade.
  void setCurrentAvartId(std::uint32_t outfit);
  /// None for an outfit that the player doesn't own.
  const cspkg::CSAvatar* getAvatarInfo(std::uint32_t outfit) const;
  const cspkg::CSCharacter& character() const { return character_; }
  /// The charm that all outfits bring together.
  static int getCharm();
  bool haveThemeDress(int theme) const override;

  /// The outfit that is being tried on, from one screen to the next; the one worn until something was chosen.
  std::uint32_t getAvartId() const { return tried_ ? tried_ : character_.avatarId; }
  void setAvartId(std::uint32_t outfit) { tried_ = outfit; }

  // --- lists, in the order of their sortID ---

  enum ListType { ALL_AVATAR, SCORE_AVATAR, THEME_AVATAR, LOVER_AVATAR };
  /// What the shop sells now. Themed outfits are always those of the player's own sex.
  Rows getResByType(int type, bool bySex = false) const;
  /// The wardrobe: all for the player's sex, those owned, those not.
  Rows getResBySex() const;
  Rows getOwnRes() const;
  Rows getNoOwnRes() const;
  Rows getOwnResNoTheme() const override;

  static bool isOnSaleNow(const Row& row);
  static bool isMasquerade(const Row& row);

  // --- buying and wearing ---

  enum Way { Credit = 1, Gold, Money };  // CS_CHARACTER_BUY_AVATAR_BY_
  static bool sells(const Row& row, Way way);
  static std::uint32_t priceOf(const Row& row, Way way);
  Obstacle mayBuy(const Row& row, Way way) const;
  /// Buys it, or says why not. `sure`: the player has been asked already, which holds for gold only.
  void buy(const Row& row, Way way, bool sure = false);
  Obstacle mayWear(const Row& row) const;
  /// Puts it on, or says why not. The player is told how that went.
  void saveSelect(std::uint32_t outfit);
  const Busy& buying() const { return buying_; }
  const Busy& changing() const { return changing_; }

 private:
  Rows rows(const std::function<bool(const Row&)>& which) const;
  void sendBuy(std::uint32_t outfit, Way way);
  void onBought(const Row& row, Way way, std::uint32_t endUseTime);
  static Obstacle whyRefused(const Row& row, Way way, std::uint32_t code);
  void wear(std::uint32_t outfit, bool told);

  cspkg::CSCharacter character_;
  std::uint32_t tried_ = 0;
  Busy buying_, changing_;
  Scope scope_;
};

}  // namespace velora
