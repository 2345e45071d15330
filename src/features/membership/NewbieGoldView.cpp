/*
 * Shows a box for each day and lets the player claim the one that is open. A tap goes to
 * GiftClaims; the boxes change when the gift window calls onClick(), while goldCame only shows the
 * amount that arrived.
 */
#include "features/membership/NewbieGoldView.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/GiftClaims.h"
#include "features/membership/GiftRules.h"
#include "features/membership/IMemberGifts.h"

namespace velora {

bool NewbieGoldView::isDone() const {
  return !rt::the<MemberGifts>().canGetSalary;
}

void NewbieGoldView::onCompCreated() {
  for (int day = 0; day < static_cast<int>(NewbieGold::kDays); ++day) {
    auto& box = *child<GoldDayUI>("item" + std::to_string(day));
    box.pic_day->setUrl(std::string("png.lipingzhongxin.") + "icon_" + std::to_string(day + 1) + "day");
    box.label_gold->setText("X " + std::to_string(NewbieGold::of(day + 1)));
    // claimGold() sends whatever day salaryType holds, so the tap checks first that this box is
    // the open one.
    box.setClickHandler([this, day] {
      const MemberGifts& gifts = rt::the<MemberGifts>();
      if (gifts.canGetSalary && static_cast<int>(gifts.salaryType) == day + 1) {
        rt::the<GiftClaims>().claimGold();
      }
    });
  }
  rt::the<GiftClaims>().goldCame.listen(scope, [this](std::uint32_t gold) {
    label_getGoldCount->setText(std::to_string(gold));
    tween_getGold->playDisappearEffect();
  });
  showDays();
}

void NewbieGoldView::showDays() {
  // Signed, so salaryType 0 gives -1 and no box counts as collected. At 3, boxes 0 and 1 are
  // collected and box 2 is open; once that is claimed salaryType is 4, and box 3 stays dimmed
  // until the next day.
  const int today = static_cast<int>(rt::the<MemberGifts>().salaryType) - 1;
  for (int day = 0; day < static_cast<int>(NewbieGold::kDays); ++day) {
    const State state = day < today                 ? STATE_DONELINGQU
                        : day == today && !isDone() ? STATE_LINGQU
                                                    : STATE_CANNOTLINGQU;
    auto& box = *child<GoldDayUI>("item" + std::to_string(day));
    box.clip_state->setFrame(state);
    box.setAlpha(state == STATE_CANNOTLINGQU ? 0.6 : 1);
  }
}

}  // namespace velora
