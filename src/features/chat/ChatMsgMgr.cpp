/*
 * Keeps the talks in memory over a file for each partner and a file with the partners' order.
 * getChatHistory() loads a talk when it is first asked for, addMsg() changes it and notes it in
 * unwritten_, and write() saves what is noted there.
 */
#include "features/chat/ChatMsgMgr.h"

#include <algorithm>
#include <charconv>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

constexpr const char* kPartners = "chatList";
constexpr std::string_view kTalk = "chat_";

std::string fileOf(std::uint32_t uin) {
  return std::string(kTalk) + std::to_string(uin);
}
std::string folder() {
  return "chat/" + std::to_string(InterfaceMgr::g_user->userid);
}

}  // namespace

ChatMsgMgr::ChatMsgMgr() : store_(rt::Runtime::current().files(), folder()) {
  const rt::Value partners = store_.load(kPartners).value;
  for (const rt::Value& each : partners.list()) {
    playerList_.push_back(static_cast<std::uint32_t>(each.integer()));
  }
  // A list that is damaged, or older than a talk, doesn't hide it.
  for (const std::string& name : rt::Runtime::current().files().list(rt::Place::Player, folder())) {
    std::uint32_t uin = 0;
    if (name.starts_with(kTalk)) std::from_chars(name.data() + kTalk.size(), name.data() + name.size(), uin);
    // Building the name again rejects near misses: "chat_12x" and "chat_012" both parse as 12, but
    // neither equals "chat_12".
    const bool isTalk = uin != 0 && name == fileOf(uin);
    if (isTalk && std::ranges::find(playerList_, uin) == playerList_.end()) playerList_.push_back(uin);
  }
}

void ChatMsgMgr::addMsg(const ShakeUsrInfo& partner, ChatLine line) {
  // Loads the earlier lines first; otherwise the next write() would replace the file with the new
  // line alone.
  getChatHistory(partner.uin);
  auto& talk = talks_[partner.uin];
  if (!talk) talk.emplace();
  talk->usrInfo = partner;
  talk->addMsg(std::move(line));
  unwritten_.insert(partner.uin);
  if (!writing_) writing_ = rt::Runtime::current().timers().after(scope_, kPause, [this] { write(); });

  if (!playerList_.empty() && playerList_.front() == partner.uin) return;
  std::erase(playerList_, partner.uin);
  playerList_.insert(playerList_.begin(), partner.uin);
  if (playerList_.size() <= MAX_PLAYER_NUM) return;
  const std::uint32_t forgotten = playerList_.back();
  playerList_.pop_back();
  talks_.erase(forgotten);
  // write() dereferences the talk of every uin in this set, so a forgotten one must leave it
  // together with talks_.
  unwritten_.erase(forgotten);
  store_.remove(fileOf(forgotten));
}

void ChatMsgMgr::write() {
  if (unwritten_.empty()) return;
  for (const std::uint32_t uin : std::exchange(unwritten_, {})) {
    store_.save(scope_, fileOf(uin), talks_[uin]->kept());
  }
  store_.save(scope_, kPartners, rt::List(playerList_.begin(), playerList_.end()));
}

const ChatHistory* ChatMsgMgr::getChatHistory(std::uint32_t uin) {
  // An empty entry stays for a partner without a readable file, so the file isn't loaded again at
  // each call.
  const auto [talk, isNew] = talks_.try_emplace(uin);
  if (isNew) {
    if (const rt::Stored kept = store_.load(fileOf(uin))) talk->second = ChatHistory::from(kept.value);
  }
  return talk->second ? &*talk->second : nullptr;
}

}  // namespace velora
