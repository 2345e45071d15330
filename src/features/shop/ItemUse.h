#pragma once

// Using a thing of the bag. The server does it, and says what it did; here that shows, and the player is
// told.

#include "app/GameServer.h"
#include "app/InterfaceMgr.h"
#include "features/shop/using.schema.h"
#include "shell/Act.h"

namespace velora {

class ItemUse : public IBag {
 public:
  /// One thing at a time: until the answer is there, others are not asked for.
  void useItem(std::uint32_t itemID) override;
  void buyItem(std::uint32_t itemID) override;
  const Busy& busy() const { return busy_; }

 private:
  void onUsed(const cspkg::CSUseItemRsp& used);
  /// Whether a box tells the player what came of it.
  bool apply(const cspkg::CSUseItemRsp& used, const std::string& item);
  void changeScene(const cspkg::CSChangeScene& scene);
  static bool showPrizes(const cspkg::CSTreasureBox& box);
  /// Without a potion it offers to buy one.
  Obstacle whyRefused(std::uint32_t item, std::uint32_t result);

  Busy busy_;
  Scope scope_;
};

}  // namespace velora
