/*
 * Runs the war in the player's own club: begin clears the floor, puts taps_ in the controller's
 * place and starts the countdown, and endGame undoes this. In between, actors report their death
 * to onKilled, which frees partners, turns dead humans into vampires and calls new waves.
 * m_liveHuman counts the living, while m_humanList holds just those nobody is biting. The ticks,
 * waves and death listeners belong to war_, so ending it stops them together. If anyone survives,
 * the server is asked for the prize before the club returns to normal.
 */
#include "features/vampires/VampireWarManager.h"

#include "actors/codes.schema.h"
#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/building/IClubExpand.h"
#include "features/vampires/VampireGuests.h"
#include "features/vampires/VampireWarScreens.h"
#include "features/vampires/VampireWarStates.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "ui/trelis/App.h"
#include "ui/trelis/HudManager.h"

namespace velora {

namespace {

const JoinsGame<VampireWarManager> joins;

constexpr int kTap = 50;  // HP
constexpr int kFirstTile = 3;

rt::Timers& timers() {
  return rt::Runtime::current().timers();
}
Controller& controller() {
  return dynamic_cast<Controller&>(*InterfaceMgr::g_controller.operator->());
}
void letHudWork(bool works) {
  trelis::App::hud().setTakesPointer(works);
  trelis::App::hud().setChildrenTakePointer(works);
  works ? HudPanel::showAll() : HudPanel::hideAll();
}

/// The whole floor, below the countdown, so that nobody fights unseen.
void showWholeFloor() {
  constexpr double kFromTop = 130, kTileWidth = 30, kTileHeight = 15, kFigure = 100;
  const double width = rt::Runtime::current().stage().stageWidth(), height = rt::Stage::kHeight - kFromTop;
  const int tiles = map().sizeX() + map().sizeY();
  // The floor is drawn as a diamond, so both its width and height grow with the sum of its sides.
  // For 20 by 20 tiles that is 1200 wide and 600 high, plus 100 for the figures.
  const double fits = std::min(width / (tiles * kTileWidth), height / (tiles * kTileHeight + kFigure));
  const rt::Point middle{width / 2, kFromTop + height / 2};
  // zoom takes a factor on the present scale, hence the division: to get 0.5 from 0.8 it is 0.625.
  // The cap at 1 keeps a small floor from being blown up.
  map().zoom(middle, std::min(fits, 1.0) / map().scale());
  // Measured after zooming, since the scale changes where the middle tile lies.
  const rt::Point off = middle - map().tileToStage({map().sizeX() / 2, map().sizeY() / 2});
  map().moveView(off.x, off.y);
}

void showPrivateRooms(bool shown) {
  for (int room = 0; room < InterfaceMgr::g_stateRoomMgr->getStateRoomUnlockNum(); ++room) {
    InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(
        room, [shown](Furniture& piece) { shown ? piece.unHide() : piece.hide(); });
  }
  GameFloor& floor = map().gameFloor();  // it has the lock of the next room
  shown ? floor.addUnlockSRoomBtn() : floor.removeUnlockSRoomBtn();
}

}  // namespace

VampireWarManager::VampireWarManager() {
  registWarStates();
}

// --- beginning ---

void VampireWarManager::startWarReal() {
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_VAMPIREINFO, [this] {
    // Checked inside the callback, because the player may have left the club or begun something
    // else during loading.
    const bool quiet = InterfaceMgr::g_controller->state() == IController::NORMAL && map().gameRunning();
    if (!running_ && quiet && GameMap::isOwnClub()) begin();
  });
}

void VampireWarManager::begin() {
  const auto looks = ResManager::getResVWarNPC();
  // Left before anything is changed, so there is nothing to undo. generateVWar relies on the list
  // not being empty.
  if (looks.empty()) return;
  running_ = true;
  for (const auto id : {UIDefines::UIID_SPY_MSGBOX, UIDefines::UIID_BAG}) InterfaceMgr::g_ui->hideUI(id);
  // The old handler is kept for endGame. taps_ must be in place before the state is entered, so
  // that taps count as hits from the start.
  before_ = controller().stateObject(IController::MOVING);
  controller().setStateObject(IController::MOVING, &taps_);
  controller().setState(IController::MOVING);
  letHudWork(false);
  // Comes before the actors are removed: VampireGuests answers it by noting which vampires have to
  // return, and can only do so while they exist.
  fire(EventDef::GENERATOR_GUEST_STOP);
  fire(EventDef::REMOVE_ALL_DROP);
  map().removeAllActor();
  map().hideFurnitureVWar();
  showPrivateRooms(false);
  g_clubExpand->hideExpandBtn();
  showWholeFloor();
  InterfaceMgr::g_ui->showUI(UIDefines::UIID_VWAR_TIMER);
  generateVWar(looks);
  m_reBornTrun = 0;
  timerCount_ = WARTIME;
  fire(EventDef::VWAR_TIMER, timerCount_);
  timers().every(
      war_, 1000, [this] { tick(); }, WARTIME);
}

// The humans are added first, so getRandomHuman has somebody to offer when the first vampires
// enter their state.
void VampireWarManager::generateVWar(const std::vector<const cspkg::CSResNPCAction*>& looks) {
  const int vampires = Random::getIntRandom(1, 3);
  m_liveHuman = Random::getIntRandom(1, 3);
  for (int i = 0; i < m_liveHuman; ++i) {
    const auto* look = looks[Random::getIntRandom(0, static_cast<int>(looks.size()) - 1)];
    m_humanList.push_back(add(static_cast<int>(look->NPCID), getFreePoint(), ActorStateID::STATE_VWAR_HUMAN));
  }
  m_nVampireNum = 0;
  addVampires(vampires);
}

Ref<Actor> VampireWarManager::add(int look, RoomTile tile, int state) {
  const auto actor = map().addActor(look, tile, 0).as<Actor>();
  // The listener is set before the state begins, so no death can go unheard.
  actor->killed.listen(war_, [this](Actor& dead) { onKilled(dead); });
  actor->gotoState(state);
  return actor;
}

void VampireWarManager::addVampires(int count) {
  constexpr int kEvil = 9;
  for (int i = 0; i < count; ++i) add(kEvil, getFreePoint(), ActorStateID::STATE_VWAR_VAMPIRE);
  m_nVampireNum += count;
}

// Collects all walkable tiles first and then draws one, so a crowded floor needs no repeated
// tries. With none free, everyone starts at the entrance.
RoomTile VampireWarManager::getFreePoint() const {
  std::vector<RoomTile> free;
  for (int x = kFirstTile; x < map().sizeX(); ++x) {
    for (int y = kFirstTile; y < map().sizeY(); ++y) {
      if (!map().isBlock(toMap(RoomTile{x, y}), Node::BLOCK_WALK)) free.push_back({x, y});
    }
  }
  return free.empty() ? kEntrance : free[Random::getIntRandom(0, static_cast<int>(free.size()) - 1)];
}

// --- fighting ---

Ref<Actor> VampireWarManager::getRandomHuman() const {
  // The list can be empty while humans are alive, namely when each of them is being bitten;
  // callers have to expect null.
  if (m_humanList.empty()) return nullptr;
  return m_humanList[Random::getIntRandom(0, static_cast<int>(m_humanList.size()) - 1)];
}

void VampireWarManager::bite(Actor& vampire, const Ref<Actor>& human) {
  const Ref<Actor> victim = human;  // the caller's may be the list's own
  // Out of the list at once, so that no second vampire picks the same victim. Both links are set
  // before the states change, so each state finds its partner.
  std::erase(m_humanList, victim);
  vampire.attackTo = victim;
  victim->attackFrom = WeakRef<Actor>(&vampire);
  victim->gotoState(ActorStateID::STATE_VWAR_HUMANBEHIT);
  vampire.gotoState(ActorStateID::STATE_VWAR_VAMPIREHIT);
}

void VampireWarManager::Taps::onTap(rt::Point stage) {
  rt::the<VampireWarManager>().onHitScreen(stage);
}

bool VampireWarManager::onHitScreen(rt::Point stage) {
  const auto hit = map().getHitActor(stage).as<Actor>();
  if (!hit) return false;
  if (!hit->isVampire()) {
    // A tap on a victim strikes the vampire biting it. On a human who is free it does no harm but
    // still counts as handled.
    if (const auto biter = hit->attackFrom.get()) biter->addHP(-kTap);
    return true;
  }
  hit->addHP(-kTap);
  // The blow may have killed the vampire and changed its state already. One that is biting is not
  // pushed into the hit state either, as that would part it from its victim.
  if (hit->getHP() > 0 && hit->getStateID() == ActorStateID::STATE_VWAR_VAMPIRE) {
    hit->gotoState(ActorStateID::STATE_VWAR_VAMPIREBEHIT);
  }
  return true;
}

void VampireWarManager::tick() {
  // Keeps a late tick from counting below zero or ending the war twice.
  if (timerCount_ == 0) return;
  fire(EventDef::VWAR_TIMER, --timerCount_);
  if (timerCount_ == 0) endVampireWar();
}

void VampireWarManager::onKilled(Actor& actor) {
  const Ref<Actor> dead(&actor);
  // The empty callback exists for the reference it holds, which keeps the actor alive until its
  // current call has returned. It hangs on scope_, because war_ may end before that.
  timers().after(scope_, 0, [dead] {});  // its own work is still going on
  dead->isVampire() ? vampireDied(dead) : humanDied(dead);
}

void VampireWarManager::vampireDied(const Ref<Actor>& vampire) {
  constexpr int kNextWave = 2000;
  // A rescued victim can be hunted again, so it returns to its normal state and to the list.
  if (const auto victim = std::exchange(vampire->attackTo, nullptr).get()) {
    victim->attackFrom = nullptr;
    victim->gotoState(ActorStateID::STATE_VWAR_HUMAN);
    m_humanList.push_back(victim);
  }
  if (--m_nVampireNum == 0) timers().after(war_, kNextWave, [this] { vampireReborn(); });
  // A vampire killed in the middle of a bite leaves the floor at once; the others go through the
  // dying state.
  if (vampire->getStateID() == ActorStateID::STATE_VWAR_VAMPIREHIT) return map().removeActorReal(vampire);
  vampire->gotoState(ActorStateID::STATE_DIE);
}

void VampireWarManager::humanDied(const Ref<Actor>& human) {
  // Noted before the human dies, as the new vampire rises on the same tile.
  const RoomTile tile = human->getPos();
  if (const auto biter = std::exchange(human->attackFrom, nullptr).get()) {
    biter->attackTo = nullptr;
    biter->gotoState(ActorStateID::STATE_VWAR_VAMPIRE);
  }
  std::erase(m_humanList, human);
  human->gotoState(ActorStateID::STATE_DIE);
  if (--m_liveHuman == 0) {
    // With nobody left the countdown jumps to its last second, and the tick that follows shows 0
    // and ends the war. It is put off so that the floor is not cleared while this death is still
    // being handled.
    timerCount_ = 1;
    return void(timers().after(war_, 0, [this] { tick(); }));
  }
  add(9, tile, ActorStateID::STATE_VWAR_VAMPIRE);
  ++m_nVampireNum;
}

void VampireWarManager::vampireReborn() {
  // The waves grow by one each time: 4, 5, 6 and so on. None comes in the last second, nor after
  // the last human has died, since the count is then 1.
  if (timerCount_ > 1) addVampires(3 + ++m_reBornTrun);
}

// --- ending ---

void VampireWarManager::endVampireWar() {
  // Goes first, so that neither a waiting wave nor a death listener acts while the actors are
  // removed.
  war_.end();
  m_humanList.clear();
  map().removeAllActor();
  if (m_liveHuman > 0) {
    const auto over = [this](bool done) {
      if (!done) MsgBox::ShowMsgBox("很遗憾，没有收到这次战斗的结果。");  // it can't be reported once more
      endGame();
    };
    const bool sent =
        act(scope_, &cspkg::CSPkgBody::killEvilVampire, &cspkg::CSKillEvilVampireCmd::killEvilVampireIDReq,
            rt::the<VampireGuests>().evil(), &cspkg::CSKillEvilVampireCmd::killEvilVampireRsp,
            {.take = [this](const cspkg::CSKillEvilVampireRsp& prize) { onKillVampire(prize); },
             .over = over,
             .aloud = false});
    // If the request could not be sent no answer will come, so the failure is handled here;
    // otherwise the screen would stay in war mode.
    return sent ? void() : over(false);
  }
  endGame();
  GameUtil::showUIOK("挑战失败，顾客全部被吸血鬼杀害了~");
}

void VampireWarManager::onKillVampire(const cspkg::CSKillEvilVampireRsp& prize) {
  // The club is put back before the prize is shown.
  endGame();
  UIVWarPrize::announce(prize);
  GameUser& user = *InterfaceMgr::g_user;
  user.setExp(static_cast<int>(prize.clubExp), static_cast<int>(prize.clubLevel));
  user.setMoney(prize.paperMoney);
  for (const auto& drop : prize.dropProps) {
    user.addToBag(drop.dropPropID, static_cast<int>(drop.dropPropCount), false);
  }
  // An extra reward of another type is not put in the bag here.
  if (prize.addRewardsType == cspkg::CS_REWARDS_TYPE_PACKAGE) {
    user.addToBag(prize.addRewardsValue, static_cast<int>(prize.addRewardsCount), false);
  }
  fire(EventDef::UI_UPDATE_BAG);
  fireTaskEvent(TaskFinishEvent::VAMPIRE_WAR);
}

void VampireWarManager::endGame() {
  // Several paths lead here after a victory, the prize and the end of the request among them; only
  // the first one restores the club.
  if (!std::exchange(running_, false)) return;
  timerCount_ = 0;
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_VWAR_TIMER);
  // The war's handler is left before the old one is put back, in the reverse order of begin.
  controller().setState(IController::NORMAL);
  controller().setStateObject(IController::MOVING, before_);
  letHudWork(true);
  map().unHideAllFrn();
  showPrivateRooms(true);
  g_clubExpand->setExpandBtn();
  map().setMapScale();
  fire(EventDef::GENERATOR_GUEST_START, InterfaceMgr::g_user->clubExpandLevel);
  fire(EventDef::GENERATOR_WORKER);
}

}  // namespace velora
