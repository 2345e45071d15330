/*
 * Answers from the reply held in set_, with rows that point into it. Without a reply only the
 * version has a value.
 */
#include "tables/ResTempState.h"

#include "tables/tables.schema.h"

namespace velora {

namespace {
constexpr std::uint32_t kVersion = 211;  // what a further request of the same run tells the server
}

std::uint32_t ResTempState::getResNum(std::string_view resType) {
  const ResObject found = getResObj(resType);
  // A table is found only while set_ is filled, so it can be dereferenced here. A single value is
  // its own count: RES_VER gives 211.
  return found.table ? found.table->count(*set_) : found.value.value_or(0);
}

ResObject ResTempState::getResObj(std::string_view resType) {
  if (resType == ResTypeDef::RES_VER) return {.value = kVersion};
  if (!set_) return {};
  if (resType == ResTypeDef::RES_TIME) return {.value = set_->loadTime};
  const ResTable* table = ResTable::find(resType);
  return table ? ResObject{.table = table, .rows = table->rows(*set_)} : ResObject{};
}

}  // namespace velora
