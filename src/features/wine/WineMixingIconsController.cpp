/*
 * Draws the mixing queue and turns taps on it into requests. ClubWine holds the state: update
 * reads its slots and paints each place twice, first the drink and then the mark, while
 * updateProgress moves only the bar of the first. A tap asks ClubWine to cancel and leaves the
 * display to a later update. The only state kept here besides the places is when the last press
 * began.
 */
#include "features/wine/WineMixingIconsController.h"

#include "app/GameUser.h"
#include "features/wine/MixingGlassUpgrade.h"
#include "features/wine/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/input/DoubleClick.h"
#include "runtime/text/Markup.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

// One of the testers' buttons.
const HudButton nextGlass("button_test4", WineMixingIconsController::expandMixingGlass);

// Frames of clip_states. Their order matters, as showMark reaches them by the type of the mark
// minus 1.
enum Frame { STATE_PURPLE, STATE_GREEN, STATE_YELLOW, STATE_PINK, STATE_FORBIDDEN, STATE_NOTHING };

}  // namespace

std::string WineMixingIconsController::textOf(const cspkg::CSSpecialWineQueueElement& mark) {
  switch (mark.type) {
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK:
      return "调制完成后立刻售完并获得所有收益";
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_GREEN:
      return "立刻完成";
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_YELLOW:
      return "调制完成后额外增加一份";
    case cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE: {
      const auto* drink = wine().getWineStoreInfoByID(static_cast<int>(mark.targetWineId));
      // An order for a drink that the store does not have gets no text.
      if (!drink) return "";
      return "客人订单：一份" + std::to_string(mark.targetWineLevel) + "级【" +
             rt::escapeMarkup(drink->row().name) + "】，成功调制就能获得奖励【钞票】" +
             std::to_string(WineRules::orderReward(InterfaceMgr::g_user->clubLevel));
    }
    default:
      return "";
  }
}

WineMixingIconsController::WineMixingIconsController(trelis::Box& places) {
  constexpr int kHold = 500;  // ms
  // Stops at the first number without a child, so the names must run from item0 without a gap.
  for (int i = 0; auto* place = places.child<Part_DuilieUI>("item" + std::to_string(i)); ++i) {
    places_.push_back(place);
    place->on(scope_, rt::PointerEvent::Press,
              [this](rt::PointerEvent&) { pressedAt_ = rt::Runtime::current().clock().now(); });
    // The next drink moves up into the place.
    place->on(scope_, rt::PointerEvent::Click, rt::oncePerDoubleClick([this, i] {
                // A click also ends a long press. From 500 ms on it was meant for reading the tip,
                // so the drink stays.
                const bool held = rt::Runtime::current().clock().now() - pressedAt_ >= kHold;
                // While a newbie task runs, taps do not take drinks out.
                if (!held && InterfaceMgr::g_task->getNewbieTaskID() == 0) wine().cancelMixing(i);
              }));
    place->button_addmixer->setClickHandler(expandMixingGlass);
  }
}

void WineMixingIconsController::expandMixingGlass() {
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  // An obstacle is told to the player instead of opening the window.
  if (const auto obstacle = wine().mayOpenNextGlass()) return obstacle.tell();
  InterfaceMgr::g_nuiDialog->showNUI<MixingGlassUpgrade>()->setContext();
}

void WineMixingIconsController::update() {
  const auto slots = wine().getWinesMixingInfo();
  for (std::size_t i = 0; i < places_.size() && i < slots.size(); ++i) {
    // show comes first: it resets the frame of clip_states, which showMark then sets for a special
    // place. The other way round the mark would be lost.
    show(*places_[i], slots[i]);
    showMark(*places_[i], slots[i]);
  }
}

void WineMixingIconsController::updateProgress() {
  const WineMixingInfo first = wine().getWinesMixingInfo()[0];
  // Without a batch the total is 0, and dividing by it must not happen.
  if (places_.empty() || first.totalTime == 0) return;
  // With 15 of 60 seconds left the bar stands at 0.75.
  places_[0]->progress_tiaojiu->setValue((first.totalTime - first.mixTime) / first.totalTime);
}

void WineMixingIconsController::show(Part_DuilieUI& place, const WineMixingInfo& slot) {
  const bool locked =
      slot.mixState == WineMixingInfo::MIX_STATE_OPEN || slot.mixState == WineMixingInfo::MIX_STATE_NONE;
  // A free or taken place gets the empty frame here, which also clears the colour of a mark that
  // has moved on.
  place.clip_states->setFrame(locked ? STATE_FORBIDDEN : STATE_NOTHING);
  place.button_addmixer->setVisible(slot.mixState == WineMixingInfo::MIX_STATE_OPEN);
  place.progress_tiaojiu->setVisible(slot.mixState == WineMixingInfo::MIX_STATE_MIXING);
  place.pic_item->setVisible(slot.id != 0);
  place.pic_item->setAlpha(slot.leaving ? 0.3 : 1);
  GameUtil::dislayObjToGray(place.pic_item, slot.refused);
  const auto* drink = wine().getWineStoreInfoByID(slot.id);
  place.pic_item->setDataSource(drink ? "res/wine/" + std::to_string(drink->row().resId1) + ".png" : "");
  // Sets the bar right away, so that a new first drink does not show how far the last one was.
  if (slot.mixState == WineMixingInfo::MIX_STATE_MIXING) updateProgress();
}

void WineMixingIconsController::showMark(Part_DuilieUI& place, const WineMixingInfo& slot) {
  const auto& mark = slot.specialElement;
  const int type = static_cast<int>(mark.type);
  const bool ordered = type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE;
  if (type >= cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK &&
      type <= cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE) {
    place.clip_states->setFrame(type - 1);
  }
  // Orders have no icon of this kind; they show the picture of the drink and its stars instead.
  place.clip_icons->setVisible(type != 0 && type < cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE);
  // Without a mark the type is 0, and max keeps the frame from becoming -1.
  place.clip_icons->setFrame(std::max(type - 1, 0));
  const auto* drink = ordered ? wine().getWineStoreInfoByID(static_cast<int>(mark.targetWineId)) : nullptr;
  place.pic_itemCopy->setVisible(drink != nullptr);
  place.pic_itemCopy->setDataSource(drink ? "res/wine/" + std::to_string(drink->row().resId2) + ".png" : "");
  place.group_stars->setVisible(ordered);
  int star = 0;
  for (const auto& each : place.group_stars->children()) {
    // Level 3 shows the first three stars and hides the rest.
    each->setVisible(star++ < static_cast<int>(mark.targetWineLevel));
  }
  const std::string text = textOf(mark);
  // update comes here again and again, so a tip that already says the same is left in place.
  if (!place.toolTip().isText() || place.toolTip().text() != text) place.setToolTip(text);
}

rt::Point WineMixingIconsController::getWineMixingLength() const {
  const auto slots = wine().getWinesMixingInfo();
  // Refused places count as free because WineMixed::pick fills the first of them before it adds a
  // new one.
  const auto free =
      std::ranges::find_if(slots, [](const WineMixingInfo& slot) { return slot.id == 0 || slot.refused; });
  // When no place is free the search ends past the last slot, and min brings it back to the last
  // place.
  const std::size_t next = std::min<std::size_t>(free - slots.begin(), places_.size() - 1);
  return {places_[next]->x(), places_[next]->y()};
}

}  // namespace velora
