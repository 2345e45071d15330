#pragma once

// Buying gold: what it costs, and the requests behind both recharge screens.
//
// One purchase is under way at a time. Gold and the gift of the first purchase count also when the screen has
// gone.

#include <cstdint>
#include <string>

#include "shell/Act.h"

namespace cspkg {
struct CSBalanceRsp;
struct CSChargeRsp;
}  // namespace cspkg

namespace velora {

class Recharge {
 public:
  enum Channel { Coins = 1, Paxo = 3 };

  /// "应付 30.00 Z币(不足自动扣除Z点，1Z币=10Z点)"
  static std::string priceLine(int channel, int gold);
  /// What a typed text says; too large a number becomes the largest, and is written back.
  static int typed(std::string& text);
  static std::string decimals(double number);  // with two of them

  struct Outcome {
    bool isBought;
    std::string text;  // for the player
  };
  void pay(int channel, int gold);
  Busy paying;
  /// What the server said. Where it said nothing the player has been told.
  Signal<const Outcome&> ended;

  /// Also after each purchase.
  void askBalance();
  Signal<const cspkg::CSBalanceRsp&> balanceCame;

  /// Opens the page on which Z币 are bought, or says that there is none.
  static void goToWebPage();

 private:
  void bought(const cspkg::CSChargeRsp& reply, int gold);

  Scope scope_;
};

}  // namespace velora
