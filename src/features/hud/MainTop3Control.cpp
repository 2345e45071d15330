/*
 * Shows the club's comfort and today's rating, painted once on construction and again on the
 * matching events or UI_UPDATE_ALL. The rating's label and its tooltip share one helper, so both
 * use the same form.
 */
#include "features/hud/MainTop3Control.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "core/EventCenter.h"
#include "features/hud/HudText.h"
#include "features/vampires/IVampires.h"
#include "shell/HudButton.h"
#include "shell/legacy/mui_ToolTip.h"

namespace velora {

namespace {

// Gives the rating and its maximum as one text, such as 3/10 for an evaluation of 3 with a maximum
// of 10.
std::string rating() {
  return std::to_string(InterfaceMgr::g_user->evaluation) + "/" +
         std::to_string(g_vampires->getEvaluationMax());
}

}  // namespace

MainTop3Control::MainTop3Control(MainHudTop3UI& ui) : mui_(ui) {
  mui_ToolTip::bindToolTip(scope_, *mui_.group_shehua, {[] { return hud::comfortTip(); }, true});
  mui_ToolTip::bindToolTip(
      scope_, *mui_.group_pingjia,
      {[] { return "今日评价：  " + hud::figure(rating()) + "<br/>点击收集客人星星召唤吸血鬼客人！"; },
       true});
  mui_.group_pingjia->setClickHandler([] {
    // The press is passed on only if claimed says yes for this button; otherwise the tap does
    // nothing here.
    if (HudButton::claimed("group_pingjia")) HudButton::press("group_pingjia");
  });
  listen(scope_, EventDef::UI_UPDATE_COMFORT, [this] { updateComfort(); });
  listen(scope_, EventDef::UI_UPDATE_EVALUTION, [this] { updateEvalution(); });
  const auto all = [this] {
    updateComfort();
    updateEvalution();
  };
  listen(scope_, EventDef::UI_UPDATE_ALL, all);
  all();
}

void MainTop3Control::updateComfort() {
  mui_.label_shehua->setText(std::to_string(InterfaceMgr::g_user->clubComfort));
}

void MainTop3Control::updateEvalution() {
  mui_.label_pingjia->setText(rating());
}

}  // namespace velora
