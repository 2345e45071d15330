#include "features/wine/WineMixed.h"

#include <algorithm>

#include "app/TimeUtil.h"
#include "tables/ResManager.h"

namespace velora {

int WineMixed::levelOf(int wineID) const {
  const WineStoreInfo* drink = store_.find(wineID);
  return drink ? drink->level : 1;
}

const cspkg::CSResWine& WineMixed::rowOf(const Batch& batch) const {
  static const cspkg::CSResWine none;
  const auto* row = ResManager::findResWine(batch.wineID, levelOf(batch.wineID));
  return row ? *row : none;
}

std::vector<WineMixed::Finished> WineMixed::take(const cspkg::CSMixingGlass& queue, Certainty certainty) {
  std::vector<Batch> had, picked;
  for (const Batch& batch : batches) {
    const bool arrived =
        batch.state == Batch::AtServer || (batch.state == Batch::Sent && certainty == AllArrived);
    if (arrived) had.push_back(batch);
    if (batch.state == Batch::Picked || batch.state == Batch::Refused) picked.push_back(batch);
  }
  const std::size_t has = std::min<std::size_t>(queue.wineQueue.size(), WineRules::kPlaces);
  std::size_t done = had.size() - std::min(had.size(), has);
  if (certainty == Unsure) done = std::max(done, std::min(overdue(), had.size()));
  std::vector<Finished> finished;
  for (std::size_t i = 0; i < done; ++i) {
    finished.push_back({had[i].wineID, levelOf(had[i].wineID), marks_[i]});
  }

  batches.clear();
  for (std::size_t i = 0; i < has; ++i) {
    const bool leaving = done + i < had.size() && had[done + i].leaving;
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
  return finished;
}

std::size_t WineMixed::overdue() const {
  // The countdown stops at 0; what came after the first batch is told by the server's queue.
  return atServer() > 0 && firstTime() <= 0 ? 1 : 0;
}

int WineMixed::getMixGlassNum() const {
  const auto* row = ResManager::findResMixGlass(mixGlassID);
  return row ? std::min(static_cast<int>(row->count), WineRules::kPlaces) : 0;
}

int WineMixed::atServer() const {
  return static_cast<int>(std::ranges::count(batches, Batch::AtServer, &Batch::state));
}

std::array<WineMixingInfo, WineRules::kPlaces> WineMixed::slots() const {
  std::array<WineMixingInfo, WineRules::kPlaces> slots;
  const int open = getMixGlassNum(), server = atServer();
  for (int i = 0; i < WineRules::kPlaces; ++i) {
    WineMixingInfo& slot = slots[i];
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
      slot.leaving = batch.leaving;
    } else if (i < open) {
      slot.mixState = WineMixingInfo::MIX_STATE_FREE;
    } else if (i == std::max(open, server) && mixGlassID != 0) {
      slot.mixState = WineMixingInfo::MIX_STATE_OPEN;
      const auto* row = ResManager::findResMixGlass(mixGlassID);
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
  for (int i = 1; i < atServer(); ++i) seconds += rowOf(batches[i]).produceTimeInSecondPerUnitWine;
  return seconds;
}

std::int64_t WineMixed::getPreMixCost() const {
  std::int64_t cost = 0;
  for (const Batch& batch : batches)
    cost += batch.state == Batch::AtServer ? 0 : rowOf(batch).costPerUnitWine;
  return cost;
}

int WineMixed::getPreMixTime() const {
  int seconds = 0;
  for (const Batch& batch : batches) {
    if (batch.state != Batch::AtServer)
      seconds += static_cast<int>(rowOf(batch).produceTimeInSecondPerUnitWine);
  }
  return seconds;
}

void WineMixed::countComing() {
  for (WineStoreInfo& drink : store_.drinks) {
    drink.addStoreNum = drink.preAddStoreNum = 0;
    for (const Batch& batch : batches) {
      if (batch.wineID != drink.id) continue;
      (batch.state == Batch::AtServer ? drink.addStoreNum : drink.preAddStoreNum) +=
          drink.row().numberPerUnitWine;
    }
  }
}

}  // namespace velora
