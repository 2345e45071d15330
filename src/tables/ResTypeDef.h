#pragma once

// The names by which the configuration tables are looked up and kept on the device, and what each of them is
// in the set that the server sends.

#include <span>
#include <string_view>

#include "wire/Record.h"

namespace cspkg {
struct CSResourceRsp;
}

namespace velora {

struct ResTypeDef {
  // Single values of the set
  static constexpr const char* RES_VER = "ResVer";
  static constexpr const char* RES_TIME = "ResLoadTime";
  // Tables
  static constexpr const char* RES_UPGRADE = "ResUpgrade";
  static constexpr const char* RES_EXPANSION = "ResExpansion";
  static constexpr const char* RES_DECORATION = "ResDecoration";
  static constexpr const char* RES_NPC_ACTION = "ResNpcAction";
  static constexpr const char* RES_PACKAGE = "ResPackage";
  static constexpr const char* RES_EVIL_VAMPIRE = "ResEvilVampire";
  static constexpr const char* RES_NETURAL_VAMPIRE = "ResNeturalVampire";
  static constexpr const char* RES_WINE = "ResWine";
  static constexpr const char* RES_MIX_GLASS = "ResMixGlass";
  static constexpr const char* RES_TASK = "ResTask";
  static constexpr const char* RES_HOTLIST = "ResHotList";
  static constexpr const char* RES_AVATAR = "ResAvatar";
  static constexpr const char* RES_HIRE = "ResHire";
  static constexpr const char* RES_CHARM = "ResCharm";
  static constexpr const char* RES_PARTY_ACTION = "ResPartyAction";
  static constexpr const char* RES_PARTY_RESULT = "ResPartyResult";
  static constexpr const char* RES_LOTTO = "ResLotto";
  static constexpr const char* RES_SCENE = "ResScene";
  static constexpr const char* RES_EXCHANGE = "ResExchange";
  static constexpr const char* RES_UNLOCKNPC = "ResUnlockNPC";
  static constexpr const char* RES_VERMO_VIP = "ResVermoVip";
  static constexpr const char* RES_CALIX_VIP = "ResCalixVip";
  static constexpr const char* RES_GIFTPACKAGE = "ResGiftPackage";
  static constexpr const char* RES_ADS = "ResAds";
  static constexpr const char* RES_CITY = "ResCity";
  static constexpr const char* RES_VIP_RIGHT = "ResVipRight";
  static constexpr const char* RES_SROOM_FRN = "ResSRoomFrn";
  static constexpr const char* RES_SROOM_GUEST = "ResSRoomGuest";
  static constexpr const char* RES_SROOM_PROP = "ResSRoomProp";
  static constexpr const char* RES_SROOM_STYLE = "ResSRoomStyle";
  static constexpr const char* RES_SROOM_STARGUEST = "ResSRoomStarGuest";
  static constexpr const char* RES_CLOSE_FRIEND = "ResCloseFriend";
  static constexpr const char* RES_MIXER_LUCKY = "ResMixerLucky";
  static constexpr const char* RES_SHOP_HOME = "ResShopHome";
  static constexpr const char* RES_THEME_PARTY = "ResThemeParty";
  static constexpr const char* RES_GARDEN_SEED = "ResSeed";
  static constexpr const char* RES_GARDEN_EXP = "ResFlowerpot";
  static constexpr const char* RES_TITLE = "ResTitle";
  static constexpr const char* RES_DISCOUNT = "ResDiscount";
  static constexpr const char* RES_PHONE_ACTIVITY = "ResPhoneAct";
};

/// A table that has a name. The other lists of the set are never read.
struct ResTable {
  std::string_view name;
  std::string_view list;                   // its field in the set
  std::string_view writeLabel, readLabel;  // for the trace
  const wire::Field* field = nullptr;

  const wire::Type& row() const { return *field->type; }
  std::uint32_t& count(cspkg::CSResourceRsp& set) const;
  void* rows(cspkg::CSResourceRsp& set) const;  // a std::vector of its rows

  /// All of them, in the order in which they are stored.
  static std::span<const ResTable> all();
  static const ResTable* find(std::string_view name);
};

}  // namespace velora
