// Somebody in the party room wants to be a friend: the newest request that waits, to be accepted or refused.

#include "app/GameServer.h"
#include "club/Pictures.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTrial.h"
#include "features/party/PartyFriends.h"
#include "features/profile/IPlayerCards.h"
#include "features/profile/profile.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/legacy/CharmTitle.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/PictureAt.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

// Shows one request at a time. show() picks it and fills in what is known of the sender, the
// picture follows with the server's reply, and either button ends in answer().
class UIPartyInviteFriend : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  // With no request there is nothing to answer, so the window closes again as soon as it has been
  // shown.
  void postShow() override {
    if (!asked_) close();
  }

 private:
  void showWho(const rtppkg::CSPlayer& player);
  void reqPhoto();
  void answer(bool accepted);

  bool asked_ = false;     // there was a request
  std::uint32_t uin_ = 0;  // 0 for somebody who has left
  PictureAt photo_;
};

/// As if the last one who came had asked.
void showSample() {
  // Needs at least one player in the room, as back() has no meaning on an empty list.
  rt::the<PartyFriends>().onAddFrienReq(g_partyManager->getPlayerInfo().back().uin.low());
  InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_PARTY_INVITE_FRIEND,
                                    [] { InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_INVITE_FRIEND); });
}

const OlderScreen<UIPartyInviteFriend> screen(UIDefines::UIID_PARTY_INVITE_FRIEND,
                                              PartyTrial::room(showSample));

void UIPartyInviteFriend::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  text("label_content").setWordWrap(true);
  text("label_content").setText("");
  text("label_chenhao").setText("");
  control("rect_touxiang").setAlpha(0);
  for (std::uint32_t level = 1; level <= 5; ++level) control("v" + std::to_string(level)).setVisible(false);
  button("btn_queding", [this] { answer(true); });
  // Closing the window counts as refusing.
  closingButton("btn_quxiao", [this] { answer(false); });

  // A uid of 0 means that no request waits.
  const AddFriendMsg request = rt::the<PartyFriends>().getOneAddFrindMsg();
  asked_ = request.uid != 0;
  if (!asked_) return;
  const auto& players = g_partyManager->getPlayerInfo();
  const auto who =
      std::ranges::find_if(players, [&](const auto& player) { return player.uin.low() == request.uid; });
  // uin_ stays 0 here, so answer() will only close the window, and neither picture nor player card
  // is offered.
  if (who == players.end()) return text("label_content").setText("错误，找不到该玩家在派对中的信息");
  uin_ = request.uid;
  showWho(*who);
  reqPhoto();
  button("rect_touxiang", [this] { g_playerCards->showCard(uin_); });
}

void UIPartyInviteFriend::showWho(const rtppkg::CSPlayer& player) {
  // The name is the player's own text and goes into markup, so it is escaped; a "<" in it would
  // otherwise be read as a tag.
  text("label_content")
      .setMarkup("<font color='#ffc94d'>" + rt::escapeMarkup(player.name) +
                 "</font>请求加您为好友<br/><font color='#00A6FF'>" + std::to_string(player.clublevel) +
                 "级" + (player.sex == 0 ? "男性" : "女性") + "玩家</font>");
  // Only v1 to v5 exist in the skin; for other levels all of them stay hidden, as show() left
  // them.
  if (player.vipLevel >= 1 && player.vipLevel <= 5)
    control("v" + std::to_string(player.vipLevel)).setVisible(true);
  showCharmTitle(text("label_chenhao"), player.charmLevel);
}

/// The cover of the album, or the outfit of somebody without photos.
void UIPartyInviteFriend::reqPhoto() {
  ask(scope, &cspkg::CSPkgBody::personalInfo, &cspkg::CSPersonalInfoUnion::getReq,
      {.uin = wire::UInt64(uin_)}, &cspkg::CSPersonalInfoUnion::getRsp,
      [this](const cspkg::CSPersonalInfoGetRsp* found) {
        if (!found) return;
        const auto& album = found->info.headImg;
        const auto cover =
            std::ranges::find(album.items, album.curHeadImgId, &cspkg::CSPersonalInfoHeadImgItem::id);
        if (cover != album.items.end()) return photo_.show(control("rect_touxiang"), cover->url);
        // An avatarId of 0 falls back to row 1.
        const auto* outfit =
            ResManager::row<cspkg::CSResAvatar>(std::max(static_cast<int>(found->info.avatarId), 1));
        const auto* figure =
            outfit ? ResManager::row<cspkg::CSResNPCAction>(static_cast<int>(outfit->actionId)) : nullptr;
        // The outfit stands in only for an empty album. If there are photos but none has the id of
        // the cover, the frame stays blank.
        if (album.items.empty() && figure) photo_.show(control("rect_touxiang"), pictureOf(*figure));
      });
}

void UIPartyInviteFriend::answer(bool accepted) {
  // Sent only for a sender who was found in the room.
  if (uin_ != 0) rt::the<PartyFriends>().sendAcceptFriend(uin_, accepted);
  close();
}

}  // namespace

}  // namespace velora
