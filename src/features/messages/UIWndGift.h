#pragma once

// Giving gifts, or asking for them: the player chooses a gift, then up to ten friends.

#include "features/messages/MsgGiftMgr.h"
#include "features/messages/PlacedPicture.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/ListItem.h"

namespace cspkg {
struct CSResPackage;
}

namespace velora {

/// A gift, and whether it can be chosen.
struct GiftRow {
  const cspkg::CSResPackage* gift = nullptr;
  bool chosen = false;
  std::string lock;  // what it still takes; "" when it can be chosen
  bool operator==(const GiftRow&) const = default;
};

class UIItemGift : public zk::ListItem {
  void initView() override {
    createSkin("item_liwu");
    tip_.addTip(Ref<rt::DisplayObject>(this));
  }
  void updateView() override;
  PlacedPicture picture_;
  UITooltip tip_;
};

class UIItemGiftFriend : public zk::ListItem {
  void initView() override { createSkin("item_zengsongduixiang"); }
  void updateView() override;
  PlacedPicture portrait_;
};

class UIWndGift {
 public:
  explicit UIWndGift(rt::Container& pane);
  void setWantGift(const cspkg::CSResPackage& gift) { showFriends(gift, true); }

 private:
  enum Tab { GIFT_TYPE_NORMAL, GIFT_TYPE_RARITY };
  using Button = Ref<zk::BaseButton>;
  Button button(rt::Container& parent, const char* name, std::function<void()> tapped);

  void showGifts(Tab tab);
  void chooseGift(int index);
  void pick(bool ask);
  void showFriends(const cspkg::CSResPackage& gift, bool ask);
  void back();
  void tick(int index);
  void tickRandom();
  void tickNone();
  std::vector<std::uint32_t> ticked() const;
  void submit();

  rt::Container &pane_, &choice_, &picker_;
  std::vector<Button> tabs_, buttons_;
  Button random_, none_, give_, ask_;
  Pages<UIItemGift, GiftRow> gifts_;
  Pages<UIItemGiftFriend, GiftFriendInfo> friends_;
  const cspkg::CSResPackage* gift_ = nullptr;
  bool asks_ = false;
  PlacedPicture picture_;
  Scope scope_;
};

}  // namespace velora
