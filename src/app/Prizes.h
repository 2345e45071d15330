#pragma once

// Gives the player what a reply says was won or given, of whatever kind:
//
//   const std::string text = grantPrizes({{Prize::Item, 10601, 3}, {Prize::Money, 0, 25'000}});
//   GameUtil::showGiftTipOK(text);      // "柠檬x3、钞票2万"
//
// Features whose records number the kinds as CS_REWARDS_TYPE_ pass those numbers on as they are; others say
// which kind each of theirs is. The server has given it all already: this brings the balances, the bag, the
// storage and the wardrobe on this side to the same, and tells the screens. A reply that carries totals for
// the purse needs no call for what they hold.

#include <cstdint>
#include <string>
#include <vector>

namespace velora {

struct Prize {
  enum Kind : std::uint32_t {
    Gold = 1,  // up to Outfit as CS_REWARDS_TYPE_
    Money,
    Item,
    Furniture,
    Outfit,
    Experience = 100,
    Stamina,
  };
  std::uint32_t kind = 0;
  std::uint32_t id = 0;          // of an item, a piece or an outfit
  std::uint32_t count = 1;       // pieces, or the amount
  std::uint32_t endUseTime = 0;  // of a piece or an outfit, in seconds of the server's time; 0 for ever
};

/// Puts them all into effect. Answers what they are, as nameOfPrize() says it, with "、" between them.
std::string grantPrizes(const std::vector<Prize>& prizes);

/// What the tables call an item, a piece or an outfit, for texts of a feature's own; empty for everything
/// else. Marked-up text.
std::string rowNameOf(const Prize& prize);

/// "柠檬x3", "钞票2万", an outfit's name; "未知x1" for a kind or a row that the game doesn't know. Marked-up
/// text.
std::string nameOfPrize(const Prize& prize);

}  // namespace velora
