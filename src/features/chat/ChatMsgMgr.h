#pragma once

// The player's talks with those who were met by shaking, as this device keeps them: each account has a folder
// with a file for each partner.
//
// What has been looked at or added to stays in memory. New lines are written together, a moment after the
// first of them, and at the end.
//
// It is made when it is first asked, which must not be before the player has signed in.

#include <map>
#include <optional>
#include <set>

#include "features/chat/ChatHistory.h"
#include "runtime/files/ObjectStore.h"

namespace velora {

class ChatMsgMgr {
 public:
  static constexpr std::size_t MAX_PLAYER_NUM = 100;
  static constexpr int kPause = 3000;  // ms, until new lines are written

  ChatMsgMgr();
  ~ChatMsgMgr() { write(); }

  /// The partner comes to the front. The talk with the 101st, who has been silent the longest, is forgotten.
  void addMsg(const ShakeUsrInfo& partner, ChatLine line);
  /// None for somebody with whom no line is kept. It stays until the talk is forgotten.
  const ChatHistory* getChatHistory(std::uint32_t uin);
  /// What the player has begun to write there, and not sent.
  std::string& begun(std::uint32_t uin) { return begun_[uin]; }
  /// The partners, the latest first.
  const std::vector<std::uint32_t>& getAllUsr() const { return playerList_; }

  /// In which the player writes: an index, 0 at first.
  std::uint32_t getFontColor() { return static_cast<std::uint32_t>(store_.load(kColour).value.integer()); }
  void setFontColor(std::uint32_t index) { store_.save(scope_, kColour, index); }

 private:
  static constexpr const char* kColour = "ChatFontColor";
  void write();

  rt::ObjectStore store_;
  std::vector<std::uint32_t> playerList_;
  std::map<std::uint32_t, std::optional<ChatHistory>> talks_;  // those that have been asked for
  std::map<std::uint32_t, std::string> begun_;
  std::set<std::uint32_t> unwritten_;
  Subscription writing_;
  Scope scope_;
};

}  // namespace velora
