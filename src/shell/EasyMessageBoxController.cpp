#include "shell/EasyMessageBoxController.h"

#include "shell/DynamicMoneyMsgbox.h"
#include "shell/MsgBoxBaoheUI.h"
#include "shell/MsgBoxOptionUI.h"
#include "shell/MsgBoxUI.h"
#include "shell/MsgBoxWithMoneyUI.h"
#include "shell/MsgBoxYesNoUI.h"

namespace velora {

namespace {

template <class Box>
void setAmount(Box& box, std::int64_t value, bool bMoney) {
  box.pic_money->setVisible(bMoney);
  box.pic_gold->setVisible(!bMoney);
  box.text_money->setText(std::to_string(value));
  box.text_money->setColor(value > 0 ? 0x000000 : 0xFF0000);
}

}  // namespace

void DynamicMoneyMsgbox::setMoneyGold(std::int64_t value, bool bMoney) {
  setAmount(*this, value, bMoney);
  curMoney_ = static_cast<int>(-value);
}

EasyMessageBoxController& EasyMessageBoxController::instance() {
  return rt::the<EasyMessageBoxController>();
}

bool EasyMessageBoxController::free(std::type_index kind) const {
  const auto held = boxes_.find(kind);
  const auto box = held == boxes_.end() ? Ref<trelis::Dialog>() : held->second.get();
  return !box || !box->parent();
}

template <class Box>
void EasyMessageBoxController::ask(std::function<void(Box&)> fill) {
  if (!free(typeid(Box))) {
    waiting_.push_back({typeid(Box), [this, fill] { ask<Box>(fill); }});
    return;
  }
  Ref<Box> box = boxes_[typeid(Box)].get().template as<Box>();
  if (!box) box = make<Box>();
  boxes_[typeid(Box)] = Ref<trelis::Dialog>(box);
  fill(*box);
  box->show();
}

trelis::Handler EasyMessageBoxController::closing(trelis::Dialog& box, Call call) {
  return [this, box = &box, call = std::move(call)] {
    box->close();
    if (call) call();
    for (auto next = waiting_.begin(); next != waiting_.end(); ++next) {
      if (!free(next->kind)) continue;
      const auto show = std::move(next->show);
      waiting_.erase(next);
      show();
      return;
    }
  };
}

void EasyMessageBoxController::showUIOK(const std::string& content, Call onOk) {
  ask<MsgBoxUI>([this, content, onOk](MsgBoxUI& box) {
    box.text_content->setText(content);
    box.button_ok->setClickHandler(closing(box, onOk));
  });
}

void EasyMessageBoxController::showUIYesNo(const std::string& content, Call onYes, Call onNo, bool recharge) {
  ask<MsgBoxYesNoUI>([=, this](MsgBoxYesNoUI& box) {
    box.text_content->setText(content);
    box.button_ok->setVisible(!recharge);
    box.button_ok1->setVisible(recharge);
    box.button_ok->setClickHandler(closing(box, onYes));
    box.button_ok1->setClickHandler(closing(box, onYes));
    box.button_close->setClickHandler(closing(box, onNo));
  });
}

void EasyMessageBoxController::showMoneyUIOK(const std::string& content, std::int64_t value, bool bMoney,
                                             Call onOk) {
  ask<MsgBoxWithMoneyUI>([=, this](MsgBoxWithMoneyUI& box) {
    box.text_content->setText(content);
    setAmount(box, value, bMoney);
    box.button_ok->setClickHandler(closing(box, onOk));
  });
}

void EasyMessageBoxController::showMoneyUIYesNo(const std::string& content, std::int64_t value, bool bMoney,
                                                Call onYes, Call onNo) {
  ask<MsgBoxYesNoWithMoneyUI>([=, this](MsgBoxYesNoWithMoneyUI& box) {
    box.text_content->setText(content);
    setAmount(box, value, bMoney);
    box.button_ok->setClickHandler(closing(box, onYes));
    box.button_close->setClickHandler(closing(box, onNo));
  });
}

void EasyMessageBoxController::showOptionUI(const std::string& title,
                                            const std::array<std::string, 3>& options, int value,
                                            std::function<void(int)> onOk, Call onCancle) {
  ask<MsgBoxOptionUI>([=, this](MsgBoxOptionUI& box) {
    box.label_name->setText(title);
    box.item_0->setText(options[0]);
    box.item_1->setText(options[1]);
    box.item_2->setText(options[2]);
    box.item_tab->setSelectedIndex(value);
    box.button_ok->setClickHandler(closing(box, [&box, onOk] {
      if (onOk) onOk(box.item_tab->selectedIndex());
    }));
    box.button_cancle->setClickHandler(closing(box, onCancle));
  });
}

void EasyMessageBoxController::showGiftTipOK(const std::string& content, Call onOk) {
  ask<MsgBoxBaoheUI>([=, this](MsgBoxBaoheUI& box) {
    box.text_content->setText(content);
    box.button_ok->setClickHandler(closing(box, onOk));
  });
}

Ref<DynamicMoneyMsgbox> EasyMessageBoxController::getDynMoneyUIYesNo(const std::string& content,
                                                                     std::int64_t value, bool bMoney,
                                                                     std::function<void(int)> onYes,
                                                                     Call onNo) {
  auto box = make<DynamicMoneyMsgbox>();
  box->text_content->setText(content);
  box->setMoneyGold(value, bMoney);
  box->button_ok->setClickHandler(closing(*box, [box = box.get(), onYes] {
    if (onYes) onYes(box->curMoney());
  }));
  box->button_close->setClickHandler(closing(*box, onNo));
  return box;
}

}  // namespace velora
