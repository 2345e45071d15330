/*
 * Shows the vampire's words for the current tutorial step and the button that goes with it. The
 * step is read from the vampire task when the box is shown and not followed afterwards, so each
 * new step needs a new show(). The buttons hand over to VampireTutorial::goOn(), which moves the
 * tutorial on.
 */
#include "features/vampires/UIVampireGuide.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/vampires/VampireTutorial.h"
#include "runtime/Runtime.h"
#include "runtime/input/Back.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

const OlderScreen<UIVampireGuide> screen(UIDefines::UIID_VAMPIRE_NEWTASK,
                                         [] { rt::the<VampireTutorial>().begin(); });

std::string textOf(int step) {
  switch (step) {
    case VampireTutorial::Asked:
      return "作为一个人类你很有潜力，有胆量与吾签下契约吗？吾将助你成为【Velora】！";
    case VampireTutorial::Choosing:
      return "选择一个你的竞争对手，我将潜入Ta的夜店搞破坏.<font color='#A16F11'>点击好友头像</font>";
    case VampireTutorial::Calling:
      return "点击这里召唤吾";
    case VampireTutorial::Told:
      return "吾将持续吸取好友家中的酒水收入，15分钟后就可以将吾回收";
    case VampireTutorial::Recalling:
      return "吾已经为你吸取了【钞票】1000，赶紧将吾召回吧.<font color='#A16F11'>点击回收</font>";
    // Steps without words of their own give an empty text.
    default:
      return "";
  }
}

}  // namespace

void UIVampireGuide::setPos(int x, int y) {
  constexpr int kBesideButtons = 80, kAboveEdge = 8;
  // At home the caller's position counts. In a friend's club it is ignored: a box 150 high gets
  // its top 158 above the stage's lower edge.
  if (InterfaceMgr::g_buddy->isAtHome()) return IUIModule::setPos(x, y);
  const int height = static_cast<int>(getRect().height);
  IUIModule::setPos(kBesideButtons, static_cast<int>(rt::Stage::kHeight) - height - kAboveEdge);
}

void UIVampireGuide::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  getRes()->on(scope, rt::Back, [] {});  // it stays until the player does what it says
  const int step = g_vampireTask->getCurStep();
  rt::TextField& words = text("text_context");
  words.setWordWrap(true);
  words.setMarkup(textOf(step));
  const auto goOn = [] { rt::the<VampireTutorial>().goOn(); };
  // Asked and Told are the steps with a button. In the others both are hidden, and the player's
  // action elsewhere has to bring the tutorial on.
  button("btn_yuanyi", goOn)->setVisible(step == VampireTutorial::Asked);
  button("btn_queding", goOn)->setVisible(step == VampireTutorial::Told);
  const bool alone = step != VampireTutorial::Asked && step != VampireTutorial::Told;
  // With no button below, the words are centred: in a box 200 high, text of 60 starts at 70. The
  // height is measured here, so wrapping and markup have to be set before.
  if (alone) words.setY((getRes()->localBounds().height - words.textHeight()) / 2);
  // The list of friends shows the ordinary ones, who can be visited.
  if (step == VampireTutorial::Asked) fire(EventDef::UI_UPDATE_NORMALFRIEND);
}

}  // namespace velora
