/*
 * Keeps one optional set of furniture for each party room and answers questions about it. Both
 * ways of updating end in updatePartyRoom, which replaces a room's set as a whole.
 */
#include "features/party/PartyRooms.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/club.schema.h"

namespace velora {

namespace {

const Hears told(&cspkg::CSClubRsp::partyDecoration, &PartyRooms::updateRooms);

bool isRoom(int room) {
  return room >= 0 && room < PartyRooms::kRooms;
}

}  // namespace

bool PartyRoomContent::isFurnitureExist(std::uint32_t id, std::uint32_t endUseTime) const {
  return std::ranges::any_of(
      furnitures.items, [&](const auto& item) { return item.id == id && item.endUseTime == endUseTime; });
}

void PartyRooms::updateRooms(const cspkg::CSPartyDecoration& rooms) {
  // The place in the list is the room number. Entries from index 3 on are ignored, and rooms
  // beyond a shorter list keep what they had.
  for (std::size_t i = 0; i < rooms.list.size(); ++i) updatePartyRoom(static_cast<int>(i), rooms.list[i]);
}

void PartyRooms::updatePartyRoom(int room, const cspkg::CSClubDecorationList& furniture) {
  if (!isRoom(room)) return;
  // Once made, the room counts as furnished, even with an empty list.
  if (!rooms_[room]) rooms_[room].emplace();
  rooms_[room]->furnitures = furniture;
}

const PartyRoomContent* PartyRooms::getPartyRoomContent(int room) const {
  return isRoom(room) && rooms_[room] ? &*rooms_[room] : nullptr;
}

bool PartyRooms::isFurnitureExist(std::uint32_t id, std::uint32_t endUseTime) const {
  return std::ranges::any_of(
      rooms_, [&](const auto& room) { return room && room->isFurnitureExist(id, endUseTime); });
}

}  // namespace velora
