#pragma once

// Why the server refuses something about the private rooms, as the player reads it.

#include <algorithm>

#include "features/rooms/codes.schema.h"
#include "shell/Act.h"

namespace velora {

struct Refusal {
  std::uint32_t code;
  const char* text;
  Obstacle::Lack lacks = Obstacle::Nothing;
};

/// Finds the text of a code; `other` and the number for one that the list lacks. The game asks only for what
/// it thinks possible, so it missed something.
template <std::size_t n>
Reason whyNot(const Refusal (&texts)[n], const char* other) {
  return [&texts, other](wire::Said said) {
    const auto found = std::ranges::find(texts, said.code, &Refusal::code);
    const std::string number = said.code != 0 ? std::to_string(said.code) : "";
    if (found == std::end(texts)) return Obstacle{.text = other + number, .isNews = true};
    return Obstacle{.text = found->text, .lacks = found->lacks, .isNews = true};
  };
}

constexpr const char* kRefreshFailed = "刷新失败";
constexpr Refusal kRefreshRefusals[] = {
    {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "刷新失败，钞票不够"},
    {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_GOLD, "刷新失败，金币不够", Obstacle::Gold}};

}  // namespace velora
