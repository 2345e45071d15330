#pragma once

// Buying gold: what it costs, and the requests behind both recharge screens.
//
// One purchase is under way at a time. Gold and the gift of the first purchase count also when the screen has
// gone. After a lost answer the player's belongings are asked for before anything else can be bought, so that
// nobody pays twice.

#include <cstdint>
#include <string>

#include "base/Signal.h"

namespace cspkg {
struct CSBalanceRsp;
struct CSChargeRsp;
}  // namespace cspkg

namespace velora {

class Recharge {
 public:
  enum Channel { Coins = 1, Paxo = 3 };
  static constexpr int kMostGold = 100000;

  /// "应付 30.00 Z币(不足自动扣除Z点，1Z币=10Z点)"
  static std::string priceLine(int channel, int gold);
  /// What a typed text says; too large a number becomes the largest, and is written back.
  static int typed(std::string& text);
  static std::string decimals(double number);  // with two of them

  struct Outcome {
    enum { Bought, Failed, NoAnswer } end;
    std::string text;  // for the player; none without an answer
    bool withGift = false;
  };
  /// False when nothing was sent: for 0 gold, and while another purchase is under way.
  bool pay(int channel, int gold);
  bool isPaying() const { return paying_; }
  Signal<const Outcome&> ended;

  /// Also after each purchase.
  void askBalance();
  Signal<const cspkg::CSBalanceRsp&> balanceCame;

  /// Opens the page on which Z币 are bought, or says that there is none.
  static void goToWebPage();

 private:
  void bought(const cspkg::CSChargeRsp& reply, int gold);

  bool paying_ = false;
  Scope scope_;
};

}  // namespace velora
