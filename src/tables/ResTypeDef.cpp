/*
 * Ties the names of the tables to their places in the server's set. all() builds the list on first
 * use and looks up the wire field of each table by its name; count() and rows() then reach into
 * any given set by the byte offsets of that field. This lets the other classes loop over the
 * tables or find one by name without knowing its row type.
 */
#include "tables/ResTypeDef.h"

#include <algorithm>
#include <vector>

#include "tables/tables.schema.h"

namespace velora {

std::uint32_t& ResTable::count(cspkg::CSResourceRsp& set) const {
  // A list's field keeps in refer the byte offset of the number that counts it. The result is a
  // reference, so callers can also set the count through it, as ResLocalStates::getCsRes() does.
  return *reinterpret_cast<std::uint32_t*>(reinterpret_cast<char*>(&set) + field->refer);
}

void* ResTable::rows(cspkg::CSResourceRsp& set) const {
  // Gives the address of the vector itself, not of its first row. Whoever casts it must use the
  // row type that row() describes.
  return reinterpret_cast<char*>(&set) + field->offset;
}

std::span<const ResTable> ResTable::all() {
  // Built once and kept until the program ends, so spans and ResTable pointers from here can be
  // held on to.
  static const std::vector<ResTable> tables = [] {
    // Each line has the name in the store, the field in the set, and the labels for writing and
    // reading. The second must match the wire field letter for letter, odd spellings such as
    // "roomDecocation" included. Changing the first makes entries stored under the old name
    // unreachable.
    std::vector<ResTable> tables = {
        {ResTypeDef::RES_UPGRADE, "upgrade", "RES_UPGRADE", "deSrzUpgrade"},
        {ResTypeDef::RES_EXPANSION, "expansion", "RES_EXPANSION", "deSrzExpansion"},
        {ResTypeDef::RES_DECORATION, "decoration", "RES_DECORATION", "deSrzDecoration"},
        {ResTypeDef::RES_NPC_ACTION, "npcAction", "RES_NPC_ACTION", "deSrzNPCAction"},
        {ResTypeDef::RES_PACKAGE, "resPackage", "RES_PACKAGE", "deSrzPackage"},
        {ResTypeDef::RES_EVIL_VAMPIRE, "evilVampire", "RES_EVIL_VAMPIRE", "deSrzEvilVampire"},
        {ResTypeDef::RES_NETURAL_VAMPIRE, "neutralVampire", "RES_NETURAL_VAMPIRE", "deSrzNeturalVampire"},
        {ResTypeDef::RES_WINE, "wine", "RES_WINE", "deSrzWine"},
        {ResTypeDef::RES_MIX_GLASS, "mixingGlass", "RES_MIX_GLASS", "deSrzMixGlass"},
        {ResTypeDef::RES_TASK, "task", "RES_TASK", "deSrzTask"},
        {ResTypeDef::RES_HOTLIST, "hotList", "RES_HOTLIST", "deSrzHotList"},
        {ResTypeDef::RES_AVATAR, "avatar", "RES_AVATAR", "deSrzAvatar"},
        {ResTypeDef::RES_HIRE, "hire", "RES_HIRE", "deSrzHire"},
        {ResTypeDef::RES_CHARM, "charm", "RES_CHARM", "deSrzCharm"},
        {ResTypeDef::RES_PARTY_ACTION, "interactRewards", "RES_PARTY_ACTION", "deSrzPartyAction"},
        {ResTypeDef::RES_PARTY_RESULT, "partyScore", "RES_PARTY_RESULT", "deSrzPartyScore"},
        {ResTypeDef::RES_LOTTO, "dayGift", "RES_LOTTO", "deSrzLotto"},
        {ResTypeDef::RES_SCENE, "scene", "RES_SCENE", "deSrzScene"},
        {ResTypeDef::RES_EXCHANGE, "exchange", "RES_EXCHANGE", "deSrzExchange"},
        {ResTypeDef::RES_UNLOCKNPC, "specialGuest", "RES_UNLOCKNPC", "deSrzUnlockNPC"},
        {ResTypeDef::RES_VERMO_VIP, "vermoVIPGift", "RES_VERMO_VIP", "deSrzVermoVIPGift"},
        {ResTypeDef::RES_CALIX_VIP, "calixVIPGift", "RES_CALIX_VIP", "deSrzCalixVIPGift"},
        {ResTypeDef::RES_GIFTPACKAGE, "giftPackage", "RES_GIFTPACAGE", "deSrzGiftPackage"},
        {ResTypeDef::RES_ADS, "notice", "RES_ADS", "deSrzNotice"},
        {ResTypeDef::RES_CITY, "partyCity", "RES_CITY", "deSrzCity"},
        {ResTypeDef::RES_VIP_RIGHT, "vipRights", "RES_VIP_RIGHT", "deSrzVipRight"},
        {ResTypeDef::RES_SROOM_FRN, "roomDecocation", "RES_SROOM_FRN", "deSrzSRoomFrn"},
        {ResTypeDef::RES_SROOM_GUEST, "roomGuestAttr", "RES_SROOM_GUEST", "deSrzSRoomGuest"},
        {ResTypeDef::RES_SROOM_PROP, "roomAttr", "RES_SROOM_PROP", "deSrzSRoomProp"},
        {ResTypeDef::RES_SROOM_STYLE, "roomStyle", "RES_SROOM_STYLE", "deSrzSRoomStyle"},
        {ResTypeDef::RES_SROOM_STARGUEST, "starGuest", "RES_SROOM_STARGUEST", "deSrzSRoomStarGuest"},
        {ResTypeDef::RES_CLOSE_FRIEND, "closeFriend", "RES_CLOSE_FRIEND", "deSrzCloseFriend"},
        {ResTypeDef::RES_MIXER_LUCKY, "giveGift", "RES_MIXER_LUCKY", "deSrzMixerLucky"},
        {ResTypeDef::RES_SHOP_HOME, "shopHome", "RES_SHOP_HOME", "deSrzShopHome"},
        {ResTypeDef::RES_THEME_PARTY, "themeParty", "RES_THEME_PARTY", "deSrzThemeParty"},
        {ResTypeDef::RES_GARDEN_SEED, "seed", "RES_GARDEN_SEED", "deSrzGardenSeed"},
        {ResTypeDef::RES_GARDEN_EXP, "flowerpot", "RES_GARDEN_EXP", "deSrzGardenExp"},
        {ResTypeDef::RES_TITLE, "title", "RES_TITLE", "deSrzTitle"},
        {ResTypeDef::RES_DISCOUNT, "purchaseGift", "RES_DISCOUNT", "deSrzDiscount"},
        {ResTypeDef::RES_PHONE_ACTIVITY, "phoneGiftPackage", "RES_PHONEACT", "deSrzPhoneAct"},
    };
    for (ResTable& table : tables) {
      // The loop has to go by reference, because the address of the descriptor's own field is
      // kept. A list name without a match leaves field null, and row(), count() and rows() all
      // need it.
      for (const wire::Field& field : cspkg::CSResourceRsp_wire.fields) {
        if (field.name == table.list) table.field = &field;
      }
    }
    return tables;
  }();
  return tables;
}

const ResTable* ResTable::find(std::string_view name) {
  const auto tables = all();
  // Compares the first column exactly, so "ResSeed" finds the list "seed", but "seed" finds
  // nothing. RES_VER and RES_TIME are not in the list and give null, which is why callers deal
  // with them beforehand.
  const auto found =
      std::find_if(tables.begin(), tables.end(), [&](const ResTable& table) { return table.name == name; });
  return found == tables.end() ? nullptr : &*found;
}

}  // namespace velora
