#pragma once

// The shop: a front page, things, outfits, and seeds.
//
// What is listed is judged at each opening, and after each purchase.

#include <memory>

#include "features/shop/ShopMainWindowUI.h"
#include "features/shop/ShopTabCloth.h"

namespace cspkg {
struct CSResPackage;
}

namespace velora {

class ShopMainWindow : public ShopMainWindowUI {
 public:
  enum Tab { HOME_TAB, ITEM_TAB, CLOTH_TAB, SEED_TAB };

  void show();

  /// What stands on a card: a thing of the bag or a piece of furniture.
  struct Good {
    std::uint32_t id = 0, price = 0;
    int level = 0;  // that buying it takes
    bool gold = false, furniture = false;
    std::string name, description, picture;
  };
  static std::vector<Good> items();
  static std::vector<Good> seeds();
  /// The front page's four.
  static std::vector<Good> boutique();

 private:
  void onCompCreated() override;
  void offStage() override;
  void onTab(int tab);
  void update();
  void showHome();
  void buyOutfit();

  std::uint32_t featured_ = 0;  // the outfit that the front page has for the player's sex
  std::unique_ptr<ShopTabCloth> clothes_;
};

}  // namespace velora
