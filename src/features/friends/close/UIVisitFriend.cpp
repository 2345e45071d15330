/*
 * Shows what a visit has brought: who was visited, energy, money and perhaps one item.
 * showNoTween() prepares the skin and leaves the box open, while show() builds on it and adds the
 * fading. setContext() comes after either of them, since it writes into the skin's controls.
 */
#include "features/friends/close/UIVisitFriend.h"

#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "ui/trelis/Image.h"

namespace velora {

namespace {

const OlderScreen<UIVisitFriend> screen(UIDefines::UIID_VISIT_FRIEND, [] {
  // Opened without the fading, so the sample stays to be looked at.
  const auto box = InterfaceMgr::g_ui->showUINoTween(UIDefines::UIID_VISIT_FRIEND).as<UIVisitFriend>();
  if (!box) return;
  box->setContext({.friendName = "老K",
                   .portrait = "res/actor/friend1.png",
                   .energy = 1,
                   .money = 500,
                   .goodsName = "柠檬",
                   .goodsIconID = 10601});
});

}  // namespace

void UIVisitFriend::showNoTween(Ref<rt::DisplayObject> skin) {
  IUIModule::showNoTween(std::move(skin));
  // These only mark where pictures go. They stay hidden, so a prize without portrait or item shows
  // nothing there.
  for (const char* name : {"pic_touxiang", "pic_wupin"}) control(name).setVisible(false);
  button("btn_queding", [this] {
    if (ok_) ok_();
  })->setVisible(false);
}

void UIVisitFriend::show(Ref<rt::DisplayObject> skin) {
  constexpr int kStays = 1000, kFades = 1000;
  showNoTween(std::move(skin));
  // The box is fully visible for one second, fades during the next and closes when the fading
  // ends, two seconds after it opened.
  rt::Runtime::current().timers().after(scope, kStays, [this] {
    rt::Runtime::current().tweens().to(scope, Ref<rt::DisplayObject>(getRes()), kFades,
                                       {{rt::prop::alpha, 0}}, {.onEnd = [this] { close(); }});
  });
}

void UIVisitFriend::setContext(const VisitPrizeInfo& prize, std::function<void()> ok) {
  constexpr int kPortrait = 50, kItem = 60;
  ok_ = std::move(ok);
  text("label_name").setText(prize.friendName);
  text("label_tili").setText("+" + std::to_string(prize.energy));
  text("label_chaopiao").setText("+" + std::to_string(prize.money));
  // Without a name the text is cleared, or a lone " +1" would be left.
  text("label_wupin").setText(prize.goodsName.empty() ? "" : prize.goodsName + " +1");
  if (!prize.portrait.empty()) showPicture("pic_touxiang", prize.portrait, kPortrait);
  if (prize.goodsIconID > 0) {
    showPicture("pic_wupin", "res/icon/item/" + std::to_string(prize.goodsIconID) + ".png", kItem);
  }
}

void UIVisitFriend::showPicture(std::string_view place, const std::string& address, int size) {
  rt::DisplayObject& there = control(place);
  const auto picture = make<trelis::Image>();
  picture->setSize(size, size);
  picture->setPosition(there.x(), there.y());
  picture->setDataSource(address);
  // The position was read from the mark, so it holds only within the mark's own parent.
  if (there.parent()) there.parent()->add(picture);
}

}  // namespace velora
