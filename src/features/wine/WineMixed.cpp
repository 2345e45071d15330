/*
 * Keeps the player's view of the mixing queue in step with the server's. Picks are added at once
 * and turned to Sent by send; then take puts the server's queue in their place, or refuse marks
 * them. When an answer was lost, take weighs by distance which requests must have arrived, using
 * the times and stocks noted when asking. Screens read the outcome through slots and the sums at
 * the end. Batches of the server stand in front of the others, and several methods count on that.
 */
#include "features/wine/WineMixed.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "app/TimeUtil.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {
/// The server has it not, but may have it soon.
bool isComing(const WineMixed::Batch& batch) {
  return batch.state == WineMixed::Batch::Sent || batch.state == WineMixed::Batch::Picked;
}
}  // namespace

// A drink that the store does not have counts as level 1.
int WineMixed::levelOf(int wineID) const {
  const WineStoreInfo* drink = store_.find(wineID);
  return drink ? drink->level : 1;
}

// Without a row in the table the shared default row is returned, so callers need no check for
// null.
const cspkg::CSResWine& WineMixed::rowOf(const Batch& batch) const {
  static const cspkg::CSResWine none;
  const auto* row = ResManager::row<cspkg::CSResWine>(batch.wineID, levelOf(batch.wineID));
  return row ? *row : none;
}

std::vector<std::uint32_t> WineMixed::send() {
  askedAt_ = TimeUtil::getServerTime();
  std::vector<std::uint32_t> drinks;
  for (Batch& batch : batches) {
    if (batch.state != Batch::Picked) continue;
    batch.state = Batch::Sent;
    const WineStoreInfo* drink = store_.find(batch.wineID);
    // The stock at this moment is what take compares with later, to see whether a batch was
    // finished in the meantime.
    batch.stock = drink ? drink->curStoreNum : 0;
    drinks.push_back(static_cast<std::uint32_t>(batch.wineID));
  }
  return drinks;
}

void WineMixed::refuse() {
  // The view hands out references to the states, so the batches themselves are changed.
  std::ranges::replace(batches | std::views::transform(&Batch::state), Batch::Sent, Batch::Refused);
}

// With 3 places and 3 batches, one of them refused, 2 count and there is room. While the glass has
// no row, it opens 0 places and the queue is full even when empty.
bool WineMixed::full() const {
  const auto refused = std::ranges::count(batches, Batch::Refused, &Batch::state);
  return static_cast<int>(batches.size() - refused) >= getMixGlassNum();
}

// Does not ask full() itself. The whole batch is replaced, so nothing of the refused one stays
// behind.
void WineMixed::pick(int wineID) {
  const auto refused = std::ranges::find(batches, Batch::Refused, &Batch::state);
  const Batch picked{.wineID = wineID};
  refused != batches.end() ? void(*refused = picked) : batches.push_back(picked);
}

int WineMixed::takeOut() {
  askedAt_ = TimeUtil::getServerTime();
  const auto found = std::ranges::find(batches, Batch::Marked, &Batch::leaving);
  if (found == batches.end()) return -1;
  // Asked tells tookOut later which batch was meant, even if its place has changed by then.
  found->leaving = Batch::Asked;
  return static_cast<int>(found - batches.begin());
}

// marks_ is left alone, so the batches behind move up under the marks of other places. Does
// nothing when no batch was asked for.
void WineMixed::tookOut() {
  const auto found = std::ranges::find(batches, Batch::Asked, &Batch::leaving);
  if (found != batches.end()) batches.erase(found);
}

// Splits the batches by who has them, settles which requests the server has carried out, reads
// what was finished from the difference in length, and rebuilds the list from the server's queue.
// Refused batches travel with the picked ones and keep their order behind it.
std::vector<WineMixed::Finished> WineMixed::take(const cspkg::CSMixingGlass& queue, Certainty certainty) {
  std::vector<Batch> had, sent, picked;
  for (const Batch& batch : batches) {
    (batch.state == Batch::AtServer ? had : batch.state == Batch::Sent ? sent : picked).push_back(batch);
  }
  // Guesses at what the server started from: without the batch to be taken out, or with all that
  // was sent.
  std::vector<Batch> without = had, with = had;
  with.insert(with.end(), sent.begin(), sent.end());
  if (const auto out = std::ranges::find(without, Batch::Asked, &Batch::leaving); out != without.end()) {
    without.erase(out);
  }
  const double ifArrived = distance(with, queue), ifLost = distance(had, queue);
  // Where all would be done by now either way, the stock tells.
  const auto inStock = [this](const Batch& batch) {
    const WineStoreInfo* drink = store_.find(batch.wineID);
    return drink && drink->curStoreNum > batch.stock;
  };
  // Certain answers skip the comparison. Otherwise the sent batches count as arrived if that fits
  // better, or fits equally well and the stock of one has grown since it was sent. If not, they
  // are picked again, ahead of the later picks.
  if (certainty == AllArrived || ifArrived < ifLost ||
      (ifArrived == ifLost && std::ranges::any_of(sent, inStock))) {
    had = with;
  } else {
    for (Batch& batch : sent) batch.state = Batch::Picked;
    picked.insert(picked.begin(), sent.begin(), sent.end());
  }
  if (certainty == Unsure) {
    // Only a better fit shows that the batch was taken out. On a tie it stays, and its request is
    // dropped by the next line.
    if (distance(without, queue) < distance(had, queue)) had = without;
    std::ranges::replace(had | std::views::transform(&Batch::leaving), Batch::Asked, Batch::Stays);
  }

  const std::size_t has = std::min<std::size_t>(queue.wineQueue.size(), WineRules::kPlaces);
  // Batches are finished from the front: with 3 known and 2 left at the server, the first is done.
  // A longer queue from the server gives 0.
  const std::size_t done = had.size() - std::min(had.size(), has);
  std::vector<Finished> finished;
  for (std::size_t i = 0; i < done; ++i) {
    // Reads the marks of the old places, so this must come before marks_ is replaced below.
    finished.push_back({had[i].wineID, levelOf(had[i].wineID), marks_[i]});
  }

  // distance reads batches, firstEnd_ and askedAt_, so the old values had to last until the
  // guesses were weighed.
  batches.clear();
  for (std::size_t i = 0; i < has; ++i) {
    // A wish to take a drink out moves up with its batch: after one is done, place 0 inherits from
    // had[1]. Batches not known before start with Stays.
    const auto leaving = done + i < had.size() ? had[done + i].leaving : Batch::Stays;
    batches.push_back({static_cast<int>(queue.wineQueue[i]), Batch::AtServer, leaving});
  }
  batches.insert(batches.end(), picked.begin(), picked.end());
  mixGlassID = static_cast<int>(queue.mixingGlassId);
  marks_ = {};
  const auto& special = queue.specialWine;
  std::copy_n(special.queue.begin(), std::min(special.queue.size(), marks_.size()), marks_.begin());
  for (std::size_t i = 0; i < colours.size(); ++i) {
    colours[i] = i < special.isAvaliable.size() && special.isAvaliable[i] != 0;
  }
  TimeUtil::setCountDownTime(TimeUtil::CD_FIRST_WINE, queue.firstWineTimeLeftInSecond);
  // Kept in ms for distance: 30 seconds left at second 1000 give 1,030,000.
  firstEnd_ = (TimeUtil::getServerSeconds() + queue.firstWineTimeLeftInSecond) * 1000;
  return finished;
}

// Plays the queue forward to now and compares what should be left. Say the first batch ends at 10
// s, the second takes 20 s and it is 15 s now: one batch is left with 15 seconds to go. If the
// server says one with 14 seconds, the distance is 1.
double WineMixed::distance(const std::vector<Batch>& had, const cspkg::CSMixingGlass& queue) const {
  constexpr double kSecond = 1000, kFar = 1e6;
  const double now = static_cast<double>(TimeUtil::getServerTime());
  const auto takes = [this](const Batch& batch) {
    return rowOf(batch).produceTimeInSecondPerUnitWine * kSecond;
  };
  std::size_t done = 0;
  double end = 0;
  for (; done < had.size(); ++done) {
    // Only the batch that was already in front has a known end; any other first one is taken to
    // start when we last asked. The comparison includes leaving, so an equal drink that moves up
    // behind an Asked one is not mistaken for it.
    const bool wasFirst = done == 0 && had[0].state == Batch::AtServer && had[0] == batches[0];
    end = wasFirst    ? static_cast<double>(firstEnd_)
          : done == 0 ? static_cast<double>(askedAt_) + takes(had[0])
                      : end + takes(had[done]);
    if (end > now) break;
  }
  const std::size_t left = had.size() - done, has = queue.wineQueue.size();
  // One batch too many or too few weighs a million seconds, so that the count goes before the
  // time.
  if (left != has) return kFar * std::abs(static_cast<double>(left) - static_cast<double>(has));
  return left == 0 ? 0 : std::abs((end - now) / kSecond - queue.firstWineTimeLeftInSecond);
}

int WineMixed::getMixGlassNum() const {
  const auto* row = ResManager::row<cspkg::CSResMixingGlass>(mixGlassID);
  return row ? std::min(static_cast<int>(row->count), WineRules::kPlaces) : 0;
}

int WineMixed::atServer() const {
  return static_cast<int>(std::ranges::count(batches, Batch::AtServer, &Batch::state));
}

// With 3 places open, 1 batch at the server and 1 picked, the states are 1, 3, 4, 5 and then 6 to
// the end.
std::array<WineMixingInfo, WineRules::kPlaces> WineMixed::slots() const {
  std::array<WineMixingInfo, WineRules::kPlaces> slots;
  const int open = getMixGlassNum(), server = atServer();
  for (int i = 0; i < WineRules::kPlaces; ++i) {
    WineMixingInfo& slot = slots[i];
    slot.index = i;
    // What the server has is shown even beyond the open places; picks there are not.
    const bool taken = i < static_cast<int>(batches.size()) && (i < open || i < server);
    if (taken) {
      const Batch& batch = batches[i];
      slot.mixState = i >= server ? WineMixingInfo::MIX_STATE_PREPARE
                      : i == 0    ? WineMixingInfo::MIX_STATE_MIXING
                                  : WineMixingInfo::MIX_STATE_RUN;
      slot.id = batch.wineID;
      slot.level = levelOf(batch.wineID);
      slot.totalTime = static_cast<int>(rowOf(batch).produceTimeInSecondPerUnitWine);
      slot.mixTime = slot.mixState == WineMixingInfo::MIX_STATE_MIXING ? firstTime() : slot.totalTime;
      slot.leaving = batch.leaving != Batch::Stays;
      slot.refused = batch.state == Batch::Refused;
    } else if (i < open) {
      slot.mixState = WineMixingInfo::MIX_STATE_FREE;
    } else if (i == std::max(open, server) && mixGlassID != 0) {
      slot.mixState = WineMixingInfo::MIX_STATE_OPEN;
      const auto* row = ResManager::row<cspkg::CSResMixingGlass>(mixGlassID);
      slot.upNeedClubLvl = row ? static_cast<int>(row->unlockClubLevel) : 0;
      continue;
    } else {
      continue;
    }
    slot.specialElement = marks_[i];
  }
  return slots;
}

double WineMixed::firstTime() const {
  return atServer() > 0 ? TimeUtil::getCountDownTime(TimeUtil::CD_FIRST_WINE) : 0;
}

double WineMixed::getMixingTime() const {
  double seconds = firstTime();
  // Waiting batches count in full: 20 seconds left on the first and two others of 60 give 140.
  for (int i = 1; i < atServer(); ++i) seconds += rowOf(batches[i]).produceTimeInSecondPerUnitWine;
  return seconds;
}

std::int64_t WineMixed::getPreMixCost() const {
  std::int64_t cost = 0;
  for (const Batch& batch : batches) {
    cost += isComing(batch) ? rowOf(batch).costPerUnitWine : 0;
  }
  return cost;
}

int WineMixed::getPreMixTime() const {
  int seconds = 0;
  for (const Batch& batch : batches) {
    if (isComing(batch)) seconds += static_cast<int>(rowOf(batch).produceTimeInSecondPerUnitWine);
  }
  return seconds;
}

void WineMixed::countComing() {
  for (WineStoreInfo& drink : store_.drinks) {
    // Starts from 0, so calling it again does not add up. It has to be called after the batches
    // change, as nothing here does so.
    drink.addStoreNum = drink.preAddStoreNum = 0;
    for (const Batch& batch : batches) {
      if (batch.wineID != drink.id || batch.state == Batch::Refused) continue;
      (batch.state == Batch::AtServer ? drink.addStoreNum : drink.preAddStoreNum) +=
          drink.row().numberPerUnitWine;
    }
  }
}

}  // namespace velora
