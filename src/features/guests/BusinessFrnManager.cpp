/*
 * Keeps an entry for each piece the server lists, joined with its row of the decoration table, and
 * lets the pieces that stand in the club show it. A list replaces the entries whole; between lists
 * a second timer counts them down, and the answers to a repair or a gathering change a single one
 * through begin. Both requests go through send, which marks the piece as busy, so that it is
 * passed over in updates until the request is over. The choice of a piece for a guest and his
 * payment work on the same entries.
 */
#include "features/guests/BusinessFrnManager.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/club.schema.h"
#include "app/poll.schema.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/guests/business.schema.h"
#include "features/guests/codes.schema.h"
#include "shell/Needs.h"
#include "shell/legacy/UIManager.h"
#include "shell/legacy/UINumber.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

const JoinsGame<BusinessFrnManager> joins(InterfaceMgr::g_businessFrnMgr, g_businessFurniture);
const Hears told(&cspkg::CSClubRsp::commercialFurniture, &BusinessFrnManager::onGetBusinessFrnInfo);
const Hears minute(&cspkg::CSOnTimerRsp::commercialFurniture, &BusinessFrnManager::onMinute);

/// Lets something rise from above a piece.
void rise(const Furniture& piece, const Ref<rt::DisplayObject>& object, rt::Point from) {
  UIManager& ui = *InterfaceMgr::g_ui;
  if (object) ui.addFlyObjectExisted(ui.scope, object, piece.getPosInScreen() + from, UIManager::FLYTYPE_TIP);
}

Ref<UINumber> gain(std::uint32_t money) {
  const auto number = make<UINumber>("num_moneyadd", -8);
  number->show(money, true);
  return number;
}

}  // namespace

BusinessFrnManager::BusinessFrnManager() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] {
    for (Entry& entry : entries_) {
      // Stops at 0, so a late list from the server never leaves a negative time to show.
      if (entry.state.leftSeconds > 0) --entry.state.leftSeconds;
    }
    updateFrnStatus();
  });
}

void BusinessFrnManager::onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList& list) {
  // A piece that the new list lacks is forgotten, and income added by sellOnce gives way to the
  // server's figure. The busy marks live in a map of their own and outlast this.
  entries_.clear();
  for (const auto& item : list.items) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(item.id);
    // Without its row the period, price and weight are unknown. The piece gets no entry, so find
    // returns null for it and it is never drawn for a guest.
    if (!row) continue;
    entries_.push_back({.uid = item.uid,
                        .state = {.status = static_cast<int>(item.status),
                                  .leftSeconds = static_cast<int>(item.leftRunTime),
                                  .gatherPeriod = static_cast<int>(row->gatherPeriod),
                                  .income = item.addMoney},
                        .price = static_cast<int>(row->consumePrice),
                        .weight = static_cast<int>(row->consumeOccurrence)});
  }
  updateFrnStatus();
}

void BusinessFrnManager::onMinute(const cspkg::CSCommericalFurnitureList& list) {
  // While the player visits another club or builds, the minute's list is dropped and the countdown
  // here goes on with the old entries.
  if (GameMap::isOwnClub() && !InterfaceMgr::g_controller->isBuilding()) onGetBusinessFrnInfo(list);
}

BusinessFrnManager::Entry* BusinessFrnManager::find(std::uint32_t uid) {
  const auto found =
      std::find_if(entries_.begin(), entries_.end(), [uid](const Entry& entry) { return entry.uid == uid; });
  return found == entries_.end() ? nullptr : &*found;
}

const BusinessFrn* BusinessFrnManager::getBusinessFrn(std::uint32_t uid) const {
  // find changes nothing, so taking the const away is harmless here; the state goes out as const
  // again. The pointer lasts only until the next list replaces the entries.
  const Entry* entry = const_cast<BusinessFrnManager*>(this)->find(uid);
  return entry ? &entry->state : nullptr;
}

Ref<Furniture> BusinessFrnManager::pieceOf(std::uint32_t uid) {
  const auto& all = InterfaceMgr::g_map->getFurnitureList();
  // A uid of 0 matches no piece, not even one whose own uid is 0.
  const auto found = std::find_if(all.begin(), all.end(),
                                  [uid](const auto& piece) { return uid != 0 && piece->getUID() == uid; });
  return found == all.end() ? nullptr : *found;
}

void BusinessFrnManager::show(const Entry& entry) const {
  const auto busy = busy_.find(entry.uid);
  // A busy piece is treated like one that isn't there, so the second timer can't bring its sign
  // back while the answer is awaited.
  const auto piece = busy != busy_.end() && busy->second ? nullptr : pieceOf(entry.uid);
  if (piece) piece->updateBusiness(entry.state);
}

void BusinessFrnManager::updateFrnStatus() const {
  for (const Entry& entry : entries_) show(entry);
}

void BusinessFrnManager::begin(std::uint32_t uid, std::uint32_t leftSeconds, std::uint32_t status,
                               const Ref<rt::DisplayObject>& sign) {
  Entry* entry = find(uid);
  // A new list may have dropped the entry while the request was under way.
  if (!entry) return;
  entry->state.leftSeconds = static_cast<int>(leftSeconds);
  entry->state.status = static_cast<int>(status);
  entry->state.income = 0;
  const auto piece = pieceOf(uid);
  // The entry is already up to date here; only the rising signs need the piece on the spot and the
  // player at home.
  if (!piece || !GameMap::isOwnClub()) return;
  rise(*piece, sign, {-40, -130});
  rise(*piece, rt::Clip::create("pic_koutili"), {-40, -160});
}

template <class Request, class Answer>
bool BusinessFrnManager::send(const std::string& what, Request Union::*request, std::uint32_t uid,
                              Answer Union::*answer, Deed<typename Answer::Value> deed) {
  if (uid == 0) return false;
  if (const Obstacle obstacle = needsStamina(1, "体力不足，无法" + what)) {
    // The piece gets its state again before the player is told why nothing was sent.
    updateFrnStatus();
    obstacle.tell();
    return false;
  }
  // The request keeps this address. Entries of a std::map stay where they are when others are
  // added, and none is erased here; an address in entries_ would break with the next list.
  deed.busy = &busy_[uid];
  // Runs whether it succeeded or not, since the piece was left out of updates while busy.
  deed.over = [this](bool) { updateFrnStatus(); };
  return act(scope_, &cspkg::CSPkgBody::comFurniturePkg, request, {.uid = uid}, answer, deed);
}

void BusinessFrnManager::sendRepair(std::uint32_t uid) {
  send("维修", &Union::repairReq, uid, &Union::repairRsp,
       {.take =
            [this, uid](const cspkg::CSCommercialFurnitureRepairRsp& repaired) {
              InterfaceMgr::g_user->setHP(static_cast<int>(repaired.curSP));
              begin(uid, repaired.leftRunTime, repaired.status, rt::Clip::create("pic_weixiuwancheng"));
            },
        .isDone = [this, uid] { return !isBroken(uid); },
        .refused =
            [this](wire::Said said) {
              // This one refusal tells the player nothing: the piece needs no repair, so only the
              // entries are stale and are asked for anew. Other codes give a text.
              if (said.code != cspkg::CS_COMMERCIAL_FURNITURE_ERROR_STATUS_OK)
                return Obstacle{.text = kTryAgain};
              InterfaceMgr::g_client->askOwned(scope_);  // it runs: how long still?
              return Obstacle::none();
            }});
}

bool BusinessFrnManager::sendGetMoney(std::uint32_t uid) {
  return send("收钱", &Union::gatherMoneyReq, uid, &Union::gatherMoneyRsp,
              {.take =
                   [this, uid](const cspkg::CSCommercialFurnitureGatherMoneyRsp& gathered) {
                     // The answer brings totals and not differences, so they are set and not
                     // added.
                     InterfaceMgr::g_user->setMoney(gathered.curMoney);
                     InterfaceMgr::g_user->setHP(static_cast<int>(gathered.curSP));
                     begin(uid, gathered.leftRunTime, gathered.status, gain(gathered.addMoney));
                   },
               .isDone =
                   [this, uid] {
                     const BusinessFrn* piece = getBusinessFrn(uid);
                     // Counts as gathered if the entry is gone, runs again or has broken down. A
                     // piece that stands finished with no time left still waits for its money.
                     return !piece || piece->leftSeconds > 0 || piece->status == BusinessFrn::BROKEN;
                   }});
}

// --- guests who use them: none is sent yet ---

Ref<Furniture> BusinessFrnManager::getWorkBusinessFrn() const {
  // The weights are laid end to end from 1 to 10000. With 2000 and 3000, a draw of 2500 passes the
  // first sum and takes the second piece at 5000; a draw of 6000 takes none.
  const int drawn = Random::getIntRandom(1, 10'000);
  int sum = 0;
  for (const Entry& entry : entries_) {
    sum += entry.weight;
    const auto piece = sum >= drawn ? pieceOf(entry.uid) : nullptr;
    // A drawn piece that isn't in the club hands its share to the next one that is.
    if (!piece) continue;
    const bool runs = entry.state.status == BusinessFrn::RUNNING && entry.state.leftSeconds > 0;
    // A drawn piece that doesn't run gives none at all; its share doesn't pass on, so the others
    // are not chosen more often.
    return runs ? piece : nullptr;
  }
  return nullptr;
}

void BusinessFrnManager::sellOnce(std::uint32_t uid) {
  Entry* entry = find(uid);
  if (!entry) return;
  // Counted here alone until the next list brings the server's sum.
  entry->state.income += entry->price;
  if (const auto piece = pieceOf(uid)) rise(*piece, gain(entry->price), {0, -130});
  show(*entry);
}

}  // namespace velora
