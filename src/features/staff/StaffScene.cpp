/*
 * Matches the staff of the shown club with the furniture and the floor. Changes only set stale_;
 * placeIfStale() then fires GENERATOR_WORKER once the own club runs, and the listener for that
 * event calls place(), which does the work from scratch and clears the mark. While the game isn't
 * ready the mark stays, and the second timer tries again. names_ remembers the names of the last
 * placement, so that loaded friend data leads to a new one only if it changes a name.
 */
#include "features/staff/StaffScene.h"

#include <array>

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/staff/FrnWork.h"
#include "features/staff/HireManager.h"

namespace velora {

namespace {
const JoinsGame<StaffScene> joins;
}  // namespace

StaffScene::StaffScene() {
  if (InterfaceMgr::g_map) {
    InterfaceMgr::g_map->makers.work = [this](Furniture& piece) -> std::unique_ptr<IFrnWork> {
      // A piece without a post gets no work object. One with a post marks the scene stale, so that
      // it is staffed at the next chance.
      if (!FrnWork::postOf(piece)) return nullptr;
      stale_ = true;
      return std::make_unique<FrnWork>(piece);
    };
  }
  listen(scope_, EventDef::GENERATOR_WORKER, [this] { place(); });
  listen(scope_, EventDef::HIRE_CHANGE, [this] {
    stale_ = true;
    placeIfStale();
  });
  listen(scope_, EventDef::BUDDY_INFO_LOADED, [this] {
    if (namesOf(rt::the<HireManager>().shown()) != names_) place();
  });
  listen(scope_, EventDef::UI_DRESSUP_UPDATE, [this] { place(); });
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { placeIfStale(); });
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { placeIfStale(); });
}

void StaffScene::placeIfStale() {
  const bool runs = InterfaceMgr::g_controller->state() == IController::NORMAL && GameMap::isOwnClub() &&
                    InterfaceMgr::g_map->gameRunning();
  if (stale_ && runs) fire(EventDef::GENERATOR_WORKER);
}

// Dresses the owner up as a hired bartender, so that place() can treat both alike. At home the
// avatar comes from the dressing room rather than the friend list. Without a known avatar there is
// no owner to show.
std::optional<HireInfo> StaffScene::ownerOf(const ClubStaff& staff) {
  HireInfo owner;
  owner.jobType = StaffRules::Bartender;
  owner.employerId = wire::UInt64(0, staff.owner);
  if (const auto known = g_friendList->getBuddyInfo(staff.owner)) {
    owner.name = known->name();
    owner.avatarID = known->avatarID;
  }
  if (InterfaceMgr::g_buddy->isAtHome()) owner.avatarID = InterfaceMgr::dressup->avatarId();
  return owner.avatarID == 0 ? std::nullopt : std::optional(owner);
}

// One string to compare, owner first: "Ann\nBob", or "\nBob" while the owner isn't known.
std::string StaffScene::namesOf(const ClubStaff& staff) {
  const auto owner = ownerOf(staff);
  std::string names = owner ? owner->name : "";
  for (const HireInfo& worker : staff.workers) names += "\n" + worker.knownName();
  return names;
}

void StaffScene::place() {
  GameMap& map = *InterfaceMgr::g_map;
  // Returns before stale_ is cleared, so a call that comes too early loses nothing.
  if (InterfaceMgr::g_controller->state() != IController::NORMAL || !map.gameRunning()) return;
  stale_ = false;
  const ClubStaff& staff = rt::the<HireManager>().shown();
  names_ = namesOf(staff);
  const auto owner = ownerOf(staff);
  const auto hired = [&staff](int post) {
    auto worker = staff.at(post) ? std::optional(*staff.at(post)) : std::nullopt;
    if (worker) worker->name = worker->knownName();
    // Friends come as they are dressed now.
    const auto known = worker && !worker->isAssistant() ? g_friendList->getBuddyInfo(worker->uin()) : nullptr;
    if (known && known->avatarID != 0) worker->avatarID = known->avatarID;
    return worker;
  };

  // Who works at the first, second and further pieces of each post.
  std::array<std::vector<std::optional<HireInfo>>, StaffRules::kPosts> workers;
  // The owner's entry stays even when empty; otherwise the hired bartender would slip to the first
  // counter.
  workers[StaffRules::Bartender] = {owner, hired(StaffRules::Bartender)};
  workers[StaffRules::Dj] = {hired(StaffRules::Dj)};
  workers[StaffRules::LeadDancer] = {hired(StaffRules::LeadDancer)};
  std::array<std::size_t, StaffRules::kPosts> taken{};
  const auto put = [&](Furniture& piece) {
    const auto post = FrnWork::postOf(piece);
    if (!post) return;
    const auto& here = workers[*post];
    // Counts the pieces of each post as they come. With three counters the numbers are 0, 1 and 2:
    // owner, hired bartender, and null for somebody without a name. The pointer leads into a local
    // of place() and ends with it.
    const std::size_t number = taken[*post]++;
    piece.work().addWorker(number < here.size() && here[number] ? &*here[number] : nullptr, *post);
  };
  for (const auto& piece : map.getFurnitureList()) put(*piece);
  // The rooms go on with the same counts, so a desk in a room gets the DJ only if the map's own
  // list has none.
  for (int room = 0; room < InterfaceMgr::g_stateRoomMgr->getStateRoomUnlockNum(); ++room) {
    InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(room, put);
  }

  // The old actors go first; otherwise each call would add another guard and waiter.
  removeAllHireActor();
  for (const int post : {StaffRules::Guard, StaffRules::Waiter}) {
    if (const auto worker = hired(post)) onFloor_.push_back(std::make_unique<HireActor>(*worker));
  }
}

}  // namespace velora
