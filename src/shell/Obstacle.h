#pragma once

// "May I?", in one form: what stands in the way of something, in the words that the player reads.
//
//   Obstacle ClubWine::mayMix(int wineID) const {
//     if (mixed_.full()) return {.text = "调酒槽已满！"};
//     if (user.clubMoney < cost) return {.text = "钞票不够", .lacks = Obstacle::Money, .price = cost};
//     return Obstacle::none();
//   }
//
// The same function greys the button, names the reason and refuses the deed, so that they agree:
//
//   button_mix->setDisabled(bool(wine.mayMix(id)));
//   if (const Obstacle obstacle = wine.mayMix(id)) return obstacle.tell();
//
// What the server refuses arrives as one, too (Act.h).

#include <cstdint>
#include <string>

namespace velora {

struct Obstacle {
  enum Lack { Nothing, Money, Gold, Stamina, Room };

  /// Marked up. There is none without a word.
  struct Text : std::string {
    Text(const char* text) : std::string(text) {}
    Text(std::string text) : std::string(std::move(text)) {}
  };
  Text text;
  Lack lacks = Nothing;    // what the player has too little of
  std::int64_t price = 0;  // of what it would take; shown when it is not 0
  bool isNews = false;     // to the game, too, which thought otherwise: act() reads all anew
  bool exists = true;

  explicit operator bool() const { return exists; }
  static Obstacle none() { return {.text = "", .exists = false}; }
  /// Shows it in a box, which offers to buy gold or a stamina potion where that is missing.
  void tell() const;
};

}  // namespace velora
