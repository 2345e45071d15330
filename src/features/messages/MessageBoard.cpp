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
#include "features/messages/messages.schema.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

using cspkg::CSPkgBody;
using Cmd = cspkg::CSMessageCmd;

namespace {

std::uint32_t shownClub() {
  return InterfaceMgr::g_buddy->isAtHome() ? InterfaceMgr::g_user->userid : g_visits->clubUinKX();
}

}  // namespace

const MessageTopic* MessageBoard::findTopic(std::uint32_t index) const {
  const auto found =
      std::ranges::find_if(topics_, [index](const auto& each) { return each.topic.index == index; });
  return found == topics_.end() ? nullptr : &*found;
}

bool MessageBoard::isOwn() const {
  return owner_ == InterfaceMgr::g_user->userid;
}

void MessageBoard::reqAllMsg(std::uint32_t owner) {
  fetch(owner, [](bool) {});
}

void MessageBoard::fetch(std::uint32_t owner, std::function<void(bool)> done) {
  ask(scope_, &CSPkgBody::message, &Cmd::getFrdMsgReq, owner, &Cmd::getFrdMsgRsp,
      [this, owner, done = std::move(done)](const cspkg::CSNewGetFrdMsg* board) {
        if (owner == shownClub()) {
          board ? onGetAll(owner, *board) : GameUtil::showUIOK("获取留言数据失败");
        }
        done(board != nullptr);
      });
}

void MessageBoard::onGetAll(std::uint32_t owner, const cspkg::CSNewGetFrdMsg& board) {
  owner_ = owner;
  topics_.clear();
  for (const auto& each : board.message) {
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
  if (isOwn()) {
    ask(scope_, &CSPkgBody::message, &Cmd::readTimeReq, 1, [](const auto*) {});
  }
  if (InterfaceMgr::g_ui->getUI(UIDefines::UIID_MESSAGE)) return fire(EventDef::MESSAGE_BOARD_GETALL);
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_MESSAGE, [this, owner] {
    if (owner == shownClub()) InterfaceMgr::g_ui->showUI(UIDefines::UIID_MESSAGE);
  });
}

Message MessageBoard::written(const std::string& text, std::uint32_t color, bool isPrivate) const {
  const GameUser& user = *InterfaceMgr::g_user;
  const bool isNamed = user.personInfo.hasChangedPartyNickName != 0;
  return {.time = static_cast<std::uint32_t>(TimeUtil::getServerSeconds()),
          .uin = user.userid,
          .content = text,
          .isPrivate = isPrivate,
          .colorIndex = color,
          .index = static_cast<std::uint32_t>(topics_.size()),
          .name = isNamed ? user.personInfo.partyNickName : std::to_string(user.userid)};
}

int MessageBoard::lines() const {
  return static_cast<int>(topics_.size() + std::ranges::count_if(topics_, [](const auto& each) {
                            return each.reply.has_value();
                          }));
}

int MessageBoard::countOf(const std::string& text) const {
  const std::uint32_t self = InterfaceMgr::g_user->userid;
  const auto isIt = [&](const Message& each) { return each.uin == self && each.content == text; };
  int count = 0;
  for (const MessageTopic& each : topics_) {
    count += isIt(each.topic) + (each.reply && isIt(*each.reply));
  }
  return count;
}

auto MessageBoard::whenSent(const std::string& text, std::function<void()> done,
                            std::function<void()> failed) {
  return [this, text, before = countOf(text), owner = owner_, done = std::move(done),
          failed = std::move(failed)](const std::uint32_t* result, ServerReply::End end) {
    const auto refuse = [failed](const char* why) {
      GameUtil::showUIOK(why);
      if (failed) failed();
    };
    if (result && *result == 0) return done();
    if (result) return refuse("对方不是您的好友，不能向他(她)留言哦");
    if (!mayBeDone(end)) return refuse("发送失败");
    fetch(owner, [this, text, before, refuse](bool) {
      if (countOf(text) <= before) refuse("发送失败");
    });
  };
}

void MessageBoard::sendToFriend(const std::string& text, std::uint32_t color, bool isPrivate,
                                std::function<void()> failed) {
  const Message message = written(text, color, isPrivate);
  ask(scope_, &CSPkgBody::message, &Cmd::writeFrdMsgReq,
      {.uin = owner_, .msg = text, .hidden = isPrivate, .color = color}, &Cmd::writeFrdMsgRsp,
      whenSent(
          text,
          [this, owner = owner_, message] {
            if (owner != owner_) return;
            topics_.insert(topics_.begin(), {.topic = message});
            if (topics_.size() > cspkg::CS_NEW_FRDMSG_MAX_COUNT) topics_.pop_back();
            fire(EventDef::MESSAGE_BOARD_SEND);
          },
          std::move(failed)));
}

void MessageBoard::replyToFriend(const MessageTopic& to, const std::string& text, std::uint32_t color,
                                 bool isPrivate, std::function<void()> failed) {
  Message message = written(text, color, isPrivate);
  message.index = to.topic.index;
  ask(scope_, &CSPkgBody::message, &Cmd::replyFrdMsgReq,
      {.index = to.topic.index, .uin = to.topic.uin, .msg = text, .hidden = isPrivate, .color = color},
      &Cmd::replyFrdMsgRsp,
      whenSent(
          text,
          [this, owner = owner_, message] {
            for (MessageTopic& each : topics_) {
              if (owner == owner_ && each.topic.index == message.index) each.reply = message;
            }
            fire(EventDef::MESSAGE_BOARD_SEND);
          },
          std::move(failed)));
}

void MessageBoard::delMsg(Kind kind, std::uint32_t index) {
  remove({.type = static_cast<std::uint32_t>(kind), .index = index});
}

void MessageBoard::clearAll() {
  remove({.cleanAll = 1});
}

void MessageBoard::remove(cspkg::CSNewDelFrdMsg what) {
  // Places move with each deletion: the next one waits for the new list.
  if (!isOwn() || std::exchange(deleting_, true)) return;
  ask(scope_, &CSPkgBody::message, &Cmd::delFrdMsgReq, what, &Cmd::delFrdMsgRsp,
      [this](const std::uint32_t* result, ServerReply::End end) {
        const auto tell = [](bool done) { GameUtil::showUIOK(done ? "删除留言成功" : "删除留言失败"); };
        const bool isLost = mayBeDone(end);
        if (!isLost) tell(result && *result == 0);
        fetch(InterfaceMgr::g_user->userid, [this, isLost, tell, before = lines()](bool) {
          deleting_ = false;
          if (isLost) tell(lines() < before);
        });
      });
}

void MessageBoard::onOwned(const cspkg::CSClubRsp& club) {
  readTime_ = club.frdMsgNew.readTime;
  newCount_ = static_cast<int>(club.frdMsgNew.MessageCount);
}

void MessageBoard::onMinute(const cspkg::CSOnTimerRsp& state) {
  readTime_ = state.messageInfo.readTime;
}

namespace {
const JoinsGame<MessageBoard> joins(g_clubBoard);
const Hears told(&MessageBoard::onOwned);
const Hears minute(&MessageBoard::onMinute);
}  // namespace

}  // namespace velora
