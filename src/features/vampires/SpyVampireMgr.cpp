/*
 * Keeps the client's picture of the spies in step with the server and sends the player's requests
 * about them. Polls replace the list of the player's own spies and bring losses; entering or
 * updating a visited club replaces spies_, and coming home clears it. Requests pass through
 * send(), which marks them as busy and notes when their outcome is in doubt, and the three that
 * remove a spy share driveOut(). At most one spy is put on the map by this class at a time, held
 * by spy_ with its bubble in bubble_.
 */
#include "features/vampires/SpyVampireMgr.h"

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/poll.schema.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisitedClub.h"
#include "features/friends/IVisits.h"
#include "features/vampires/UIFriendSpyBtn.h"
#include "features/vampires/UISpyMsg.h"
#include "features/vampires/VampireTutorial.h"
#include "features/vampires/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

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
Obstacle why(const char* const (&texts)[n], wire::Said said) {
  // Without an answer member there is no code to look up, so the player is asked to try again.
  // Otherwise the code is the index, cut off at the end of the table: code 9 in a table of five
  // reads entry 4. An empty entry gives no obstacle.
  if (said.member == 0) return {.text = kTryAgain};
  const std::string text = texts[std::min<std::size_t>(said.code, n - 1)];
  return text.empty() ? Obstacle::none() : Obstacle{.text = text};
}

/// A refusal that says that the spy is no longer there.
bool isGone(wire::Said said) {
  // The code counts only when an answer came. driveOut() tests recall, report and confiscation
  // alike with these two codes.
  return said.member != 0 && (said.code == cspkg::CS_SPY_VAMPIRE_RECYCLE_ERROR_BEEN_REPORTED ||
                              said.code == cspkg::CS_SPY_VAMPIRE_RECYCLE_ERROR_NOT_SET);
}

/// Whether the club that is shown now still is then.
auto sameClub() {
  // The club is noted when sameClub() is called, so call it while sending and run the result when
  // the answer arrives.
  return [club = g_visits->clubUinKX()] { return g_visits->clubUinKX() == club; };
}

}  // namespace

SpyVampireMgr::SpyVampireMgr() {
  rt::the<VisitedClub>().entered.listen(scope_, [this](const Club& club) { enterFriendHome(club); });
  rt::the<VisitedClub>().updated.listen(scope_, [this](const Club& club) { updateFriendHome(club); });
  rt::the<VisitedClub>().left.listen(scope_, [this] { enterMyHome(); });
  // Hides the bubble while a request is under way and brings it back afterwards.
  busy_.changed.listen(scope_, [this] {
    if (bubble_) bubble_->getRes()->setVisible(!busy_);
  });
  // The own club runs again, also after it was furnished or fought in.
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { dropMarker(); });
}

// --- how things stand ---

void SpyVampireMgr::onGetMySpyVampireInfo(const cspkg::CSSpyVampireStatus& status) {
  myVampireInfo_ = status.myVampires;
  fire(EventDef::UI_UPDATE_SPY_TOOL);
  // An empty list leaves the old losses in place, so that a poll without news doesn't wipe out
  // what the player has not been told yet.
  if (!status.loseMoneyInfo.info.empty()) losses_ = status.loseMoneyInfo.info;
  dropMarker();
  tellCaught(status.spyVampireKilledInfo);
}

void SpyVampireMgr::tellCaught(const cspkg::CSSpyVampireKilledInfo& caught) {
  std::string names;
  for (const auto& each : caught.killInfo) {
    if (each.setteeUin.low() == 0) continue;
    // If the club on view is the one where the spy was caught, the player's own spy vanishes from
    // it at once, without waiting for the club's next state.
    if (each.setteeUin.low() == g_visits->clubUinKX()) forget(InterfaceMgr::g_user->userid);
    // The name from the friend list goes first; the one the server sent serves for hosts who
    // aren't on it.
    const auto known = g_friendList->getBuddyInfo(each.setteeUin.low());
    names += (names.empty() ? "" : ",") + (known ? known->name() : each.setteeName);
  }
  if (!caught.killInfo.empty()) {
    // Players choose these names, so they are escaped, or signs in them could be read as markup.
    GameUtil::showUIOK("您派过去的吸血鬼被" + rt::escapeMarkup(names) + "发现了.");
  }
}

bool SpyVampireMgr::havePlacedVampire(std::uint32_t friendUin) const {
  return std::ranges::any_of(myVampireInfo_, [friendUin](const Own& spy) {
    // A start time of 0 means that the spy is at home, so setUin counts only together with a time
    // above 0.
    return spy.setStartTime > 0 && spy.setUin.low() == friendUin;
  });
}

const SpyVampireMgr::Others* SpyVampireMgr::getFriendVampireInfo(std::uint32_t setter) const {
  // The result points into spies_. It becomes invalid when a club is entered or updated, a spy is
  // added or forgotten, or the player goes home, so copy what a later answer needs.
  const auto found =
      std::ranges::find_if(spies_, [setter](const Others& spy) { return spy.setterUin.low() == setter; });
  return found == spies_.end() ? nullptr : &*found;
}

// --- coming and going ---

void SpyVampireMgr::enterFriendHome(const Club& club) {
  removeSpy();
  spies_ = club.spyVampireStatus.othersVampires;
  const std::uint32_t self = InterfaceMgr::g_user->userid;
  const Others* own = getFriendVampireInfo(self);
  // Of all spies in the club only the player's own is shown walking. During the tutorial it is
  // left out, as addSpy() would remove the tutorial's vampire.
  if (own && !rt::the<VampireTutorial>().isRunning()) addSpy(own->spyVampireId, self);
  UIFriendSpyBtn::showFor(club.uin);
}

void SpyVampireMgr::updateFriendHome(const Club& club) {
  spies_ = club.spyVampireStatus.othersVampires;
  const std::uint32_t self = InterfaceMgr::g_user->userid;
  // After an answer was lost, this tells what has become of the request. It may have been asked for before.
  if (doubted_ > 0) {
    // Two states are checked after a failure, because the first may have been asked for before the
    // request took effect. doubted_ goes from 2 to 1 to 0, and each time the figure on the map is
    // brought in line with the list. At 0, updates leave the figure alone.
    --doubted_;
    const Others* own = getFriendVampireInfo(self);
    if (!own) removeSpy();
    if (own && !spy_.get()) addSpy(own->spyVampireId, self);
  }
  if (bubble_) bubble_->updateInfo();
}

void SpyVampireMgr::enterMyHome() {
  removeSpy();
  spies_.clear();
  // The doubt concerned the club just left; its spy is gone from the map, and entering a club
  // reads its list anew.
  doubted_ = 0;
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_FRIEND_SPY_BTN);
}

// --- losses ---

void SpyVampireMgr::dropMarker() {
  // One marker stands for all losses, however many polls bring them. Away from home nothing is
  // dropped, but losses_ stays, and the marker comes when the own club runs again.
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
  // Swapping the losses out hands them to the report once; the next poll doesn't drop a marker for
  // them again unless the server still lists them. The answer to the request below is ignored.
  UISpyMsgBox::report(std::exchange(losses_, {}));
  ask(scope_, &cspkg::CSPkgBody::spyVampire, &Cmd::getLoseMoneyInfoReq, {},
      [](const cspkg::CSSpyVampirePkg*) {});
}

// --- requests ---

template <class Request, class Answer>
void SpyVampireMgr::send(Request Cmd::*request, typename Request::Value value, Answer Cmd::*answer,
                         Deed<typename Answer::Value> deed) {
  // Callers fill in take and refused; busy and over are set here so that every request shares the
  // same lock and the same handling of doubt.
  deed.busy = &busy_;
  deed.over = [this](bool done) { doubted_ = done ? 0 : 2; };
  act(scope_, &cspkg::CSPkgBody::spyVampire, request, std::move(value), answer, std::move(deed));
}

Obstacle SpyVampireMgr::mayCallVampire(std::uint32_t spyID) const {
  // all_of is true for an empty list, so the test for emptiness keeps the message away before the
  // first poll has come.
  if (!myVampireInfo_.empty() && std::ranges::all_of(myVampireInfo_, &Own::setStartTime)) {
    return {.text = "你当前所有吸血鬼都已经在工作了，无法继续放置间谍吸血鬼"};
  }
  if (const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(spyID)) {
    // The kind is the index into the player's list, so it is checked against the size first. A
    // vampire without a row skips these tests and is left to the server.
    if (row->type < myVampireInfo_.size() && myVampireInfo_[row->type].setStartTime > 0) {
      return {.text = "该吸血鬼已经在工作了，无法放置该间谍吸血鬼"};
    }
    if (row->earnAbility == 0) return {.text = kNotSent[cspkg::CS_SPY_VAMPIRE_SET_ERROR_LEVEL_INVALID]};
  }
  if (spies_.size() >= cspkg::CS_SPY_VAMPIRE_MAX_BEEN_SET_COUNT) return {.text = kNotSent[0]};
  return Obstacle::none();
}

void SpyVampireMgr::sendCallVampire(std::uint32_t spyID) {
  if (const Obstacle obstacle = mayCallVampire(spyID)) return obstacle.tell();
  send(&Cmd::setReq, {.spyVampireId = spyID, .uinToSpy = wire::UInt64(0, g_visits->clubUinKX())},
       &Cmd::setRsp,
       {.take =
            [this, isHere = sameClub()](const cspkg::CSSpyVampireSetRsp& done) {
              // The player's own list is valid wherever the player is now, but the spy may join
              // spies_ and the map only if the club is still the one it was sent to.
              myVampireInfo_ = done.myVampires;
              if (isHere()) {
                const Others& spy = done.othersVampiresOfVictim;
                spies_.push_back(spy);
                addSpy(spy.spyVampireId, spy.setterUin.low());
              }
              fire(EventDef::UI_UPDATE_SPY_TOOL);
              fireTaskEvent(TaskFinishEvent::SET_SPY);
            },
        .refused =
            [](wire::Said said) {
              // Handled before the table, since this refusal also names stamina as what is
              // lacking, which a plain text can't do.
              if (said.member != 0 && said.code == cspkg::CS_SPY_VAMPIRE_SET_ERROR_NO_ENOUGH_HP) {
                return Obstacle{.text = "体力不足，无法放置, 使用体力恢复药水补充？",
                                .lacks = Obstacle::Stamina};
              }
              return why(kNotSent, said);
            }});
}

// Common path of recall, report and confiscation. Success removes the spy and sets the money
// before `tell` runs; a refusal removes it too if it says that the spy is gone. whyNot is captured
// by reference and read when the answer comes, so it must be a table that outlives this call.
template <class Request, class Answer>
void SpyVampireMgr::driveOut(std::uint32_t setter, Request Cmd::*request, typename Request::Value value,
                             Answer Cmd::*answer, const char* const (&whyNot)[5],
                             std::function<void(const typename Answer::Value&)> tell) {
  const auto forget = [this, setter, isHere = sameClub()] {
    if (isHere()) this->forget(setter);
  };
  send(request, std::move(value), answer,
       {.take =
            [forget, tell](const typename Answer::Value& done) {
              forget();
              // The answer carries the new total, not the gain, so it replaces the balance.
              InterfaceMgr::g_user->setMoney(done.totalMoney);
              tell(done);
            },
        .refused =
            [forget, &whyNot](wire::Said said) {
              if (isGone(said)) forget();
              return why(whyNot, said);
            }});
}

void SpyVampireMgr::sendRecyleVampire(std::uint32_t spyID) {
  // The club is copied now, because the player may be elsewhere when the answer arrives and the
  // message still has to speak of this one.
  const FriendClub club = g_visits->friendClub();
  driveOut(InterfaceMgr::g_user->userid, &Cmd::recycleReq, {.friendUin = club.uin, .spyVampireId = spyID},
           &Cmd::recycleRsp, kNotRecalled, [this, club](const cspkg::CSSpyVampireRecycleRsp& done) {
             myVampireInfo_ = done.myVampires;
             UISpyMsg::tell(done, club);
             fire(EventDef::UI_UPDATE_SPY_TOOL);
             fireTaskEvent(TaskFinishEvent::CATCH_SPY);
           });
}

void SpyVampireMgr::sendReportVampire(std::uint32_t setter) {
  // A spy that has already been forgotten sends nothing. The fields are copied into the request,
  // so the pointer isn't needed afterwards.
  const Others* spy = getFriendVampireInfo(setter);
  if (!spy) return;
  driveOut(setter, &Cmd::reportReq,
           {.spyVampireId = spy->spyVampireId,
            .victimUin = wire::UInt64(0, g_visits->clubUinKX()),
            .setterUin = spy->setterUin,
            .moneyStolen = spy->stolenMoney},
           &Cmd::reportRsp, kNotReported, [](const auto& done) { UISpyMsg::tell(done); });
}

void SpyVampireMgr::sendForfeitVampire(std::uint32_t setter) {
  const Others* spy = getFriendVampireInfo(setter);
  if (!spy) return;
  driveOut(setter, &Cmd::killReq, {.spyVampireId = spy->spyVampireId, .setterUin = spy->setterUin},
           &Cmd::killRsp, kNotConfiscated, [](const auto& done) { UISpyMsg::tell(done); });
}

// --- who walks about ---

void SpyVampireMgr::addSpy(std::uint32_t vampire, std::uint32_t setter) {
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(vampire);
  // These tests come before removeSpy(), so a call that can't place the new spy leaves the present
  // one standing.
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
  // Both members are emptied before the calls, so whatever those set off already sees no spy. The
  // bubble goes before the actor it hangs over.
  if (const auto bubble = std::exchange(bubble_, nullptr)) bubble->hideAlone();
  if (const auto spy = std::exchange(spy_, nullptr).get()) InterfaceMgr::g_map->removeActorReal(spy);
}

void SpyVampireMgr::forget(std::uint32_t setter) {
  // The figure goes only if this setter sent it; the entry in spies_ goes in either case.
  const auto spy = spy_.get();
  if (spy && spy->spySetterID == setter) removeSpy();
  std::erase_if(spies_, [setter](const Others& each) { return each.setterUin.low() == setter; });
}

}  // namespace velora
