#pragma once

// What the player is told of friend requests, made at a party or in the chat. The servers number results
// alike: RELATION_ADD_FAILED_REASON_ and RELATION_RESULT_.

#include <cstdint>
#include <string>

namespace velora {

struct FriendTexts {
  static constexpr const char* kKnown = "已经是你好友了哦！";

  /// A player's name in a message, marked up; the account number for an empty one.
  static std::string nameOf(std::uint32_t uin, const std::string& name);

  /// The request could not be passed on.
  static void showFailed(std::uint32_t reason);
  static void showPassedOn();
  /// Somebody has answered it.
  static void showAnswer(std::uint32_t uin, const std::string& name, std::uint32_t result);
};

}  // namespace velora
