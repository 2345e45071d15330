#pragma once

// The player's outfits: which they own and which they wear.

#include "app/InterfaceMgr.h"
#include "features/shop/outfits.schema.h"

namespace velora {

class dressUp : public IDressUp {
 public:
  void onGetCharacter(const cspkg::CSCharacter& character) override;
  void initCharacterInfo(int sex, std::uint32_t outfit) override;
  void addToAvatar(std::uint32_t outfit, std::uint32_t endUseTime) override;
  void checkAvatarTimeout() override;
  void setCharm(std::uint32_t charm) override { charm_ = charm; }

  std::uint32_t avatarId() const override { return character_.avatarId; }
  const cspkg::CSCharacter& character() const { return character_; }
  std::uint32_t charm() const { return charm_; }

 private:
  void tell();
  cspkg::CSCharacter character_;
  std::uint32_t charm_ = 0;
};

}  // namespace velora
