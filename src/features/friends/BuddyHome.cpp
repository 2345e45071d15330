/*
 * Takes the player into a friend's club and home again, moving between three states: at home,
 * under way and at a friend's. enterBuddyHome() sets out and asks the server; onReply() matches
 * the answer to the journey and either arrives or falls back to oldState_. While a friend's club
 * is on the map, own_ keeps the player's own and club_ describes the one shown. Timers and
 * questions that belong to a visit hang on there_, which leaveClub() ends before another club is
 * built. go() tells each change of state through moved.
 */
#include "features/friends/BuddyHome.h"

#include "actors/Actor.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/Prizes.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "club/GameMap.h"
#include "features/building/IClubExpand.h"
#include "features/friends/BuddyController.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisitedClub.h"
#include "features/friends/VisitGifts.h"
#include "features/messages/IClubBoard.h"
#include "features/party/IPartyManager.h"
#include "features/staff/IStaff.h"
#include "shell/Act.h"
#include "shell/Drops.h"
#include "shell/EzDialogController.h"
#include "shell/MsgBox.h"
#include "shell/OpenWindows.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"

namespace velora {

using cspkg::CSFriendListCmd;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<BuddyHome> joins(InterfaceMgr::g_buddy, g_visits);

// The default for from is taken where askForClub() is called, so ask() gets the place of the real
// caller and not of this helper.
template <class Done>
void askForClub(Scope& scope, std::uint32_t uin, Done done,
                std::source_location from = std::source_location::current()) {
  ask(scope, &CSPkgBody::friendList, &CSFriendListCmd::getOneFriendReq, uin,
      &CSFriendListCmd::getOneFriendRsp, std::move(done), from);
}

constexpr const char* kNotThere = "没能进入好友的夜店，请稍后再试";

// An empty text makes fail() go back without a message box.
std::string whyNot(ServerReply::End end) {
  return end == ServerReply::End::NotSent ? kNoServer : end == ServerReply::End::Cheater ? "" : kNotThere;
}

FriendClub tell(const cspkg::CSFriendListOneFriendDetailInfo& club, const std::string& portrait) {
  // The friend list wins for name and comfort. Somebody who isn't on it goes by the account number
  // and the comfort of the reply.
  const auto listed = g_friendList->getBuddyInfo(club.uin);
  const int level = static_cast<int>(club.clubLevel);
  const auto* next = level < GDef::MAX_LV ? ResManager::row<cspkg::CSResUpgrade>(level + 1) : nullptr;
  // Reckoned in 64 bits, so a time already past comes out negative instead of wrapping: finished
  // at 1000, now 1060 gives -60, which is cut to 0 below.
  const std::int64_t holy = std::int64_t{club.holyWaterFinishTime} - TimeUtil::getServerSeconds();
  return {.uin = club.uin,
          .urlPortrait = portrait,
          .clubName = listed ? listed->name() : std::to_string(club.uin),
          .clubLevel = level,
          .clubExp = static_cast<int>(club.clubExp),
          .clubExpMax = next ? static_cast<int>(next->Experience) : 0,
          .actorLevel = static_cast<int>(club.playerLevel),
          .clubPopularity = static_cast<int>(club.popularity),
          .clubComfort = static_cast<int>(listed ? listed->comfort : club.comfort),
          .vipLv = static_cast<int>(club.vipLevel),
          .holyLeftTime = static_cast<int>(std::max<std::int64_t>(holy, 0))};
}

bool givesSomething(const cspkg::CSFriendListOneFriendDetailInfo& club) {
  return club.addedMoney > 0 || club.addedSP > 0 || club.dropMaterial > 0;
}

}  // namespace

std::uint32_t BuddyHome::clubUinKX() const {
  // Under way, the club left behind is still on the map and club_ still describes it, so the state
  // before setting out decides.
  const State shown = state_ == STATE_GO_BUDDY ? oldState_ : state_;
  return shown == STATE_AT_HOME ? user().userid : club_.uin;
}

ClubContent BuddyHome::ownClub() const {
  // At home the map itself is the newest picture of the own club; elsewhere it shows a friend's,
  // and the copy made on leaving counts.
  return clubUinKX() == user().userid ? ClubContent::capture(map()) : own_;
}

// --- setting out ---

bool BuddyHome::canEnterPartyFromBuddy() const {
  return state_ != STATE_GO_BUDDY && g_clubExpand->canVisitFriend();
}

bool BuddyHome::enterBuddyHome(std::uint32_t uin, const std::string& portrait) {
  // Read and cleared before any return, so a visit that is refused doesn't leave the flag to a
  // later one.
  const bool opensBoard = g_clubBoard->getOpenFlag();
  g_clubBoard->setOpenFlag(false);
  if (uin == user().userid) return enterOwnHome();
  if (state_ == STATE_AT_BUDDY && uin == club_.uin) {
    // Already there: nothing is loaded anew, but the board can still be opened.
    if (opensBoard) g_clubBoard->reqAllMsg(uin);
    return false;
  }
  if (!canEnterPartyFromBuddy() || InterfaceMgr::g_partyState->isInParty() ||
      g_partyManager->isEnteringParty() || InterfaceMgr::g_controller->isBuilding()) {
    return false;
  }
  // The number tells journeys to the same friend apart. If journey 4 was given up and 5 is under
  // way, a late answer to 4 carries the old number and doesn't count as awaited.
  journey_ = {.uin = uin, .portrait = portrait, .opensBoard = opensBoard, .number = journey_.number + 1};
  // Never STATE_GO_BUDDY, since canEnterPartyFromBuddy() refuses then; stay() can rely on a real
  // place to go back to.
  oldState_ = state_;
  go(STATE_GO_BUDDY);
  g_huds->showFriend();
  patience_ = rt::Runtime::current().timers().after(scope_, kPatience,
                                                    [this] { fail("好友的夜店没有回应，请稍后再试"); });
  // Asked on scope_ and not on there_, because the answer is still wanted when the journey has
  // been given up: it can bring a gift.
  askForClub(scope_, uin,
             [this, journey = journey_](const Detail* club, End end) { onReply(journey, club, end); });
  return true;
}

void BuddyHome::onReply(const Journey& journey, const Detail* club, End end) {
  const bool isAwaited = state_ == STATE_GO_BUDDY && journey.number == journey_.number;
  if (!club || club->uin != journey.uin) {
    if (isAwaited) fail(whyNot(end));
    if (mayBeDone(end)) InterfaceMgr::g_client->askOwned(scope_);  // it may have brought its gift
    return;
  }
  // arrive() reads the size of the room through this row without checking it, so the row must
  // exist before going there.
  const bool hasRoom = ResManager::row<cspkg::CSResExpansion>(club->expansionId) != nullptr;
  if (isAwaited && hasRoom) return arrive(journey, *club);
  // A late answer, or one whose room can't be built, still brings its gift, though without the
  // prize display.
  takeGift(*club);
  if (isAwaited) fail(kNotThere);
}

void BuddyHome::fail(const std::string& why) {
  stay();
  if (!why.empty()) MsgBox::ShowMsgBox(why);
}

// The map was not touched while under way, so going back takes no more than the state and what
// surrounds the club on the screen.
void BuddyHome::stay() {
  patience_.end();
  go(oldState_);
  if (state_ != STATE_AT_HOME)
    return g_huds->friendCame(club_.urlPortrait, club_.clubLevel, club_.clubComfort);
  g_huds->showMain();
  g_clubExpand->setExpandBtn();
  fire(EventDef::UI_UPDATE_ALL);
  fire(EventDef::GENERATOR_WORKER);  // the staff can be talked to again
}

void BuddyHome::go(State state) {
  state_ = state;
  moved.send();
}

VisitPrizeInfo BuddyHome::takeGift(const Detail& club) {
  // Who is back at once after midnight has never left for the server. The new day's gift is still to come.
  const bool isBack = std::exchange(visited_, club.uin) == club.uin;
  // Asked before this visit is noted below, so it tells how things stood until now.
  const bool isDue = rt::the<VisitGifts>().giftOf(club.uin) != VisitGifts::None;
  if (!isBack || givesSomething(club)) rt::the<VisitGifts>().addVisit(club.uin);
  fireTaskEvent(TaskFinishEvent::VISITE_FRIEND, 0, static_cast<int>(club.visitedFriendCountOneDay));
  if (givesSomething(club) && !isDue) {  // told once more, or by another clock: what the player has will show
    // Nothing is added here, as the amount might be counted twice. The empty result keeps
    // receiveGift() from showing a prize.
    InterfaceMgr::g_client->askOwned(scope_);
    return {};
  }
  std::vector<Prize> prizes;
  if (club.addedMoney > 0) prizes.push_back({Prize::Money, 0, club.addedMoney});
  if (club.addedSP > 0) prizes.push_back({Prize::Stamina, 0, club.addedSP});
  if (club.dropMaterial > 0) prizes.push_back({Prize::Item, club.dropMaterial});
  grantPrizes(prizes);
  InterfaceMgr::g_client->sendTimerReq();  // the last poll may have told of the gift already
  const auto* item = ResManager::row<cspkg::CSResPackage>(club.dropMaterial);
  return {.uinKX = club.uin,
          .energy = club.addedSP,
          .money = club.addedMoney,
          .goodsName = item ? item->name : "",
          .goodsIconID = item ? item->iconId : 0};
}

void BuddyHome::receiveGift(const Detail& club) {
  VisitPrizeInfo prize = takeGift(club);
  // Empty when nothing was given or takeGift() left it to the server's count. Name and portrait
  // come from club_, so arrive() must fill that first.
  if (prize.money == 0 && prize.energy == 0 && prize.goodsIconID == 0) return;
  prize.friendName = club_.clubName;
  prize.portrait = club_.urlPortrait;
  g_huds->showVisitPrize(prize);
}

// --- in a friend's club ---

void BuddyHome::arrive(const Journey& journey, const Detail& club) {
  patience_.end();
  // Only on the way from home is the own club on the map. Going from friend to friend, a capture
  // would overwrite own_ with somebody else's club. It also has to come before leaveClub() clears
  // the figures.
  if (oldState_ == STATE_AT_HOME) own_ = ClubContent::capture(map());
  // Set before go(), because those who hear moved ask clubUinKX() at once, as the friend bar does
  // to mark the card.
  club_ = tell(club, journey.portrait);
  go(STATE_AT_BUDDY);
  g_huds->friendCame(club_.urlPortrait, club_.clubLevel, club_.clubComfort);
  receiveGift(club);

  leaveClub();
  const auto& size = *ResManager::row<cspkg::CSResExpansion>(club.expansionId);
  // A background of 0 means none was chosen, and the scene's number is used.
  map().createMap(static_cast<int>(club.backgrdId != 0 ? club.backgrdId : club.sceneId),
                  static_cast<int>(size.XPos), static_cast<int>(size.YPos));
  layOut(club.clubDecoration);
  const int besides = club.room.roomList.roomList.empty() ? 0 : GDef::SP_ROOM_LENGTH;  // private rooms
  map().showWhole({static_cast<int>(size.XPos) + besides, static_cast<int>(size.YPos)});
  g_clubExpand->hideExpandBtn();
  g_staff->onGetFriendHireInfo(club.uin, club.hireInfo);
  rt::the<VisitedClub>().entered.send(club);
  fire(EventDef::ENTER_BUDDY_HOME, club.uin);

  rt::Timers& timers = rt::Runtime::current().timers();
  // Runs at least once even when no piece is waiting, since furnish() also brings in the staff and
  // the player.
  furnishing_ = timers.every(there_, kFurnishing, [this] { furnish(); });
  timers.every(there_, kAskAgain, [this] { askAgain(); });
  if (journey.opensBoard) g_clubBoard->reqAllMsg(club.uin);
}

/// Ends all that goes on in the club that is shown, and closes what has been opened there.
void BuddyHome::leaveClub() {
  // The friend bar alone is kept, so the next friend can be tapped from there.
  closeWindows([](const auto& window) { return dynamic_cast<const BuddyController*>(&window) != nullptr; });
  there_.end();
  // Otherwise pieces of the old club still waiting would be put into the next one.
  coming_.clear();
  fire(EventDef::GENERATOR_GUEST_STOP);
  rt::the<Drops>().takeAlong();
  map().removeAllActor();
}

/// The room and its counters stand at once, the other pieces come in by and by.
void BuddyHome::layOut(const cspkg::CSClubDecorationList& pieces) {
  for (const auto& item : pieces.items) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(item.id);
    const int id = static_cast<int>(item.id);
    // A piece whose number the tables don't know is left out, and the rest still comes.
    if (!row) continue;
    if (row->TypeID == Furniture::FRN_TYPE_FLOOR) {
      map().changeFloor(id);
    } else if (row->TypeID == Furniture::FRN_TYPE_WALL) {
      map().changeWall(id);
    } else if (Furniture::isPartOfRoom(*row)) {
      map().changeDoor(id);
    } else if (row->TypeID == Furniture::FRN_TYPE_COUNTER) {
      put(item);
    } else {
      coming_.push_back(item);
    }
  }
}

void BuddyHome::put(const cspkg::CSClubDecorationItem& item) {
  const RoomTile tile{static_cast<int>(item.xpos), static_cast<int>(item.ypos)};
  map().addFurniture(static_cast<int>(item.id), tile, static_cast<int>(item.direction));
}

void BuddyHome::furnish() {
  // Puts a few pieces a tick to spread the work. If kPiecesAtOnce were 3, seven pieces would come
  // as 3, 3 and 1, and that third tick would also end the timer.
  for (int i = 0; i < kPiecesAtOnce && !coming_.empty(); ++i) {
    put(coming_.front());
    coming_.pop_front();
  }
  if (!coming_.empty()) return;
  furnishing_.end();
  map().onDecoration({});  // all stands: the staff comes when it can be seen
  sendOwnAvatar();
}

/// The player comes in for a drink, unless this is where the player works.
void BuddyHome::sendOwnAvatar() const {
  if (g_staff->isAtWork(user().userid)) return;
  const auto* outfit =
      ResManager::row<cspkg::CSResAvatar>(static_cast<int>(InterfaceMgr::dressup->avatarId()));
  if (!outfit) return;
  const auto self =
      map().addActor(static_cast<int>(outfit->actionId), kEntrance, 0, user().userid).as<Actor>();
  if (!self) return;
  if (const auto me = g_friendList->getMyInfo()) self->setActorName(me->name());
  self->gotoState(ActorStateID::STATE_GOTODRINK);
}

void BuddyHome::askAgain() {
  // Hangs on there_, so an answer that comes after leaving no longer reaches this club.
  askForClub(there_, club_.uin, [this](const Detail* club) {
    if (!club || club->uin != club_.uin) return;
    // Without the check, each round would go through takeGift() and fire the visit task again.
    if (givesSomething(*club)) receiveGift(*club);  // the first time on another day
    rt::the<VisitedClub>().updated.send(*club);
  });
}

// --- home ---

bool BuddyHome::enterOwnHome() {
  if (state_ == STATE_AT_HOME) return false;
  // Two separate steps, not a choice: after stay() the player may be at the friend's from whom the
  // journey began, and then the second step leads home. Begun at home, stay() is enough.
  if (state_ == STATE_GO_BUDDY) stay();
  if (state_ == STATE_AT_BUDDY) showOwnClub();
  return true;
}

void BuddyHome::returnHome() {
  enterOwnHome();
  // Fired even if the player was at home all along, as the result of enterOwnHome() isn't looked
  // at.
  fire(EventDef::MOBLIE_BUDDY_RETURNHOME, user().userid);
}

void BuddyHome::closeFriendBar() {
  InterfaceMgr::g_nuiDialog->hideNUI<BuddyController>();
}

void BuddyHome::showOwnClub() {
  leaveClub();
  go(STATE_AT_HOME);
  g_huds->showMain();
  g_staff->onGetFriendHireInfo(0, {});
  map().createMap(user().bkID != 0 ? user().bkID : user().sceneID, user().roomSizeX, user().roomSizeY);
  // Comes after createMap(), which makes the room it fills. The exchange empties own_, because
  // from now on ownClub() reads the map.
  std::exchange(own_, {}).restore(map());
  g_clubExpand->setExpandBtn();
  rt::the<VisitedClub>().left.send();
  fire(EventDef::UI_UPDATE_ALL);
  fire(EventDef::GENERATOR_GUEST_START, user().clubExpandLevel);
  fire(EventDef::ENTER_BUDDY_HOME, user().userid);
  map().setMapScale();
  InterfaceMgr::g_client->sendTimerReq();  // how business has gone meanwhile
}

// Drops a visit without rebuilding the map, unlike showOwnClub(). An answer still on its way finds
// no journey awaited, so onReply() merely takes its gift.
void BuddyHome::setAtHome() {
  const bool wasAway = state_ == STATE_AT_BUDDY;
  patience_.end();
  there_.end();
  coming_.clear();
  own_ = {};
  go(STATE_AT_HOME);
  // Who was not in a friend's club has nobody there to tell that it was left.
  if (!wasAway) return;
  g_staff->onGetFriendHireInfo(0, {});
  rt::the<VisitedClub>().left.send();
}

}  // namespace velora
