#pragma once

// The one place where the game looks up rows of its configuration tables, by the key of the table.
//
//   if (const cspkg::CSResPackage* item = ResManager::findResPackage(id)) show(item->name);
//
// The rows are declared in tables/*.schema. Before the first reply of the server there are no rows, and every
// look-up answers none. Rows are read in place and live until the next reply. The tables are never sorted:
// they arrive in the order of their keys, and who wants another order sorts a copy.

#include <optional>

#include "tables/IResState.h"

namespace cspkg {
struct CSResAvatar;
struct CSResBarmanRewards;
struct CSResCalixVIPGift;
struct CSResCharm;
struct CSResCloseFriend;
struct CSResDayGift;
struct CSResDecoration;
struct CSResEvilVampireAttr;
struct CSResExchange;
struct CSResExpansion;
struct CSResFlowerpot;
struct CSResGiftPackage;
struct CSResHire;
struct CSResHotList;
struct CSResInteractRewards;
struct CSResMixingGlass;
struct CSResNPCAction;
struct CSResNeutralVampireAttr;
struct CSResNotice;
struct CSResPackage;
struct CSResPartyCity;
struct CSResPartyScore;
struct CSResPhoneGiftPackage;
struct CSResPuchaseGiftByTime;
struct CSResRoomAttr;
struct CSResRoomDecoration;
struct CSResRoomGuestAttr;
struct CSResRoomStyle;
struct CSResScene;
struct CSResSeed;
struct CSResShopHome;
struct CSResSpecialGuest;
struct CSResStarGuestAttr;
struct CSResTask;
struct CSResThemeParty;
struct CSResTitle;
struct CSResUpgrade;
struct CSResVIPRights;
struct CSResVermoVIPGift;
struct CSResWine;
}  // namespace cspkg

namespace velora {

class ResManager {
 public:
  // For the game's core

  /// The server's reply, of which everything is served from now on. One that says that there is nothing new
  /// and brings no rows changes nothing.
  static void onCSResource(const ResSet& csRes);
  /// Whether there is a complete set, so that a request may name its version and time.
  static bool isTableInfoRight();
  static std::uint32_t getResVersion();
  static std::uint32_t getResTime();
  static std::uint32_t getResNum(std::string_view resType);
  /// Back to the tables on the device.
  static void onUserLocalSave();
  static bool clearLocalCache();

  // Rows by key, and whole tables (none while there is no such table)

  static const cspkg::CSResUpgrade* findResUpgrade(std::uint32_t level);
  static const std::vector<cspkg::CSResUpgrade>* getResUpgrade();
  static const cspkg::CSResExpansion* findResExpansion(std::uint32_t expansionID);
  static const cspkg::CSResDecoration* findResDecoration(std::uint32_t id);
  static std::vector<const cspkg::CSResDecoration*> getResDecorationByType(std::uint32_t typeID);
  /// -1 for a piece of furniture that the table does not have, 0 without a table.
  static std::int32_t getResDecorationTypeById(std::uint32_t ID);
  static const cspkg::CSResNPCAction* findResNPCAction(std::uint32_t id);
  static std::vector<const cspkg::CSResNPCAction*> getResNPCByType(std::uint32_t profession);
  /// Those that fight in the vampire war.
  static std::vector<const cspkg::CSResNPCAction*> getResVWarNPC();
  static const cspkg::CSResPackage* findResPackage(std::uint32_t id);
  static const std::vector<cspkg::CSResPackage>* getResPackage();
  static const cspkg::CSResEvilVampireAttr* findResEvilVampire(std::uint32_t id);
  static const cspkg::CSResNeutralVampireAttr* findResNeturalVampire(std::uint32_t id);
  /// The first or last of its type in the table.
  static const cspkg::CSResNeutralVampireAttr* findResNeturalVampireType(std::int32_t type, bool bFirst);
  static const cspkg::CSResNeutralVampireAttr* findResNeturalVampireTypeLv(std::int32_t type,
                                                                           std::int32_t level);
  static const cspkg::CSResWine* findResWine(std::int32_t id, std::uint32_t level);
  static const cspkg::CSResMixingGlass* findResMixGlass(std::int32_t id);
  static const cspkg::CSResTask* findResTask(std::int32_t id);
  static const std::vector<cspkg::CSResTask>* getResTask();
  static const std::vector<cspkg::CSResHotList>* getResHotlist();
  /// Outfit 0 is outfit 1.
  static const cspkg::CSResAvatar* findResAvatar(std::int32_t id);
  static const std::vector<cspkg::CSResAvatar>* getResAvatar();
  static const cspkg::CSResHire* findResHire(std::uint32_t level);
  static const std::vector<cspkg::CSResHire>* getResHire();
  static const cspkg::CSResCharm* findResCharm(std::int32_t charmLv);
  static const std::vector<cspkg::CSResCharm>* getResCharm();
  static const cspkg::CSResInteractRewards* findResPartyAction(std::int32_t actionID);
  static const std::vector<cspkg::CSResInteractRewards>* getResPartyAction();
  static const cspkg::CSResPartyScore* findResPartyScore(std::int32_t id);
  static const std::vector<cspkg::CSResPartyScore>* getResPartyScore();
  static const cspkg::CSResDayGift* findResLotto(std::int32_t id);
  static const std::vector<cspkg::CSResDayGift>* getResLotto();
  static const cspkg::CSResScene* findResScene(std::int32_t id);
  static const std::vector<cspkg::CSResScene>* getResScene();
  static const cspkg::CSResExchange* findResExchange(std::int32_t id);
  static const std::vector<cspkg::CSResExchange>* getResExchange();
  static const cspkg::CSResSpecialGuest* findResUnlockNPC(std::int32_t id);
  static const std::vector<cspkg::CSResSpecialGuest>* getResUnlockNPC();
  static const std::vector<cspkg::CSResVermoVIPGift>* getResVermoVIP();
  static const cspkg::CSResCalixVIPGift* findResCalixVIP(std::int32_t vipLevel);
  static const std::vector<cspkg::CSResCalixVIPGift>* getResCalixVIP();
  static const cspkg::CSResCalixVIPGift* getResCalixVIPNewbie();
  static const cspkg::CSResGiftPackage* findResGiftPackage(std::int32_t id);
  static const std::vector<cspkg::CSResGiftPackage>* getResGiftPackge();
  static const std::vector<cspkg::CSResNotice>* getResAds();
  static const cspkg::CSResPartyCity* findResCity(std::int32_t id);
  static const std::vector<cspkg::CSResPartyCity>* getResCity();
  static const cspkg::CSResVIPRights* findResVipRights(std::int32_t id);
  static const std::vector<cspkg::CSResVIPRights>* getResVipRights();
  static const cspkg::CSResRoomDecoration* findResSRoomFrn(std::int32_t id);
  static const std::vector<cspkg::CSResRoomDecoration>* getResSRoomFrn();
  static const cspkg::CSResRoomGuestAttr* findResSRoomGuest(std::int32_t id);
  static const std::vector<cspkg::CSResRoomGuestAttr>* getResSRoomGuest();
  static const cspkg::CSResRoomAttr* findResSRoomProp(std::int32_t id);
  static const std::vector<cspkg::CSResRoomAttr>* getResSRoomProp();
  static const cspkg::CSResRoomStyle* findResSRoomStyle(std::int32_t id);
  static const std::vector<cspkg::CSResRoomStyle>* getResSRoomStyle();
  static const cspkg::CSResStarGuestAttr* findResSRoomStarGuest(std::int32_t id);
  static const std::vector<cspkg::CSResStarGuestAttr>* getResSRoomStarGuest();
  static const cspkg::CSResCloseFriend* findResCloseFriend(std::int32_t id);
  static const std::vector<cspkg::CSResCloseFriend>* getResCloseFriend();
  static const cspkg::CSResBarmanRewards* findResMixerLucky(std::int32_t id);
  static const std::vector<cspkg::CSResBarmanRewards>* getResMixerLucky();
  static const cspkg::CSResShopHome* findResShopHome(std::int32_t id);
  static const std::vector<cspkg::CSResShopHome>* getResShopHome();
  static const cspkg::CSResThemeParty* findResThemeParty(std::int32_t id);
  static const std::vector<cspkg::CSResThemeParty>* getResThemeParty();
  static const cspkg::CSResSeed* findResSeed(std::int32_t id);
  static const std::vector<cspkg::CSResSeed>* getResSeed();
  static const cspkg::CSResFlowerpot* findResGardenExpend(std::int32_t id);
  static const std::vector<cspkg::CSResFlowerpot>* getResGardenExpend();
  static const cspkg::CSResTitle* findResTitle(std::int32_t id);
  static const std::vector<cspkg::CSResTitle>* getResTitle();
  static const cspkg::CSResPuchaseGiftByTime* findResDiscount(std::int32_t id);
  static const std::vector<cspkg::CSResPuchaseGiftByTime>* getResDiscount();
  static const cspkg::CSResPhoneGiftPackage* findResAct(std::int32_t id);
  static const std::vector<cspkg::CSResPhoneGiftPackage>* getResActOnPhone();

  /// The row whose field `attr` is `key`, and `secAttr` is `secKey`. Of several such rows, any.
  static const void* findResObject(std::string_view resName, std::string_view attr, std::int32_t key,
                                   std::string_view secAttr = {},
                                   std::optional<std::int32_t> secKey = std::nullopt);
};

}  // namespace velora
