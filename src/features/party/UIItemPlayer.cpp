/*
 * Draws one guest as a row of the list: name, charm title, sex, medal and head picture. A tap on
 * the row announces the guest through CLICK_PLAYER, and a tap on the album button opens their card
 * instead.
 */
#include "features/party/UIItemPlayer.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/profile/IPlayerCards.h"
#include "shell/legacy/CharmTitle.h"
#include "shell/legacy/Medals.h"

namespace velora {

void UIItemPlayer::initView() {
  createSkin("xw_keren");
  IUIModule::find(&view(), "pic_touxiang")->setAlpha(0);
  on(taps_, rt::PointerEvent::Click, [this] {
    // The guest is looked up at the tap, not when the handler is made, so the row can be given
    // another value later.
    if (player()) fire(EventDef::CLICK_PLAYER, player()->uin.low());
  });
  IUIModule::find(&view(), "btn_xiangce")
      ->on(taps_, rt::PointerEvent::Click, [this](rt::PointerEvent& event) {
        event.stop();  // what lies around it chooses the guest
        if (player()) g_playerCards->showCard(player()->uin.low());
      });
}

void UIItemPlayer::updateView() {
  const rtppkg::CSPlayer* guest = player();
  if (!guest) return;
  view().child<rt::TextField>("label_wanjiamingzi")->setText(guest->name);
  showCharmTitle(*view().child<rt::TextField>("label_chenghao"), guest->charmLevel);
  IUIModule::find(&view(), "male")->setVisible(guest->sex == 0);
  // Any value but 0 counts as female here, so one of the two signs is always shown.
  IUIModule::find(&view(), "female")->setVisible(guest->sex != 0);
  IUIModule::find(&view(), "btn_xiangce")->setVisible(guest->ishavePic == 1);
  showMedal(*IUIModule::find(&view(), "group_vipp"), guest->vipLevel);
  head_.show(*IUIModule::find(&view(), "pic_touxiang"), guest->headUrl);
}

}  // namespace velora
