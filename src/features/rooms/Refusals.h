#pragma once

// Why the server refuses something about the private rooms, as the player reads it.

#include <algorithm>
#include <string>

#include "features/building/codes.schema.h"
#include "shell/GameUtil.h"

namespace velora {

struct Refusal {
  std::uint32_t code;
  const char* text;
};

/// Tells the text of a code; `other` and the number for one that the list lacks.
template <std::size_t n>
void tell(std::uint32_t code, const Refusal (&texts)[n], const char* other) {
  const auto found = std::ranges::find(texts, code, &Refusal::code);
  GameUtil::showUIOK(found == std::end(texts) ? other + std::to_string(code) : found->text);
}

constexpr const char* kRefreshFailed = "刷新失败";
constexpr Refusal kRefreshRefusals[] = {{cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "刷新失败，钞票不够"},
                                        {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_GOLD, "刷新失败，金币不够"}};

}  // namespace velora
