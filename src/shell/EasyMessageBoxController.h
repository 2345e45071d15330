#pragma once

// The boxes in which the game tells and asks things. GameUtil is what screens call.
//
// There is one box of each kind. A request for one that is up waits; whenever a box is closed, the oldest
// waiting request whose kind is free comes up. Contents are marked-up text: whatever players or servers wrote
// goes through rt::escapeMarkup() first.

#include <array>
#include <deque>
#include <functional>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "ui/trelis/Screens.h"

namespace velora {

class DynamicMoneyMsgbox;

class EasyMessageBoxController {
 public:
  using Call = std::function<void()>;

  static EasyMessageBoxController& instance();

  void showUIOK(const std::string& content, Call onOk = {});
  /// `recharge` puts the button that leads to the recharge in place of the yes.
  void showUIYesNo(const std::string& content, Call onYes, Call onNo = {}, bool recharge = false);
  void showMoneyUIOK(const std::string& content, std::int64_t value, bool bMoney = true, Call onOk = {});
  void showMoneyUIYesNo(const std::string& content, std::int64_t value, bool bMoney, Call onYes,
                        Call onNo = {});
  /// `onOk` gets the option that was chosen, from 0.
  void showOptionUI(const std::string& title, const std::array<std::string, 3>& options, int value,
                    std::function<void(int)> onOk, Call onCancle = {});
  void showGiftTipOK(const std::string& content, Call onOk = {});
  /// A box of its own each time, which the caller shows. `onYes` gets what the shown amount costs.
  Ref<DynamicMoneyMsgbox> getDynMoneyUIYesNo(const std::string& content, std::int64_t value, bool bMoney,
                                             std::function<void(int)> onYes, Call onNo = {});

 private:
  struct Waiting {
    std::type_index kind;
    Call show;
  };
  /// Fills the one box of a kind and shows it, now or when it is free.
  template <class Box>
  void ask(std::function<void(Box&)> fill);
  bool free(std::type_index kind) const;
  /// What a button does: closes its box, calls, and lets the next one up.
  trelis::Handler closing(trelis::Dialog& box, Call call);

  std::unordered_map<std::type_index, WeakRef<trelis::Dialog>> boxes_;
  std::deque<Waiting> waiting_;
};

}  // namespace velora
