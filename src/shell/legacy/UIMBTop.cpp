/*
 * Ties the buttons of the message boxes to two stored calls. They are read only at a tap, so
 * setContext() can come after show() and can change them while the box is up.
 */
#include "shell/legacy/UIMBTop.h"

#include "app/InterfaceMgr.h"
#include "shell/legacy/UIDefines.h"

namespace velora {

namespace {

constexpr int kHasToBuy = 509;  // the step of the guide in which a new player learns to spend gold

}  // namespace

void UIMBTop::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  const auto yes = [this] {
    // Runs a copy, as the call may itself replace yes_ through setContext().
    if (const Call yes = yes_) yes();
  };
  if (id() == UIDefines::UIID_MBTOP_OK) {
    closingButton("btn_queding", yes);
    return;
  }
  button("btn_queding", yes);
  closingButton("btn_quxiao", [this] {
    // In that step of the guide a refusal is not passed on to whoever asked.
    if (const Call no = no_; no && InterfaceMgr::g_task->getNewbieTaskID() != kHasToBuy) no();
  });
}

void UIMBTop::setContext(const std::string& content, Call yes, Call no) {
  text("label_content").setMarkup(content);
  yes_ = std::move(yes);
  no_ = std::move(no);
}

void UIMBTop::setMoneyGold(std::int64_t amount, bool bMoney) {
  if (id() == UIDefines::UIID_MONEY_YESNO) {
    control("pic_chaopiao").setVisible(bMoney);
    control("pic_jinbi").setVisible(!bMoney);
  }
  rt::TextField& shown = text("label_jian");
  shown.setText(std::to_string(amount));
  if (amount >= 0) shown.setColour(0x006CFF);
  // A price of 30 comes in as -30 and is kept as 30.
  goldUsed_ = static_cast<int>(-amount);
}

}  // namespace velora
