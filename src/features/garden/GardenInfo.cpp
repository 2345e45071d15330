/*
 * Keeps the state of the own garden, the last friend's and the party's, and tells by signals what
 * kind of change has come. The own one is filled from the club reply and the timer's, the friend's
 * from VisitedClub or from an answer to askFriend(). Each signal goes out after the fields are
 * written, so listeners can read them at once. The comfort follows from the flowers on show and
 * the server's time, and is therefore counted again on the second timer too.
 */
#include "features/garden/GardenInfo.h"

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "app/poll.schema.h"
#include "core/EventCenter.h"
#include "features/friends/IVisitedClub.h"
#include "features/friends/IVisits.h"
#include "features/garden/GardenRules.h"
#include "features/garden/codes.schema.h"
#include "features/party/IPartyManager.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

const JoinsGame<GardenInfo> joins(InterfaceMgr::g_garden, g_gardenHelp);
const Hears told(&GardenInfo::onGetGardenInfo);
const Hears minute(&GardenInfo::onGetServerTimerInfo);

constexpr int kDepth = 4;  // tiles that two rows of pots take

}  // namespace

GardenInfo::GardenInfo() {
  using Club = cspkg::CSFriendListOneFriendDetailInfo;
  VisitedClub& visited = rt::the<VisitedClub>();
  // Entering and updating store the same data but differ in the signal: `moved` means another
  // place, `changed` the same place with other contents.
  visited.entered.listen(scope_, [this](const Club& club) {
    onGetFrdFlowerInfo(club.uin, club.frdGardenInfo);
    moved.send();
  });
  visited.updated.listen(scope_, [this](const Club& club) {
    onGetFrdFlowerInfo(club.uin, club.frdGardenInfo);
    changed.send();
  });
  rt::the<PartyVisit>().entered.listen(scope_, [this](const rtppkg::CSRoomData& room) {
    partyShow = room.show;
    moved.send();
  });
  // The own club runs again, after a visit, a party, or when it was furnished.
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { moved.send(); });
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { updateComfort(); });
}

bool GardenInfo::isOwnShown() {
  return !InterfaceMgr::g_partyState->isInParty() && g_visits->clubUinKX() == InterfaceMgr::g_user->userid;
}

void GardenInfo::onGetGardenInfo(const cspkg::CSClubRsp& club) {
  basket = club.gardenInfo.basket;
  show = club.gardenInfo.show;
  planting = club.gardenInfo.planting;
  frdHelp = club.gardenInfo.frdHelp;
  helpCount = club.gardenInfo.helpCount;
  closeFriends = club.dearFriendInfo;
  comfort_ = countComfort();  // the club's is counted after all have heard
  read.send();
}

void GardenInfo::onGetServerTimerInfo(const cspkg::CSOnTimerRsp& state) {
  // Taken before the return below, so the count is right even when the reply carries no pots.
  helpCount = state.helpCount;
  if (state.planting.planting.empty()) return;
  // Has to be asked before the pots are overwritten, as only the step from none to some unlocks
  // the garden.
  const bool begins = planting.planting.empty();  // somebody has agreed to be a close friend
  planting = state.planting;
  // Keeps one place for a flower to each pot: when a third pot comes to two, an empty place is
  // added and the flowers on show stay.
  show.show.resize(planting.planting.size());
  frdHelp = state.frdHelp;
  begins ? begun.send() : changed.send();
}

void GardenInfo::onGetFrdFlowerInfo(std::uint32_t uin, const cspkg::CSFrdGardenInfo& garden) {
  // This may have been asked for before the help, and tell how the plants were.
  if (std::exchange(hasHelped_, false) && uin == friendUin) return askFriend();
  friendUin = uin;
  frdShow = garden.show;
  frdPlanting = garden.planting;
  helpCount = garden.helpCount;
}

void GardenInfo::onHelped(std::uint32_t uin, const cspkg::CSGardenPlanting& pots) {
  // The count is unsigned and must not go below 0. It falls even if another friend is shown by
  // now, while the pots are taken only for the friend they belong to.
  if (helpCount > 0) --helpCount;
  if (uin != friendUin) return;
  frdPlanting = pots;
  hasHelped_ = true;
}

void GardenInfo::askFriend() {
  using Union = cspkg::CSFrdGardenUnion;
  ask(scope_, &cspkg::CSPkgBody::garden, &Union::frdInfoReq, friendUin, &Union::frdInfoRsp,
      [this, uin = friendUin](const cspkg::CSFrdGardenInfo* garden) {
        // The friend is remembered from when the question was sent. If another club was entered
        // since, the answer is dropped, as is a failed one.
        if (!garden || uin != friendUin) return;
        onGetFrdFlowerInfo(uin, *garden);
        changed.send();
      });
}

int GardenInfo::countComfort() const {
  return GardenRules::comfort(show, TimeUtil::getServerSeconds(), [](std::uint32_t id) {
    return ResManager::row<cspkg::CSResSeed>(static_cast<std::int32_t>(id));
  });
}

void GardenInfo::updateComfort() {
  const int now = countComfort();
  // Stores the new value and compares the old one in a single step, so the club counts again only
  // when the comfort differs, not every second.
  if (std::exchange(comfort_, now) != now) InterfaceMgr::g_user->setCalComfort();
}

void GardenInfo::initFirstGarden() {
  // A garden that has its first pots already is left alone, so a second call cannot wipe it.
  if (planting.planting.size() >= GardenRules::kFirstPots) return;
  basket = {};
  show.show.assign(GardenRules::kFirstPots, {});
  planting.planting.assign(GardenRules::kFirstPots, {});
  frdHelp = {};
  begun.send();
}

void GardenInfo::addHelps(std::uint32_t count) {
  helpCount += count;
  fire(EventDef::UPDATE_CLOSE_FRIEND_HELP_COUNT);
}

int GardenInfo::getDepth() const {
  // Without a manager that shows the garden, or without pots, it takes no room on the map.
  return isShown && !planting.planting.empty() ? kDepth : 0;
}

}  // namespace velora
