#pragma once

// What players say to each other over the chat server, for those who do it without a game, too.

#include <cstdint>
#include <random>
#include <string>

namespace velora::sandbox {

class Player;

/// What chance has in store for a player at a time: others each time, and the same when it is played again.
inline std::minstd_rand diceOf(std::uint32_t uin, std::int64_t milliseconds) {
  std::seed_seq seed{uin, static_cast<std::uint32_t>(milliseconds),
                     static_cast<std::uint32_t>(milliseconds >> 32)};
  return std::minstd_rand(seed);
}

struct Chats {
  virtual ~Chats() = default;
  /// Whether a line, a request or an invitation reaches somebody: who is connected, or a stranger, and does
  /// not have the sender on the black list.
  virtual bool reaches(std::uint32_t /*from*/, std::uint32_t /*to*/) { return false; }

  // Each refuses what does not reach.
  virtual void say(Player& /*from*/, std::uint32_t /*to*/, const std::string& /*line*/,
                   std::uint32_t /*colour*/ = 0) {}
  virtual void invite(Player& /*from*/, std::uint32_t /*to*/, std::uint32_t /*room*/) {}
  virtual void befriend(Player& /*from*/, std::uint32_t /*to*/) {}

  /// Answers to the last two. Nothing happens when nobody has asked, or an answer has been given.
  enum class Way { Entered = 0, Refused = 4, Failed = 5 };
  virtual void answerInvitation(Player& /*who*/, std::uint32_t /*from*/, Way) {}
  virtual void answerRequest(Player& /*who*/, std::uint32_t /*from*/, bool /*yes*/) {}
};

/// The world's strangers, who are always connected.
struct Strangers {
  virtual ~Strangers() = default;
  /// Somebody has addressed one of them, who answers after a moment.
  enum class Call { Line, Friendship, Invitation };
  virtual void spokenTo(std::uint32_t /*stranger*/, std::uint32_t /*from*/, Call,
                        std::uint32_t /*room*/ = 0) {}
  /// A player has shaken. After the first time of a connection, three of them turn to the player.
  virtual void shaken(std::uint32_t /*uin*/) {}
  bool come = true;  // tests can turn that off
};

}  // namespace velora::sandbox
