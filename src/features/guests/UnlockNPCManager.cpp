/*
 * Keeps the ids of won guests in unlocked_, without duplicates. onGetUnlockNPC() builds the list
 * anew when the club is entered, and checkNewUnlockNPC() later appends to it and announces.
 * Winning lasts, but coming does not: whoComes() tests isEarned() on each call, so a won guest
 * stays away while the comfort is too low.
 */
#include "features/guests/UnlockNPCManager.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/club.schema.h"
#include "features/guests/UnlockCustomer.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const JoinsGame<UnlockNPCManager> joins(InterfaceMgr::g_unlockNPC, g_wonGuests);
const Hears entered(&cspkg::CSClubRsp::unlockedSpecialGuest, &UnlockNPCManager::onGetUnlockNPC,
                    Phase::Entered);

std::span<const UnlockNPCManager::Row> rows() {
  return ResManager::rows<UnlockNPCManager::Row>();
}

// Later scenes count as well: a guest of scene 2 who requires 500 is earned in scene 3 with 500,
// but not in scene 1 with 900.
bool isEarned(const UnlockNPCManager::Row& row) {
  const GameUser& user = *InterfaceMgr::g_user;
  return static_cast<int>(row.sceneId) <= user.sceneID &&
         static_cast<std::int64_t>(row.requireComfort) <= user.clubComfort;
}

}  // namespace

bool UnlockNPCManager::isInUnlockNPCList(std::uint32_t id) const {
  return std::find(unlocked_.begin(), unlocked_.end(), id) != unlocked_.end();
}

bool UnlockNPCManager::isSceneAllUnlock(std::uint32_t sceneID) const {
  // Guests of other scenes pass, so a scene without guests counts as complete. An empty table
  // gives false, where all_of alone would say true.
  return !rows().empty() && std::all_of(rows().begin(), rows().end(), [&](const Row& row) {
    return row.sceneId != sceneID || isInUnlockNPCList(row.id);
  });
}

void UnlockNPCManager::onGetUnlockNPC(const std::vector<std::uint32_t>& ids) {
  unlocked_.clear();
  for (const std::uint32_t id : ids) {
    // Drops ids without a row and those named twice.
    if (ResManager::row<cspkg::CSResSpecialGuest>(static_cast<int>(id)) && !isInUnlockNPCList(id))
      unlocked_.push_back(id);
  }
  for (const Row& row : rows()) {
    // Added without a word, so that checkNewUnlockNPC() does not announce old guests as new.
    if (isEarned(row) && !isInUnlockNPCList(row.id)) unlocked_.push_back(row.id);
  }
}

void UnlockNPCManager::checkNewUnlockNPC() {
  for (const Row& row : rows()) {
    if (!isEarned(row) || isInUnlockNPCList(row.id)) continue;
    // Once in the list, the guest is passed over by the next check, which keeps it to one
    // announcement.
    unlocked_.push_back(row.id);
    UnlockCustomer::announce(row);
  }
}

std::vector<const UnlockNPCManager::Row*> UnlockNPCManager::getUnlockNPC() const {
  std::vector<const Row*> all;
  for (const std::uint32_t id : unlocked_) {
    if (const Row* row = ResManager::row<cspkg::CSResSpecialGuest>(static_cast<int>(id))) all.push_back(row);
  }
  return all;
}

std::vector<const UnlockNPCManager::Row*> UnlockNPCManager::whoComes() const {
  std::vector<const Row*> guests = getUnlockNPC();
  std::erase_if(guests, [](const Row* row) { return !isEarned(*row); });
  return guests;
}

}  // namespace velora
