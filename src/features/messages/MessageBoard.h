#pragma once

// The board of the club that is shown: what visitors write, and what the owner answers.
//
// A board belongs to the account that it was asked for. One that arrives when that club is no longer shown is
// dropped. Screens redraw when an event MESSAGE_BOARD_ says so.

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"
#include "base/Signal.h"
#include "features/messages/IClubBoard.h"
#include "features/messages/messages.schema.h"
#include "shell/Act.h"

namespace cspkg {
struct CSClubRsp;
struct CSOnTimerRsp;
}  // namespace cspkg

namespace velora {

/// An entry, or the owner's answer to one.
struct Message {
  std::uint32_t time = 0;  // in seconds
  std::uint32_t uin = 0;   // who wrote it
  std::string content;
  bool isPrivate = false;
  std::uint32_t colorIndex = 0;
  std::uint32_t index = 0;  // the entry's place in the server's list
  std::string name;         // as the server knows it; "" for one that the friend list names
  bool operator==(const Message&) const = default;
};
struct MessageTopic {
  Message topic;
  std::optional<Message> reply;
};

class MessageBoard : public IClubBoard {
 public:
  enum Kind { GIVE_MSG = 1, RSP_MSG };  // an entry, its answer

  /// Newest first.
  const std::vector<MessageTopic>& getMsgRecord() const { return topics_; }
  const MessageTopic* findTopic(std::uint32_t index) const;
  /// The entry wherever it stands by now; none when it has been deleted.
  const MessageTopic* findTopic(const Message& entry) const;
  std::uint32_t owner() const { return owner_; }
  /// Whether it is the player's own.
  bool isOwn() const;

  /// Asks for the board of this club and shows it.
  void reqAllMsg(std::uint32_t owner) override;
  /// Writes an entry on the board, or the owner's answer to one. What can't be written is told to the player.
  void sendToFriend(const std::string& text, std::uint32_t color, bool isPrivate);
  void replyToFriend(const MessageTopic& to, const std::string& text, std::uint32_t color, bool isPrivate);
  /// What the player is writing on this board, also while it is closed. What stands there by now is taken out
  /// of it, and `written` tells so.
  std::string& draft() { return drafts_[owner_]; }
  Signal<> written;
  /// Deletes an entry or an answer of the player's own board.
  void delMsg(Kind kind, std::uint32_t index);
  void clearAll();

  /// Whether the board is to open when the visit that has begun arrives.
  bool getOpenFlag() const override { return opens_; }
  void setOpenFlag(bool opens) override { opens_ = opens; }
  void onOwned(const cspkg::CSClubRsp& club);
  void onMinute(const cspkg::CSOnTimerRsp& state);
  std::uint32_t getLastReadTime() const { return readTime_; }
  int getNewMsgNum() const { return newCount_; }

 private:
  /// `done` hears whether it has come.
  void fetch(std::uint32_t owner, std::function<void(bool)> done);
  /// For deeds: no reply tells of boards but their own. Asks until it comes.
  void readAnew(std::uint32_t owner, std::function<void(bool)> done);
  Reading reading() {
    return [this, owner = owner_](auto done) { readAnew(owner, std::move(done)); };
  }
  /// Sends a text; `take` puts it on the board when the server has it.
  template <class Request, class Answer>
  void write(Request cspkg::CSMessageCmd::*request, typename Request::Value value,
             Answer cspkg::CSMessageCmd::*answer, std::function<void()> take);
  /// How many entries and answers of this text the player has written.
  int countOf(const std::string& text) const;
  /// Entries and answers.
  int lines() const;
  void onGetAll(std::uint32_t owner, const cspkg::CSNewGetFrdMsg& board);
  void show();
  void remove(cspkg::CSNewDelFrdMsg what);
  Message messageOf(const std::string& text, std::uint32_t color, bool isPrivate) const;

  std::uint32_t owner_ = 0;
  std::vector<MessageTopic> topics_;
  std::map<std::uint32_t, std::string> drafts_;  // by the boards' owners
  bool opens_ = false;
  Busy writing_, deleting_;
  std::uint32_t readTime_ = 0;
  int newCount_ = 0;
  Scope scope_;
};

}  // namespace velora
