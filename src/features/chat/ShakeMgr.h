#pragma once

// Meeting people by shaking, and what others send to the player.
//
// What others send waits in one queue until the player takes it, the oldest first: their lines, requests for
// friendship, invitations to parties. Lines for a tab of the chat that is open go there at once; those that
// were not read there come back when it closes. Each line is in the sender's history (ChatMsgMgr) from the
// moment on in which it is known who that is.

#include <deque>
#include <map>

#include "base/Signal.h"
#include "features/chat/ChatHistory.h"
#include "features/chat/IChat.h"
#include "features/chat/PartyInvitations.h"
#include "shell/Obstacle.h"

namespace velora {

class ShakeMgr : public IChat {
 public:
  static constexpr int DELAY = 5000;       // ms between two shakes
  static constexpr int SEND_DELAY = 1000;  // ms behind the animation
  static constexpr std::size_t kMostWaiting = 1000;

  ShakeMgr();

  void meetPeople() override;
  void openMessages() override;

  // --- the shake ---

  /// How long the player still has to wait for the next one, in ms.
  int cooldown() const;
  Obstacle mayShake() const;
  void shake(bool dispAnimation);
  /// Whom the last one has found; UI_SHAKE_RESULT_UPDATE tells of new ones.
  const std::vector<std::uint32_t>& getShakeResult() const { return result_; }

  // --- what waits ---

  int msgNum() const { return static_cast<int>(queue_.size()); }
  /// It has become more or less.
  Signal<> waiting;
  /// Shows the oldest that can be shown now.
  void dealMessage();
  /// A line of somebody that went to the chat, and was not read there.
  void takeBack(std::uint32_t uin) { keep({Item::Chat, uin}); }
  /// The lines of somebody whose talk the player reads now.
  void dropLines(std::uint32_t uin);

 private:
  struct Item {
    enum Type { Chat, Friend, Party } type;
    std::uint32_t uin;  // who sent it
    ChatLine line = {};
    std::uint32_t room = 0;
  };

  void onShaken(const std::vector<std::uint32_t>& found);
  void showResult();
  void onProfile(const ShakeUsrInfo& info);
  /// Takes what fits out of the queue.
  template <class Fits>
  void drop(Fits fits);
  /// Somebody has sent something: it waits until it is known who that is.
  void receive(Item item);
  void take(Item item, const ShakeUsrInfo& from);
  void keep(Item item);
  void askForFriendship(const ShakeUsrInfo& from);
  void changed();

  std::int64_t shaken_ = -DELAY;  // when, in ms of the game
  std::vector<std::uint32_t> found_, result_;
  bool awaited_ = false;  // the profiles of those who were found
  std::deque<Item> queue_, unknown_;
  PartyInvitations invitations_;
  std::map<std::uint32_t, Scope> friendshipAsked_;  // by whom, in a box that stands there
  Scope scope_;
  Scope tap_;      // of a button, which waits for the link
  Scope looking_;  // until somebody is found
};

}  // namespace velora
