/*
 * Shows the player's own charm and credit, and explains them in three tooltips. show() builds the
 * controls and then calls updatePartyData(), which refills everything from the user's party data
 * whenever the event for it comes.
 */
#include "features/party/UIPartyInfo.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "features/party/IPartyTrial.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

const OlderScreen<UIPartyInfo> screen(UIDefines::UIID_PARTY_INFO, PartyTrial::room());

}  // namespace

void UIPartyInfo::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  credit_ = make<UINumber>("num_jinbishuijiushuzhi", -5);
  credit_->setRectTarget(control("rect_paiduijifen"));
  charm_.emplace(Ref<rt::DisplayObject>(&control("jdt_meili")), UIBarview::Mode_Right);
  for (const char* caption : {"label_jifen", "label_meili"}) control(caption).setVisible(false);
  tips_[0].addTip(Ref<rt::DisplayObject>(&control("label_meilidengji")));
  tips_[1].addTip(Ref<rt::DisplayObject>(&control("label_meilizhi")));
  tips_[2].addTip(credit_);
  // The controls and tips above must exist by now, since the update writes to all of them.
  listen(scope, EventDef::UI_UPDATE_PARTY_DATA, [this] { updatePartyData(); });
  updatePartyData();
}

void UIPartyInfo::updatePartyData() {
  const auto& own = InterfaceMgr::g_user->partyData;
  const std::string level = std::to_string(own.charmLevel), total = std::to_string(own.totalCharm);
  text("label_meilidengji").setText(level);
  text("label_meilizhi").setText(total);
  credit_->show(own.credit);
  // Charm beyond the maximum fills the bar and no more.
  charm_->update(static_cast<int>(std::min(own.curCharm, own.maxCharm)), static_cast<int>(own.maxCharm));

  // The same cap keeps the difference from falling below zero: 30 of 100 leaves 70 missing, 130 of
  // 100 leaves 0.
  const std::string missing = std::to_string(own.maxCharm - std::min(own.curCharm, own.maxCharm));
  tips_[0].msg = "升级还需 " + missing + " 点魅力";
  tips_[1].msg =
      "当前派对魅力: " + total + "\n升级还需" + missing + "点魅力\n购买新时装或请人喝高级酒水可以增加魅力";
  tips_[2].msg = "当前派对积分: " + std::to_string(own.credit) +
                 "\n积分可以兑换新时装\n在派对中与其他玩家互动可以获得派对积分";
}

}  // namespace velora
