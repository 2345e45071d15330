/*
 * Follows the pumpkin-spy game from the server's begin event, or from the room just entered, to
 * its end event. game_ holds the last record that the server gave, and guests_ the actors that
 * were dressed for it. A begin puts looks on the actors and opens the countdown, each change in
 * the number of actors brings the looks up to date, and a tap is judged here against the look that
 * occurs once. clear() undoes all that was put on the map, so it has to run before a new record
 * takes over.
 */
#include "features/masquerade/PumpkinSpy.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/PartyRules.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/chat.schema.h"
#include "features/party/events.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<PumpkinSpy> joins(g_pumpkinSpy);

/// While sweets are in season the game gives them, else credit.
bool givesCandy() {
  return TimeUtil::isTimeInDuration("2012-10-23 12:00:00", "2012-11-07 23:59:59");
}

}  // namespace

PumpkinSpy::PumpkinSpy() {
  const auto seen = [this](auto event, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::broadcastEvent, event, std::move(call));
  };
  seen(&rtppkg::CSBroadcastEventUnion::pumpkinSpyBeginEvent, [this](const auto& event) {
    onPumpkinBegin(event.pumpkinSpy);
    // Every client in the party hears the event, so only the host's speaks; otherwise the same
    // line would come once for each guest.
    if (!g_partyManager->isPartyOwner()) return;
    // For all to hear, whoever is chosen in the talk.
    PartyTcp::send(&CSTcpPkgBody::chat, &rtppkg::CSChatUnion::publicChatReq,
                   {.content = "大家，南瓜怪间谍闯进我们派对了，快抓住它！是那个长得和其他南瓜不一样的！"});
  });
  seen(&rtppkg::CSBroadcastEventUnion::pumpkinSpyEndEvent,
       [this](const auto& event) { onPumpkinEnd(event); });
  PartyTcp::on(scope_, &CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::pumpkinSpyEndEvent,
               onReward);
  rt::the<PartyVisit>().entered.listen(scope_, [this](const rtppkg::CSRoomData& room) {
    onPumpkinBegin(room.pumpkinSpy);
    // Has to follow onPumpkinBegin(), which sets the flag to false.
    hasCaught_ = isThemeGaming();  // who comes in the middle only watches
  });
  rt::the<PartyVisit>().left.listen(scope_, [this] {
    // Emptied before clear(), which would otherwise try to remove or undress actors of a room that
    // is being left.
    guests_.clear();  // the room takes them along
    clear();
    game_ = {};
  });
  listen(scope_, EventDef::UI_UPDATE_PARTY_ACTOR_NUM, [this] { updateThemeGameView(); });
}

std::int64_t PumpkinSpy::sinceBegin() const {
  return TimeUtil::getServerSeconds() - game_.beginTime;
}

std::string PumpkinSpy::state() const {
  if (isThemeGaming()) return "进行中";
  const std::int64_t since = sinceBegin();
  // A negative time means that the begin lies ahead of the server's clock. It is sorted out here,
  // before the cast below: with 50 s gone, 130 are shown as the time to wait.
  if (since < 0 || since > kPause) return "开始游戏";
  return TimeUtil::UintToTime(static_cast<std::uint32_t>(kPause - since), false);
}

void PumpkinSpy::sendThemeGameStart() {
  PartyTcp::send(&CSTcpPkgBody::themeParty, &rtppkg::CSThemePartyUnion::pumpkinGameBeginReq, {.value = 1});
}

// --- the game ---

void PumpkinSpy::onPumpkinBegin(const rtppkg::CSPumpkinSpyGame& game) {
  // First of all, since it also ends time_, on which the countdown's skin is loaded further down.
  clear();
  game_ = game;
  hasCaught_ = false;
  // A room without a running game still leaves its beginTime in game_, from which state() counts
  // the pause.
  if (!isThemeGaming()) return;
  updateThemeGameView();
  InterfaceMgr::g_mdLoader->load(time_, "res/ui/ui_vampireinfo", [](const auto&) {  // there are its digits
    if (!InterfaceMgr::g_ui->getUI(UIDefines::UIID_HALLOWEEN_GAME_TIME))
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_HALLOWEEN_GAME_TIME);
  });
}

void PumpkinSpy::updateThemeGameView() {
  for (const auto& guest : game_.guestList.guests) {
    // Makes an empty entry for a guest who has not been seen here. Without an actor there is
    // nothing to copy, so such an entry waits until the guest appears.
    Guest& known = guests_[guest.uin];
    if (const Ref<Actor> here = g_partyManager->findActor(guest.uin)) {
      if (known.actor == here) continue;
      if (known.isGone) InterfaceMgr::g_map->removeActorReal(known.actor);
      known = {here};
    } else if (known.actor && !known.isGone) {
      known = {InterfaceMgr::g_map->addActor(known.actor->getResID(), known.actor->getPos(), 0, guest.uin)
                   .as<Actor>(),
               true};
      known.actor->gotoState(ActorStateID::STATE_NONE);
    } else {
      continue;
    }
    // Reached only with an actor that is new to the entry; one that already wears its look was
    // passed over above.
    known.actor->changePicView(static_cast<int>(guest.type));
  }
}

void PumpkinSpy::clear() {
  for (const auto& [uin, guest] : std::exchange(guests_, {})) {
    if (guest.isGone) {
      InterfaceMgr::g_map->removeActorReal(guest.actor);
    } else if (guest.actor) {
      guest.actor->clearPicView();
    }
  }
  time_.end();
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_HALLOWEEN_GAME_TIME);
}

const rtppkg::CSPumpkinGuest* PumpkinSpy::guest(std::uint32_t uin) const {
  const auto& guests = game_.guestList.guests;
  const auto found = std::ranges::find(guests, uin, &rtppkg::CSPumpkinGuest::uin);
  return found == guests.end() ? nullptr : &*found;
}

std::optional<std::uint32_t> PumpkinSpy::spysLook() const {
  std::map<std::uint32_t, int> looks;
  for (const auto& guest : game_.guestList.guests) ++looks[guest.type];
  // Looks 3, 3, 3 and 5 are counted as 3 three times and 5 once, which gives 5. If several occur
  // once, the lowest is taken, as the map is sorted; if none does, no tap can be right.
  const auto alone = std::ranges::find(looks, 1, &std::pair<const std::uint32_t, int>::second);
  return alone == looks.end() ? std::nullopt : std::optional(alone->first);
}

void PumpkinSpy::themeGameClick(std::uint32_t uin) {
  const std::uint32_t own = InterfaceMgr::g_user->userid;
  const auto* tapped = guest(uin);
  if (!tapped || uin == own) return;
  if (g_partyManager->isPartyOwner()) return GameUtil::showUIOK("主人，还是将奖励留给客人吧");
  if (hasCaught_ || !guest(own)) return;
  if (tapped->type != spysLook()) return GameUtil::showUIOK("抓错人了！");
  // Set before the request goes out, so that further taps send nothing.
  hasCaught_ = true;
  PartyTcp::send(&CSTcpPkgBody::themeParty, &rtppkg::CSThemePartyUnion::pumpkinGameCatchReq, {.uin = 0});
  MsgBox::ShowMsgBox("成功抓住南瓜间谍！请等待剩余玩家发现。");
}

void PumpkinSpy::onPumpkinEnd(const rtppkg::CSGamePumpkinSpyEndEvent& end) {
  clear();
  // Only the begin is kept. Without guests isThemeGaming() turns false, while the pause goes on
  // counting from the same moment.
  game_ = {.beginTime = end.beginTimeOfGame};
  g_partyManager->setHotValue(end.hotDegree, end.totalHotDegree);
  std::string names;
  // Nicknames are free text and the box reads markup, so they are escaped.
  for (const std::string& name : end.nickName) names += "【" + rt::escapeMarkup(name) + "】";
  GameUtil::showUIOK(names.empty() ? "很遗憾，没有人抓到南瓜间谍"
                                   : "犀利的" + names + "抓到了南瓜间谍，获得了" +
                                         (givesCandy() ? "10颗糖果" : "50积分"));
}

void PumpkinSpy::onReward(const rtppkg::CSEventGamePumpkinSpyEndRsp& reward) {
  GameUser& user = *InterfaceMgr::g_user;
  if (reward.hintToDayCandy == 1) {
    GameUtil::showUIOK(givesCandy() ? "你今天获得糖果数已达上限\n休息一下吧"
                                    : "每日游戏最多获得派对积分300，超过后不再增加");
  }
  // The amounts are the server's; the season in givesCandy() only chooses the words.
  if (reward.addCandy > 0) {
    user.addToBag(PartyRules::kCandy, reward.addCandy);
    user.addCandy(reward.addCandy);
  }
  user.partyData.credit = clampedSum(user.partyData.credit, reward.addCredit);
  fire(EventDef::UI_UPDATE_PARTY_DATA);
}

}  // namespace velora
