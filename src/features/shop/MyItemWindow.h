#pragma once

// What the player has: the things in the bag, which can be used and sold, and the furniture in the storage. A
// thing stays chosen as long as there is some left; then none is, so that a quick finger uses nothing else.

#include "features/shop/MyItemWindowUI.h"

namespace velora {

class MyItemWindow : public MyItemWindowUI {
 public:
  /// What a cell shows.
  struct Thing {
    std::uint32_t id = 0, count = 0;
    std::uint32_t endUseTime = 0;
    bool stored = false;
    bool operator==(const Thing&) const = default;
  };

  /// Uses one of an item. Before new daily tasks are drawn, it says what would be lost.
  static void useItem(Scope& scope, std::uint32_t item);

 private:
  enum Tab { ALL, MATERIALS, TOOLS, STORAGE };

  void onCompCreated() override;
  void update();
  static std::vector<Thing> thingsOf(int tab);
  void draw(itemUI& cell, const Thing& thing);
  void chooseFirst();
  void choose(const Thing& thing);
  /// Says all of the thing that is chosen, and lets the player do what can be done with it.
  void showChoice();
  void showTerm();
  static std::string warningOfRefreshCard();
  void goToStorage();

  Thing chosen_;  // id 0 for none
};

}  // namespace velora
