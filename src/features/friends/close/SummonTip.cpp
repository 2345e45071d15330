/*
 * Calls a friend back and shows what it brought. The number in the answer decides: a special value
 * means that somebody was quicker, 0 brings only a picture, and more brings a picture, the
 * experience and a number flying up.
 */
#include "features/friends/close/SummonTip.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/friends/friends.schema.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UIManager.h"
#include "shell/legacy/UINumber.h"

namespace velora {

using cspkg::CSPkgBody;
using cspkg::CSTipsUnion;

namespace {
constexpr int kBottom = 530;  // where tips begin to rise
}

void SummonTip::sendTip(std::uint32_t uin) {
  act(scope_, &CSPkgBody::tips, &CSTipsUnion::tipsReq, {.uin = uin}, &CSTipsUnion::tipsRsp,
      {.busy = &sending_,
       .take = [this](const cspkg::CSTipsRsp& sent) { onSent(sent.clubExpAdd); },
       .refused = "发送失败"});
}

void SummonTip::onSent(std::uint32_t exp) {
  // Has to be checked first, or the mark would be added as experience.
  if (exp == kTooLate) return InterfaceMgr::g_boxes->showUIOK("手慢了哦，好友已被召唤过了哦");
  showPicture(exp == 0 ? 2 : 1);
  if (exp == 0) return;
  GameUser& user = *InterfaceMgr::g_user;
  // Added before the check for the window manager, so the experience counts even where nothing can
  // be shown.
  user.addExp(exp);
  if (!InterfaceMgr::g_ui) return;
  const auto gain = make<UINumber>("num_clubexp", -8, UINumber::ALIGN_LEFT, 20);
  gain->show(exp, true);
  const double middle = rt::Runtime::current().stage().stageWidth() / 2;
  InterfaceMgr::g_ui->addFlyObjectExisted(InterfaceMgr::g_ui->scope, gain, {middle, kBottom},
                                          UIManager::FLYTYPE_EXP);
}

void SummonTip::showPicture(int number) {
  constexpr int kTime = 3000, kTop = 310;
  const auto picture = UIManager::createClipRes("tips_huiguiyaoqing" + std::to_string(number));
  if (!picture) return;
  rt::Stage& stage = rt::Runtime::current().stage();
  picture->setPosition((stage.stageWidth() - picture->width()) / 2, kBottom);
  picture->setAlpha(0.5);
  stage.add(picture);
  // Rises from 530 to 310 while it turns opaque, then leaves the stage; the handler holds the
  // picture until then.
  rt::Runtime::current().tweens().to(scope_, picture, kTime, {{rt::prop::y, kTop}, {rt::prop::alpha, 1}},
                                     {.onEnd = [picture] { picture->remove(); }});
}

}  // namespace velora
