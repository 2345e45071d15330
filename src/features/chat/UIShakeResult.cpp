/*
 * Shows the people a shake has found, on cards, and can start the next shake. showResult fills
 * people_ with bare accounts; update copies over them what UsrInfoMgr knows by then and redraws,
 * and it runs again when profiles or parties come in, so the cards fill up step by step. countDown
 * runs alongside and keeps itself going with a timer while the wait lasts.
 */
#include "features/chat/UIShakeResult.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "features/chat/ChatTrial.h"
#include "features/chat/ShakeMgr.h"
#include "features/chat/UIShakeChat.h"
#include "features/chat/UsrInfoMgr.h"
#include "features/profile/IPlayerCards.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/legacy/PopUp.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

const OlderScreen<UIShakeResult> screen(UIDefines::UIID_SHAKE_RESULT, ChatTrial::shake);

constexpr const char* kTips[] = {"只爱陌生人", "爱上夜店，爱上你", "黑夜给我黑色的眼睛，我却用它来寻找你",
                                 "摇出你所爱", "人们总是在错过，错过身边的美丽、善良、感动"};

}  // namespace

// --- a card ---

void UIShakeItem::initView() {
  createSkin("item_nitevoyaoyiyao");
  const auto button = [this](const char* name, auto tapped) {
    const auto made = zk::ButtonUtil::toButton(view().child(name));
    keepsPresses(scope, *made);
    // The value is read at the click, so the button acts for whoever the card shows then; a card
    // without a value does nothing.
    made->on(scope, rt::PointerEvent::Click, [this, tapped] {
      if (const auto* shown = value().as<ShakeUsrInfo>()) tapped(*shown);
    });
    return made;
  };
  button("btn_dazhaohu", [](const ShakeUsrInfo& who) { UIShakeChat::openTalk(who.uin); });
  button("pic_genxin2", [](const ShakeUsrInfo& who) { g_playerCards->showCard(who.uin); });
  party_ = button("pic_shishipaidui", [](const ShakeUsrInfo& who) { PartyInvitations::follow(who.roomID); });
  for (const char* place : {"pic_touxiang", "pic_zhuan"}) view().child(place)->setVisible(false);
  city_.addTip(Ref<rt::DisplayObject>(view().child("pic_xin")));
  sign_.addTip(Ref<rt::DisplayObject>(view().child("pic_xin2")));
}

void UIShakeItem::updateView() {
  const auto* shown = value().as<ShakeUsrInfo>();
  if (!shown) return;
  const std::string sign = shown->zodiac();
  const auto write = [this](const char* name, const std::string& text) {
    view().child<rt::TextField>(name)->setText(text);
  };
  write("label_yonghuchengni", shown->name);
  write("label_meilidengji", "魅力等级:" + std::to_string(shown->charmLv));
  write("label_suozaidi", shown->city);
  write("label_xingzuo", sign);

  const auto mark = [this](const std::string& name, bool visible) {
    if (auto* part = IUIModule::find(&view(), name)) part->setVisible(visible);
  };
  mark("pic_GG", shown->gender == 0);
  mark("pic_MM", shown->gender != 0);
  constexpr std::uint32_t kLevels = 5;
  // Level 3 shows btn_vip3 alone; 0 or anything above 5 shows none.
  for (std::uint32_t level = 1; level <= kLevels; ++level)
    mark("btn_vip" + std::to_string(level), level == shown->vipLv);
  party_->setVisible(shown->roomID != 0);

  const auto& own = InterfaceMgr::g_user->personInfo;
  const std::string city = GameUtil::getCityName(own.cityLocation.province, own.cityLocation.city);
  // The player's own birthday goes through the same zodiac() as the other person's, so that the
  // two texts can be compared.
  const std::string ownSign =
      ShakeUsrInfo{.birthMonth = own.birthday.month, .birthDay = own.birthday.day}.zodiac();
  // Unknown cities or signs are empty and must not count as shared. The tips below are written
  // regardless, as they hang on these marks.
  mark("pic_xin", !city.empty() && city == shown->city);
  mark("pic_xin2", !sign.empty() && sign == ownSign);
  city_.msg = "你们同在" + city;
  sign_.msg = "你们同是" + sign + "座";
  head_.show(*view().child("pic_touxiang"), shown->headIcon);
}

// --- the screen ---

void UIShakeResult::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  text("label_xingzuo").setText("");
  control("pic_meiyou").setVisible(false);
  list_ = make<zk::SimpleTileList>(2, 0);
  list_->setModel(make<zk::DefaultListModel>(scope, people_));
  list_->setCellRenderer<UIShakeItem>();
  list_->setRectTarget(&control("rect_yaoyiyao"));
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_zaiyaoyici", [this] {
    // The button starts a shake only while mayShake() is false; countDown goes by the same test
    // and ticks while it is true.
    if (!rt::the<ShakeMgr>().mayShake()) rt::the<ShakeMgr>().shake(false);  // else its clock says why
    countDown();
  });
  // The shadow lies over the button and must let clicks through to it.
  control("pic_cd").setTakesPointer(false);
  wait_.emplace(Ref<rt::DisplayObject>(&control("pic_cd")), UIBarview::Mode_Up);
  countDown();
  listen(scope, EventDef::ON_SHAKE, [this] { countDown(); });
  listen(scope, EventDef::UI_SHAKE_RESULT_UPDATE, [this] { showResult(); });
  listen(scope, EventDef::ON_GET_SHAKE_USER, [this] { update(); });
  // This event brings no data: the rooms are already in UsrInfoMgr, and update fetches them from
  // there.
  listen(scope, EventDef::UI_UPDATE_PARTY_INFO, [this] { update(); });
}

void UIShakeResult::showResult() {
  people_.clear();
  for (const std::uint32_t uin : rt::the<ShakeMgr>().getShakeResult()) people_.push_back({.uin = uin});
  update();
  control("pic_meiyou").setVisible(people_.empty());
  text("label_xingzuo")
      .setText(kTips[static_cast<std::size_t>(Random::getNumberRandom(0, std::size(kTips)))]);
}

void UIShakeResult::update() {
  for (ShakeUsrInfo& each : people_) {
    if (const ShakeUsrInfo* known = rt::the<UsrInfoMgr>().getUsrInfo(each.uin)) each = *known;
  }
  list_->updateItem(false);
}

void UIShakeResult::countDown() {
  const ShakeMgr& shakes = rt::the<ShakeMgr>();
  // Drawn before the test, so the last pass still shows the end of the wait. The old timer is
  // ended because the button and ON_SHAKE also call this, and otherwise several chains would tick
  // side by side.
  wait_->update(shakes.cooldown(), ShakeMgr::DELAY);
  tick_.end();
  if (shakes.mayShake())
    tick_ = rt::Runtime::current().timers().after(scope, INTERVAL, [this] { countDown(); });
}

}  // namespace velora
