/*
 * Offers the gold of the first days, one button a day. What is collected, open or still to come
 * follows from the single number salaryType, and the days are drawn anew whenever gold has come.
 */
#include "features/membership/UISalary.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Platform.h"
#include "features/membership/GiftClaims.h"
#include "features/membership/GiftRules.h"
#include "features/membership/IMemberGifts.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"

namespace velora {

void UISalary::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  control("pic_plexa").setVisible(Platform::word == "plexa");
  closingButton("btn_quxiao", [this] { close(); });
  for (std::uint32_t day = 1; day <= NewbieGold::kDays; ++day) {
    button("btn_mianfeilingqu" + std::to_string(day), [day] {
      // Compared at the time of the press, so a button that stays visible for a later day claims
      // nothing.
      if (day == rt::the<MemberGifts>().salaryType) rt::the<GiftClaims>().claimGold();
    })->greyWhile(rt::the<GiftClaims>().claiming());
  }
  rt::the<GiftClaims>().goldCame.listen(scope, [this](std::uint32_t) { showDays(); });
  showDays();
}

// With salaryType 3, days 1 and 2 carry the mark of collected gold, day 3 has the live button, and
// later days show a grey one. A number above kDays marks all days as collected.
void UISalary::showDays() {
  const std::uint32_t today = rt::the<MemberGifts>().salaryType;
  for (std::uint32_t day = 1; day <= NewbieGold::kDays; ++day) {
    rt::DisplayObject& collect = control("btn_mianfeilingqu" + std::to_string(day));
    collect.setVisible(day >= today);
    GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&collect), day != today);
    control("pic_yilingqu" + std::to_string(day)).setVisible(day < today);
  }
}

namespace {
const OlderScreen<UISalary> screen(UIDefines::UIID_SALARY);
}  // namespace

}  // namespace velora
