#include "features/chat/ChatMsgMgr.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

constexpr const char* kPartners = "chatList";

std::string fileOf(std::uint32_t uin) {
  return "chat_" + std::to_string(uin);
}

}  // namespace

ChatMsgMgr::ChatMsgMgr()
    : store_(rt::Runtime::current().files(), "chat/" + std::to_string(InterfaceMgr::g_user->userid)) {
  const rt::Value partners = store_.load(kPartners).value;
  for (const rt::Value& each : partners.list()) {
    playerList_.push_back(static_cast<std::uint32_t>(each.integer()));
  }
}

void ChatMsgMgr::addMsg(const ShakeUsrInfo& partner, ChatLine line) {
  ChatHistory history = getChatHistory(partner.uin).value_or(ChatHistory{});
  history.usrInfo = partner;
  history.addMsg(std::move(line));
  store_.save(scope_, fileOf(partner.uin), history.kept());

  if (!playerList_.empty() && playerList_.front() == partner.uin) return;
  std::erase(playerList_, partner.uin);
  playerList_.insert(playerList_.begin(), partner.uin);
  if (playerList_.size() > MAX_PLAYER_NUM) {
    store_.remove(fileOf(playerList_.back()));
    playerList_.pop_back();
  }
  store_.save(scope_, kPartners, rt::List(playerList_.begin(), playerList_.end()));
}

std::optional<ChatHistory> ChatMsgMgr::getChatHistory(std::uint32_t uin) {
  const rt::Stored kept = store_.load(fileOf(uin));
  if (!kept) return {};
  return ChatHistory::from(kept.value);
}

}  // namespace velora
