/*
 * Carries the talk of a party room both ways. Chat packets from the party connection become
 * coloured markup for the chat events, and what the player types goes out as a public or a private
 * request. The choice between the two rests on partner_, where 0 means everybody, and on
 * partners_, the short list that both the player's choice and incoming private lines extend.
 * Entering a party resets both, and changes are announced by events that carry no data.
 */
#include "features/party/PartyTalk.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "core/Emoticons.h"
#include "core/EventCenter.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/events.schema.h"
#include "runtime/text/Markup.h"
#include "shell/SpokenColours.h"

namespace velora {

using rtppkg::CSChatUnion;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<PartyTalk> joins;

constexpr int kEmoticon = 18;

/// A name that can be tapped; "" for somebody who isn't in the room.
std::string speaker(std::uint32_t uin, const char* after = "") {
  // The name is escaped because it comes from a player and lands inside markup; after is inserted
  // as it is, so it must be valid markup itself.
  const auto who = g_partyManager->findActor(uin);
  if (!who) return "";
  return "<b><u><font color='#e86a10'><a href='event:" + std::to_string(uin) + "'>" +
         rt::escapeMarkup(who->getActorName()) + after + "</a></font></u></b>";
}

}  // namespace

PartyTalk::PartyTalk() {
  PartyTcp::on(scope_, &CSTcpPkgBody::broadcastEvent, &rtppkg::CSBroadcastEventUnion::publicChatEvent,
               [this](const auto& line) { onSaid(line); });
  PartyTcp::on(scope_, &CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp,
               [this](const auto& line) { onPrivateChat(line); });
  rt::the<PartyVisit>().entered.listen(scope_, [this](const auto&) {
    partners_.clear();
    partner_ = 0;
  });
}

std::string PartyTalk::coloured(std::uint32_t colour, const std::string& markup) {
  // The colour is written in decimal: 0xFF00CC becomes '16711884'. The body isn't escaped here, so
  // plain text from players has to be escaped by the caller.
  return "<font color='" + std::to_string(colour) + "'>" + markup + "</font>";
}

void PartyTalk::notice(const std::string& text) {
  fire(EventDef::UI_UPDATE_CHAT, coloured(0xFF00CC, "【系统】" + text));
}

// --- speaking ---

bool PartyTalk::sendChat(const std::string& content, std::uint32_t colour) {
  if (!isPrivate()) {
    // Nothing is shown here after sending. A private line of the player's own appears when it
    // comes back through onPrivateChat().
    PartyTcp::send(&CSTcpPkgBody::chat, &CSChatUnion::publicChatReq, {.content = content, .color = colour});
  } else if (g_partyManager->findActor(partner_)) {
    PartyTcp::send(&CSTcpPkgBody::chat, &CSChatUnion::privateChatReq,
                   {.content = content, .toUin = wire::UInt64(partner_), .color = colour});
  } else {
    fire(EventDef::UI_UPDATE_CHAT, "<b>" + coloured(0xFF0000, "【系统】：当前聊天对象不在派对里") + "</b>");
    return false;
  }
  return true;
}

// --- hearing ---

void PartyTalk::onSaid(const rtppkg::CSChatPublicEvent& line) {
  const std::uint32_t uin = line.uin.low();
  fire(EventDef::UI_UPDATE_CHAT, coloured(onDark(spokenColour(line.color)),
                                          speaker(uin, ":") + Emoticons::markup(line.content, kEmoticon)));
  if (const auto who = g_partyManager->findActor(uin)) who->addChatInfo(line.content);
}

void PartyTalk::onPrivateChat(const rtppkg::CSChatPrivateRsp& line) {
  const std::uint32_t from = line.fromUin.low();
  const bool isOwn = from == InterfaceMgr::g_user->userid;
  // Names the other side: the addressee for the player's own line, the sender otherwise.
  const std::string who = speaker(isOwn ? line.toUin.low() : from);
  const std::string said = who.empty() ? "" : isOwn ? "你对" + who + "说:" : who + "对你说: ";
  fire(EventDef::UI_UPDATE_CHAT_PRIVATE,
       coloured(onDark(spokenColour(line.color)), said + Emoticons::markup(line.content, kEmoticon)));
  addPrivateChatNoSet(from);
}

// --- partners ---

std::vector<PrivateChat> PartyTalk::getPrivateChatList() const {
  std::vector<PrivateChat> all = partners_;
  all.push_back({0, "所有人"});
  return all;
}

PrivateChat PartyTalk::partner() const {
  const auto all = getPrivateChatList();
  // The search can't miss: 0 matches the entry appended for everybody, and any other partner_ is
  // in partners_. Each change to either must keep this, as the result is dereferenced unchecked.
  return *std::ranges::find(all, partner_, &PrivateChat::m_uid);
}

void PartyTalk::choose(std::uint32_t uin) {
  partner_ = uin;
  fire(EventDef::UI_SET_CHAT_DEST);
}

void PartyTalk::setPrivateChat(int index) {
  const auto all = getPrivateChatList();
  // The index counts in getPrivateChatList(). With two partners, 0 and 1 are people, 2 is
  // everybody, and -1 or 3 is ignored.
  if (index >= 0 && index < static_cast<int>(all.size())) choose(all[index].m_uid);
}

bool PartyTalk::addPrivateChat(std::uint32_t uin) {
  if (uin == InterfaceMgr::g_user->userid) return false;
  if (std::ranges::find(partners_, uin, &PrivateChat::m_uid) == partners_.end()) {
    const auto who = g_partyManager->findActor(uin);
    if (!who) return false;
    partners_.insert(partners_.begin(), {uin, who->getActorName()});
    if (partners_.size() > kPartners) partners_.pop_back();
    partner_ = uin;  // the one before may have gone from the list
    fire(EventDef::UI_UPDATE_CHAT_DEST);
  }
  choose(uin);
  return true;
}

void PartyTalk::addPrivateChatNoSet(std::uint32_t uin) {
  const auto who = g_partyManager->findActor(uin);
  const bool isKnown = std::ranges::find(partners_, uin, &PrivateChat::m_uid) != partners_.end();
  if (uin == InterfaceMgr::g_user->userid || isKnown || !who) return;
  const PrivateChat added{uin, who->getActorName()};
  // The chosen partner must survive an incoming line. In a full list the newcomer therefore
  // overwrites the first entry that isn't chosen, at place 0 or 1; with five different partners
  // there is one.
  if (partners_.size() < kPartners) {
    partners_.insert(partners_.begin(), added);
  } else {
    *std::ranges::find_if(partners_, [this](const auto& each) { return each.m_uid != partner_; }) = added;
  }
  fire(EventDef::UI_UPDATE_CHAT_DEST);
}

}  // namespace velora
