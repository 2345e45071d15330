#pragma once

// The shop's outfits: tried on by a tap, bought, and worn.

#include "features/shop/dressUp.h"
#include "features/shop/part_clothUI.h"

namespace velora {

class ShopTabCloth {
 public:
  explicit ShopTabCloth(part_clothUI& view);

  /// Lists what is on sale now.
  void update();
  /// Goes back to the outfit that the player wears.
  void cancel();

 private:
  void save() const;
  void choose(const dressUp::Row& outfit);
  void showChoice() const;
  void draw(part_clothinfUI& card, const dressUp::Row& outfit);

  part_clothUI& view_;
  Scope scope_;
};

}  // namespace velora
