/*
 * Runs what guests do for each other in a party, from the request to the visible result. Broadcast
 * events lead to effects, head icons, notices and a new heat value, while replies meant for the
 * player change money, gold, stamina or the bag and let gains drop. Open dance questions are kept
 * by uin in asked_ and asks_, running dance lights in lights_, and the end of the queued
 * full-stage effects in fullUntil_. All of it is cleared when the player leaves the party.
 */
#include "features/party/PartyTreats.h"
#include "app/MemberRights.h"
#include "features/party/codes.schema.h"

#include <algorithm>

#include "actors/EmotionIcon.h"
#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "base/Day.h"
#include "core/Containers.h"
#include "features/party/IPartyTcp.h"
#include "features/party/PartyRing.h"
#include "features/party/PartySession.h"
#include "features/party/PartyTalk.h"
#include "features/party/UIPartyHot.h"
#include "runtime/text/Markup.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/TreatTip.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "tables/social.schema.h"

namespace velora {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSPlayerUnion;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<PartyTreats> joins;

constexpr int kDance = 1;  // its row of the party actions
// These index the rewards of a table row, so their order must match the order of the entries
// there.
enum Side { Acting, Treated };

PartyScene& scene() {
  return rt::the<PartySession>().scene();
}
bool isOwn(const wire::UInt64& uin) {
  return uin.low() == user().userid;
}

// The result is already escaped, so callers put it into markup directly and mustn't escape it
// again. It is empty for somebody who isn't in the scene, apart from the one fixed account below.
std::string nameOf(std::uint32_t uin) {
  const Ref<Actor> who = scene().find(uin);
  if (who) return rt::escapeMarkup(who->getActorName());
  return uin == GDef::TECHER_MIREL ? "Mirelle老师" : "";
}

// --- gains, which fall at the player's feet ---

void drop(const char* picture, UIManager::FlyType flight, std::int64_t amount, rt::Point fallsTo,
          std::function<void()> collected, std::optional<rt::Point> from = {}) {
  const Ref<Actor> self = scene().self();
  // Tested before the actor, so that a zero or negative amount neither falls nor reaches
  // collected(). The next line covers a player without an actor: there is no place to drop
  // anything, so the gain counts at once instead of being lost.
  if (amount <= 0) return;
  if (!self) return collected();
  rt::the<Drops>().add(self->getPos(), {.picture = rt::Clip::create(picture),
                                        .collected = std::move(collected),
                                        .flight = flight,
                                        .digits = "num_moneyadd",
                                        .amount = amount,
                                        .fallsTo = fallsTo,
                                        .thrownFrom = from});
}

void dropCharm(std::int64_t charm) {
  // The amount is captured by value because the callback may run long after this call, when the
  // drop is collected.
  drop("pic_meili", UIManager::FLYTYPE_PARTY_CHARM, charm, {30, -30},
       [charm] { user().addPartyCharm(static_cast<int>(charm)); });
}

/// What the table grants the one who acts, for each of those who were treated.
void dropActive(int kind, std::int64_t times) {
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(kind);
  if (!row) return;
  // With a row of 5 charm and 2 credit, treating 4 guests drops 20 charm and 8 credit. Without a
  // row nothing falls.
  dropCharm(row->rewards[Acting].charm * times);
  PartyTreats::dropCredit(row->rewards[Acting].credit * times);
}

/// The credit comes from the server, which has a limit for each day.
void dropPassive(int kind, std::uint32_t credit) {
  // Only the charm depends on the row. The credit was set by the server and falls even when the
  // row is absent.
  if (const auto* row = ResManager::row<cspkg::CSResInteractRewards>(kind))
    dropCharm(row->rewards[Treated].charm);
  PartyTreats::dropCredit(credit);
}

constexpr const char* kDances = "他已经开始跳舞了";

std::string unknown(std::uint32_t result) {
  return "无法开始跳舞,未知错误" + std::to_string(result);
}
/// Why nobody was asked.
std::string whyNotAsked(std::uint32_t result) {
  return result == rtppkg::INVITE_REASON_INVITEE_IS_DANCING ? kDances : unknown(result);
}
/// Why it came to no dance then.
std::string whyNoDance(std::uint32_t result) {
  // These are ACCEPT_REASON_ codes, a set apart from the INVITE_REASON_ codes above, so a result
  // must go to the function that belongs to its reply.
  switch (result) {
    case rtppkg::ACCEPT_REASON_INVITOR_IS_DANCING:
      return kDances;
    case rtppkg::ACCEPT_REASON_INVITEE_NO_POSITION:
      return "找不到合适的位置跳舞，请稍后重新尝试";
    case rtppkg::ACCEPT_REASON_REJECT_DANCE:
      return "对方拒绝和你一起跳舞";
    default:
      return unknown(result);
  }
}

}  // namespace

PartyTreats::PartyTreats() {
  const auto seen = [this](auto event, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::broadcastEvent, event, std::move(call));
  };
  seen(&CSBroadcastEventUnion::drinkEvent, [this](const auto& event) { onBoardDrink(event); });
  seen(&CSBroadcastEventUnion::danceEvent, [this](const auto& event) { onBoardDance(event); });
  // Whose partner has left stops before the lights are over.
  seen(&CSBroadcastEventUnion::moveEvent, [this](const auto& event) { darken(event.uin.low()); });
  seen(&CSBroadcastEventUnion::praiseEvent, [this](const auto& event) { setGreat(event); });
  seen(&CSBroadcastEventUnion::charmEvent, [](const auto& event) {
    const auto& players = scene().players();
    // The name is redrawn from the player's record, so an event about somebody who isn't in the
    // list is skipped.
    const auto who = std::ranges::find(players, event.uin, &rtppkg::CSPlayer::uin);
    if (who != players.end()) scene().showName(*who, static_cast<int>(event.charmLV));
  });
  PartyTcp::on(scope_, &CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::charmChangedEvent,
               [this](const auto& most) { onCharmActorChange(most); });

  PartyTcp::on(scope_, &CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::hotDegreeIsFullEvent,
               [](const auto& full) { onFullBar(full); });

  const auto told = [this](auto answer, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::player, answer, std::move(call));
  };
  told(&CSPlayerUnion::drinkactiveRsp, [](const auto& paid) {
    fireTaskEvent(TaskFinishEvent::INVITE_DRINK);
    // Money and gold arrive as new totals and replace the old ones. Adding them would count the
    // balance twice.
    user().setMoney(paid.money);
    user().setGold(paid.ZB);
    onDrinkActive(paid);
  });
  told(&CSPlayerUnion::drinkpassiveRsp, [](const auto& treat) { onDrinkPassive(treat); });
  told(&CSPlayerUnion::danceStopRsp, [this](const auto& answer) {
    // Only the value 0 means that the dance has stopped; with another one the lights stay on.
    if (answer.value == 0) darken(user().userid);
  });
  told(&CSPlayerUnion::buyWineSellerRsp, [](const auto& share) { user().setMoney(share.totalMoney); });
  told(&CSPlayerUnion::danceInviteeForwardRsp,
       [this](const auto& asked) { onDanceInvite(asked.fromUin.low()); });
  told(&CSPlayerUnion::danceActiveRsp, [this](const auto& dance) {
    // The question is settled, so its entry goes before the rewards are handled. One dance has one
    // partner, hence the factor 1 below.
    asked_.erase(dance.toUin.low());
    fireTaskEvent(TaskFinishEvent::INVITE_DANCE);
    user().setHP(static_cast<int>(dance.sp));
    dropActive(kDance, 1);
  });
  told(&CSPlayerUnion::dancePassiveRsp, [](const auto& dance) { dropPassive(kDance, dance.addCreidt); });
  told(&CSPlayerUnion::danceFailToInviteRsp, [this](const auto& answer) {
    asked_.erase(answer.uin.low());
    GameUtil::showUIOK(whyNotAsked(answer.result));
  });
  told(&CSPlayerUnion::danceFailToAcceptRsp, [this](const auto& answer) {
    asked_.erase(answer.uin.low());
    GameUtil::showUIOK(whyNoDance(answer.result));
  });
  PartyTcp::on(scope_, &CSTcpPkgBody::error, [this](const auto& error) {
    // The refusal is matched by command alone and not by partner, so every invitation that still
    // waits is dropped.
    if (error.mainCmd == rtppkg::CS_TCP_CMD_PLAYER &&
        error.subCmd == rtppkg::CS_PLAYER_DANCE_INVITOR_DANCE_REQ)
      asked_.clear();
  });
  seen(&CSBroadcastEventUnion::leaveEvent, [this](const auto& event) {
    asks_.erase(event.uin.low());
    // The count from erase() tells whether the player was waiting for this guest, so others leave
    // without a message. When the room itself is closed the entry still goes, but nothing is said.
    if (asked_.erase(event.uin.low()) > 0 && event.type != rtppkg::LEAVE_TYPE_ROOM_DESTROY)
      GameUtil::showUIOK("对方已经离开派对");
  });
  told(&CSPlayerUnion::flowerResultRsp, [](const auto& result) { onFlowersSent(result); });
  told(&CSPlayerUnion::flowerGetRsp, [](const auto& roses) { onFlowersGot(roses); });
  told(&CSPlayerUnion::flowerBrocastRsp, [this](const auto& roses) { onFlowers(roses); });

  rt::the<PartyVisit>().left.listen(scope_, [this] { clear(); });
}

void PartyTreats::clear() {
  asks_.clear();
  asked_.clear();
  lights_.clear();
  effects_.reset();
  // Without this, the first full-stage effect of the next party could wait for one that was
  // dropped with the last. The markers are emptied for a like reason: mark() skips an actor it
  // believes to be marked already.
  fullUntil_ = 0;
  charmMostMale_ = charmMostFemale_ = {};
}

// --- effects ---

std::shared_ptr<GeneralEffect> PartyTreats::playOver(Ref<rt::Container> layer, const std::string& effect,
                                                     int milliseconds, int delay) {
  // The length, the single run and the wait are set before loadRes() starts loading. effects_
  // holds the effect, so callers keep the returned pointer only if they want to stop it early.
  auto played = std::make_shared<GeneralEffect>(std::move(layer));
  played->setDelay(milliseconds);
  played->setPlayTimes(1);
  played->setPlayDelay(delay);
  effects_.hold(played);
  played->loadRes(effect + ".pack");
  return played;
}

void PartyTreats::play(const std::string& effect, const Ref<Actor>& who, int milliseconds) {
  if (who) playOver(Ref<rt::Container>(who->getWrapper()), effect, milliseconds);
}

/// One after the other.
void PartyTreats::playOverAll(const std::string& effect) {
  // Each effect starts where the previous one ends. At 100000 with fullUntil_ at 112000, the start
  // is 112000, the wait 12000 and the new end 132000. If fullUntil_ has passed, the start is now
  // and the wait is 0.
  const std::int64_t now = TimeUtil::clientTime(), start = std::max(now, fullUntil_);
  fullUntil_ = start + FULLSCREEN_DELAY;
  playOver(Ref<rt::Container>(&rt::Runtime::current().stage()), effect, FULLSCREEN_DELAY,
           static_cast<int>(start - now));
}

void PartyTreats::mark(Marker& marker, std::uint32_t uin) {
  const Ref<Actor> who = scene().find(uin);
  // A uin without an actor in the scene leaves the marker where it is, and a repeated report of
  // the same actor doesn't restart the effect.
  if (!who || marker.who == who) return;
  // The old effect was started for kForever, so it has to be stopped by hand before the marker
  // moves on.
  if (marker.effect) marker.effect->stop();
  constexpr int kForever = kDay * 1000;
  marker = {who, playOver(Ref<rt::Container>(who->getWrapper()), "res/effect/eff_030005", kForever)};
}

void PartyTreats::onCharmActorChange(const rtppkg::CSEventCharmChangedRsp& most) {
  mark(charmMostMale_, most.ulUinMale.low());
  mark(charmMostFemale_, most.ulUinFemale.low());
}

void PartyTreats::onFullBar(const rtppkg::CSEventHotDegreeIsFullRsp& full) {
  const auto panel = InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_HOT).as<UIPartyHot>();
  // An open panel is handed the credit and starts its run-down; without a panel the credit is
  // added directly. The new heat is set only after that.
  panel ? panel->startHotDegreeDown(full.addCredit) : addCredit(full.addCredit);
  g_partyManager->setHotValue(full.curHotDegree, full.totalHotDegree);
}

// --- drinks ---

void PartyTreats::dropCredit(std::int64_t credit, std::optional<rt::Point> from) {
  drop(
      "pic_jifenka", UIManager::FLYTYPE_PARTY_SCORE, credit, {-30, -30}, [credit] { addCredit(credit); },
      from);
}

void PartyTreats::addCredit(std::int64_t credit) {
  // A gain only: zero and negative amounts change nothing and raise no event.
  if (credit <= 0) return;
  user().partyData.credit = clampedSum(user().partyData.credit, credit);
  fire(EventDef::UI_UPDATE_PARTY_DATA);
}

void PartyTreats::onDrinkActive(const rtppkg::CSPlayerDrinkActiveRsp& paid) {
  // A drink for the whole room is one reply, and its rewards are multiplied by the number of
  // guests treated.
  dropActive(static_cast<int>(paid.type), paid.memberCount);
}

void PartyTreats::onDrinkPassive(const rtppkg::CSPlayerDrinkPassiveRsp& treat) {
  dropPassive(static_cast<int>(treat.type), treat.addCreidt);
}

void PartyTreats::sendWineInvite(std::uint32_t uin, int type) {
  PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::drinkReq,
                 {.uin = wire::UInt64(uin), .type = static_cast<std::uint32_t>(type)});
}

void PartyTreats::sendWineInviteAll(int type) {
  PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::drinkAllReq,
                 {.type = static_cast<std::uint32_t>(type)});
}

void PartyTreats::onBoardDrink(const rtppkg::CSPlayerDrinkEvent& treat) {
  g_partyManager->setHotValue(treat.hotDegree, treat.totalHotDegree);
  constexpr int kWines = 16;
  const int poured = wineOfTreat(static_cast<int>(treat.type));
  // A kind without a wine of its own gives 0, and then one is drawn at random here. The event
  // doesn't name it, so another player may see a different wine.
  const int wine = poured != 0 ? poured : Random::getIntRandom(1, kWines);
  const auto* row = ResManager::row<cspkg::CSResWine>(wine, 1);
  const std::string drink = row ? row->name : "酒";
  // A guest of 0 means that the drink is for the whole room.
  const std::uint32_t host = treat.uin.low(), guest = treat.invitedUin.low();
  for (const std::uint32_t uin : {host, guest}) {
    const Ref<Actor> who = uin ? scene().find(uin) : nullptr;
    if (!who) continue;
    who->addHeadIcon(make<EmotionIcon>(Actor::BuyWine{wine, 1}, EmotionIcon::Ordered));
    // Skipped for a round to all, because the loop over the players below would otherwise play the
    // effect on the host a second time.
    if (guest != 0) play("res/effect/eff_030003", who, DRINK_TIMER);
  }
  if (guest == 0) {
    for (const auto& player : scene().players())
      play("res/effect/eff_030003", scene().find(player.uin.low()), DRINK_TIMER);
    const std::string name = nameOf(host);
    if (!name.empty()) PartyTalk::notice(" " + name + "请所有人喝了一杯" + drink);
    return;
  }
  if (!scene().find(guest)) return;
  PartyTalk::notice(isOwn(treat.uin) ? " 你请 " + nameOf(guest) + " 喝了一杯" + drink
                    : isOwn(treat.invitedUin)
                        ? " " + nameOf(host) + " 请你喝了一杯" + drink
                        : " " + nameOf(host) + " 请 " + nameOf(guest) + " 喝了一杯" + drink);
}

// --- dances ---

void PartyTreats::sendDanceInvite(std::uint32_t uin) {
  // The entry is made before the request goes out, so the replies that erase it by uin find it
  // there.
  GameUtil::showUIOK(asked_[uin], "您邀请" + nameOf(uin) + "一起跳支舞\n等待对方回复", [] {});
  PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::danceInvitorReq, {.toUin = wire::UInt64(uin)});
}

void PartyTreats::onDanceInvite(std::uint32_t from) {
  // An invitation from somebody who isn't in the scene is dropped without an answer.
  if (!scene().find(from)) return;
  // Both buttons share this. It holds its own copy of the uin, since it runs when the player
  // presses one, after this method has returned.
  const auto answer = [from](int result, const std::vector<RoomTile>& places) {
    rtppkg::CSPlayerDanceInviteeConfirmReq confirm{.fromUin = wire::UInt64(from),
                                                   .result = static_cast<std::uint32_t>(result)};
    const auto place = [](RoomTile tile) {
      return rtppkg::CSLocation{.xpos = static_cast<std::uint32_t>(tile.x),
                                .ypos = static_cast<std::uint32_t>(tile.y)};
    };
    // The first tile is for the player, the second for the inviter. A refusal passes no tiles, and
    // the locations then keep their defaults.
    if (places.size() >= 2) {
      confirm.toDanceStatus.curLocation = place(places[0]);
      confirm.fromDanceStatus.curLocation = place(places[1]);
    }
    PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeConfirmReq, confirm);
  };
  const std::string name = nameOf(from);
  GameUtil::showUIYesNo(
      asks_[from], name + "邀请你一起跳舞，愿意和他一起跳舞吗？",
      [answer] {
        // Tiles are looked for when the player agrees, not when the question arrives, as the room
        // may have filled up in between. If none are found the server still gets an answer,
        // RESULT_NO_POS.
        const auto places = scene().findTwoPersonDanceTile();
        if (places.empty()) GameUtil::showUIOK("没有足够的合适的位置跳舞，请稍后再尝试");
        answer(places.empty() ? rtppkg::RESULT_NO_POS : rtppkg::RESULT_ACCEPT, places);
      },
      [answer, name] {
        PartyTalk::notice("你拒绝 " + name + " 的跳舞请求");
        answer(rtppkg::RESULT_REJECT, {});
      });
}

void PartyTreats::darken(std::uint32_t dancer) {
  // Taking the entry out and stopping the effect go together, and a guest without lights yields an
  // empty node. That allows the call for every move in the room, dancing or not.
  if (const auto lights = lights_.extract(dancer)) lights.mapped()->stop();
}

void PartyTreats::onBoardDance(const rtppkg::CSPlayerDanceEvent& dance) {
  g_partyManager->setHotValue(dance.hotDegree, dance.totalHotDegree);
  const Ref<Actor> from = scene().find(dance.fromUin.low()), to = scene().find(dance.toUin.low());
  for (const auto& who : {from, to}) {
    if (!who) continue;
    lights_[who->getUinKX()] =
        playOver(Ref<rt::Container>(who->getWrapper()), "res/effect/eff_030004", PartyScene::kDanceTime);
  }
  if (isOwn(dance.fromUin) || isOwn(dance.toUin)) {  // and does nothing else, whatever was asked
    asks_.clear();
    asked_.clear();
    rt::the<PartyRing>().hideRing();
  }
  // Whoever is present has been lit by now, but the sentence names both dancers and so needs both
  // in the scene.
  if (!from || !to) return;
  const std::string inviter = nameOf(dance.fromUin.low()), invited = nameOf(dance.toUin.low());
  PartyTalk::notice(isOwn(dance.fromUin) ? " 你请 " + invited + " 跳了一支舞"
                    : isOwn(dance.toUin) ? " " + inviter + " 请你跳了一支舞"
                                         : " " + inviter + " 请 " + invited + " 跳了一支舞");
}

// --- praise ---

void PartyTreats::sendGreat() {
  if (g_partyManager->isPartyOwner()) return GameUtil::showUIOK("不能给自己的派对赞一个");
  PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::praiseReq);
}

void PartyTreats::setGreat(const rtppkg::CSPlayerPraiseEvent& praise) {
  // The task counts only for the player's own praise, while the session takes over the value from
  // anybody's.
  if (praise.uin == user().userid) fireTaskEvent(TaskFinishEvent::PRAISE_PARTY);
  rt::the<PartySession>().setGreat(praise.praise);
  if (scene().find(praise.uin)) {
    PartyTalk::notice(" " + nameOf(praise.uin) + " 觉得" +
                      rt::escapeMarkup(g_partyManager->room().masterName) + " 的派对真不错,赞一个");
  }
}

// --- roses ---

Obstacle PartyTreats::mayGive(const RoseRules& bunch) {
  const auto* held = user().getBagItem(RoseRules::kRose);
  // A bag without roses counts as 0. If a bunch takes 9 from the bag and 4 are held, 5 are missing
  // and the text asks for those; gold is checked only once the roses suffice.
  const auto missing = std::int64_t{bunch.fromBag()} - (held ? held->number : 0);
  if (missing <= 0) return needsGold(bunch.gold);
  return {.text = "还需" + std::to_string(missing) + "朵玫瑰，点击客人星星有机会获得玫瑰"};
}

void PartyTreats::sendRose(std::uint32_t uin, const RoseRules& bunch) {
  // The parameter is auto because each size has a request member of its own. A type other than the
  // three sends nothing.
  const auto send = [uin](auto request) { PartyTcp::send(&CSTcpPkgBody::player, request, uin); };
  if (bunch.type == rtppkg::CS_FLOWER_SAMLLL) send(&CSPlayerUnion::smallFlowerReq);
  if (bunch.type == rtppkg::CS_FLOWER_MIDDLE) send(&CSPlayerUnion::middleFlowerReq);
  if (bunch.type == rtppkg::CS_FLOWER_BIG) send(&CSPlayerUnion::bigFlowerReq);
}

void PartyTreats::onFlowersSent(const rtppkg::CSPlayerFlowerResultRsp& result) {
  const auto bunch = std::ranges::find(kBunches, result.type, &RoseRules::type);
  // An unknown kind ends here, since the cases below need the gold and the roses of the bunch.
  if (bunch == kBunches.end()) return;
  switch (result.result) {
    case rtppkg::CS_FLOWER_DONE:
      break;
    case rtppkg::CS_FLOWER_ERROR_NO_ENOUGH:
      return GameUtil::showUIOK("您的玫瑰花不够，请点击客人星星有机会获得玫瑰");
    case rtppkg::CS_FLOWER_ERROR_USER_QUIT:
      return GameUtil::showUIOK("您要表白的人已经离开了房间");
    case rtppkg::CS_FLOWER_ERROR_NO_GOLD:
      return Obstacle{.text = "您的金币不足", .lacks = Obstacle::Gold, .price = bunch->gold}.tell();
    default:
      return;
  }
  MsgBox::ShowMsgBox(bunch->gold != 0 ? "豪华浪漫表白成功" : "表白成功");
  fire(EventDef::UI_SPEAKOUT_SUCESS);
  // A bunch is paid either in gold or in roses, so the gold branch returns before the bag is
  // touched. Unlike with drinks, the price is subtracted here instead of a new total being set.
  if (bunch->gold != 0) return user().addGold(-std::int64_t{bunch->gold});
  user().removeFromBag(RoseRules::kRose, bunch->roses);
  fire(EventDef::UI_UPDATE_BAG);
}

void PartyTreats::onFlowersGot(const rtppkg::CSPlayerFlowerGetRsp& roses) {
  const auto bunch = std::ranges::find(kBunches, roses.type, &RoseRules::type);
  if (bunch == kBunches.end()) return;
  const std::string given = rt::escapeMarkup(roses.name) + " 送你" + std::to_string(bunch->roses) +
                            (bunch->gold != 0 ? "朵金玫瑰" : "朵玫瑰") + "，希望你喜欢";
  const auto* piece = ResManager::row<cspkg::CSResDecoration>(static_cast<int>(bunch->furniture));
  // Without a table row there is no name to show, so the message ends with the roses and the
  // storage isn't changed.
  if (!piece) return GameUtil::showUIOK(given);
  GameUtil::showUIOK(given + "，获得" + piece->Name + "1件，已放入仓库中");
  user().addToStorage(bunch->furniture, 1, 0, true);
}

void PartyTreats::onFlowers(const rtppkg::CSPlayerFlowerBrocastRsp& roses) {
  const auto bunch = std::ranges::find(kBunches, roses.type, &RoseRules::type);
  // Small bunches aren't announced to the room. A middle one gives a notice and an effect on both
  // people, and a big one covers the stage as well.
  if (bunch == kBunches.end() || bunch->type == rtppkg::CS_FLOWER_SAMLLL) return;
  const bool isGolden = bunch->type == rtppkg::CS_FLOWER_BIG;
  PartyTalk::notice(rt::escapeMarkup(roses.fromName) + "送" + rt::escapeMarkup(roses.toName) + " " +
                    std::to_string(bunch->roses) + "朵玫瑰，祝福他们有缘终成眷属");
  // Giver and receiver are handled separately: play() ignores a missing actor, so one who has left
  // doesn't keep the other from being shown.
  for (const std::uint32_t uin : {roses.fromUin, roses.toUin})
    play(isGolden ? "res/effect/eff_030006" : "res/effect/eff_030007", scene().find(uin), kRoseTime);
  // Goes through the queue, so two big bunches arriving together cover the stage one after the
  // other, the second starting 20 seconds after the first.
  if (isGolden) playOverAll("res/effect/eff_010002");
}

}  // namespace velora
