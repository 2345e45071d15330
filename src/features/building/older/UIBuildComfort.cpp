/*
 * Shows comfort, money and gold while the club is furnished, each with the change so far. show()
 * notes the comfort at the start, and every deal event then leads to update(), which compares with
 * that or asks FurnitureDeals for the sums. A bought piece also gets a note that goes after a
 * second.
 */
#include "features/building/older/UIBuildComfort.h"

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/building/FurnitureDeals.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"

namespace velora {

namespace {
const OlderScreen<UIBuildComfort> screen(UIDefines::UIID_BUILD_COMFORT);
}

void UIBuildComfort::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  constexpr int kOverlap = -5;
  for (const auto& [number, place] :
       {std::pair(&money_, "qianbao/rect_chaopiao"), {&gold_, "qianbao/rect_jingbi"}}) {
    *number = make<UINumber>("num_jinbishuijiushuzhi", kOverlap, UINumber::ALIGN_RIGHT);
    (*number)->setRectTarget(control(place));
  }
  button("btn_chongzhi", [] { HudButton::press(HudButton::kRecharge); });
  // Counted before the first update(), so the change of comfort starts at 0.
  comfort_ = InterfaceMgr::g_map->getAllFrnComfort();
  // A change of 0 hides both label_add2 and label_minus2, the first of which showPiece() uses for
  // its note. update() writes to other labels and leaves the note alone.
  showChange("", "2", 0);
  for (const auto change : {EventDef::UI_UPDATE_BUILD_COMFORT, EventDef::UI_UPDATE_BUILD_MONEY,
                            EventDef::UI_DELCOMFORT, EventDef::UI_UPDATE_SROOM_MONEY}) {
    listen(scope, change, [this] { update(); });
  }
  // selectComfort is read when this event arrives, so it has to be set before the event is sent.
  listen(scope, EventDef::UI_ADDCOMFORT, [this] { showPiece(); });
  update();
}

void UIBuildComfort::update() {
  const GameUser& user = *InterfaceMgr::g_user;
  text("label_shushidu").setText(std::to_string(user.clubComfort));
  money_->show(static_cast<double>(rt::the<FurnitureDeals>().savedMoney()));
  gold_->show(static_cast<double>(rt::the<FurnitureDeals>().savedGold()));
  showChange("", "", InterfaceMgr::g_map->getAllFrnComfort() - comfort_);
  showChange("qianbao/", "", rt::the<FurnitureDeals>().dealsInMoney());
  showChange("qianbao/", "2", rt::the<FurnitureDeals>().dealsInGold());
}

void UIBuildComfort::showPiece() {
  constexpr int kNote = 1000;  // ms
  update();
  rt::TextField& note = text("label_add2");
  note.setText("奢华度+" + std::to_string(rt::the<FurnitureDeals>().selectComfort));
  note.setVisible(true);
  note_ = rt::Runtime::current().timers().after(scope, kNote, [&note] { note.setVisible(false); });
}

// The label's path is put together from both parts: "qianbao/" and "2" give qianbao/label_add2 and
// qianbao/label_minus2. A change of 30 shows "+30" in the first; -5 shows "-5" in the second,
// where std::to_string brings the sign itself; 0 shows neither.
void UIBuildComfort::showChange(const std::string& in, const std::string& number, std::int64_t change) {
  rt::TextField& more = text(in + "label_add" + number);
  rt::TextField& less = text(in + "label_minus" + number);
  more.setVisible(change > 0);
  less.setVisible(change < 0);
  (change > 0 ? more : less).setText((change > 0 ? "+" : "") + std::to_string(change));
}

}  // namespace velora
