#include "features/vampires/SpyVampireMgr.h"

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/poll.schema.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisitedClub.h"
#include "features/vampires/UIFriendSpyBtn.h"
#include "features/vampires/UISpyMsg.h"
#include "features/vampires/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

using Cmd = cspkg::CSSpyVampireCmd;

namespace {

const JoinsGame<SpyVampireMgr> joins;
const Hears news(&cspkg::CSOnTimerRsp::spyVampireStatus, &SpyVampireMgr::onGetMySpyVampireInfo, Phase::News);

// What the server's codes mean, by their numbers; the last one stands for all others.
constexpr const char* kNotSent[] = {
    "好友家已经有太多间谍吸血鬼了，试试其他家吧",
    "id不对",
    "当前对方家中已经有一个吸血鬼",
    "对方家里没酒，不能放置间谍吸血鬼",
    "吸血鬼等级不够，无法放置",
    "",
    "",
    "换一家试试吧，我家的间谍吸血鬼都太高级了，要被吸干啦",
    "",
};
constexpr const char* kNotRecalled[] = {"该间谍吸血鬼已经被举报了", "回收失败，请刷新", "没到时间",
                                        "没有找到这个间谍吸血鬼", ""};
constexpr const char* kNotConfiscated[] = {"该间谍吸血鬼已经被举报了", "没收失败，请刷新", "没到时间",
                                           "没有找到这个间谍吸血鬼", ""};
constexpr const char* kNotReported[] = {"该中立吸血鬼已经被举报了", "举报失败，请刷新", "没到时间",
                                        "没有找到这个间谍吸血鬼", "已经达到每天举报的上限"};

template <std::size_t n>
void tell(const char* const (&texts)[n], std::uint32_t code) {
  const std::string text = texts[std::min<std::size_t>(code, n - 1)];
  if (!text.empty()) GameUtil::showUIOK(text);
}

/// The codes of all refusals that say that the spy is no longer there.
bool isGone(std::uint32_t code) {
  return code == cspkg::CS_SPY_VAMPIRE_RECYCLE_ERROR_BEEN_REPORTED ||
         code == cspkg::CS_SPY_VAMPIRE_RECYCLE_ERROR_NOT_SET;
}

}  // namespace

SpyVampireMgr::SpyVampireMgr() {
  rt::the<VisitedClub>().entered.listen(scope_, [this](const Club& club) { enterFriendHome(club); });
  rt::the<VisitedClub>().updated.listen(scope_, [this](const Club& club) { updateFriendHome(club); });
  rt::the<VisitedClub>().left.listen(scope_, [this] { enterMyHome(); });
  // The own club runs again, also after it was furnished or fought in.
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { dropMarker(); });
}

// --- how things stand ---

void SpyVampireMgr::onGetMySpyVampireInfo(const cspkg::CSSpyVampireStatus& status) {
  myVampireInfo_ = status.myVampires;
  fire(EventDef::UI_UPDATE_SPY_TOOL);
  if (!status.loseMoneyInfo.info.empty()) losses_ = status.loseMoneyInfo.info;
  dropMarker();
  tellCaught(status.spyVampireKilledInfo);
}

void SpyVampireMgr::tellCaught(const cspkg::CSSpyVampireKilledInfo& caught) {
  std::string names;
  for (const auto& each : caught.killInfo) {
    if (each.setteeUin.low() == 0) continue;
    if (each.setteeUin.low() == g_visits->clubUinKX()) forget(InterfaceMgr::g_user->userid);
    const auto known = g_friendList->getBuddyInfo(each.setteeUin.low());
    names += (names.empty() ? "" : ",") + (known ? known->name() : each.setteeName);
  }
  if (!caught.killInfo.empty()) {
    GameUtil::showUIOK("您派过去的吸血鬼被" + rt::escapeMarkup(names) + "发现了.");
  }
}

bool SpyVampireMgr::havePlacedVampire(std::uint32_t friendUin) const {
  return std::ranges::any_of(myVampireInfo_, [friendUin](const Own& spy) {
    return spy.setStartTime > 0 && spy.setUin.low() == friendUin;
  });
}

const SpyVampireMgr::Others* SpyVampireMgr::getFriendVampireInfo(std::uint32_t setter) const {
  const auto found =
      std::ranges::find_if(spies_, [setter](const Others& spy) { return spy.setterUin.low() == setter; });
  return found == spies_.end() ? nullptr : &*found;
}

// --- coming and going ---

void SpyVampireMgr::enterFriendHome(const Club& club) {
  removeSpy();
  spies_ = club.spyVampireStatus.othersVampires;
  UIFriendSpyBtn::showFor(club.uin);
}

void SpyVampireMgr::updateFriendHome(const Club& club) {
  spies_ = club.spyVampireStatus.othersVampires;
  const std::uint32_t self = InterfaceMgr::g_user->userid;
  // After an answer was lost, this tells what has become of the request. It may have been asked for before.
  if (lost_ > 0) {
    --lost_;
    const Others* own = getFriendVampireInfo(self);
    if (!own) removeSpy();
    if (own && !spy_.get()) addSpy(own->spyVampireId, self);
  }
  if (bubble_) bubble_->updateInfo();
}

void SpyVampireMgr::enterMyHome() {
  removeSpy();
  spies_.clear();
  lost_ = 0;
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_FRIEND_SPY_BTN);
}

// --- losses ---

void SpyVampireMgr::dropMarker() {
  if (hasMarker_ || losses_.empty() || !GameMap::isOwnClub()) return;
  hasMarker_ = true;
  const auto coordinate = [] { return Random::getIntRandom(0, 5); };
  const int x = coordinate(), y = coordinate();
  rt::the<Drops>().add({x, y}, {.picture = rt::Clip::create("pic_huaixixuegui"),
                                .collected = [this] { hasMarker_ = false; },
                                .flight = UIManager::FLYTYPE_TIP,
                                .tapped = [this] { showSpyMessage(); }});
}

void SpyVampireMgr::showSpyMessage() {
  UISpyMsgBox::report(std::exchange(losses_, {}));
  ask(scope_, &cspkg::CSPkgBody::spyVampire, &Cmd::getLoseMoneyInfoReq, {}, [](const Reply*) {});
}

// --- requests ---

template <class Request>
void SpyVampireMgr::send(Request Cmd::*request, typename Request::Value value,
                         std::function<void(const Reply&, bool)> answered) {
  if (std::exchange(asked_, true)) return;
  if (bubble_) bubble_->getRes()->setVisible(false);
  ask(scope_, &cspkg::CSPkgBody::spyVampire, request, std::move(value),
      [this, answered = std::move(answered), club = g_visits->clubUinKX()](const Reply* reply,
                                                                           ServerReply::End end) {
        asked_ = false;
        if (bubble_) bubble_->getRes()->setVisible(true);
        if (reply) return answered(*reply, g_visits->clubUinKX() == club);
        if (!mayBeDone(end)) return;
        lost_ = 2;
        InterfaceMgr::g_client->askOwned(scope_);
      });
}

void SpyVampireMgr::sendCallVampire(std::uint32_t spyID) {
  if (!myVampireInfo_.empty() && std::ranges::all_of(myVampireInfo_, &Own::setStartTime)) {
    return GameUtil::showUIOK("你当前所有吸血鬼都已经在工作了，无法继续放置间谍吸血鬼");
  }
  if (const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(spyID)) {
    if (row->type < myVampireInfo_.size() && myVampireInfo_[row->type].setStartTime > 0) {
      return GameUtil::showUIOK("该吸血鬼已经在工作了，无法放置该间谍吸血鬼");
    }
    if (row->earnAbility == 0) return GameUtil::showUIOK("吸血鬼等级不够，无法放置");
  }
  if (spies_.size() >= cspkg::CS_SPY_VAMPIRE_MAX_BEEN_SET_COUNT) return tell(kNotSent, 0);
  send(&Cmd::setReq, {.spyVampireId = spyID, .uinToSpy = wire::UInt64(0, g_visits->clubUinKX())},
       [this](const Reply& reply, bool isHere) { onCallVampire(reply, isHere); });
}

void SpyVampireMgr::onCallVampire(const Reply& reply, bool isHere) {
  if (const auto* refused = wire::chosen(reply, &Cmd::setErrorRsp)) {
    if (refused->errorCode == cspkg::CS_SPY_VAMPIRE_SET_ERROR_NO_ENOUGH_HP) {
      return GameUtil::showAddSpUI("体力不足，无法放置, 使用体力恢复药水补充？");
    }
    return tell(kNotSent, refused->errorCode);
  }
  const auto* done = wire::chosen(reply, &Cmd::setRsp);
  if (!done) return;
  myVampireInfo_ = done->myVampires;
  if (isHere) {
    const Others& spy = done->othersVampiresOfVictim;
    spies_.push_back(spy);
    addSpy(spy.spyVampireId, spy.setterUin.low());
  }
  fire(EventDef::UI_UPDATE_SPY_TOOL);
  fireTaskEvent(TaskFinishEvent::SET_SPY);
}

void SpyVampireMgr::sendRecyleVampire(std::uint32_t spyID) {
  const FriendClub club = g_visits->friendClub();
  send(&Cmd::recycleReq, {.friendUin = club.uin, .spyVampireId = spyID},
       [this, club](const Reply& reply, bool isHere) { onRecyleVampire(reply, club, isHere); });
}

void SpyVampireMgr::onRecyleVampire(const Reply& reply, const FriendClub& club, bool isHere) {
  const auto* refused = wire::chosen(reply, &Cmd::recycleErrorRsp);
  const auto* done = wire::chosen(reply, &Cmd::recycleRsp);
  if (isHere && (done || (refused && isGone(refused->errorCode)))) forget(InterfaceMgr::g_user->userid);
  if (refused) return tell(kNotRecalled, refused->errorCode);
  if (!done) return;
  InterfaceMgr::g_user->setMoney(done->totalMoney);
  myVampireInfo_ = done->myVampires;
  UISpyMsg::tell(*done, club);
  fire(EventDef::UI_UPDATE_SPY_TOOL);
  fireTaskEvent(TaskFinishEvent::CATCH_SPY);
}

template <class Done, class Refused>
void SpyVampireMgr::onDrivenOut(const Done* done, const Refused* refused, const char* const (&why)[5],
                                bool isHere) {
  if (refused) {
    if (isHere && isGone(refused->errorCode)) forget(refused->setterUin.low());
    return tell(why, refused->errorCode);
  }
  if (!done) return;
  if (isHere) forget(done->setterUin.low());
  InterfaceMgr::g_user->setMoney(done->totalMoney);
  UISpyMsg::tell(*done);
}

void SpyVampireMgr::sendReportVampire(std::uint32_t setter) {
  const Others* spy = getFriendVampireInfo(setter);
  if (!spy) return;
  send(&Cmd::reportReq,
       {.spyVampireId = spy->spyVampireId,
        .victimUin = wire::UInt64(0, g_visits->clubUinKX()),
        .setterUin = spy->setterUin,
        .moneyStolen = spy->stolenMoney},
       [this](const Reply& reply, bool isHere) {
         onDrivenOut(wire::chosen(reply, &Cmd::reportRsp), wire::chosen(reply, &Cmd::reportErrorRsp),
                     kNotReported, isHere);
       });
}

void SpyVampireMgr::sendForfeitVampire(std::uint32_t setter) {
  const Others* spy = getFriendVampireInfo(setter);
  if (!spy) return;
  send(&Cmd::killReq, {.spyVampireId = spy->spyVampireId, .setterUin = spy->setterUin},
       [this](const Reply& reply, bool isHere) {
         onDrivenOut(wire::chosen(reply, &Cmd::killRsp), wire::chosen(reply, &Cmd::killErrorRsp),
                     kNotConfiscated, isHere);
       });
}

// --- who walks about ---

void SpyVampireMgr::addSpy(std::uint32_t vampire, std::uint32_t setter) {
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(vampire);
  if (!row || !InterfaceMgr::g_map->gameRunning()) return;
  removeSpy();
  const auto spy = InterfaceMgr::g_map->addActor(row->resId, kEntrance, 0).as<Actor>();
  spy->spyID = vampire;
  spy->spySetterID = setter;
  spy->regRollEvent();
  if (setter != 0) spy->gotoState(ActorStateID::STATE_WALK_AROUND);
  spy_ = spy;
  bubble_ = UISpyVampireInfo::over(*spy);
  spy->switchWrapperTopmost();
}

void SpyVampireMgr::removeSpy() {
  if (const auto bubble = std::exchange(bubble_, nullptr)) bubble->hideAlone();
  if (const auto spy = std::exchange(spy_, nullptr).get()) InterfaceMgr::g_map->removeActorReal(spy);
}

void SpyVampireMgr::forget(std::uint32_t setter) {
  const auto spy = spy_.get();
  if (spy && spy->spySetterID == setter) removeSpy();
  std::erase_if(spies_, [setter](const Others& each) { return each.setterUin.low() == setter; });
}

}  // namespace velora
