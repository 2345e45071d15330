#pragma once

// What the player and one partner have written to each other.

#include <string>
#include <vector>

#include "features/chat/ShakeUsrInfo.h"
#include "runtime/files/Value.h"

namespace velora {

struct ChatLine {
  std::string name, time;  // who wrote it, and when, as it is shown
  std::uint32_t colour = 0xFFFFFF;
  std::string text;  // as it was typed
  bool isOwn = false;

  /// For a text with Emoticons::picture: the writer and the time, and below them what was written.
  std::string markup() const;
  bool operator==(const ChatLine&) const = default;
};

/// ON_GET_SHAKE_CHAT: a line for the tab of this partner.
struct ShakeChat {
  std::uint32_t uin = 0;
  ChatLine line;
};

struct ChatHistory {
  static constexpr std::size_t MAX_LENGTH = 100;

  ShakeUsrInfo usrInfo;                 // the partner, as known at the last line
  std::vector<ChatLine> chatMsgRecord;  // the oldest first

  /// Takes the place of the oldest one when there are too many.
  void addMsg(ChatLine line);

  rt::Value kept() const;
  static ChatHistory from(const rt::Value& kept);
};

}  // namespace velora
