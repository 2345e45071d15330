#include "tables/ResManager.h"

#include "base/Log.h"
#include "tables/ResStatesMachine.h"
#include "tables/codes.schema.h"
#include "tables/tables.schema.h"

namespace velora {
namespace {

IResState& state() {
  return ResStatesMachine::instance().curState();
}

template <class Row>
const std::vector<Row>* rowsOf(const char* table) {
  return state().getResNum(table) == 0 ? nullptr : state().getResObj(table).rowsAs<Row>();
}

/// How far a key lies behind a row's, in 32 bits.
std::int32_t order(std::int32_t key, std::uint32_t rowKey) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(key) - rowKey);
}

/// The index at which `orderAt` is 0, found by halving; -1 without one.
template <class OrderAt>
std::ptrdiff_t halve(std::size_t count, OrderAt orderAt) {
  std::ptrdiff_t low = 0, high = static_cast<std::ptrdiff_t>(count) - 1;
  while (low <= high) {
    const std::ptrdiff_t middle = (low + high) / 2;
    const std::int32_t behind = orderAt(middle);
    if (behind == 0) return middle;
    behind < 0 ? high = middle - 1 : low = middle + 1;
  }
  return -1;
}

template <class Row>
const Row* findRow(const char* table, std::uint32_t Row::*attr, std::int32_t key) {
  const std::vector<Row>* rows = rowsOf<Row>(table);
  if (!rows) return nullptr;
  const std::ptrdiff_t found =
      halve(rows->size(), [&](std::ptrdiff_t i) { return order(key, (*rows)[i].*attr); });
  return found < 0 ? nullptr : &(*rows)[found];
}

/// The rows below the table's count, as far as they arrived. None without a table.
template <class Row>
std::span<const Row> walk(const char* table, const char* shortTrace = nullptr) {
  const std::uint32_t count = state().getResNum(table);
  const std::vector<Row>* rows = rowsOf<Row>(table);
  if (!rows) return {};
  if (count > rows->size() && shortTrace) trace(shortTrace, " num > vecResDec.length");
  return std::span(*rows).first(std::min<std::size_t>(count, rows->size()));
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
  const cspkg::CSResourceRsp nothingNew{.loadTime = csRes->loadTime, .isUpdate = cspkg::CS_UPDATE_RES_NO};
  if (*csRes == nothingNew) return;
  state().start(csRes);  // the local state stores it
  ResStatesMachine::instance().turnState(ResStatesMachine::RES_STATE_TEMP);
  state().start(csRes);
}

bool ResManager::isTableInfoRight() {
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

const void* ResManager::findResObject(std::string_view resName, std::string_view attr, std::int32_t key,
                                      std::string_view secAttr, std::optional<std::int32_t> secKey) {
  if (state().getResNum(resName) == 0) return nullptr;
  const ResObject found = state().getResObj(resName);
  if (!found.rows) return nullptr;
  const wire::Type& row = found.table->row();
  auto fieldOf = [&](std::string_view name) {
    const auto field =
        std::find_if(row.fields.begin(), row.fields.end(), [&](auto& f) { return f.name == name; });
    return field == row.fields.end() ? nullptr : &*field;
  };
  const wire::Field* first = fieldOf(attr);
  const wire::Field* second = secKey ? fieldOf(secAttr) : nullptr;
  if (!first) return nullptr;

  std::size_t count = 0;
  const char* rows = static_cast<const char*>(row.view(found.rows, count));
  auto keyOf = [&](std::ptrdiff_t i, const wire::Field& field) {
    return *reinterpret_cast<const std::uint32_t*>(rows + i * row.size + field.offset);
  };
  const std::ptrdiff_t at = halve(count, [&](std::ptrdiff_t i) {
    const std::int32_t behind = order(key, keyOf(i, *first));
    return behind == 0 && second ? order(*secKey, keyOf(i, *second)) : behind;
  });
  return at < 0 ? nullptr : rows + at * row.size;
}

// Rows by key, and whole tables

const cspkg::CSResUpgrade* ResManager::findResUpgrade(std::uint32_t level) {
  return findRow(ResTypeDef::RES_UPGRADE, &cspkg::CSResUpgrade::Level, level);
}
const std::vector<cspkg::CSResUpgrade>* ResManager::getResUpgrade() {
  return rowsOf<cspkg::CSResUpgrade>(ResTypeDef::RES_UPGRADE);
}
const cspkg::CSResExpansion* ResManager::findResExpansion(std::uint32_t expansionID) {
  return findRow(ResTypeDef::RES_EXPANSION, &cspkg::CSResExpansion::ExpansionID, expansionID);
}
const cspkg::CSResDecoration* ResManager::findResDecoration(std::uint32_t id) {
  return findRow(ResTypeDef::RES_DECORATION, &cspkg::CSResDecoration::ID, id);
}
const cspkg::CSResNPCAction* ResManager::findResNPCAction(std::uint32_t id) {
  return findRow(ResTypeDef::RES_NPC_ACTION, &cspkg::CSResNPCAction::NPCID, id);
}
const cspkg::CSResPackage* ResManager::findResPackage(std::uint32_t id) {
  return findRow(ResTypeDef::RES_PACKAGE, &cspkg::CSResPackage::id, id);
}
const std::vector<cspkg::CSResPackage>* ResManager::getResPackage() {
  return rowsOf<cspkg::CSResPackage>(ResTypeDef::RES_PACKAGE);
}
const cspkg::CSResEvilVampireAttr* ResManager::findResEvilVampire(std::uint32_t id) {
  return findRow(ResTypeDef::RES_EVIL_VAMPIRE, &cspkg::CSResEvilVampireAttr::id, id);
}
const cspkg::CSResNeutralVampireAttr* ResManager::findResNeturalVampire(std::uint32_t id) {
  return findRow(ResTypeDef::RES_NETURAL_VAMPIRE, &cspkg::CSResNeutralVampireAttr::id, id);
}
const cspkg::CSResWine* ResManager::findResWine(std::int32_t id, std::uint32_t level) {
  return static_cast<const cspkg::CSResWine*>(findResObject(ResTypeDef::RES_WINE, "id", id, "level", level));
}
const cspkg::CSResMixingGlass* ResManager::findResMixGlass(std::int32_t id) {
  return findRow(ResTypeDef::RES_MIX_GLASS, &cspkg::CSResMixingGlass::id, id);
}
const cspkg::CSResTask* ResManager::findResTask(std::int32_t id) {
  return findRow(ResTypeDef::RES_TASK, &cspkg::CSResTask::id, id);
}
const std::vector<cspkg::CSResTask>* ResManager::getResTask() {
  return rowsOf<cspkg::CSResTask>(ResTypeDef::RES_TASK);
}
const std::vector<cspkg::CSResHotList>* ResManager::getResHotlist() {
  return rowsOf<cspkg::CSResHotList>(ResTypeDef::RES_HOTLIST);
}
const cspkg::CSResAvatar* ResManager::findResAvatar(std::int32_t id) {
  return findRow(ResTypeDef::RES_AVATAR, &cspkg::CSResAvatar::id, id == 0 ? 1 : id);
}
const std::vector<cspkg::CSResAvatar>* ResManager::getResAvatar() {
  return rowsOf<cspkg::CSResAvatar>(ResTypeDef::RES_AVATAR);
}
const cspkg::CSResHire* ResManager::findResHire(std::uint32_t level) {
  return findRow(ResTypeDef::RES_HIRE, &cspkg::CSResHire::friendLevel, level);
}
const std::vector<cspkg::CSResHire>* ResManager::getResHire() {
  return rowsOf<cspkg::CSResHire>(ResTypeDef::RES_HIRE);
}
const cspkg::CSResCharm* ResManager::findResCharm(std::int32_t charmLv) {
  return findRow(ResTypeDef::RES_CHARM, &cspkg::CSResCharm::level, charmLv);
}
const std::vector<cspkg::CSResCharm>* ResManager::getResCharm() {
  return rowsOf<cspkg::CSResCharm>(ResTypeDef::RES_CHARM);
}
const cspkg::CSResInteractRewards* ResManager::findResPartyAction(std::int32_t actionID) {
  return findRow(ResTypeDef::RES_PARTY_ACTION, &cspkg::CSResInteractRewards::id, actionID);
}
const std::vector<cspkg::CSResInteractRewards>* ResManager::getResPartyAction() {
  return rowsOf<cspkg::CSResInteractRewards>(ResTypeDef::RES_PARTY_ACTION);
}
const cspkg::CSResPartyScore* ResManager::findResPartyScore(std::int32_t id) {
  return findRow(ResTypeDef::RES_PARTY_RESULT, &cspkg::CSResPartyScore::id, id);
}
const std::vector<cspkg::CSResPartyScore>* ResManager::getResPartyScore() {
  return rowsOf<cspkg::CSResPartyScore>(ResTypeDef::RES_PARTY_RESULT);
}
const cspkg::CSResDayGift* ResManager::findResLotto(std::int32_t id) {
  return findRow(ResTypeDef::RES_LOTTO, &cspkg::CSResDayGift::id, id);
}
const std::vector<cspkg::CSResDayGift>* ResManager::getResLotto() {
  return rowsOf<cspkg::CSResDayGift>(ResTypeDef::RES_LOTTO);
}
const cspkg::CSResScene* ResManager::findResScene(std::int32_t id) {
  return findRow(ResTypeDef::RES_SCENE, &cspkg::CSResScene::id, id);
}
const std::vector<cspkg::CSResScene>* ResManager::getResScene() {
  return rowsOf<cspkg::CSResScene>(ResTypeDef::RES_SCENE);
}
const cspkg::CSResExchange* ResManager::findResExchange(std::int32_t id) {
  return findRow(ResTypeDef::RES_EXCHANGE, &cspkg::CSResExchange::id, id);
}
const std::vector<cspkg::CSResExchange>* ResManager::getResExchange() {
  return rowsOf<cspkg::CSResExchange>(ResTypeDef::RES_EXCHANGE);
}
const cspkg::CSResSpecialGuest* ResManager::findResUnlockNPC(std::int32_t id) {
  return findRow(ResTypeDef::RES_UNLOCKNPC, &cspkg::CSResSpecialGuest::id, id);
}
const std::vector<cspkg::CSResSpecialGuest>* ResManager::getResUnlockNPC() {
  return rowsOf<cspkg::CSResSpecialGuest>(ResTypeDef::RES_UNLOCKNPC);
}
const std::vector<cspkg::CSResVermoVIPGift>* ResManager::getResVermoVIP() {
  return rowsOf<cspkg::CSResVermoVIPGift>(ResTypeDef::RES_VERMO_VIP);
}
const cspkg::CSResCalixVIPGift* ResManager::findResCalixVIP(std::int32_t vipLevel) {
  return findRow(ResTypeDef::RES_CALIX_VIP, &cspkg::CSResCalixVIPGift::level, vipLevel);
}
const std::vector<cspkg::CSResCalixVIPGift>* ResManager::getResCalixVIP() {
  return rowsOf<cspkg::CSResCalixVIPGift>(ResTypeDef::RES_CALIX_VIP);
}
const cspkg::CSResGiftPackage* ResManager::findResGiftPackage(std::int32_t id) {
  return findRow(ResTypeDef::RES_GIFTPACKAGE, &cspkg::CSResGiftPackage::id, id);
}
const std::vector<cspkg::CSResGiftPackage>* ResManager::getResGiftPackge() {
  return rowsOf<cspkg::CSResGiftPackage>(ResTypeDef::RES_GIFTPACKAGE);
}
const std::vector<cspkg::CSResNotice>* ResManager::getResAds() {
  return rowsOf<cspkg::CSResNotice>(ResTypeDef::RES_ADS);
}
const cspkg::CSResPartyCity* ResManager::findResCity(std::int32_t id) {
  return findRow(ResTypeDef::RES_CITY, &cspkg::CSResPartyCity::provinceId, id);
}
const std::vector<cspkg::CSResPartyCity>* ResManager::getResCity() {
  return rowsOf<cspkg::CSResPartyCity>(ResTypeDef::RES_CITY);
}
const cspkg::CSResVIPRights* ResManager::findResVipRights(std::int32_t id) {
  return findRow(ResTypeDef::RES_VIP_RIGHT, &cspkg::CSResVIPRights::level, id);
}
const std::vector<cspkg::CSResVIPRights>* ResManager::getResVipRights() {
  return rowsOf<cspkg::CSResVIPRights>(ResTypeDef::RES_VIP_RIGHT);
}
const cspkg::CSResRoomDecoration* ResManager::findResSRoomFrn(std::int32_t id) {
  return findRow(ResTypeDef::RES_SROOM_FRN, &cspkg::CSResRoomDecoration::ID, id);
}
const std::vector<cspkg::CSResRoomDecoration>* ResManager::getResSRoomFrn() {
  return rowsOf<cspkg::CSResRoomDecoration>(ResTypeDef::RES_SROOM_FRN);
}
const cspkg::CSResRoomGuestAttr* ResManager::findResSRoomGuest(std::int32_t id) {
  return findRow(ResTypeDef::RES_SROOM_GUEST, &cspkg::CSResRoomGuestAttr::id, id);
}
const std::vector<cspkg::CSResRoomGuestAttr>* ResManager::getResSRoomGuest() {
  return rowsOf<cspkg::CSResRoomGuestAttr>(ResTypeDef::RES_SROOM_GUEST);
}
const cspkg::CSResRoomAttr* ResManager::findResSRoomProp(std::int32_t id) {
  return findRow(ResTypeDef::RES_SROOM_PROP, &cspkg::CSResRoomAttr::level, id);
}
const std::vector<cspkg::CSResRoomAttr>* ResManager::getResSRoomProp() {
  return rowsOf<cspkg::CSResRoomAttr>(ResTypeDef::RES_SROOM_PROP);
}
const cspkg::CSResRoomStyle* ResManager::findResSRoomStyle(std::int32_t id) {
  return findRow(ResTypeDef::RES_SROOM_STYLE, &cspkg::CSResRoomStyle::id, id);
}
const std::vector<cspkg::CSResRoomStyle>* ResManager::getResSRoomStyle() {
  return rowsOf<cspkg::CSResRoomStyle>(ResTypeDef::RES_SROOM_STYLE);
}
const cspkg::CSResStarGuestAttr* ResManager::findResSRoomStarGuest(std::int32_t id) {
  return findRow(ResTypeDef::RES_SROOM_STARGUEST, &cspkg::CSResStarGuestAttr::id, id);
}
const std::vector<cspkg::CSResStarGuestAttr>* ResManager::getResSRoomStarGuest() {
  return rowsOf<cspkg::CSResStarGuestAttr>(ResTypeDef::RES_SROOM_STARGUEST);
}
const cspkg::CSResCloseFriend* ResManager::findResCloseFriend(std::int32_t id) {
  return findRow(ResTypeDef::RES_CLOSE_FRIEND, &cspkg::CSResCloseFriend::id, id);
}
const std::vector<cspkg::CSResCloseFriend>* ResManager::getResCloseFriend() {
  return rowsOf<cspkg::CSResCloseFriend>(ResTypeDef::RES_CLOSE_FRIEND);
}
const cspkg::CSResBarmanRewards* ResManager::findResMixerLucky(std::int32_t id) {
  return findRow(ResTypeDef::RES_MIXER_LUCKY, &cspkg::CSResBarmanRewards::id, id);
}
const std::vector<cspkg::CSResBarmanRewards>* ResManager::getResMixerLucky() {
  return rowsOf<cspkg::CSResBarmanRewards>(ResTypeDef::RES_MIXER_LUCKY);
}
const cspkg::CSResShopHome* ResManager::findResShopHome(std::int32_t id) {
  return findRow(ResTypeDef::RES_SHOP_HOME, &cspkg::CSResShopHome::id, id);
}
const std::vector<cspkg::CSResShopHome>* ResManager::getResShopHome() {
  return rowsOf<cspkg::CSResShopHome>(ResTypeDef::RES_SHOP_HOME);
}
const cspkg::CSResThemeParty* ResManager::findResThemeParty(std::int32_t id) {
  return findRow(ResTypeDef::RES_THEME_PARTY, &cspkg::CSResThemeParty::id, id);
}
const std::vector<cspkg::CSResThemeParty>* ResManager::getResThemeParty() {
  return rowsOf<cspkg::CSResThemeParty>(ResTypeDef::RES_THEME_PARTY);
}
const cspkg::CSResSeed* ResManager::findResSeed(std::int32_t id) {
  return findRow(ResTypeDef::RES_GARDEN_SEED, &cspkg::CSResSeed::id, id);
}
const std::vector<cspkg::CSResSeed>* ResManager::getResSeed() {
  return rowsOf<cspkg::CSResSeed>(ResTypeDef::RES_GARDEN_SEED);
}
const cspkg::CSResFlowerpot* ResManager::findResGardenExpend(std::int32_t id) {
  return findRow(ResTypeDef::RES_GARDEN_EXP, &cspkg::CSResFlowerpot::id, id);
}
const std::vector<cspkg::CSResFlowerpot>* ResManager::getResGardenExpend() {
  return rowsOf<cspkg::CSResFlowerpot>(ResTypeDef::RES_GARDEN_EXP);
}
const cspkg::CSResTitle* ResManager::findResTitle(std::int32_t id) {
  return findRow(ResTypeDef::RES_TITLE, &cspkg::CSResTitle::id, id);
}
const std::vector<cspkg::CSResTitle>* ResManager::getResTitle() {
  return rowsOf<cspkg::CSResTitle>(ResTypeDef::RES_TITLE);
}
const cspkg::CSResPuchaseGiftByTime* ResManager::findResDiscount(std::int32_t id) {
  return findRow(ResTypeDef::RES_DISCOUNT, &cspkg::CSResPuchaseGiftByTime::id, id);
}
const std::vector<cspkg::CSResPuchaseGiftByTime>* ResManager::getResDiscount() {
  return rowsOf<cspkg::CSResPuchaseGiftByTime>(ResTypeDef::RES_DISCOUNT);
}
const cspkg::CSResPhoneGiftPackage* ResManager::findResAct(std::int32_t id) {
  return findRow(ResTypeDef::RES_PHONE_ACTIVITY, &cspkg::CSResPhoneGiftPackage::id, id);
}
const std::vector<cspkg::CSResPhoneGiftPackage>* ResManager::getResActOnPhone() {
  return rowsOf<cspkg::CSResPhoneGiftPackage>(ResTypeDef::RES_PHONE_ACTIVITY);
}

// Row by row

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
  if (state().getResNum(ResTypeDef::RES_DECORATION) == 0) return 0;
  const auto* found =
      first(walk<cspkg::CSResDecoration>(ResTypeDef::RES_DECORATION, "getResDecorationByType"),
            [&](auto& row) { return row.ID == ID; });
  return found ? static_cast<std::int32_t>(found->TypeID) : -1;
}

const cspkg::CSResNeutralVampireAttr* ResManager::findResNeturalVampireType(std::int32_t type, bool bFirst) {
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

const cspkg::CSResCalixVIPGift* ResManager::getResCalixVIPNewbie() {
  auto* rows = getResCalixVIP();
  return rows ? first(std::span(*rows), [](auto& row) { return row.isdayGift == 0; }) : nullptr;
}

}  // namespace velora
