// The furniture of the club: putting it in and taking it off, stored clubs, limits, the way to the bar.

#include <algorithm>
#include <map>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "club/Diagram.h"
#include "club/FurnitureLimits.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "club/GameWall.h"
#include "club/Placement.h"
#include "core/Containers.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "ui/trelis/StringUtils.h"

namespace velora {

// --- Putting in and taking off

bool GameMap::canAddFurniture(int id, RoomTile tile, int direction) const {
  // An id without a row in the table is refused here, so addFurniture may dereference the row once
  // this check has passed.
  const Furniture::Row* row = ResManager::row<cspkg::CSResDecoration>(id);
  return row && mayStandAt(*this, *row, tile, direction);
}

// Checks, lists, creates and puts down in that order. Null means the id is unknown or the piece
// may not stand there, and then nothing has changed on the map.
Ref<Furniture> GameMap::addFurniture(int id, RoomTile tile, int direction) {
  if (!canAddFurniture(id, tile, direction)) return nullptr;
  auto piece = make<Furniture>();
  furniture_.push_back(piece);  // before its pictures may come, for then it is looked for
  piece->create(*ResManager::row<cspkg::CSResDecoration>(id), tile, direction);
  putDown(piece);
  return piece;
}

// Puts down a piece that was made before, such as one that was lifted with removeFurniture(piece,
// false). Unlike addFurniture it doesn't refuse a bad place: the piece goes there all the same and
// is only marked as misplaced.
void GameMap::addFurnitureExisted(const Ref<Furniture>& piece, RoomTile tile, int direction) {
  // Its old tiles are freed first, because mayStandAt is told only the row, the tile and the
  // direction and can't tell the piece's own blocks from those of others.
  piece->removeBlock();
  piece->setMisplaced(!mayStandAt(*this, piece->row(), tile, direction));
  piece->updatePosDir(tile, direction);
  piece->createWorkService();
  // A piece that is still listed is only moved. A second entry would make it count twice in
  // limits, comfort and the saved layout.
  if (!isFrnInFrnList(piece.get())) furniture_.push_back(piece);
  putDown(piece);
}

// Furniture of the state rooms is drawn like any other but never enters furniture_, so limits,
// comfort, saving and the timeout pass it by. The place isn't checked, only the id. Since it isn't
// listed, removeFurniture would refuse it; it leaves through removeSRoomFrn.
Ref<Furniture> GameMap::addFurnitureSRoom(int id, RoomTile tile, int direction) {
  const Furniture::Row* row = ResManager::row<cspkg::CSResDecoration>(id);
  if (!row) return nullptr;
  auto piece = make<Furniture>();
  piece->create(*row, tile, direction);
  putDown(piece);
  return piece;
}

// The counterpart of takeOff. Listing the piece in furniture_ is left to the callers, since state
// room pieces go without it.
void GameMap::putDown(const Ref<Furniture>& piece) {
  objects_->add(piece);
  if (Furniture::isDanceFloor(piece->row())) danceMgr->addFrnDance(*piece);
  depthChanged();
}

// Undoes putDown for listed and unlisted pieces alike; the caller takes the piece out of
// furniture_ and must hold a reference of its own meanwhile. With realRemove false the piece can
// be put down again with addFurnitureExisted.
void GameMap::takeOff(const Ref<Furniture>& piece, bool realRemove) {
  piece->removeBlock();
  objects_->removeChild(piece);
  if (Furniture::isDanceFloor(piece->row())) danceMgr->removeFrnDance(*piece);
  piece->release(realRemove);
  // Only the bar itself is forgotten here. The ways to it stay as they are until genMinBarPath
  // runs, so call that after a counter has gone.
  if (bar_ == piece) bar_ = nullptr;
  depthChanged();
}

// Returns false for a piece that isn't in the list, so removing the same piece twice does no harm.
bool GameMap::removeFurniture(const Ref<Furniture>& piece, bool realRemove) {
  if (!isFrnInFrnList(piece.get())) return false;
  const Ref<Furniture> held = piece;  // the caller's may be the list's own
  std::erase(furniture_, held);
  takeOff(held, realRemove);
  return true;
}

void GameMap::removeSRoomFrn(const Ref<Furniture>& piece, bool realRemove) {
  // The temporary copy keeps the piece alive until takeOff is through, even if the caller's
  // reference is dropped on the way.
  takeOff(Ref(piece), realRemove);
}

void GameMap::removeAllFurniture() {
  // The list is emptied before the first piece goes, so the loop runs over a copy that nobody else
  // can change, and whoever looks at furniture_ meanwhile finds none that is half taken off.
  for (const auto all = std::exchange(furniture_, {}); const auto& piece : all) takeOff(piece, true);
  // Otherwise getDecoration would still write the unknown items of the old layout into the next
  // one.
  unknown_.clear();
}

// --- Looking for pieces

bool GameMap::isFrnInFrnList(const Furniture* piece) const {
  // Compares the objects, not their ids: two sofas with the same id are different pieces.
  return std::any_of(furniture_.begin(), furniture_.end(),
                     [&](const auto& listed) { return listed == piece; });
}

// Where several pieces share the id, the one listed first is found. Null if there is none.
Ref<Furniture> GameMap::findFurniture(int id) const {
  const auto found = std::find_if(furniture_.begin(), furniture_.end(),
                                  [&](const auto& piece) { return piece->getID() == id; });
  return found == furniture_.end() ? nullptr : *found;
}

std::vector<Ref<Furniture>> GameMap::findFurnitureType(int typeID) const {
  std::vector<Ref<Furniture>> found;
  for (const auto& piece : furniture_) {
    // Pieces that can't serve anybody at the moment are left out, so an empty result doesn't mean
    // that the club has no piece of this type.
    if (piece->getTypeID() == typeID && piece->canServiceActor()) found.push_back(piece);
  }
  return found;
}

// One entry for each listed piece, in list order, so equal pieces count as often as they stand
// there. The entries are pointers to the pieces' rows, not copies.
FurnitureRows GameMap::furnitureRows() const {
  FurnitureRows rows;
  for (const auto& piece : furniture_) rows.push_back(&piece->row());
  return rows;
}

int GameMap::counterNum() const {
  return FurnitureKind::of(Furniture::FRN_TYPE_COUNTER, 1)->countIn(furnitureRows());
}
int GameMap::getDanceStopNum() const {
  return FurnitureKind::of(Furniture::FRN_TYPE_DANCE, 2)->countIn(furnitureRows());
}

// In the player's own club the sum is worked out anew and kept in ownComfort_; in any other club
// the kept number is returned, not the comfort of the club on show.
int GameMap::getAllFrnComfort() const {
  if (!isOwnClub()) return ownComfort_;
  ownComfort_ = wall_->getWallComfortAdd() + wall_->getDoorComfortAdd() + floor_->getComfortAdd();
  for (const auto& piece : furniture_) ownComfort_ += piece->getComfort();
  return ownComfort_;
}

// --- Hiding

void GameMap::unHideAllFrn() {
  for (const auto& piece : furniture_) piece->unHide();
}

void GameMap::unbatchFrn() {
  for (const auto& piece : furniture_) piece->setVisible(true);
}

// With hide() a piece also gives its tiles free, with the wrapper made invisible it still stands
// and blocks. A piece at {2, 2} is hidden entirely, one at {1, 6} only loses its wrapper, as its x
// is below 2.
void GameMap::hideFurnitureVWar() {
  for (const auto& piece : furniture_) {
    const bool inTheWay = piece->getPos().x >= 2 && piece->getPos().y >= 2;
    inTheWay ? piece->hide() : piece->getWrapper().setVisible(false);
  }
}

// --- Stored clubs

namespace {
/// Until when floor, wall and door are the player's, by their ids, where they are rented. Layouts that the game
/// makes itself don't say it.
struct PartEnds {
  // Keyed by the row's id, not by the kind of part, so the end of a part that was exchanged stays
  // known if the same id is put in again.
  std::map<std::uint32_t, std::uint32_t> of;
};
}  // namespace

// Adds to what is already there: removing the old furniture is up to the caller.
void GameMap::onDecoration(const cspkg::CSClubDecorationList& list) {
  // Has to be set before the items come, as checkLoadOver does nothing unless a load is under way.
  loading_ = true;
  unknown_.clear();
  for (const auto& item : list.items) addStored(item);
  // Only now are all pieces in place. A way looked for earlier could lead through tiles that a
  // later item blocks.
  genMinBarPath();
  if (isOwnClub()) floor_->addUnlockSRoomBtn();
  checkLoadOver();
}

// Pieces come first in list order, then floor, wall and door, then the items whose id the table
// doesn't know, exactly as they arrived. Thus a layout survives loading and saving even where a
// piece is misplaced or unknown.
cspkg::CSClubDecorationList GameMap::getDecoration() const {
  cspkg::CSClubDecorationList list;
  for (const auto& piece : furniture_) {
    list.items.push_back({.id = piece->row().ID,
                          .xpos = static_cast<std::uint32_t>(piece->getPos().x),
                          .ypos = static_cast<std::uint32_t>(piece->getPos().y),
                          .direction = static_cast<std::uint32_t>(piece->getDir()),
                          .uid = piece->getUID(),
                          .endUseTime = piece->getEndUseTime()});
  }
  // An id of 0 stands for no part of that kind and is left out, for instance after a rented one
  // has run out without a replacement.
  for (const int id : {floorID_, wallID_, doorID_}) {
    if (id) list.items.push_back({.id = static_cast<std::uint32_t>(id)});
  }
  list.items.insert(list.items.end(), unknown_.begin(), unknown_.end());
  list.count = static_cast<std::uint32_t>(list.items.size());
  return list;
}

// Sorts one stored item by its row: unknown ones are kept for getDecoration, floor, wall and door
// exchange that part of the room, the rest become pieces. No item is turned away for its place.
void GameMap::addStored(const cspkg::CSClubDecorationItem& item) {
  const Furniture::Row* row = ResManager::row<cspkg::CSResDecoration>(item.id);
  // An end of 0 doesn't overwrite one that is known already, so a layout without ends keeps the
  // rent running.
  if (item.endUseTime != 0 && isOwnClub()) rt::the<PartEnds>().of[item.id] = item.endUseTime;
  if (!row) {
    unknown_.push_back(item);
  } else if (row->TypeID == Furniture::FRN_TYPE_FLOOR) {
    changeFloor(item.id);
  } else if (row->TypeID == Furniture::FRN_TYPE_WALL) {
    changeWall(item.id);
  } else if (Furniture::isPartOfRoom(*row)) {
    changeDoor(item.id);
  } else {
    const RoomTile tile{static_cast<int>(item.xpos), static_cast<int>(item.ypos)};
    const int direction = static_cast<int>(item.direction);
    auto piece = make<Furniture>();
    // Asked before the piece is listed and created, so that it can't be in its own way. A plant
    // stored on the sofa's tile keeps its position but is marked, and the tile remains the sofa's.
    piece->setMisplaced(!mayStandAt(*this, *row, tile, direction));
    furniture_.push_back(piece);
    piece->create(*row, tile, direction);
    putDown(piece);
    piece->setUID(item.uid);
    piece->setEndUseTime(item.endUseTime);
  }
}

// Fires GENERATOR_WORKER once for each load, when the last pictures are there. An empty club
// counts as loaded at once, since all_of is true for an empty list. While the player is building
// nothing fires and loading_ stays set, so a later call can still do it.
void GameMap::checkLoadOver() {
  const bool all =
      std::all_of(furniture_.begin(), furniture_.end(), [](const auto& p) { return p->IsResLoaded(); });
  if (!loading_ || !all || InterfaceMgr::g_controller->isBuilding()) return;
  // Cleared before firing, so a listener that leads back here doesn't set it off again.
  loading_ = false;
  fire(EventDef::GENERATOR_WORKER);
}

void GameMap::checkFurnitureTimeout() {
  if (!isOwnClub()) return;
  const std::int64_t now = TimeUtil::getServerSeconds();
  InterfaceMgr::g_user->dropOverStorage(now);
  std::vector<std::string> over;
  // Runs over a copy, because removeFurniture erases from furniture_ and would otherwise upset the
  // loop.
  for (const auto all = furniture_; const auto& piece : all) {
    if (!Rented::isOver(piece->getEndUseTime(), static_cast<double>(now))) continue;
    // Guests whom the piece is serving leave for good with it. Places may be empty, hence the
    // check.
    for (const auto& guest : piece->service().getServiceActor()) {
      if (guest) removeActorReal(guest);
    }
    over.push_back(piece->row().Name);
    removeFurniture(piece);
  }
  for (int* part : {&floorID_, &wallID_, &doorID_}) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(*part);
    auto& ends = rt::the<PartEnds>().of;
    // With the part's id at 0 there is no row and so no end to look for; parts without an end are
    // skipped the same way.
    const auto end = row ? ends.find(row->ID) : ends.end();
    if (end == ends.end() || !Rented::isOver(end->second, static_cast<double>(now))) continue;
    over.push_back(row->Name);
    // The end is forgotten together with the part, or the same id put in later would be over at
    // once.
    ends.erase(end);
    *part = 0;
    const auto& stored = InterfaceMgr::g_user->buildItems;
    const auto next = Rented::standIn(stored, [row](std::uint32_t id) {
      const auto* other = ResManager::row<cspkg::CSResDecoration>(id);
      return other && other->TypeID == row->TypeID;
    });
    if (next == stored.end()) continue;
    // Goes through addStored to reach the right change of floor, wall or door. No end is passed
    // on. The id is read from the stored list before useStorageFrn is told that the item is used.
    addStored({.id = next->id});
    InterfaceMgr::g_user->useStorageFrn(next->id);
  }
  if (over.empty()) return;
  Rented::tellOver(over);
  // One of the pieces may have been the bar, or may have stood in the way to it.
  genMinBarPath();
  InterfaceMgr::g_user->setCalComfort();
}

// --- Limits

namespace {

const cspkg::CSResExpansion* expansion() {
  // Null if the table has no row for the player's level; the callers then set no limit.
  return ResManager::row<cspkg::CSResExpansion>(InterfaceMgr::g_user->clubExpandLevel);
}

std::string numberText(std::int64_t number) {
  return trelis::StringUtils::htmlSimple(std::to_string(number), "#ff0000", 18, true);
}

}  // namespace

// Tells whether more pieces of this kind still fit. Unknown kinds, levels without a row and
// decoration parties have no limit.
bool GameMap::checkFurnitureMax(int subTypeID, int typeID, bool isShowLog, int more) {
  const FurnitureKind* kind = FurnitureKind::of(typeID, subTypeID);
  const cspkg::CSResExpansion* limits = expansion();
  if (!kind || !limits || InterfaceMgr::g_partyState->isDecorateParty()) return true;
  const int count = kind->countIn(furnitureRows()), most = static_cast<int>(limits->*kind->most);
  // Starts one piece early: with a limit of 4 and 3 in place the last piece is already noted,
  // though 3 + 1 <= 4 still lets one more in.
  if (count >= most - 1) {
    // Searched from the back, so it is the latest piece of the kind.
    const auto last = std::find_if(furniture_.rbegin(), furniture_.rend(),
                                   [&](const auto& piece) { return kind->includes(piece->row()); });
    if (last != furniture_.rend()) setObject(*last);
  }
  if (count + more <= most) return true;
  if (typeID == Furniture::FRN_TYPE_DANCE && subTypeID == 1) {
    const int task = InterfaceMgr::g_task->getNewbieTaskID();
    // Happens at the limit whether or not a message is shown.
    if (task >= 511 && task <= 513) InterfaceMgr::g_task->finishCurrTask();
  }
  if (isShowLog) {
    std::string text = "您目前只能放置" + numberText(most) + "个" + kind->name;
    // A count of 0 adds no second sentence about expanding.
    if (const int steps = getNextAddExpanCount(*limits, kind->most)) {
      text += "，\n再扩建" + numberText(steps) + "次可以放置更多";
    }
    InterfaceMgr::g_boxes->showUIOK(text);
  }
  return false;
}

// Checks the club as a whole, where checkFurnitureMax asks about one kind. While a newbie task is
// running it lets everything pass. The noted pieces are cleared only when there is nothing to warn
// about.
bool GameMap::checkFurnitureLimit() {
  const cspkg::CSResExpansion* limits = expansion();
  if (!limits || InterfaceMgr::g_task->getNewbieTaskID() != 0) return true;
  const std::string warning =
      limitWarning(furnitureRows(), *limits, InterfaceMgr::g_partyState->isDecorateParty());
  if (warning.empty()) {
    clearObjectList();
    return true;
  }
  InterfaceMgr::g_boxes->showUIOK(warning);
  return false;
}

bool GameMap::setObject(const Ref<Furniture>& piece) {
  // emplace doesn't replace: the first piece noted for a type and service type stays until the
  // list is cleared, and later ones return false.
  return full_.emplace(std::pair(piece->getTypeID(), piece->getServiceType()), piece).second;
}

// --- The building grid

void GameMap::getDialogMap() {
  diagram_->getMap(getCurSize());
}

// --- Ways

Path GameMap::getRandomPath(RoomTile start, int least) const {
  // A random tile may be blocked or out of reach, so a few are tried. After three failures the way
  // is empty, which callers have to expect. With least 2 and a side of 10, the bounds asked for
  // are 2 and 9.
  constexpr int kTries = 3;
  for (int i = 0; i < kTries; ++i) {
    const int x = Random::getIntRandom(least, sizeX() - 1), y = Random::getIntRandom(least, sizeY() - 1);
    if (Path path = findPath(start, {x, y}); !path.empty()) return path;
  }
  return {};
}

// Finds the counter with the shortest way and keeps the way there and its reverse. Has to be
// called again whenever furniture has changed, as it isn't done by adding or removing.
void GameMap::genMinBarPath() {
  barPath_.clear();
  bar_ = nullptr;
  for (const auto& counter : furniture_) {  // also those that are full at the moment
    if (counter->getTypeID() != Furniture::FRN_TYPE_COUNTER) continue;
    Path path = counter->service().getServicePath(nullptr);
    // Counters that can't be reached are passed over. Between equal lengths the one listed first
    // stays, because of >=.
    if (path.empty() || (bar_ && path.size() >= barPath_.size())) continue;
    barPath_ = std::move(path);
    bar_ = counter;
  }
  // Guests who are in the club still leave by the last way, even if no counter is left.
  if (bar_) barPathBack_.assign(barPath_.rbegin(), barPath_.rend());
}

}  // namespace velora
