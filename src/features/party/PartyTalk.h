#pragma once

// What is said in a party room, and to whom the player speaks: to all, or to one of the last five partners.
//
// Lines are marked-up text with its own colour. They go to the chat panel by UI_UPDATE_CHAT, private ones by
// UI_UPDATE_CHAT_PRIVATE; names in them are links to "event:ACCOUNT".

#include <cstdint>
#include <string>
#include <vector>

#include "base/Scope.h"
#include "features/party/chat.schema.h"

namespace velora {

struct PrivateChat {
  std::uint32_t m_uid = 0;  // 0 for everybody
  std::string m_name;
  bool operator==(const PrivateChat&) const = default;
};

class PartyTalk {
 public:
  static constexpr std::size_t kPartners = 5;

  PartyTalk();

  /// To whom the player speaks now. False when nothing was sent, as to somebody who has left; the player is
  /// told.
  bool sendChat(const std::string& content, std::uint32_t colour);

  /// The partners, the latest first, then everybody.
  std::vector<PrivateChat> getPrivateChatList() const;
  PrivateChat partner() const;
  bool isPrivate() const { return partner_ != 0; }
  /// Speaks to this one from now on. False, and nothing happens, for the player and for somebody who isn't in
  /// the room.
  bool addPrivateChat(std::uint32_t uin);
  void setPrivateChat(int index);

  /// A notice of the room for all to read, marked up.
  static void notice(const std::string& text);
  /// A line of this colour.
  static std::string coloured(std::uint32_t colour, const std::string& markup);

 private:
  void onSaid(const rtppkg::CSChatPublicEvent& line);
  void onPrivateChat(const rtppkg::CSChatPrivateRsp& line);
  /// Somebody has spoken to the player.
  void addPrivateChatNoSet(std::uint32_t uin);
  void choose(std::uint32_t uin);

  std::vector<PrivateChat> partners_;  // the latest first
  std::uint32_t partner_ = 0;
  Scope scope_;
};

}  // namespace velora
