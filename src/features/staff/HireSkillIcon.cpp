/*
 * Centres the icon's picture over the worker's head, and on a tap asks yes or no; only a yes
 * reaches HireManager::finishMixing().
 */
#include "features/staff/HireSkillIcon.h"

#include "features/staff/HireManager.h"
#include "runtime/display/Clip.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"

namespace velora {

HireSkillIcon::HireSkillIcon() : HeadIcon("pic_jiasu") {
  constexpr double kAboveName = 128;
  if (const auto& picture = getRes()) {
    // The picture's lower edge ends up 128 above the icon's origin.
    picture->setPosition(-picture->width() / 2, -kAboveName - picture->height());
  }
}

void HireSkillIcon::onClick() {
  GameUtil::showUIYesNo(InterfaceMgr::g_ui->scope, "瞬间完成调制中的酒水<br/>每天一次",
                        [] { rt::the<HireManager>().finishMixing(); });
}

}  // namespace velora
