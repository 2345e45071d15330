#pragma once

// The player's talks with those who were met by shaking, as this device keeps them: each account has a folder
// with a file for each partner.
//
// It is made when it is first asked, which must not be before the player has signed in.

#include <optional>

#include "features/chat/ChatHistory.h"
#include "runtime/files/ObjectStore.h"

namespace velora {

class ChatMsgMgr {
 public:
  static constexpr std::size_t MAX_PLAYER_NUM = 100;

  ChatMsgMgr();

  /// The partner comes to the front. The talk with the 101st, who has been silent the longest, is forgotten.
  void addMsg(const ShakeUsrInfo& partner, ChatLine line);
  /// None for somebody with whom no line is kept.
  std::optional<ChatHistory> getChatHistory(std::uint32_t uin);
  /// The partners, the latest first.
  const std::vector<std::uint32_t>& getAllUsr() const { return playerList_; }

  /// In which the player writes: an index, 0 at first.
  std::uint32_t getFontColor() { return static_cast<std::uint32_t>(store_.load(kColour).value.integer()); }
  void setFontColor(std::uint32_t index) { store_.save(scope_, kColour, index); }

 private:
  static constexpr const char* kColour = "ChatFontColor";

  rt::ObjectStore store_;
  std::vector<std::uint32_t> playerList_;
  Scope scope_;
};

}  // namespace velora
