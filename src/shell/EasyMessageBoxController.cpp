/*
 * Puts requests for shared boxes through one path: ask() ties the request to the asker's scope,
 * then show() fills and shows the box of that type, or the request joins waiting_ if that box is
 * up. Buttons get their handlers from closing(), which closes the box, ends the request, calls the
 * answer and runs showNext(). A scope that ends first arrives through the callback in ask()
 * instead. getDynMoneyUIYesNo() uses the same handlers but a new box for each call, outside boxes_
 * and the queue.
 */
#include "shell/EasyMessageBoxController.h"

#include "base/Attempt.h"
#include "shell/DynamicMoneyMsgbox.h"
#include "shell/Hostess.h"
#include "shell/MsgBoxBaoheUI.h"
#include "shell/MsgBoxOptionUI.h"
#include "shell/MsgBoxUI.h"
#include "shell/MsgBoxWithMoneyUI.h"
#include "shell/MsgBoxYesNoUI.h"

namespace velora {

namespace {

// Counted from the last accepted answer in whatever box: after one at 1000, a tap at 1399 is
// ignored and one at 1400 is heard.
constexpr std::int64_t kDoubleTap = 400;  // ms

template <class Box>
void setAmount(Box& box, std::int64_t value, bool bMoney) {
  box.pic_money->setVisible(bMoney);
  box.pic_gold->setVisible(!bMoney);
  box.text_money->setText(std::to_string(value));
  // Zero is red too, like a cost.
  box.text_money->setColor(value > 0 ? 0x000000 : 0xFF0000);
}

}  // namespace

void DynamicMoneyMsgbox::setMoneyGold(std::int64_t value, bool bMoney) {
  setAmount(*this, value, bMoney);
  // The sign turns here: a shown -50 is a cost of 50.
  curMoney_ = static_cast<int>(-value);
}

EasyMessageBoxController& EasyMessageBoxController::instance() {
  return rt::the<EasyMessageBoxController>();
}

bool EasyMessageBoxController::free(std::type_index kind) const {
  const auto held = boxes_.find(kind);
  const auto box = held == boxes_.end() ? Ref<trelis::Dialog>() : held->second.get();
  // Free means never made, gone since, or not on a parent at present.
  return !box || !box->parent();
}

template <class Box>
void EasyMessageBoxController::ask(Scope& scope, std::function<void(Box&, const Subscription&)> fill) {
  const Subscription asked = scope.hold(Subscription::open([this, alive = alive_] {
    // The asker's scope may outlive the controller, so this comes before any use of `this`.
    if (!alive) return;
    const auto held = boxes_.find(typeid(Box));
    const auto box = held == boxes_.end() ? Ref<trelis::Dialog>() : held->second.get();
    // By now this request is no longer active. If the one noted for the box is, the box belongs to
    // that one and this request was still waiting; showNext() sweeps it out later.
    if (!box || !box->parent() || asks_[typeid(Box)].active()) return;  // it shows another one
    box->close();
    showNext();
  }));
  // An answer runs after its box is closed, so a question it asks about the same kind finds the
  // box free and goes ahead of those that wait.
  if (free(typeid(Box))) return show<Box>(fill, asked);
  waiting_.push_back(
      {typeid(Box), asked, [this, fill](const Subscription& asked) { show<Box>(fill, asked); }});
}

template <class Box>
void EasyMessageBoxController::show(const std::function<void(Box&, const Subscription&)>& fill,
                                    const Subscription& asked) {
  // boxes_ holds weak references, so the box may be gone; the local reference keeps it until it is
  // shown.
  Ref<Box> box = boxes_[typeid(Box)].get().template as<Box>();
  if (!box) box = make<Box>();
  boxes_[typeid(Box)] = Ref<trelis::Dialog>(box);
  asks_[typeid(Box)] = asked;
  // The box is used again and again, so `fill` has to set whatever an earlier request may have
  // left, handlers included.
  fill(*box, asked);
  box->show();
}

void EasyMessageBoxController::showNext() {
  std::erase_if(waiting_, [](const Waiting& each) { return !each.asked.active(); });
  // A busy kind does not hold up the others: with an older request for a box that is up and a
  // newer one for a free kind, the newer one is taken.
  const auto next =
      std::find_if(waiting_.begin(), waiting_.end(), [this](const Waiting& each) { return free(each.kind); });
  if (next == waiting_.end()) return;
  // Taken out of the queue before it is shown, so the iterator is not needed once other code runs.
  const Waiting waited = std::move(*next);
  waiting_.erase(next);
  waited.show(waited.asked);
}

trelis::Handler EasyMessageBoxController::closing(trelis::Dialog& box, const Subscription& asked, Call call) {
  // The box is held by plain pointer because the handler sits on its own button; a counted
  // reference would make the box keep itself alive.
  return [this, box = &box, asked, call = std::move(call)]() mutable {
    // The second half of a double tap was not meant for the box that came up under it.
    const std::int64_t now = rt::Runtime::current().clock().now();
    if (answered_ && now - *answered_ < kDoubleTap) return;
    answered_ = now;
    box->close();
    // Read before the request is ended, which would make it inactive. It is false if the asker
    // went first, and then the answer is not called.
    const bool heard = asked.active();
    // The captured `asked` is const even in a mutable lambda, so end() is called on a copy. The
    // box is closed already, so the callback in ask() finds no parent and does not run showNext()
    // ahead of the answer.
    Subscription(asked).end();
    // An answer that throws must not keep showNext() from running.
    if (heard && call) attempt("an answer to a box", call);
    showNext();
  };
}

void EasyMessageBoxController::showUIOK(const std::string& content) {
  showUIOK(notices_, content, {});
}

void EasyMessageBoxController::showUIOK(Scope& scope, const std::string& content, Call onOk) {
  ask<MsgBoxUI>(scope, [this, content, onOk](MsgBoxUI& box, const Subscription& asked) {
    say(*box.hostess, content);
    box.button_ok->setClickHandler(closing(box, asked, onOk));
  });
}

void EasyMessageBoxController::showUIYesNo(Scope& scope, const std::string& content, Call onYes, Call onNo,
                                           bool recharge) {
  ask<MsgBoxYesNoUI>(scope, [=, this](MsgBoxYesNoUI& box, const Subscription& asked) {
    say(*box.hostess, content);
    box.button_ok->setVisible(!recharge);
    // Only one of the two buttons is visible, so both can carry the same answer.
    box.button_ok1->setVisible(recharge);
    box.button_ok->setClickHandler(closing(box, asked, onYes));
    box.button_ok1->setClickHandler(closing(box, asked, onYes));
    box.button_close->setClickHandler(closing(box, asked, onNo));
  });
}

void EasyMessageBoxController::showMoneyUIOK(const std::string& content, std::int64_t value, bool bMoney) {
  ask<MsgBoxWithMoneyUI>(notices_, [=, this](MsgBoxWithMoneyUI& box, const Subscription& asked) {
    say(*box.hostess, content);
    setAmount(box, value, bMoney);
    box.button_ok->setClickHandler(closing(box, asked, {}));
  });
}

void EasyMessageBoxController::showMoneyUIYesNo(Scope& scope, const std::string& content, std::int64_t value,
                                                bool bMoney, Call onYes, Call onNo) {
  ask<DynamicMoneyMsgboxUI>(scope, [=, this](DynamicMoneyMsgboxUI& box, const Subscription& asked) {
    say(*box.hostess, content);
    setAmount(box, value, bMoney);
    box.button_ok->setClickHandler(closing(box, asked, onYes));
    box.button_close->setClickHandler(closing(box, asked, onNo));
  });
}

void EasyMessageBoxController::showOptionUI(Scope& scope, const std::string& title,
                                            const std::array<std::string, 3>& options, int value,
                                            std::function<void(int)> onOk, Call onCancle) {
  ask<MsgBoxOptionUI>(scope, [=, this](MsgBoxOptionUI& box, const Subscription& asked) {
    box.label_name->setText(title);
    box.item_0->setText(options[0]);
    box.item_1->setText(options[1]);
    box.item_2->setText(options[2]);
    // Without this the choice of the request before would still be selected.
    box.item_tab->setSelectedIndex(value);
    box.button_ok->setClickHandler(closing(box, asked, [&box, onOk] {
      // Read at the tap, so it is the player's last choice.
      if (onOk) onOk(box.item_tab->selectedIndex());
    }));
    box.button_cancle->setClickHandler(closing(box, asked, onCancle));
  });
}

void EasyMessageBoxController::showGiftTipOK(const std::string& content) {
  showGiftTipOK(notices_, content, {});
}

void EasyMessageBoxController::showGiftTipOK(Scope& scope, const std::string& content, Call onOk) {
  ask<MsgBoxBaoheUI>(scope, [=, this](MsgBoxBaoheUI& box, const Subscription& asked) {
    box.text_content->setText(content);
    box.button_ok->setClickHandler(closing(box, asked, onOk));
  });
}

Ref<DynamicMoneyMsgbox> EasyMessageBoxController::getDynMoneyUIYesNo(Scope& scope, const std::string& content,
                                                                     std::int64_t value, bool bMoney,
                                                                     std::function<void(int)> onYes,
                                                                     Call onNo) {
  auto box = make<DynamicMoneyMsgbox>();
  const Subscription asked =
      scope.hold(Subscription::open([this, alive = alive_, weak = WeakRef<DynamicMoneyMsgbox>(box)] {
        const auto box = weak.get();
        // Ended before it was shown, the box stays as it is; if it is shown later, its buttons
        // close it without calling an answer.
        if (!alive || !box || !box->parent()) return;
        box->close();
        showNext();
      }));
  say(*box->hostess, content);
  box->setMoneyGold(value, bMoney);
  box->button_ok->setClickHandler(closing(*box, asked, [box = box.get(), onYes] {
    // The price is taken at the tap, after whatever setMoneyGold() calls came in between.
    if (onYes) onYes(box->curMoney());
  }));
  box->button_close->setClickHandler(closing(*box, asked, onNo));
  return box;
}

}  // namespace velora
