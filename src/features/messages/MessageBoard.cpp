/*
 * Keeps the message board of the club on view: reads it, writes and answers messages, and deletes
 * them. The topics in topics_ belong to owner_, and since the player may move to another club
 * while a request is under way, answers are checked against the club or owner before they are
 * used. Writing and replying both go through write, single and complete deletions through remove.
 * Each topic keeps its place in the server's list as its index, which is valid only until the next
 * deletion, so remove reads the list again.
 */
#include "features/messages/MessageBoard.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "app/poll.schema.h"
#include "features/friends/IVisits.h"
#include "features/messages/codes.schema.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/WhenFree.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

using cspkg::CSPkgBody;
using Cmd = cspkg::CSMessageCmd;

namespace {

// At home this is the player's own club, otherwise the one being visited.
std::uint32_t shownClub() {
  return InterfaceMgr::g_buddy->isAtHome() ? InterfaceMgr::g_user->userid : g_visits->clubUinKX();
}

}  // namespace

// Searches by the server's index, which isn't the position in topics_, as that is sorted by time.
// The pointer is valid only until topics_ changes.
const MessageTopic* MessageBoard::findTopic(std::uint32_t index) const {
  const auto found =
      std::ranges::find_if(topics_, [index](const auto& each) { return each.topic.index == index; });
  return found == topics_.end() ? nullptr : &*found;
}

// Recognises a message by writer, time and text, which stay the same when a new list gives it
// another index.
const MessageTopic* MessageBoard::findTopic(const Message& entry) const {
  const auto found = std::ranges::find_if(topics_, [&entry](const MessageTopic& each) {
    return each.topic.uin == entry.uin && each.topic.time == entry.time &&
           each.topic.content == entry.content;
  });
  return found == topics_.end() ? nullptr : &*found;
}

bool MessageBoard::isOwn() const {
  return owner_ == InterfaceMgr::g_user->userid;
}

void MessageBoard::reqAllMsg(std::uint32_t owner) {
  fetch(owner, [this, owner](bool came) {
    // Whoever has gone elsewhere meanwhile sees neither the board nor the failure.
    if (owner != shownClub()) return;
    came ? show() : GameUtil::showUIOK("获取留言数据失败");
  });
}

// Takes over a board only if its club is still on view, but reports true for any board that came;
// a caller that cares has to compare the owner itself, as reqAllMsg does.
void MessageBoard::fetch(std::uint32_t owner, std::function<void(bool)> done) {
  ask(scope_, &CSPkgBody::message, &Cmd::getFrdMsgReq, owner, &Cmd::getFrdMsgRsp,
      [this, owner, done = std::move(done)](const cspkg::CSNewGetFrdMsg* board) {
        if (board && owner == shownClub()) onGetAll(owner, *board);
        done(board != nullptr);
      });
}

void MessageBoard::onGetAll(std::uint32_t owner, const cspkg::CSNewGetFrdMsg& board) {
  owner_ = owner;
  topics_.clear();
  for (const auto& each : board.message) {
    // The index is given before sorting. Messages of times 10, 30 and 20 get 0, 1 and 2, and then
    // stand in the order 1, 2, 0, newest first.
    MessageTopic& added = topics_.emplace_back();
    added.topic = {.time = each.time,
                   .uin = each.uin,
                   .content = each.msg,
                   .isPrivate = each.hidden != 0,
                   .colorIndex = each.color,
                   .index = static_cast<std::uint32_t>(topics_.size() - 1),
                   .name = each.name};
    if (each.count == 0) continue;
    added.reply = {.time = each.reply.time,
                   .uin = owner,
                   .content = each.reply.msg,
                   .isPrivate = each.reply.hidden != 0,
                   .colorIndex = each.reply.color,
                   .index = added.topic.index,
                   .name = "主人"};
  }
  std::ranges::stable_sort(topics_, std::ranges::greater(), [](const auto& each) { return each.topic.time; });
  // Only the owner's reading is reported to the server, not a visitor's.
  if (isOwn()) {
    ask(scope_, &CSPkgBody::message, &Cmd::readTimeReq, 1, [](const auto*) {});
  }
  fire(EventDef::MESSAGE_BOARD_GETALL);
}

void MessageBoard::show() {
  if (InterfaceMgr::g_ui->getUI(UIDefines::UIID_MESSAGE)) return;
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_MESSAGE, [this, owner = owner_] {
    // Loading takes time, so the club is compared once more before the window opens.
    if (owner == shownClub()) InterfaceMgr::g_ui->showUI(UIDefines::UIID_MESSAGE);
  });
}

// Builds the local copy of what is being sent, to be shown without reading the board again. The
// name stays empty for a player who hasn't chosen one.
Message MessageBoard::messageOf(const std::string& text, std::uint32_t color, bool isPrivate) const {
  const GameUser& user = *InterfaceMgr::g_user;
  const bool isNamed = user.personInfo.hasChangedPartyNickName != 0;
  return {.time = static_cast<std::uint32_t>(TimeUtil::getServerSeconds()),
          .uin = user.userid,
          .content = text,
          .isPrivate = isPrivate,
          .colorIndex = color,
          .index = static_cast<std::uint32_t>(topics_.size()),
          .name = isNamed ? user.personInfo.partyNickName : ""};
}

// Counts topics and replies together, so that deleting either lowers it: two topics with one reply
// give 3. The check in remove relies on this.
int MessageBoard::lines() const {
  return static_cast<int>(topics_.size() + std::ranges::count_if(topics_, [](const auto& each) {
                            return each.reply.has_value();
                          }));
}

// Counts the player's own messages with this text, in topics and replies. Comparing the count
// before and after tells a new message from an equal older one: 1 becomes 2.
int MessageBoard::countOf(const std::string& text) const {
  const std::uint32_t self = InterfaceMgr::g_user->userid;
  const auto isIt = [&](const Message& each) { return each.uin == self && each.content == text; };
  int count = 0;
  for (const MessageTopic& each : topics_) {
    count += isIt(each.topic) + (each.reply && isIt(*each.reply));
  }
  return count;
}

// Tries again every 5 seconds until a board comes, so done is only ever called with true. The
// timer is bound to scope_.
void MessageBoard::readAnew(std::uint32_t owner, std::function<void(bool)> done) {
  constexpr int kAgain = 5000;  // ms
  fetch(owner, [this, owner, done = std::move(done)](bool came) {
    if (came) return done(true);
    rt::Runtime::current().timers().after(scope_, kAgain, [this, owner, done] { readAnew(owner, done); });
  });
}

// The common way of writing and replying. The owner, the text and the count of equal messages are
// noted when sending, because owner_ and topics_ may be different when the outcome is known. The
// caller's take changes the local list, and only if the same board is still held.
template <class Request, class Answer>
void MessageBoard::write(Request Cmd::*request, typename Request::Value value, Answer Cmd::*answer,
                         std::function<void()> take) {
  act(scope_, &CSPkgBody::message, request, value, answer,
      {.busy = &writing_,
       .take =
           [this, owner = owner_, take = std::move(take)](std::uint32_t) {
             if (owner != owner_) return;
             take();
             fire(EventDef::MESSAGE_BOARD_SEND);
           },
       .isDone = [this, text = value.msg, before = countOf(value.msg)] { return countOf(text) > before; },
       .refused =
           [](wire::Said said) {
             return said.code != 0 ? "对方不是您的好友，不能向他(她)留言哦" : "发送失败";
           },
       .over =
           [this, owner = owner_, text = value.msg](bool done) {
             // Meanwhile more may have been written behind it.
             std::string& draft = drafts_[owner];
             // After a failure the draft stays, so that the player can send it again.
             if (!done) return;
             // Removes just the part that was sent: after sending "hello", a draft of "hello
             // there" keeps " there". A draft that no longer begins with the text is left alone.
             if (draft.starts_with(text)) draft.erase(0, text.size());
             written.send();
           },
       .read = reading()});
}

void MessageBoard::sendToFriend(const std::string& text, std::uint32_t color, bool isPrivate) {
  write(&Cmd::writeFrdMsgReq, {.uin = owner_, .msg = text, .hidden = isPrivate, .color = color},
        &Cmd::writeFrdMsgRsp, [this, message = messageOf(text, color, isPrivate)] {
          // The list runs from newest to oldest, so a new topic goes in front and the one dropped
          // beyond the maximum is the oldest.
          topics_.insert(topics_.begin(), {.topic = message});
          if (topics_.size() > cspkg::CS_NEW_FRDMSG_MAX_COUNT) topics_.pop_back();
        });
}

void MessageBoard::replyToFriend(const MessageTopic& to, const std::string& text, std::uint32_t color,
                                 bool isPrivate) {
  Message message = messageOf(text, color, isPrivate);
  // A reply carries the index of its topic, by which the answer finds it again; the reference to
  // the topic may be gone by then. An earlier reply is replaced.
  message.index = to.topic.index;
  write(&Cmd::replyFrdMsgReq,
        {.index = to.topic.index, .uin = to.topic.uin, .msg = text, .hidden = isPrivate, .color = color},
        &Cmd::replyFrdMsgRsp, [this, message] {
          for (MessageTopic& each : topics_) {
            if (each.topic.index == message.index) each.reply = message;
          }
        });
}

void MessageBoard::delMsg(Kind kind, std::uint32_t index) {
  const MessageTopic* topic = findTopic(index);
  if (!topic) return;
  // Waits for a running deletion and copies the message instead of its index. If topics 0 to 2 are
  // there and 0 is deleted, the old 2 may come back as 1; the copy is looked up in the new list,
  // and nothing is sent if it is gone.
  whenFree(scope_, deleting_, [this, kind, entry = topic->topic] {
    if (const MessageTopic* there = findTopic(entry)) {
      remove({.type = static_cast<std::uint32_t>(kind), .index = there->topic.index});
    }
  });
}

void MessageBoard::clearAll() {
  remove({.cleanAll = 1});
}

void MessageBoard::remove(cspkg::CSNewDelFrdMsg what) {
  // Only the owner deletes; on another's board the request is dropped silently.
  if (!isOwn()) return;
  act(scope_, &CSPkgBody::message, &Cmd::delFrdMsgReq, what, &Cmd::delFrdMsgRsp,
      {.busy = &deleting_,
       .isDone = [this, before = lines()] { return lines() < before; },
       .refused = "删除留言失败",
       .over =
           [this](bool done) {
             if (done) MsgBox::ShowMsgBox("删除留言成功");
             deleting_.set(true);  // places move with each deletion: the next one waits for the new list
             // The flag is released whether or not the list came, or later deletions would wait
             // forever.
             fetch(owner_, [this](bool) { deleting_.set(false); });
           },
       .read = reading()});
}

void MessageBoard::onOwned(const cspkg::CSClubRsp& club) {
  readTime_ = club.frdMsgNew.readTime;
  newCount_ = static_cast<int>(club.frdMsgNew.MessageCount);
}

// The minute's news updates only the read time; newCount_ keeps the value from onOwned.
void MessageBoard::onMinute(const cspkg::CSOnTimerRsp& state) {
  readTime_ = state.messageInfo.readTime;
}

namespace {
// Puts the board into the slot through which other features reach it, and connects the two
// handlers to the server's news.
const JoinsGame<MessageBoard> joins(g_clubBoard);
const Hears told(&MessageBoard::onOwned);
const Hears minute(&MessageBoard::onMinute);
}  // namespace

}  // namespace velora
