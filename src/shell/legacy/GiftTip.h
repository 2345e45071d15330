#pragma once

// The reward tip: up to six gifts in a box. OK lets them fly to where they belong on the HUD.
//
//   InterfaceMgr::g_nuiDialog->showNUI<GiftTip>()->setContext(
//       {{GiftEntry::MONEY, 0, 500}, {GiftEntry::ITEM, 12005, 1}});
//
// The giver has credited everything already, but for paper money: that has been held back
// (GameUser::holdMoney) and is collected when it lands. New content takes the place of the old, whose money
// is collected at once.

#include <array>
#include <vector>

#include "shell/GiftTipUI.h"

namespace velora {

struct GiftEntry {
  enum Type { GOLD = 1, MONEY, ITEM, DECORATION, AVATAR, STAMINA, EXPERIENCE };
  int type;
  std::uint32_t giftID;  // the row of an item, a piece of furniture or an outfit
  std::uint32_t count;
};

class GiftTip : public GiftTipUI {
 public:
  /// Entries beyond the sixth do not show; their money comes all the same.
  void setContext(const std::vector<GiftEntry>& giftList);

 protected:
  void onCompCreated() override;

 private:
  struct Slot {
    Ref<trelis::Image> picture;
    Ref<trelis::Label> count;
    rt::Rect place;
    int flyType = 0;  // 0 as long as there is nothing that could fly
  };
  void fill(Slot& slot, const GiftEntry& gift);
  void onOk();

  std::array<Slot, 6> slots_;
  std::vector<GiftEntry> giftList_;  // not handed over yet
  Scope icons_;
};

}  // namespace velora
