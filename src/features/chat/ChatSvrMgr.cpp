/*
 * Sends the player's requests to the chat server and passes on what it answers. A request goes
 * through connect(), which queues it in waiting_ until signIn() has sent the login. A fresh link
 * is not believed at once: calls wait in doubted_ until a package arrives or kProof has passed,
 * and onEnded() answers both queues with false if the link falls first. take() splits what arrives
 * into shakes, relations and errors.
 */
#include "features/chat/ChatSvrMgr.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "features/chat/ChatBlacklistMgr.h"
#include "features/chat/UsrInfoMgr.h"
#include "features/chat/codes.schema.h"
#include "features/friends/IFriendList.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/Act.h"
#include "shell/FriendTexts.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

using chatsvrpkg::CSChatSvrPkg;
using chatsvrpkg::CSChatSvrPkgBody;
using chatsvrpkg::CSPlayerRelationUnion;
using chatsvrpkg::CSShakeUnion;

namespace {
constexpr const char* kSilent = "聊天服务器没有回应，请稍后再试";
}

// --- the link ---

void ChatSvrMgr::connect(Scope& scope, std::function<void(bool connected)> done) {
  if (isConnected()) return done(true);
  // The caller's scope guards the callback, as it may wait here for a long time.
  waiting_.push_back(scope.guard(std::move(done)));
  if (waiting_.size() == 1) open(GameSocket::Pending::Shown);  // also in place of an unasked attempt
}

void ChatSvrMgr::connectUnseen() {
  // An attempt that is already running is left as it is, so one that the player sees isn't
  // replaced by a hidden one.
  if (!isConnected() && !link_.isConnecting()) open(GameSocket::Pending::Hidden);
}

void ChatSvrMgr::open(GameSocket::Pending pending) {
  // Ends a planned reconnection, which would otherwise start a second attempt after this one.
  again_.end();
  Servers::Address server = Servers::current().chat;
  constexpr int kPorts = 8;  // real servers listen on so many more
  if (!Servers::current().builtIn) server.port += static_cast<std::uint16_t>(Random::getIntRandom(0, kPorts));
  link_.setPending(pending);
  link_.connect(server);
}

void ChatSvrMgr::signIn() {
  CSChatSvrPkg login;
  // The login goes out before the waiting calls are answered, so their requests follow it on the
  // link.
  wire::choose(login, &CSChatSvrPkgBody::login).emplace().uin = wire::UInt64(InterfaceMgr::g_user->userid);
  link_.send(login);
  proof_ = rt::Runtime::current().timers().after(scope_, kProof, [this] { prove(); });
  // Lifts pause_ to its first value but keeps a longer one. Until prove() resets it, a server that
  // takes the login and then drops the link is tried at growing intervals.
  pause_ = std::max(pause_, kFirstPause);
  fire(EventDef::ON_CHAT_SVR_CONNECT);
  answerAll(waiting_, true);
}

void ChatSvrMgr::answerAll(std::vector<std::function<void(bool)>>& calls, bool result) {
  // The queue is emptied before the calls run, since a call may connect again and add to the same
  // vector while it is being walked.
  auto answered = std::exchange(calls, {});
  // What comes back to the player goes in front of what was written later.
  if (!result) std::ranges::reverse(answered);
  // Take lines A and B that failed: B is called first, then A, and if each is put in front of the
  // text, the player has A before B again.
  for (const auto& call : answered) call(result);
}

void ChatSvrMgr::whenProved(std::function<void(bool)> done) {
  // proof_ is set as long as the link is in doubt. After that the answer is given at once.
  proof_ ? doubted_.push_back(std::move(done)) : done(true);
}

void ChatSvrMgr::prove() {
  // Ended before the calls are answered, so one that asks whenProved() again isn't queued anew. It
  // also stops the timer when a package came first.
  proof_.end();
  pause_ = kFirstPause;
  answerAll(doubted_, true);
}

void ChatSvrMgr::onEnded(LinkEnd how) {
  proof_.end();
  // One message at most: an unanswered shake comes before the general one, and if nobody waits for
  // anything, the link ends silently.
  if (patience_) {
    GameUtil::showUIOK(kSilent);
  } else if (!waiting_.empty() || !doubted_.empty()) {
    GameUtil::showUIOK(kNoServer);
  }
  patience_.end();
  // On another device the same player is connected now.
  if (pause_ > 0 && how != LinkEnd::Elsewhere) {
    again_ =
        rt::Runtime::current().timers().after(scope_, pause_, [this] { open(GameSocket::Pending::Hidden); });
    // The next wait is twice as long, up to kLongestPause: from a pause p it goes to 2p, then 4p.
    pause_ = std::min(2 * pause_, kLongestPause);
  }
  // Answered last: a call that connects again goes through open(), which ends the reconnection
  // planned above.
  answerAll(waiting_, false);
  answerAll(doubted_, false);
}

template <class Family, class Cmd, class Member>
void ChatSvrMgr::request(wire::Arm<Family> CSChatSvrPkgBody::*family, Member Cmd::*member,
                         typename Member::Value value) {
  connect(scope_, [this, family, member, value = std::move(value)](bool connected) {
    // The empty call is there for its place in doubted_: if the link falls before it is proved,
    // onEnded() finds it and tells the player that the server can't be reached.
    if (connected && link_.send(family, member, value)) whenProved([](bool) {});
  });
}

// --- asking ---

void ChatSvrMgr::shake() {
  // The gender and place are copied now, as the request may have to wait for the link.
  const auto& own = InterfaceMgr::g_user->personInfo;
  const chatsvrpkg::CSShakeMakeAShakeReq asked{
      .shaker = {.gender = own.gender,
                 .location = {.province = own.cityLocation.province, .city = own.cityLocation.city}}};
  connect(scope_, [this, asked](bool connected) {
    if (!connected) return;
    link_.send(&CSChatSvrPkgBody::shake, &CSShakeUnion::shakeReq, asked);
    patience_.end();
    // Runs until onShaken(), an error about the shake or the end of the link. If none of these
    // comes within kPatience, the link is given up as dead.
    patience_ = rt::Runtime::current().timers().after(scope_, kPatience, [this] {
      link_.disconnect();
      GameUtil::showUIOK(kSilent);
    });
    fire(EventDef::ON_SHAKE);
  });
}

// Reports true only once the line was sent and the link proved; no connection, a failed send or a
// link that falls before the proof gives false. `done` is guarded by itself, because it may move
// on from waiting_ to doubted_.
void ChatSvrMgr::chat(Scope& scope, std::uint32_t targetUin, const std::string& content, std::uint32_t color,
                      std::function<void(bool sent)> done) {
  connect(scope,
          [this, line = chatsvrpkg::CSShakeChatReq{.content = content, .color = color, .toUin = targetUin},
           done = std::function<void(bool)>(scope.guard(std::move(done)))](bool connected) {
            const bool left = connected && link_.send(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatReq, line);
            left ? whenProved(done) : done(false);
          });
}

void ChatSvrMgr::inviteToParty(std::uint32_t target, std::uint32_t roomId) {
  request(&CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyReq, {.roomId = roomId, .uin = target});
}

void ChatSvrMgr::forwardInvite(std::uint32_t target, Way result, std::uint32_t roomID) {
  request(&CSChatSvrPkgBody::shake, &CSShakeUnion::forwardInviteRsp,
          {.uin = target, .roomId = roomID, .result = static_cast<std::uint32_t>(result)});
}

void ChatSvrMgr::addRelation(std::uint32_t target) {
  // A known friend is answered here, and the server isn't asked.
  if (g_friendList->getBuddyInfo(target)) return GameUtil::showUIOK(FriendTexts::kKnown);
  request(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
          {.toUin = wire::UInt64(target)});
}

void ChatSvrMgr::sendAcceptFriend(std::uint32_t uinKX, bool accepted) {
  // Announced before the request is sent; the friends are refreshed later, by the timer in
  // haveFriend().
  if (accepted) haveFriend(uinKX);
  request(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addReqToInivtor,
          {.fromUin = wire::UInt64(uinKX),
           .result = static_cast<std::uint32_t>(accepted ? chatsvrpkg::RELATION_RESULT_ACCEPT
                                                         : chatsvrpkg::RELATION_RESULT_REJECT)});
}

// Serves both sides: the player accepts somebody in sendAcceptFriend(), or somebody accepts the
// player in onRelation(). Listeners of `made` hear at once, while the list is refreshed after a
// second.
void ChatSvrMgr::haveFriend(std::uint32_t uin) {
  rt::the<NewFriends>().made.send(uin);
  constexpr int kUntilMade = 1000;  // ms: an acceptance is still on its way to the server
  rt::Runtime::current().timers().after(scope_, kUntilMade, [] { fire(EventDef::UI_REFRESH_FRIENDS); });
}

void ChatSvrMgr::addToBlacklist(std::uint32_t target) {
  // The local blacklist isn't touched here. It changes in onRelation(), when the server has
  // confirmed.
  request(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addToBlackListReq, {.uin = target});
}

void ChatSvrMgr::rmvFromBlacklist(std::uint32_t target) {
  request(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::delFromBlackListReq, {.uin = target});
}

// --- hearing ---

void ChatSvrMgr::take(const CSChatSvrPkg& package) {
  // Any package shows that the server is there, whatever it says. The doubted calls are answered
  // before the package itself is handled.
  if (proof_) prove();
  if (const auto* family = wire::chosen(package, &CSChatSvrPkgBody::shake)) onShake(*family);
  if (const auto* family = wire::chosen(package, &CSChatSvrPkgBody::relation)) onRelation(*family);
  if (const auto* error = wire::chosen(package, &CSChatSvrPkgBody::error)) onError(*error);
}

void ChatSvrMgr::onShake(const chatsvrpkg::CSShakePkg& package) {
  if (const auto* answer = wire::chosen(package, &CSShakeUnion::shakeRsp)) onShaken(*answer);
  if (const auto* line = wire::chosen(package, &CSShakeUnion::chatRsp)) said.send(*line);
  if (const auto* asked = wire::chosen(package, &CSShakeUnion::forwardInviteReq))
    invited.send(asked->uin, asked->roomId);
  if (const auto* answer = wire::chosen(package, &CSShakeUnion::invitePartyRsp)) onInviteAnswered(*answer);
}

void ChatSvrMgr::onShaken(const chatsvrpkg::CSShakeMakeAShakeRsp& answer) {
  // A refusal is an answer too, so the wait ends whatever the result is.
  patience_.end();
  if (answer.result == chatsvrpkg::ERROR_SHAKE_IN_COLD_TIME) GameUtil::showUIOK(kTooSoon);
  if (answer.result == 0) shaken.send(answer.uin);
}

void ChatSvrMgr::onInviteAnswered(const chatsvrpkg::CSShakeInvitePartyRsp& answer) {
  const ShakeUsrInfo* who = rt::the<UsrInfoMgr>().getUsrInfo(answer.uin);
  // The messages need a name, so an answer from somebody without a known profile is dropped.
  if (!who) return;
  // Stands beside the values of Way in one switch, so it has to differ from the three used there
  // or the switch doesn't compile.
  constexpr std::uint32_t kPassedOn = 3;
  const std::string name = rt::escapeMarkup(who->name), room = std::to_string(answer.roomId);
  switch (answer.result) {
    case static_cast<std::uint32_t>(Way::Entered):
      return GameUtil::showUIOK(name + "已经被你邀请进" + room + "号派对了");
    case kPassedOn:
      return MsgBox::ShowMsgBox("请求发送成功");
    case static_cast<std::uint32_t>(Way::Refused):
      return GameUtil::showUIOK(name + "拒绝了你的邀请进派对请求");
    case static_cast<std::uint32_t>(Way::Failed):
      return GameUtil::showUIOK("您邀请" + name + "来派对" + room + "，但对方进入派对失败");
    default:
      return;
  }
}

void ChatSvrMgr::onRelation(const chatsvrpkg::CSRelationPkg& package) {
  const auto* listed = wire::chosen(package, &CSPlayerRelationUnion::addToBlackListRsp);
  const auto* removed = wire::chosen(package, &CSPlayerRelationUnion::delFromBlackListRsp);
  ChatBlacklistMgr& blackList = rt::the<ChatBlacklistMgr>();
  // Only a result of 0 changes the list. The event follows the change, so whoever hears it reads
  // the new list.
  if (listed && listed->result == 0) blackList.addToBlackList(listed->uin);
  if (removed && removed->result == 0) blackList.rmvFromBlackList(removed->uin);
  if ((listed && listed->result == 0) || (removed && removed->result == 0))
    fire(EventDef::UI_UPDATE_CHAT_HISTORY);

  if (const auto* asked = wire::chosen(package, &CSPlayerRelationUnion::forwardAddReq))
    friendshipAsked.send(asked->fromUin.low());
  if (const auto* refusal = wire::chosen(package, &CSPlayerRelationUnion::failToAddRsp))
    FriendTexts::showFailed(refusal->result);
  if (wire::chosen(package, &CSPlayerRelationUnion::succToAddRsp)) FriendTexts::showPassedOn();
  if (const auto* answer = wire::chosen(package, &CSPlayerRelationUnion::addRsp)) {
    const std::uint32_t uin = answer->fromUin.low();
    // The friendship counts even when no profile is known; only the message below needs the name.
    if (answer->result == chatsvrpkg::RELATION_RESULT_ACCEPT) haveFriend(uin);
    if (const ShakeUsrInfo* who = rt::the<UsrInfoMgr>().getUsrInfo(uin))
      FriendTexts::showAnswer(uin, who->name, answer->result);
  }
}

void ChatSvrMgr::onError(const chatsvrpkg::CSErrorPkg& error) {
  const bool isOfShake = error.mainCmd == chatsvrpkg::CS_CHATSVR_CMD_SHAKE &&
                         error.subCmd == chatsvrpkg::CS_SHAKE_MAKE_A_SHAKE_REQ;
  // No onShaken() may follow an error, and a timer left running would then cut a working link
  // after kPatience.
  if (isOfShake) patience_.end();
  switch (error.result) {
    case chatsvrpkg::ERROR_SHAKE_OFFLINE: {
      // For this error, value is looked up as the uin of the one who is offline; without a profile
      // the message names nobody.
      const ShakeUsrInfo* who = rt::the<UsrInfoMgr>().getUsrInfo(error.value);
      return GameUtil::showUIOK(who ? FriendTexts::nameOf(who->uin, who->name) + "已经离线" : "对方已经离线");
    }
    case chatsvrpkg::ERROR_SHAKE_IN_COLD_TIME:
      return GameUtil::showUIOK("冷却中，稍后再摇");
    case chatsvrpkg::ERROR_SHAKE_INVITE_ONCE:
      return GameUtil::showUIOK("已经向玩家发送过邀请，请等待对方回复");
    case chatsvrpkg::ERROR_RELATION_IN_BLACKLIST:
      return GameUtil::showUIOK("您要添加的人已经在黑名单");
    case chatsvrpkg::ERROR_RELATION_NOT_IN_BLACKLIST:
      return GameUtil::showUIOK("您要移除的人不在黑名单");
    default:
      // Other errors are shown only for a shake, which the player is waiting for; for other
      // requests they pass silently.
      if (isOfShake) GameUtil::showUIOK(kTryAgain);
  }
}

}  // namespace velora
