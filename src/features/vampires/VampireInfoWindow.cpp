/*
 * Fills one line per vampire kind from VampireRow. The lines are filled once on creation and again
 * on each UI_UPDATE_EVALUTION, which VampireGuests fires when a vampire comes or grows.
 */
#include "features/vampires/VampireInfoWindow.h"

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/vampires/VampireRows.h"
#include "features/vampires/xixuguitiaoUI.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/legacy/mui_ToolTip.h"

namespace velora {

namespace {

const GameScreen screen("VampireInfo", GameScreen::window<VampireInfoWindow>());
const HudButton opens("group_pingjia", HudButton::window<VampireInfoWindow>());

}  // namespace

void VampireInfoWindow::onCompCreated() {
  btn_ok->setClickHandler([this] { close(); });
  for (int type = 0; type < GDef::MAX_NEUTRAL_VAMPIRE; ++type) {
    // The callback holds the kind, not a row, so each call builds the text from the vampire's
    // state at that moment.
    mui_ToolTip::bindToolTip(scope, *rows->child("item" + std::to_string(type)),
                             {[type] { return VampireRow::of(type).expTip(); }});
  }
  listen(scope, EventDef::UI_UPDATE_EVALUTION, [this] { update(); });
  update();
}

void VampireInfoWindow::update() {
  for (int type = 0; type < GDef::MAX_NEUTRAL_VAMPIRE; ++type) {
    auto* row = rows->child<xixuguitiaoUI>("item" + std::to_string(type));
    const VampireRow vampire = VampireRow::of(type);
    // A kind the tables lack, or a line missing from the layout, is passed over and the others are
    // still filled.
    if (!row || !vampire.row) continue;
    constexpr int kFirstWithLargeStar = 3;
    row->vs_vampire->setSelectedIndex(type);
    // Kinds 0 to 2 get the first star, those from 3 on the second.
    row->vs_star->setSelectedIndex(type >= kFirstWithLargeStar ? 1 : 0);
    row->label_name->setText(vampire.row->name);
    row->label_Level->setText(std::to_string(vampire.row->level));
    row->bar_exp->setValue(vampire.progress());
    row->label_invited->setText(vampire.invitation());
    row->label_wineAcc->setText(TimeUtil::getFormatedCountDown(vampire.row->speedupWine));
  }
}

}  // namespace velora
