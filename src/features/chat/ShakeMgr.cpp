/*
 * Turns a shake into a list of people, and gathers what others send in one queue. Both wait for
 * profiles: a result until everybody found is known, an item in unknown_ until its sender is, and
 * each profile that arrives moves both on. A known sender's item goes to the open chat tab or into
 * the queue, from which the message button takes the oldest that can be shown.
 */
#include "features/chat/ShakeMgr.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/chat/ChatMsgMgr.h"
#include "features/chat/UIChatHistory.h"
#include "features/chat/UIShakeChat.h"
#include "features/chat/UsrInfoMgr.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyManager.h"
#include "shell/FriendTexts.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/SpokenColours.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

const JoinsGame<ShakeMgr> joins(g_shakeMgr);
const HudButton shaking("club_yinyuekaiguan/btn_yaoyiyao", [] { g_shakeMgr->meetPeople(); });
const HudButton messages("club_yinyuekaiguan/group_chat", [] { g_shakeMgr->openMessages(); });

ChatSvrMgr& server() {
  return rt::the<ChatSvrMgr>();
}
UsrInfoMgr& profiles() {
  return rt::the<UsrInfoMgr>();
}

}  // namespace

ShakeMgr::ShakeMgr() {
  server().shaken.listen(scope_, [this](const auto& found) { onShaken(found); });
  server().said.listen(scope_, [this](const chatsvrpkg::CSShakeChatRsp& line) {
    receive({Item::Chat, line.fromUin, {.colour = spokenColour(line.color), .text = line.content}});
  });
  server().invited.listen(scope_, [this](std::uint32_t from, std::uint32_t room) {
    receive({.type = Item::Party, .uin = from, .room = room});
  });
  server().friendshipAsked.listen(scope_, [this](std::uint32_t from) { receive({Item::Friend, from}); });
  rt::the<NewFriends>().made.listen(scope_, [this](std::uint32_t uin) {
    const auto asks = [uin](const Item& item) { return item.type == Item::Friend && item.uin == uin; };
    // The friendship settles the request wherever it stands: in its box, waiting for the profile,
    // or in the queue.
    friendshipAsked_.erase(uin);
    std::erase_if(unknown_, asks);
    drop(asks);
  });
  listen(scope_, EventDef::ON_GET_SHAKE_USER, [this](const ShakeUsrInfo& info) { onProfile(info); });
  listen(scope_, EventDef::UI_ENTER_PARTY, [] {
    for (const auto screen : {UIDefines::UIID_SHAKE_CHAT, UIDefines::UIID_SHAKE_RESULT})
      InterfaceMgr::g_ui->hideUI(screen);
    server().connectUnseen();  // whom the others see there can be written to
  });
}

// --- the buttons ---

void ShakeMgr::meetPeople() {
  // Both buttons share tap_, so a new tap replaces one that still waits for the link, and only the
  // latest is acted on.
  tap_.end();
  server().connect(tap_, [this](bool connected) {
    if (!connected) return;
    // Judged when the link is there, not at the tap, since connecting can take a while.
    if (const Obstacle obstacle = mayShake()) return obstacle.tell();
    shake(true);
  });
}

void ShakeMgr::openMessages() {
  tap_.end();
  server().connect(tap_, [this](bool connected) {
    if (connected) dealMessage();
  });
}

// --- the shake ---

Obstacle ShakeMgr::mayShake() const {
  return cooldown() == 0 ? Obstacle::none() : Obstacle{.text = ChatSvrMgr::kTooSoon};
}

int ShakeMgr::cooldown() const {
  // A shake at 20000 leaves 3000 at 22000, and 0 from 25000 on. As shaken_ starts at -DELAY, the
  // first shake need not wait.
  return static_cast<int>(std::max<std::int64_t>(shaken_ + DELAY - TimeUtil::clientTime(), 0));
}

void ShakeMgr::shake(bool dispAnimation) {
  // The cooldown counts from here, also when the request itself leaves SEND_DELAY later, behind
  // the animation.
  shaken_ = TimeUtil::clientTime();
  if (!dispAnimation) return server().shake();
  rt::Runtime::current().timers().after(scope_, SEND_DELAY, [] { server().shake(); });
  // Loaded under looking_, which onShaken ends: an answer that is faster than the loading keeps
  // the animation from opening after it.
  InterfaceMgr::g_mdLoader->loadFor(looking_, UIDefines::UIID_SHAKE_ANIMATION, [] {
    if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_SHAKE_ANIMATION))
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_SHAKE_ANIMATION);
  });
}

void ShakeMgr::onShaken(const std::vector<std::uint32_t>& found) {
  fireTaskEvent(TaskFinishEvent::ROLL_CHAT, 0, 1);
  looking_.end();
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_SHAKE_ANIMATION);
  found_ = found;
  // Set before the profiles are asked for, so that one arriving during the request already counts.
  // The call of showResult below serves the case in which all are known, when no profile need
  // arrive.
  awaited_ = true;
  profiles().reqUsrInfo(found);
  showResult();
}

/// As soon as it is known who they are.
void ShakeMgr::showResult() {
  const auto isKnown = [](std::uint32_t uin) { return profiles().getUsrInfo(uin) != nullptr; };
  // Runs after each profile, whomever it is of; awaited_ lets a result through once. For an empty
  // list all_of is true, so a shake that found nobody is shown at once.
  if (!awaited_ || !std::ranges::all_of(found_, isKnown)) return;
  awaited_ = false;
  result_ = found_;
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_SHAKE_RESULT, [] {
    if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_SHAKE_RESULT))
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_SHAKE_RESULT);
    fire(EventDef::UI_SHAKE_RESULT_UPDATE);
  });
}

// --- what others send ---

void ShakeMgr::onProfile(const ShakeUsrInfo& info) {
  std::deque<Item> released;
  // Emptying unknown_ first lets the items of other senders go back into it, in their old order,
  // while the loop walks the former content. The released ones are taken afterwards, also in the
  // order of their arrival.
  for (Item& item : std::exchange(unknown_, {})) (item.uin == info.uin ? released : unknown_).push_back(item);
  for (Item& item : released) take(std::move(item), info);
  showResult();
}

void ShakeMgr::receive(Item item) {
  if (const ShakeUsrInfo* from = profiles().getUsrInfo(item.uin)) return take(std::move(item), *from);
  const std::uint32_t uin = item.uin;
  // Stored before the profile is asked for, so that onProfile finds it even if the answer comes
  // during the call. The number is copied above because the item is moved from here.
  unknown_.push_back(std::move(item));
  profiles().reqUsrInfo({uin});
}

void ShakeMgr::take(Item item, const ShakeUsrInfo& from) {
  if (item.type == Item::Chat) {
    item.line.name = from.name;
    item.line.time = TimeUtil::getNowTime();
    // The history gets the line either way, whether it then goes to an open tab or waits in the
    // queue.
    rt::the<ChatMsgMgr>().addMsg(from, item.line);
    const auto chat = UIShakeChat::shown();
    if (chat && chat->findUser(item.uin))
      return fire(EventDef::ON_GET_SHAKE_CHAT, ShakeChat{item.uin, std::move(item.line)});
  }
  keep(std::move(item));
}

void ShakeMgr::keep(Item item) {
  queue_.push_back(std::move(item));
  // The 1001st item pushes out the oldest. If that is a chat line, take has already put it into
  // the history.
  if (queue_.size() > kMostWaiting) queue_.pop_front();
  changed();
}

void ShakeMgr::changed() {
  rt::the<PartyCounts>().set("group_chat", msgNum());
  waiting.send();
}

void ShakeMgr::dealMessage() {
  if (queue_.empty()) return UIChatHistory::open();
  const auto chat = UIShakeChat::shown();
  // A chat line is passed over only when the chat is open, full and has no tab for its sender.
  // Then a younger invitation or request behind it is dealt with first.
  const auto oldest = std::ranges::find_if(queue_, [&](const Item& item) {
    return item.type != Item::Chat || !chat || !chat->isFull() || chat->findUser(item.uin);
  });
  if (oldest == queue_.end()) return GameUtil::showUIOK("当前聊天窗口已经到上限");
  // The line stays in the queue here; dropLines removes all lines of a sender together.
  if (oldest->type == Item::Chat) return UIShakeChat::openTalk(oldest->uin);
  // Copied, because erasing ends the life of what oldest points to.
  const Item item = *oldest;
  queue_.erase(oldest);
  changed();
  // Requests and invitations enter the queue only through take, when the profile was there. This
  // relies on its still being kept.
  const ShakeUsrInfo& from = *profiles().getUsrInfo(item.uin);
  item.type == Item::Party ? invitations_.ask(from, item.room) : askForFriendship(from);
}

void ShakeMgr::askForFriendship(const ShakeUsrInfo& from) {
  // The number is captured by value, since the buttons are pressed after this call has returned
  // and must not refer to the profile.
  const auto answer = [uin = from.uin](bool yes) { return [=] { server().sendAcceptFriend(uin, yes); }; };
  GameUtil::showUIYesNo(friendshipAsked_[from.uin],
                        FriendTexts::nameOf(from.uin, from.name) + "请求加您为好友", answer(true),
                        answer(false));
}

void ShakeMgr::dropLines(std::uint32_t uin) {
  drop([uin](const Item& item) { return item.type == Item::Chat && item.uin == uin; });
}

template <class Fits>
void ShakeMgr::drop(Fits fits) {
  // Listeners and the button's count are told only when something was really removed.
  if (std::erase_if(queue_, fits) > 0) changed();
}

}  // namespace velora
