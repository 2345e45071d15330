#pragma once

// The boxes in which the game tells and asks things. GameUtil is what screens call.
//
// There is one box of each kind. A request for one that is up waits; whenever a box is closed, the oldest
// waiting request whose kind is free comes up. It takes no tap for a moment. What asks something takes the
// scope of who asks: when that ends before there is an answer, the question goes too and nothing is called.
// Contents are marked-up text: whatever players or servers wrote goes through rt::escapeMarkup() first.

#include <array>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "base/Scope.h"
#include "ui/trelis/Screens.h"

namespace velora {

class DynamicMoneyMsgbox;

class EasyMessageBoxController {
 public:
  using Call = std::function<void()>;

  static EasyMessageBoxController& instance();
  ~EasyMessageBoxController() { alive_.end(); }

  void showUIOK(const std::string& content);
  void showUIOK(Scope& scope, const std::string& content, Call onOk);
  /// `recharge` puts the button that leads to the recharge in place of the yes.
  void showUIYesNo(Scope& scope, const std::string& content, Call onYes, Call onNo = {},
                   bool recharge = false);
  void showMoneyUIOK(const std::string& content, std::int64_t value, bool bMoney = true);
  void showMoneyUIYesNo(Scope& scope, const std::string& content, std::int64_t value, bool bMoney, Call onYes,
                        Call onNo = {});
  /// `onOk` gets the option that was chosen, from 0.
  void showOptionUI(Scope& scope, const std::string& title, const std::array<std::string, 3>& options,
                    int value, std::function<void(int)> onOk, Call onCancle = {});
  void showGiftTipOK(const std::string& content);
  void showGiftTipOK(Scope& scope, const std::string& content, Call onOk);
  /// A box of its own each time, which the caller shows. `onYes` gets what the shown amount costs.
  Ref<DynamicMoneyMsgbox> getDynMoneyUIYesNo(Scope& scope, const std::string& content, std::int64_t value,
                                             bool bMoney, std::function<void(int)> onYes, Call onNo = {});

 private:
  struct Waiting {
    std::type_index kind;
    Subscription asked;
    std::function<void(const Subscription&)> show;
  };
  /// Fills the one box of a kind and shows it, now or when it is free.
  template <class Box>
  void ask(Scope& scope, std::function<void(Box&, const Subscription& asked)> fill);
  template <class Box>
  void show(const std::function<void(Box&, const Subscription& asked)>& fill, const Subscription& asked);
  bool free(std::type_index kind) const;
  /// What a button does: closes its box, calls, and lets the next one up.
  trelis::Handler closing(trelis::Dialog& box, const Subscription& asked, Call call);
  void showNext();

  std::unordered_map<std::type_index, WeakRef<trelis::Dialog>> boxes_;
  std::unordered_map<std::type_index, Subscription> asks_;  // what the box of each kind shows
  std::deque<Waiting> waiting_;
  std::optional<std::int64_t> answered_;       // when, the last time
  Scope notices_;                              // what nobody waits for
  Subscription alive_ = Subscription::open();  // who asks may live longer, and ends the question then
};

}  // namespace velora
