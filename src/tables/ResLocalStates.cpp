/*
 * Moves tables between the key-value store and memory. Look-ups go through read(), which fetches
 * and decodes a table once and keeps the entry in read_, so that later look-ups get the same rows.
 * start() writes a set out table by table, and getCsRes() builds a whole set from the store again
 * without using read_.
 */
#include "tables/ResLocalStates.h"

#include "base/Log.h"
#include "core/LocalStorage.h"
#include "tables/tables.schema.h"

namespace velora {

namespace {
constexpr std::uint32_t kStoredVersion = 209;  // of the rows
}

ResCacheMgr::ResCacheMgr()
    : store_{LocalStorage::getData, LocalStorage::saveData, LocalStorage::deleteStorage} {}

bool ResCacheMgr::SaveRes(std::string_view resName, const ResEntry* resData) {
  if (!resData) return false;
  if (auto bytes = ResSerialize::instance().srlzRes(resName, resData->ResData, resData->ResNum)) {
    store_.saveData(resName, *bytes);
  }
  return true;
}

std::optional<ResEntry> ResCacheMgr::getRes(std::string_view resName, const ResSet& holder) {
  const std::any stored = store_.getData(resName);
  // The pointer form of any_cast gives null both for an empty value and for one of another type,
  // so either counts as not stored.
  if (const auto* bytes = std::any_cast<std::vector<std::uint8_t>>(&stored)) {
    return ResSerialize::instance().deSrzRes(resName, *bytes, holder);
  }
  trace("Res cache mgr getRes == null, resName = ", resName);
  return std::nullopt;
}

const ResEntry* ResLocalStates::read(std::string_view resType) {
  auto known = read_.find(resType);
  if (known == read_.end()) {
    auto entry = cache_.getRes(resType);
    if (!entry) return nullptr;
    // A std::map never moves its entries, so pointers given out earlier stay valid while further
    // tables are read in. Only clearing read_ ends them.
    known = read_.emplace(resType, std::move(*entry)).first;
  }
  return &known->second;
}

std::uint32_t ResLocalStates::getResNum(std::string_view resType) {
  const ResEntry* entry = read(resType);
  return entry ? entry->ResNum : 0;
}

ResObject ResLocalStates::getResObj(std::string_view resType) {
  const ResEntry* entry = read(resType);
  return entry ? entry->ResData : ResObject{};
}

ResSet ResLocalStates::getCsRes() {
  auto set = std::make_shared<cspkg::CSResourceRsp>();
  for (const ResTable& table : ResTable::all()) {
    // Each table is decoded straight into the one shared set. The first that is not stored makes
    // the whole result null.
    const auto entry = cache_.getRes(table.name, set);
    if (!entry) return nullptr;
    table.count(*set) = entry->ResNum;
  }
  return set;
}

bool ResLocalStates::clearLocalCache() {
  read_.clear();
  cache_.clearLocalCache(ResTypeDef::RES_TIME);
  cache_.clearLocalCache(ResTypeDef::RES_VER);
  for (const ResTable& table : ResTable::all()) cache_.clearLocalCache(table.name);
  return true;
}

void ResLocalStates::start(const ResSet& context) {
  if (!context) return;
  // Entries decoded earlier would hide what is stored below. Rows that were handed out from them
  // end here too.
  read_.clear();
  for (const ResTable& table : ResTable::all()) {
    const ResEntry entry{.ResNum = table.count(*context),
                         .ResData = {.table = &table, .rows = table.rows(*context)}};
    if (entry.ResNum != 0) cache_.SaveRes(table.name, &entry);
  }
  const ResEntry version{.ResData = {.value = kStoredVersion}}, time{.ResData = {.value = context->loadTime}};
  cache_.SaveRes(ResTypeDef::RES_VER, &version);
  cache_.SaveRes(ResTypeDef::RES_TIME, &time);
}

}  // namespace velora
