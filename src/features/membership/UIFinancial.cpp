/*
 * Sells the plans on one page and pays out their returns on the other. The plans themselves live
 * in FinancialMgr; the screen keeps just what it needs for drawing and for filtering taps. An
 * update event redraws everything, while the timer redraws a plan only when its return has become
 * due or has ceased to be.
 */
#include "features/membership/UIFinancial.h"

#include "app/EventDef.h"
#include "app/TimeUtil.h"
#include "features/membership/Recharge.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

const OlderScreen<UIFinancial> screen(UIDefines::UIID_FINANCIAL);

// Bounds each loop over the plans, and equals the size of due_ and taps_ in the header.
constexpr std::size_t kTypes = kPlans.size();

FinancialMgr& plans() {
  return rt::the<FinancialMgr>();
}
// Plans count from 0, the names in the skin from 1: type 0 gives "btn_linjigoumai1".
std::string numbered(const char* name, std::size_t type) {
  return name + std::to_string(type + 1);
}
std::string marked(const std::string& value) {
  return "<font color='#00ff6c'>" + value + "</font>";
}

}  // namespace

void UIFinancial::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (const char* tab : {"btn_licaijihua", "btn_jinbilingqu"}) tabs_.addBtn(button(tab, {}));
  tabs_.setClickFunc([this](int page) {
    control("group_p1").setVisible(page == 0);
    control("group_p2").setVisible(page == 1);
  });
  // Selected after the handler is set, so that the first choice can already show one page and hide
  // the other.
  tabs_.setSel(0);
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_chongzhi", [] { Recharge::goToWebPage(); });
  for (std::size_t type = 0; type < kTypes; ++type) {
    button(numbered("btn_linjigoumai", type), [this, type] {
      // An Obstacle is true when something stands in the way of buying, and it can tell the player
      // what.
      if (const Obstacle obstacle = plans().mayBuy(type)) return obstacle.tell();
      buy(type);
    });
    button(numbered("group_shangweigoumai", type) + "/btn_lijigoumai", [this, type] { buy(type); });
    button(numbered("btn_linqujinbi", type), [this, type] {
      // Each plan has its own detector, so a tap on one plan does not swallow a tap on another.
      if (!taps_[type].isSecond()) plans().sendGetReturn(type);  // it would ask for the next return
    })->greyWhile(plans().busy);
    text(numbered("label_", type)).setWordWrap(true);
  }
  listen(scope, EventDef::UI_UPDATE_FINANCIAL, [this] { showPlans(); });
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] {
    for (std::size_t type = 0; type < kTypes; ++type) {
      const auto* plan = plans().getThePlan(type);
      // due_ holds what was drawn last. Comparing with it avoids rewriting the texts each second.
      if (plan && FinancialMgr::isDue(*plan) != due_[type]) showReturns(type);
    }
  });
  showPlans();
}

void UIFinancial::showPlans() {
  for (std::size_t type = 0; type < kTypes; ++type) {
    // Grey while there is an obstacle. The button can still explain it, because its handler asks
    // again.
    GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&control(numbered("btn_linjigoumai", type))),
                              bool(plans().mayBuy(type)));
    showReturns(type);
  }
  text("label_huode")
      .setMarkup("您购买了" + marked(std::to_string(plans().count())) + "种理财计划，总共可以获得" +
                 marked(std::to_string(plans().totalGold())) + "金币!");
}

void UIFinancial::showReturns(std::size_t type) {
  const auto* plan = plans().getThePlan(type);
  const bool runs = plan && plan->returnCountLeft > 0;
  // Stored with each drawing, as the timer in show() compares against it.
  due_[type] = plan && FinancialMgr::isDue(*plan);
  rt::DisplayObject& collect = control(numbered("btn_linqujinbi", type));
  collect.setVisible(runs);
  GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&collect), !due_[type]);
  // The offer to buy returns once a plan has no returns left, not only before the first purchase.
  control(numbered("group_shangweigoumai", type)).setVisible(!runs);

  rt::TextField& state = text(numbered("label_", type));
  // Beyond this line the plan is known to exist, since runs is false without one.
  if (!runs) return state.setMarkup(marked(plan ? "已全部领取" : "尚未购买"));
  // The minimum keeps the unsigned subtraction from wrapping if more returns are left than
  // kReturns. Were kReturns 10 with 7 left, 3 would count as paid.
  const std::uint32_t paid = PlanRules::kReturns - std::min(plan->returnCountLeft, PlanRules::kReturns);
  // The due time is in seconds and the formatter gets milliseconds; widening it first keeps the
  // product within range.
  state.setMarkup("已经获得金币：" + marked(std::to_string(paid * kPlans[type].gold)) + "\n下次领取时间：\n" +
                  marked(TimeUtil::formatDate(std::int64_t{PlanRules::dueTime(*plan)} * 1000)));
}

void UIFinancial::buy(std::size_t type) {
  const auto& plan = kPlans[type];
  const auto named = [](const std::string& value) { return "<font color='#a16f11'>" + value + "</font>"; };
  // The confirmation captures the type alone and fetches the manager anew, so it needs nothing of
  // this screen.
  GameUtil::showUIYesNo(scope,
                        "确定要购买" + named(plan.name) + "么？\n需要：" + named(std::to_string(plan.price)) +
                            "Z币\n(Z币不足Z点支付)",
                        [type] { plans().sendBuyFinnacial(type); });
}

}  // namespace velora
