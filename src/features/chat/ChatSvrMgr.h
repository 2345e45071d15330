#pragma once

// The link to the chat server, and what travels over it.
//
//   rt::the<ChatSvrMgr>().chat(scope_, partner, text, colour, [this](bool sent) { … });
//
// Whatever is asked opens the link first, if there is none; then it runs once. There is one attempt at a
// time. When it fails the player is told, and all that waited for it is dropped. On entering a party it is
// opened unasked, and a link that breaks is made anew, so that the player hears the others; of that nobody is
// told. What the server says is told here as far as it is a message; the rest goes to who listens.

#include <functional>
#include <string>
#include <vector>

#include "app/ServerLink.h"
#include "base/Signal.h"
#include "features/chat/relations.schema.h"
#include "features/chat/shake.schema.h"
#include "wire/chat.schema.h"

namespace velora {

class ChatSvrMgr {
 public:
  static constexpr const char* kTooSoon = "亲，冷却时间未到哟";  // for a shake

  /// Calls as soon as there is a link, or with false when there can be none.
  void connect(Scope& scope, std::function<void(bool connected)> done);
  bool isConnected() const { return link_.isConnected(); }
  /// Unasked: the player sees nothing of it, whatever becomes of it.
  void connectUnseen();

  // --- what the player asks ---

  static constexpr int kPatience = 10'000;  // ms
  /// A link that leaves a shake unanswered for so long is given up, until something is asked again. Then, and
  /// when it ends before, the player is told.
  void shake();
  /// `sent` is false for a line that has not left, or has met a server that hangs up at once.
  void chat(Scope& scope, std::uint32_t targetUin, const std::string& content, std::uint32_t color,
            std::function<void(bool sent)> done);
  void inviteToParty(std::uint32_t target, std::uint32_t roomId);
  /// Of an invitation from `target`. Failed: the player did not come in time, or went elsewhere.
  enum class Way { Entered = 0, Refused = 4, Failed = 5 };
  void forwardInvite(std::uint32_t target, Way result, std::uint32_t roomID);
  void addRelation(std::uint32_t target);
  void sendAcceptFriend(std::uint32_t uinKX, bool accepted);
  void addToBlacklist(std::uint32_t target);
  void rmvFromBlacklist(std::uint32_t target);

  // --- what others do ---

  Signal<const std::vector<std::uint32_t>&> shaken;  // whom the shake has found
  Signal<const chatsvrpkg::CSShakeChatRsp&> said;
  Signal<std::uint32_t /*from*/, std::uint32_t /*room*/> invited;
  Signal<std::uint32_t /*from*/> friendshipAsked;

 private:
  static constexpr int kProof = 1000;                               // ms
  static constexpr int kFirstPause = 1000, kLongestPause = 60'000;  // ms before a link is made anew

  /// `pending`: whether the player sees it.
  void open(GameSocket::Pending pending);
  void signIn();
  void take(const chatsvrpkg::CSChatSvrPkg& package);
  void onEnded(LinkEnd how);
  static void answerAll(std::vector<std::function<void(bool)>>& calls, bool result);
  /// Calls as soon as the link is known to be a sound one, and with false when it ends before.
  void whenProved(std::function<void(bool)> done);
  void prove();
  /// The friend lists follow, as soon as the player is at home.
  void haveFriend(std::uint32_t uin);

  /// As soon as there is a link; nothing when there can be none.
  template <class Family, class Cmd, class Member>
  void request(wire::Arm<Family> chatsvrpkg::CSChatSvrPkgBody::*family, Member Cmd::*member,
               typename Member::Value value);

  void onShaken(const chatsvrpkg::CSShakeMakeAShakeRsp& answer);
  void onError(const chatsvrpkg::CSErrorPkg& error);
  static void onInviteAnswered(const chatsvrpkg::CSShakeInvitePartyRsp& answer);
  void onShake(const chatsvrpkg::CSShakePkg& package);
  void onRelation(const chatsvrpkg::CSRelationPkg& package);

  std::vector<std::function<void(bool)>> waiting_;  // for the link
  std::vector<std::function<void(bool)>> doubted_;  // have used it, and wait for its proof
  Subscription proof_;                              // with a link that has neither lasted nor said anything
  Subscription again_;                              // until the next unasked attempt
  int pause_ = 0;                                   // before that, in ms; 0 until there has been a link
  Subscription patience_;                           // with a shake
  ServerLink<ChatJVTUtil> link_{&Servers::chat,
                                {.onConnected = [this] { signIn(); },
                                 .onSaid = [this](const auto& package) { take(package); },
                                 .onEnded = [this](LinkEnd how) { onEnded(how); }}};
  Scope scope_;
};

}  // namespace velora
