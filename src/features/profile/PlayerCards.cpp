/*
 * Opens the card window for any player or for the own profile, and saves what was edited there.
 * Both ways of opening pass through open(), which loads the window's module and then runs a
 * function that fills the new card. They share the scope `asking_`, so each new request drops the
 * one before it. Saving has a scope of its own and therefore survives the opening of other cards.
 * A successful answer goes through take() into the player's profile, against which holds() then
 * compares what was sent.
 */
#include "features/profile/PlayerCards.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/profile/PhotoAlbum.h"
#include "features/profile/UIPersonalInfo.h"
#include "features/profile/codes.schema.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

using cspkg::CSPersonalInfo;
using cspkg::CSPersonalInfoUnion;

const JoinsGame<PlayerCards> joins(g_playerCards);
const OlderScreen<UIPersonalInfo> card(UIDefines::UIID_PERSONAL_INFO, [] { g_playerCards->showOwnCard(); });

std::string refusal(wire::Said said) {
  switch (said.code) {
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_GENDER:
      return "性别错误，保存失败";
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_BIRTHDAY:
      return "生日错误，保存失败";
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_CAN_NOT_CHANGE_PARTY_NICKNAME:
      return "无法保存派对昵称";
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_PARTY_NICKNAME_DIRTY:
      return "您的新派对昵称含有不支持的字符，请修改哦";
    case cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_INVALID_CITY:
      return "保存城市信息失败哦！";
    default:
      return "保存失败";
  }
}

/// Whether a profile holds what a card has sent.
bool holds(const CSPersonalInfo& info, const CSPersonalInfo& sent) {
  // An empty name in the profile passes as equal, so a name that was not taken over does not by
  // itself make the save fail.
  const bool sameName = info.partyNickName == sent.partyNickName || info.partyNickName.empty();
  return sameName && info.gender == sent.gender && info.birthday == sent.birthday &&
         info.cityLocation == sent.cityLocation && info.signature == sent.signature;
}

void take(const cspkg::CSPersonalInfoChangeRsp& answer, const CSPersonalInfo& sent) {
  GameUser& user = *InterfaceMgr::g_user;
  // The server has charged for the new name; the same is done to the local bag or gold. A card is
  // used before gold.
  if (answer.result == cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK_USE_PROP) {
    // The price is widened before it is negated: as an unsigned 32-bit number, -100 would become
    // 4294967196.
    PlayerCards::hasRenameCard() ? user.removeFromBag(PlayerCards::NICK_NAME_CARD, 1)
                                 : user.addGold(-std::int64_t{PlayerCards::renamingPrice()});
  }
  // An answer with a blank profile stands for what was sent. Album and avatar are kept from the
  // old profile where the new one lacks them, as the assignment below replaces everything.
  CSPersonalInfo info = answer.info == CSPersonalInfo() ? sent : answer.info;
  if (info.headImg.items.empty()) info.headImg = user.personInfo.headImg;
  if (info.avatarId == 0) info.avatarId = user.personInfo.avatarId;
  user.personInfo = std::move(info);
}

}  // namespace

void PlayerCards::showCard(std::uint32_t uin) {
  // Ends an earlier question, whose late answer would otherwise open the wrong player's card.
  asking_.end();
  ask(asking_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::getReq, {.uin = wire::UInt64(0, uin)},
      &CSPersonalInfoUnion::getRsp, [this](const cspkg::CSPersonalInfoGetRsp* found, ServerReply::End end) {
        if (!found) {
          // An answer without a profile means that the player was not found; the other ends are
          // told as a missing connection.
          const bool refused = end == ServerReply::End::Answered || end == ServerReply::End::Failed;
          return GameUtil::showUIOK(refused ? "找不到这位玩家的资料" : kNoServer);
        }
        // The profile is copied into the function, because that runs only after the module has
        // loaded, when `found` may no longer be valid.
        open([player = *found](UIPersonalInfo& card) { card.setPlayer(player); });
      });
}

void PlayerCards::showOwnCard(Page page) {
  asking_.end();
  open([page](UIPersonalInfo& card) { card.setOwn(page); });
}

bool PlayerCards::addPhoto() {
  if (PhotoAlbum::isFull()) {
    GameUtil::showUIOK("相册已满，请先删除部分照片哦！");
    return false;
  }
  rt::the<PhotoAlbum>().uploadPhoto();
  // True says that choosing has begun, not that a photo was added.
  return true;
}

void PlayerCards::open(const std::function<void(UIPersonalInfo&)>& fill) {
  InterfaceMgr::g_mdLoader->loadFor(asking_, UIDefines::UIID_PERSONAL_INFO, [fill] {
    UIManager& layer = *InterfaceMgr::g_ui;
    while (layer.getUI(UIDefines::UIID_PERSONAL_INFO)) layer.hideUI(UIDefines::UIID_PERSONAL_INFO);
    // Filling comes after showing, and is left out when no window of this type came up.
    if (const auto card = layer.showUI(UIDefines::UIID_PERSONAL_INFO).as<UIPersonalInfo>()) fill(*card);
  });
}

std::uint32_t PlayerCards::renamingPrice() {
  const auto* item = ResManager::row<cspkg::CSResPackage>(NICK_NAME_CARD);
  // The fallback of 100 holds when the item table has no row for the card.
  return item ? item->priceInGold : 100;
}

bool PlayerCards::hasRenameCard() {
  return InterfaceMgr::g_user->getBagItem(NICK_NAME_CARD) != nullptr;
}

void PlayerCards::save(Scope& scope, const CSPersonalInfo& info, std::function<void()> saved) {
  // Read before the request, because take() replaces the profile and the old name would be lost
  // for the comparison below.
  const std::string before = InterfaceMgr::g_user->personInfo.partyNickName;
  // Runs in the member scope, not in the caller's, so closing the card does not cancel the save.
  // Just `saved` is tied to the caller's scope.
  act(scope_, &cspkg::CSPkgBody::personalInfo, &CSPersonalInfoUnion::changeReq, {.info = info},
      &CSPersonalInfoUnion::changeRsp,
      {.busy = &saving_,
       .take = [info](const cspkg::CSPersonalInfoChangeRsp& answer) { take(answer, info); },
       .isDone = [info] { return holds(InterfaceMgr::g_user->personInfo, info); },
       .refused = refusal,
       .over =
           [saved = std::function<void()>(scope.guard(std::move(saved))), before](bool done) {
             if (!done) return;
             MsgBox::ShowMsgBox("保存成功");
             saved();
             fire(EventDef::UI_UPDATE_PARTY_NICKNAME);
             // The profile is compared, not the text that was sent, so an unchanged name does not
             // refresh the list of friends.
             const bool isRenamed = InterfaceMgr::g_user->personInfo.partyNickName != before;
             if (isRenamed) fire(EventDef::UI_REFRESH_FRIENDS);  // the player is in that list, too
           },
       .fine = cspkg::CS_PERSONAL_INFO_CHANGE_ERROR_OK_USE_PROP});
}

}  // namespace velora
