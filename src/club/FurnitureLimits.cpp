/*
 * Judges a club's pieces, kind by kind, against the columns of its expansion row. The table in
 * all() ties a type and its subtypes to two columns; countIn() counts the matching pieces and
 * limitWarning() goes through the table until one number is wrong. getNextAddExpanCount() takes
 * one of the same columns and searches the rows of larger clubs for a higher value.
 */
#include "club/FurnitureLimits.h"

#include <algorithm>

#include "tables/ResManager.h"

namespace velora {

namespace {

constexpr int kLargestExpansion = 23;

}  // namespace

const std::vector<FurnitureKind>& FurnitureKind::all() {
  using E = cspkg::CSResExpansion;
  // Made once and kept, so the pointers from of() stay valid. No two entries share a type and
  // subtype, so a piece counts for one kind at most.
  static const std::vector<FurnitureKind> kinds{
      {1, {1}, &E::MaxDanceCount, &E::MinDanceCount, "舞池", "舞池"},
      {1, {2}, &E::MaxDanceStopCount, &E::MinDanceStopCount, "跳舞台", "跳舞台"},
      {2, {1}, &E::MaxAudioCount, &E::MinAudioCount, "音箱", "音响"},
      {2, {2}, &E::MaxDJCount, &E::MinDJCount, "DJ台", "DJ台"},
      {3, {}, &E::MaxBarCount, &E::MinBarCount, "吧台", "吧台"},
      {4, {1}, &E::MaxSingleChairCount, &E::MinSingleChairCount, "单人椅", "单人座椅"},
      {4, {2}, &E::MaxDoubleChairCount, &E::MinDoubleChairCount, "双人椅", "双人座椅"},
      {4, {3, 4}, &E::MaxSofaCount, &E::MinSofaCount, "卡座", "卡座"},
      {9, {1}, &E::MaxFurnishingsCount, &E::MinFurnishingsCount, "摆设", "摆设"},
      {9, {2}, &E::MaxScreenCount, &E::MinScreenCount, "屏风", "屏风"},
      {9, {3}, &E::MaxLampCount, &E::MinLampCount, "饰灯", "饰灯"},
      {8, {}, &E::MaxLightCount, &E::MinLightCount, "光效", "光效"},
      {10, {}, &E::MaxLuxuryCount, nullptr, "奢侈品", "奢侈品"},
      {11, {}, &E::MaxCommericalCount, nullptr, "商业家具", "商业家具"},
  };
  return kinds;
}

bool FurnitureKind::includes(int type, int subType) const {
  // Subtypes 3 and 4 of type 4 fill one limit together: two of the one and one of the other count
  // as three.
  return type == typeID &&
         (subTypeIDs.empty() || std::find(subTypeIDs.begin(), subTypeIDs.end(), subType) != subTypeIDs.end());
}

int FurnitureKind::countIn(const FurnitureRows& pieces) const {
  return static_cast<int>(
      std::count_if(pieces.begin(), pieces.end(), [&](const auto* row) { return includes(*row); }));
}

const FurnitureKind* FurnitureKind::of(int typeID, int subTypeID) {
  for (const FurnitureKind& kind : all()) {
    if (kind.includes(typeID, subTypeID)) return &kind;
  }
  return nullptr;
}

int getNextAddExpanCount(const cspkg::CSResExpansion& now, FurnitureKind::Limit limit) {
  // With an equal limit at 6 and a higher one at 7, a club at 5 gets 2. A level without a row is
  // passed over but still counts as a step.
  for (int level = now.ExpansionID + 1; level <= kLargestExpansion; ++level) {
    const auto* row = ResManager::row<cspkg::CSResExpansion>(level);
    if (row && row->*limit > now.*limit) return level - static_cast<int>(now.ExpansionID);
  }
  return 0;
}

std::string limitWarning(const FurnitureRows& pieces, const cspkg::CSResExpansion& expansion, bool party) {
  for (const FurnitureKind& kind : FurnitureKind::all()) {
    const bool forParty = kind.includes(FurnitureRow::FRN_TYPE_DANCE, 1) ||
                          kind.includes(FurnitureRow::FRN_TYPE_DJ, 2) ||
                          kind.includes(FurnitureRow::FRN_TYPE_COUNTER, 1);
    if (party && !forParty) continue;
    const auto count = static_cast<std::uint32_t>(kind.countIn(pieces));
    // Kinds without a minimum must be skipped here, since there is no column to read.
    if (kind.least && count < expansion.*kind.least) return std::string(kind.nameInSave) + "数量过少";
    if (!party && count > expansion.*kind.most) return std::string(kind.nameInSave) + "数量过多";
  }
  return "";
}

}  // namespace velora
