/*
 * Puts the furniture and guests of the private rooms on the map and remembers them by room.
 * build() comes before seat(), which looks for a sofa among the pieces that build() noted. A
 * guest's record only says where to look: guest() checks the sofa or the map before it hands
 * anybody out. clear() and moveBy() send the guests away before they touch the furniture.
 */
#include "features/rooms/RoomScene.h"

#include <algorithm>

#include "actors/FrnService_Seat.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "shell/legacy/IUIModule.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

/// By this name seats know who talks.
constexpr const char* kGuestName = "包房客人";

// Relies on the order of the service types: Booth and whatever comes after it count as sofas.
bool isSofa(const Furniture& piece) {
  return piece.getTypeID() == Furniture::FRN_TYPE_SEAT && piece.getServiceType() >= FrnService_Seat::Booth;
}

}  // namespace

void RoomScene::build(int room, const std::vector<cspkg::CSClubDecorationItem>& items) {
  const RoomTile corner = PrivateRoom::corner(room, map().getCurSize());
  for (const auto& item : items) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(static_cast<std::int32_t>(item.id));
    if (!row) continue;
    if (row->TypeID == Furniture::FRN_TYPE_FLOOR) map().changeStateRoomFloor(room, static_cast<int>(item.id));
    if (Furniture::isPartOfRoom(*row)) continue;
    // Items are stored relative to their room: with the corner at (40, 10), an item at (3, 5) goes
    // to (43, 15).
    const RoomTile tile{corner.x + static_cast<int>(item.xpos), corner.y + static_cast<int>(item.ypos)};
    const auto piece =
        map().addFurnitureSRoom(static_cast<int>(item.id), tile, static_cast<int>(item.direction));
    piece->setUID(item.uid);
    piece->setEndUseTime(item.endUseTime);
    rooms_[room].pieces.push_back(piece);
  }
}

void RoomScene::clear() {
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    sendAway(room);
    // The list is emptied first and the loop runs over what was in it, so the record no longer
    // names pieces that are being removed.
    for (const auto all = std::exchange(rooms_[room].pieces, {}); const auto& piece : all) {
      map().removeSRoomFrn(piece);
    }
    map().gameFloor().removeSRoomFloor(room);
  }
}

void RoomScene::moveBy(int dx, int dy) {
  for (int room = 0; room < PrivateRoom::kMost; ++room) sendAway(room);
  const auto each = [this](const auto& call) {
    for (const Room& room : rooms_) std::ranges::for_each(room.pieces, call);
  };
  each([](const auto& piece) { piece->removeBlock(); });  // first, since some come to where others stood
  each([&](const auto& piece) {
    const RoomTile at = piece->getPos();
    piece->updatePosDir({at.x + dx, at.y + dy}, piece->getDir());
  });
}

// --- guests ---

void RoomScene::seat(int room, int slot, int npcID) {
  const Ref<MapActor> guest = map().addActor(npcID, kEntrance, 0);
  const auto actor = guest.as<Actor>();
  if (!actor) return;
  actor->setActorName(kGuestName);
  // Not to be read: two would cover each other, and what hangs over the heads.
  if (auto* label = IUIModule::find(actor->getWrapper(), "label_name")) label->setVisible(false);
  // Noted before a sofa is looked for, so that guest() also finds somebody who stays standing.
  rooms_[room].guests[slot] = {actor, nullptr};
  for (const auto& piece : rooms_[room].pieces) {
    if (!isSofa(*piece) || !piece->serviceActor(guest)) continue;
    // A seated guest passes from the map's list to the sofa's service, which is where guest()
    // looks once the sofa is noted.
    map().removeActor(guest);
    piece->service().doService(guest);
    rooms_[room].guests[slot].sofa = piece;
    return;
  }
}

Ref<Actor> RoomScene::guest(int room, int slot) const {
  const Guest& guest = rooms_[room].guests[slot];
  const auto all = guest.sofa ? guest.sofa->service().getServiceActor() : map().getActorList();
  const bool isThere = guest.actor && std::ranges::find(all, Ref<MapActor>(guest.actor)) != all.end();
  return isThere ? guest.actor : nullptr;
}

void RoomScene::sendAway(int room) {
  for (int slot = 0; slot < kGuests; ++slot) {
    // Asked before the record is emptied, since guest() reads it. The record goes even if the map
    // has lost the guest already.
    const Ref<Actor> actor = guest(room, slot);
    const Guest left = std::exchange(rooms_[room].guests[slot], {});
    if (!actor) continue;
    if (left.sofa) left.sofa->service().endServiceActor(actor);
    map().removeActorReal(actor);
  }
}

}  // namespace velora
