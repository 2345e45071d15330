#pragma once

// What game and server both know of the vampire turntable.

#include <algorithm>
#include <cstdint>

namespace velora {

struct TurntableRules {
  static constexpr int kVampires = 6;  // from 0
  /// What a bet on each pays for a stake of 10.
  static constexpr std::uint32_t kRates[kVampires] = {16, 40, 50, 100, 200, 400};
  static constexpr std::uint32_t kTurn = 180, kTakesBets = 150;  // s from its start

  static constexpr std::uint32_t kStakes[] = {1000, 10000, 50000, 100000, 200000};
  static constexpr std::uint32_t kReserve = 100'000;   // that has to be left
  static constexpr std::uint32_t kMostADay = 200'000;  // for each level of the club

  /// Whether a piece of furniture is a turntable.
  static bool isOne(std::uint32_t furniture) {
    return furniture == 30001 || furniture == 30015 || furniture == 30024;
  }
  template <class Pieces>
  static bool isAmong(const Pieces& pieces) {
    return std::ranges::any_of(pieces, [](const auto& piece) { return isOne(piece.id); });
  }
};

}  // namespace velora
