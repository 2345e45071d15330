#pragma once

// The texts and figures of the HUD that can be told apart from their controls.

#include <cstdint>
#include <string>

namespace velora::hud {

/// From here on the counters show only the ten-thousands.
constexpr std::uint32_t kGoldLimit = 10'000, kMoneyLimit = 1'000'000, kIncomeLimit = 100'000;

/// A figure as tips bring it out.
std::string figure(const std::string& text);
std::string figure(std::int64_t number);

/// What guests tip in an hour.
struct Tips {
  std::uint32_t flow = 0;     // people a minute
  std::uint32_t baseFee = 0;  // of the club's level
  std::uint32_t comfort = 0;
  double served = 0;  // how much of what guests ask for is in stock, 0 to 1
  bool leadDancer = false;

  std::uint32_t anHour() const;
};
/// The player's own club as it stands.
Tips ownTips();

/// An hourly income for the panel below the money.
std::string incomeLine(const std::string& name, std::uint32_t anHour);
/// The lines of the comfort's tip.
std::string comfortTip();

/// What the bubbles beside the menu remind of; the one that matters most.
enum Reminder { TIP_HASWINE, TIP_SOMEWINEEMPTY, TIP_HIRE, TIP_CANMIXWINE, TIP_NONE };
struct Standing {
  bool onSale = true, soldOut = false, hasRoom = false, mixing = false;
  int vacantPosts = 0;
};
Reminder reminderFor(const Standing& club);
std::string reminderText(Reminder reminder, bool menuOpen);

}  // namespace velora::hud
