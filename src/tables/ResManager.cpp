/*
 * Sends each look-up to whichever state is current and turns its counts and untyped rows into
 * typed results. The state is asked for anew on every call, so that a switch takes effect at once.
 * The searches run over walk() and give pointers into the state's own rows, not copies: they must
 * not be kept past a new reply, a switch of state or a clearing of the cache.
 */
#include "tables/ResManager.h"

#include <algorithm>
#include <stdexcept>

#include "base/Log.h"
#include "tables/ResStatesMachine.h"
#include "tables/codes.schema.h"
#include "tables/tables.schema.h"

namespace velora {
namespace {

IResState& state() {
  return ResStatesMachine::instance().curState();
}

/// The rows below the table's count, as far as they arrived.
template <class Row>
std::span<const Row> walk(const char* table, const char* shortTrace = nullptr) {
  const std::uint32_t count = state().getResNum(table);
  const auto rows = ResManager::rows<Row>();
  if (count > rows.size() && shortTrace) trace(shortTrace, " num > vecResDec.length");
  // Count and rows are asked for separately and may differ, so the smaller one rules: a count of 5
  // with 3 rows gives 3, and a count of 3 with 5 rows gives 3 as well.
  return rows.first(std::min<std::size_t>(count, rows.size()));
}

template <class Row, class Wanted>
std::vector<const Row*> all(std::span<const Row> rows, Wanted wanted) {
  std::vector<const Row*> found;
  for (const Row& row : rows) {
    if (wanted(row)) found.push_back(&row);
  }
  return found;
}

template <class Row, class Wanted>
const Row* first(std::span<const Row> rows, Wanted wanted) {
  const auto found = std::find_if(rows.begin(), rows.end(), wanted);
  return found == rows.end() ? nullptr : &*found;
}

}  // namespace

void ResManager::onCSResource(const ResSet& csRes) {
  // The blank reply takes over the load time, so that a new time alone does not count as a
  // difference. csRes must not be null.
  const cspkg::CSResourceRsp nothingNew{.loadTime = csRes->loadTime, .isUpdate = cspkg::CS_UPDATE_RES_NO};
  if (*csRes == nothingNew) return;
  state().start(csRes);  // the local state stores it
  // The order matters: state() means the local state before the switch and the temporary one after
  // it, and the latter has no tables until its own start(). When a later reply comes in, the
  // temporary state is current already, so nothing is switched and both calls hand it the same
  // set.
  ResStatesMachine::instance().turnState(ResStatesMachine::RES_STATE_TEMP);
  state().start(csRes);
}

bool ResManager::isTableInfoRight() {
  // While the local state is current, this decodes the named tables from the store until one is
  // missing, so it costs far more than the pointer check of the temporary state.
  return state().getCsRes() != nullptr;
}
std::uint32_t ResManager::getResVersion() {
  return state().getResObj(ResTypeDef::RES_VER).value.value_or(0);
}
std::uint32_t ResManager::getResTime() {
  return state().getResObj(ResTypeDef::RES_TIME).value.value_or(0);
}
std::uint32_t ResManager::getResNum(std::string_view resType) {
  return state().getResNum(resType);
}
void ResManager::onUserLocalSave() {
  ResStatesMachine::instance().turnState(ResStatesMachine::RES_STATE_LOCAL);
}
bool ResManager::clearLocalCache() {
  return state().clearLocalCache();
}

const ResTable& ResManager::tableWith(const wire::Type& row) {
  const auto tables = ResTable::all();
  // Compares addresses, not contents, so a row type must have a single descriptor. rows<Row>()
  // keeps the result in a static, so the search runs once for each row type that is found.
  const auto found =
      std::ranges::find_if(tables, [&](const ResTable& table) { return &table.row() == &row; });
  if (found == tables.end()) throw std::logic_error(std::string("no table has a name for ") + row.name);
  return *found;
}

const void* ResManager::heldRows(const ResTable& table) {
  // A count of 0 hides the rows, even if the list has some.
  return state().getResNum(table.name) == 0 ? nullptr : state().getResObj(table.name).rows;
}

std::vector<const cspkg::CSResNPCAction*> ResManager::getResNPCByType(std::uint32_t profession) {
  return all(walk<cspkg::CSResNPCAction>(ResTypeDef::RES_NPC_ACTION, "getResNPCByType"),
             [&](auto& row) { return row.Profession == profession; });
}

std::vector<const cspkg::CSResNPCAction*> ResManager::getResVWarNPC() {
  return all(walk<cspkg::CSResNPCAction>(ResTypeDef::RES_NPC_ACTION, "getResNPCByType"),
             [](auto& row) { return row.isFight > 0; });
}

std::vector<const cspkg::CSResDecoration*> ResManager::getResDecorationByType(std::uint32_t typeID) {
  return all(walk<cspkg::CSResDecoration>(ResTypeDef::RES_DECORATION, "getResDecorationByType"),
             [&](auto& row) { return row.TypeID == typeID; });
}

std::int32_t ResManager::getResDecorationTypeById(std::uint32_t ID) {
  // Has to come before the search, which would answer -1 for an empty table too.
  if (state().getResNum(ResTypeDef::RES_DECORATION) == 0) return 0;
  const auto* found =
      first(walk<cspkg::CSResDecoration>(ResTypeDef::RES_DECORATION, "getResDecorationByType"),
            [&](auto& row) { return row.ID == ID; });
  return found ? static_cast<std::int32_t>(found->TypeID) : -1;
}

const cspkg::CSResNeutralVampireAttr* ResManager::findResNeturalVampireType(std::int32_t type, bool bFirst) {
  // The cast wraps negative types: -1 is looked for as 4294967295.
  const auto found = all(walk<cspkg::CSResNeutralVampireAttr>(ResTypeDef::RES_NETURAL_VAMPIRE),
                         [&](auto& row) { return row.type == static_cast<std::uint32_t>(type); });
  return found.empty() ? nullptr : bFirst ? found.front() : found.back();
}

const cspkg::CSResNeutralVampireAttr* ResManager::findResNeturalVampireTypeLv(std::int32_t type,
                                                                              std::int32_t level) {
  return first(walk<cspkg::CSResNeutralVampireAttr>(ResTypeDef::RES_NETURAL_VAMPIRE), [&](auto& row) {
    return row.type == static_cast<std::uint32_t>(type) && row.level == static_cast<std::uint32_t>(level);
  });
}

}  // namespace velora
