/*
 * Keeps the player's character record in character_ and answers from it what can be listed, bought
 * and worn. Messages from the server replace or extend that record, a check by the clock drops
 * outfits whose time is over, and party charm is adjusted alongside. Buying runs from buy through
 * mayBuy and, if needed, a question to sendBuy; a good reply goes to onBought, which takes off the
 * price, records the outfit and has wear put it on. Buying and changing have a Busy each, and wear
 * waits while another change is under way.
 */
#include "features/shop/dressUp.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/PartyRules.h"
#include "app/Platform.h"
#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "features/shop/OutfitRules.h"
#include "features/shop/codes.schema.h"
#include "shell/Act.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/WhenFree.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const JoinsGame<dressUp> joins(InterfaceMgr::dressup, g_wardrobe);
const Hears told(&cspkg::CSClubRsp::charater, &dressUp::onGetCharacter);
const Hears minute(&dressUp::checkAvatarTimeout, Phase::News);  // goes by the clock alone

using cspkg::CSCharacterCmd;

// An outfit missing from the table counts as 0, which leaves the total untouched.
int charmOf(std::uint32_t outfit) {
  const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  return row ? static_cast<int>(row->increaseCharm) : 0;
}

/// In seconds by the server's clock.
double now() {
  return TimeUtil::getServerTime() / 1000.0;
}

void tell() {
  fire(EventDef::UI_DRESSUP_UPDATE);
}

/// Sites and memberships that this edition doesn't have sell nothing here.
bool isForThisEdition(const dressUp::Row& row) {
  // The values 1 and 2 each tie an outfit to one platform word; any other value lets it through
  // everywhere.
  return !(row.onlyForKXGame == 1 && Platform::word != "kxgame") &&
         !(row.onlyForKXGame == 2 && Platform::word != "ludexa");
}
bool isForVermo(const dressUp::Row& row) {
  return row.onlyBuyByVermoVIP != 1 || Platform::checkPlatformVIP(GDef::VIP_VERMO);
}
bool isForCalix(const dressUp::Row& row) {
  return row.onlyBuyByCalixVIP != 1 || Platform::checkPlatformVIP(GDef::VIP_CALIX);
}

}  // namespace

// --- what the game tells ---

void dressUp::onGetCharacter(const cspkg::CSCharacter& character) {
  character_ = character;
  // What is worn should be among what is owned, so an id that isn't in the list gives way to the
  // first one owned. With an empty list it stays as told.
  if (!getAvatarInfo(character_.avatarId) && !character_.list.empty()) {
    character_.avatarId = character_.list.front().avatarId;
  }
  // The charm that the server tells is without those that go back next.
  for (const auto& each : character_.list) {
    // checkAvatarTimeout takes this charm off again when it drops the outfit. For an expired one
    // worth 30, +30 here and -30 there leave the server's total as it was.
    if (Rented::isOver(each.endUseTime, now())) InterfaceMgr::g_user->addPartyCharm(charmOf(each.avatarId));
  }
  tell();
}

// Starts the list afresh with a single outfit, whatever was in it, and adds no charm for it.
void dressUp::initCharacterInfo(int sex, std::uint32_t outfit) {
  character_.sex = sex;
  character_.avatarId = outfit;
  character_.list = {{.avatarId = outfit, .endUseTime = 0}};
  tell();
}

void dressUp::addToAvatar(std::uint32_t outfit, std::uint32_t endUseTime) {
  // An outfit owned already only gets a new end time. Its charm is part of the total by then, and
  // adding it again would count it twice.
  const auto owned = std::ranges::find(character_.list, outfit, &cspkg::CSAvatar::avatarId);
  if (owned != character_.list.end()) {
    owned->endUseTime = endUseTime;
  } else {
    character_.list.push_back({.avatarId = outfit, .endUseTime = endUseTime});
    InterfaceMgr::g_user->addPartyCharm(charmOf(outfit));
  }
  tell();
}

void dressUp::checkAvatarTimeout() {
  std::vector<std::string> names;
  // Goes over what was dropped from character_: the charm is taken off by id, while the row is
  // needed only for the name that the player is told.
  for (const auto& each : OutfitRules::dropOver(character_, now())) {
    InterfaceMgr::g_user->addPartyCharm(-charmOf(each.avatarId));
    if (const Row* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(each.avatarId))) {
      names.push_back(row->name);
    }
  }
  Rented::tellOver(names);
  if (!names.empty()) tell();
}

// --- what is owned and worn ---

void dressUp::setCurrentAvartId(std::uint32_t outfit) {
  const Row* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  if (row && !isMasquerade(*row)) character_.avatarId = outfit;
}

const cspkg::CSAvatar* dressUp::getAvatarInfo(std::uint32_t outfit) const {
  const auto owned = std::ranges::find(character_.list, outfit, &cspkg::CSAvatar::avatarId);
  return owned == character_.list.end() ? nullptr : &*owned;
}

int dressUp::getCharm() {
  return static_cast<int>(InterfaceMgr::g_user->partyData.totalCharm);
}

bool dressUp::haveThemeDress(int theme) const {
  return std::ranges::any_of(character_.list, [theme](const cspkg::CSAvatar& owned) {
    const Row* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(owned.avatarId));
    return row && static_cast<int>(row->themePartyType) == theme;
  });
}

// --- lists ---

bool dressUp::isMasquerade(const Row& row) {
  return row.themePartyType == PartyRules::kMasquerade;
}

bool dressUp::isOnSaleNow(const Row& row) {
  return row.isLimitTimeToSell == 0 ||
         (row.isLimitTimeToSell == 1 && TimeUtil::isTimeInDuration(row.startSellTime, row.endSellTime));
}

dressUp::Rows dressUp::rows(const std::function<bool(const Row&)>& which) const {
  Rows found;
  for (const Row& row : ResManager::rows<Row>()) {
    if (which(row)) found.push_back(&row);
  }
  // The sortIDs are compared as text, so 10 comes before 9; the stable sort keeps rows with equal
  // ones in table order.
  std::ranges::stable_sort(found, {}, [](const Row* row) { return std::to_string(row->sortID); });
  return found;
}

dressUp::Rows dressUp::getResByType(int type, bool bySex) const {
  return rows([=, this](const Row& row) {
    const bool listed = type == ALL_AVATAR     ? true
                        : type == SCORE_AVATAR ? row.canExchangeWithPartyScore == 1
                        : type == THEME_AVATAR ? row.themePartyType > 0
                        : type == LOVER_AVATAR ? row.loverId > 0
                                               : false;
    // Without bySex, outfits that have no theme are listed for both sexes, while themed ones must
    // still match the player's. With it, each must match.
    const bool suits = row.sex == character_.sex || (!bySex && row.themePartyType == 0);
    return listed && suits && row.isShowInShop == 0 && isOnSaleNow(row) && isForThisEdition(row) &&
           isForVermo(row) && isForCalix(row);
  });
}

dressUp::Rows dressUp::getResBySex() const {
  return rows([this](const Row& row) {
    // Owned outfits stay in the wardrobe even when isShowInChest or the edition would keep them
    // out; an isShow of 1 hides them all the same.
    const bool owned = getAvatarInfo(row.id) != nullptr;
    return row.sex == character_.sex && row.isShow != 1 &&
           (owned || (row.isShowInChest == 0 && isForThisEdition(row)));
  });
}

dressUp::Rows dressUp::getOwnRes() const {
  return rows([this](const Row& row) {
    return row.sex == character_.sex && row.isShow != 1 && getAvatarInfo(row.id);
  });
}

dressUp::Rows dressUp::getNoOwnRes() const {
  return rows([this](const Row& row) {
    return row.sex == character_.sex && row.isShow != 1 && row.isShowInChest != 1 && isForThisEdition(row) &&
           isForVermo(row) && !getAvatarInfo(row.id);
  });
}

// Only the masquerade is left out, so outfits of other themes stay in. Unlike the other wardrobe
// lists, it doesn't look at isShow.
dressUp::Rows dressUp::getOwnResNoTheme() const {
  return rows([this](const Row& row) {
    return row.sex == character_.sex && !isMasquerade(row) && getAvatarInfo(row.id);
  });
}

// --- buying ---

bool dressUp::sells(const Row& row, Way way) {
  // 0 means that the shop shows it; with any other value no way of paying is open, whatever the
  // flags below say.
  if (row.isShowInShop != 0) return false;
  return way == Credit ? row.canExchangeWithPartyScore == 1
         : way == Gold ? row.canBuyInGold == 1
                       : row.canBuyInCash == 1;
}

// The member price counts for gold alone, and only if the row sets one: with a goldPrice of 100
// and a priceInDunmarVIP of 80 a member pays 80, but with the latter at 0 it is 100.
std::uint32_t dressUp::priceOf(const Row& row, Way way) {
  const bool member = Platform::checkPlatformVIP(GDef::VIP_DUNMAR) && InterfaceMgr::g_user->nDunmarVip > 0;
  return way == Credit                        ? row.partyScoreExchangePrice
         : way == Money                       ? row.cashPrice
         : member && row.priceInDunmarVIP > 0 ? row.priceInDunmarVIP
                                              : row.goldPrice;
}

Obstacle dressUp::mayBuy(const Row& row, Way way) const {
  const GameUser& user = *InterfaceMgr::g_user;
  const std::uint32_t price = priceOf(row, way);
  // The order decides which reason the player reads: not sold this way comes first, then the wrong
  // sex, then owned already, and what the player can pay is looked at last.
  if (!sells(row, way)) return {.text = "您当前未拥有此时装"};
  if (row.sex != character_.sex) return {.text = "异性服装无法购买！"};
  if (getAvatarInfo(row.id)) return {.text = "您已经拥有这套服装了哦"};
  if (way == Credit && price > user.partyData.credit) return {.text = "你的派对积分不足"};
  if (way == Credit) return Obstacle::none();
  return way == Gold ? needsGold(price) : needsMoney(price);
}

void dressUp::buy(const Row& row, Way way, bool sure) {
  if (const Obstacle obstacle = mayBuy(row, way)) return obstacle.tell();
  const std::uint32_t price = priceOf(row, way);
  const std::string term = row.limitDays > 0 ? "可以穿" + std::to_string(row.limitDays) + "天，" : "";
  const std::string where = isMasquerade(row) ? "只能在假面舞会中穿，" : "";
  // The player may answer after this call has ended, so the id goes along by value and sendBuy
  // looks the row up again.
  const auto send = [this, id = row.id, way] { sendBuy(id, way); };
  // An exchange for credit asks each time; sure is only heeded further down.
  if (way == Credit) {
    return GameUtil::showUIYesNo(
        scope_, "需要积分" + std::to_string(price) + "\n" + where + term + "是否确定兑换 ", send);
  }
  if (sure) return send();
  GameUtil::showMoneyUIYesNo(scope_, where + term + "是否确定购买 ", -std::int64_t{price}, send,
                             way == Money);
}

void dressUp::sendBuy(std::uint32_t outfit, Way way) {
  const Row* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  if (!row) return;
  act(scope_, &cspkg::CSPkgBody::character, &CSCharacterCmd::buyAvatarReq,
      {.buyType = static_cast<std::uint32_t>(way), .avatarId = outfit}, &CSCharacterCmd::buyAvatarRsp,
      {.busy = &buying_,
       .take = [this, row,
                way](const cspkg::CSBuyAvatarRsp& bought) { onBought(*row, way, bought.avatar.endUseTime); },
       .isDone =
           [this, row, had = getAvatarInfo(outfit) != nullptr] {
             // had was noted before sending: only an outfit that has turned up since then shows
             // that the purchase went through. If it was owned before, the list proves nothing.
             if (had || !getAvatarInfo(row->id)) return false;
             MsgBox::ShowMsgBox("购买成功！");
             if (!isMasquerade(*row)) wear(row->id, false);
             return true;
           },
       .refused = [row, way](wire::Said said) { return whyRefused(*row, way, said.code); }});
}

void dressUp::onBought(const Row& row, Way way, std::uint32_t endUseTime) {
  GameUser& user = *InterfaceMgr::g_user;
  const std::int64_t price = priceOf(row, way);
  if (way == Credit) {
    user.partyData.credit = clampedSum(user.partyData.credit, -price);
    fire(EventDef::UI_UPDATE_PARTY_DATA);
    MsgBox::ShowMsgBox("兑换成功！");
  } else {
    way == Gold ? user.addGold(-price) : user.addMoney(-price);
    MsgBox::ShowMsgBox("购买成功！");
  }
  // Recorded before the event and before wear, so that whoever hears UI_DRESSUP_BUY finds the
  // outfit owned already.
  addToAvatar(row.id, endUseTime);
  fire(EventDef::UI_DRESSUP_BUY);
  if (!isMasquerade(row)) wear(row.id, false);
}

Obstacle dressUp::whyRefused(const Row& row, Way way, std::uint32_t code) {
  constexpr std::uint32_t kOwned = cspkg::CS_CHARACTER_CREATE_ERROR_INVALID_AVATAR;
  // How a code is read depends on the way of paying. For credit, a code other than 0 and kOwned is
  // told as too few points.
  if (code != 0 && way == Credit) {
    return {.text = code == kOwned ? "你已经有这件衣服，不能兑换！" : "你的派对积分不足"};
  }
  // For cash, such a code is told as too little money, with the price attached. Gold goes on to
  // the texts below, as does cash with kOwned.
  if (code != 0 && way == Money && code != kOwned) {
    return {.text = "您的钞票不足", .lacks = Obstacle::Money, .price = row.cashPrice};
  }
  if (code == cspkg::CS_CHARACTER_CREATE_ERROR_NOT_ENOUGH_MONEY) {
    return {.text = "您的金币不足", .lacks = Obstacle::Gold};
  }
  static constexpr const char* kTexts[] = {"未知错误！",
                                           "异性服装，不能购买！",
                                           "你已经有这件衣服，不能重复购买！",
                                           "异性服装，不能购买！",
                                           "不在销售时间段，不能购买！",
                                           "积分不足，不能购买！",
                                           "金币不足，不能购买！",
                                           "未知错误！",
                                           "未知错误！",
                                           "未知错误！",
                                           "需要开通Vermo权限！",
                                           "需要开通Calix权限！"};
  // The code is the index of its text: 4 picks the one about the sale period, while 12 and above
  // lie past the end and read as an unknown error.
  return {.text = code < std::size(kTexts) ? kTexts[code] : "未知错误！"};
}

// --- wearing ---

Obstacle dressUp::mayWear(const Row& row) const {
  if (row.sex != character_.sex) return {.text = "异性服装无法购买！"};
  const auto* own = getAvatarInfo(row.id);
  if (!own) return {.text = row.isShowInShop == 1 ? "您当前未拥有此时装" : "你当前未购买此时装!"};
  if (isMasquerade(row)) return {.text = "该时装只能在假面舞会中使用"};
  // An outfit whose time is over stays in the list until the next checkAvatarTimeout, so being
  // owned isn't enough.
  if (Rented::isOver(own->endUseTime, now())) return {.text = "该时装已经过期"};
  return Obstacle::none();
}

void dressUp::saveSelect(std::uint32_t outfit) {
  const Row* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  if (!row) return;
  if (const Obstacle obstacle = mayWear(*row)) return obstacle.tell();
  wear(outfit, true);
}

void dressUp::wear(std::uint32_t outfit, bool told) {
  // One change at a time: while another is under way, this call is put off as a whole, and it
  // looks at changing_ again when it runs.
  if (changing_) return whenFree(scope_, changing_, [this, outfit, told] { wear(outfit, told); });
  constexpr const char* kNotWorn = "没有换上这套时装，请再试一次。";
  act(scope_, &cspkg::CSPkgBody::character, &CSCharacterCmd::changeAvatarReq, {.avatarId = outfit},
      &CSCharacterCmd::changeAvatarRsp,
      {.busy = &changing_,
       .take =
           [this](const cspkg::CSCharacterChangeAvatarRsp& worn) {
             // Takes the id that the server answers with, not the one asked for; the check in over
             // compares the two.
             character_.avatarId = worn.avatarId;
             tell();
           },
       .isDone = [this, outfit] { return avatarId() == outfit; },
       .refused = kNotWorn,
       .over =
           [this, outfit, told](bool done) {
             // A request can be done and still leave another outfit on. The player learns of that
             // even when told is false; success is only reported when it is true.
             if (done && avatarId() != outfit) return GameUtil::showUIOK(kNotWorn);
             if (done && told) MsgBox::ShowMsgBox("保存成功");
           }});
}

}  // namespace velora
