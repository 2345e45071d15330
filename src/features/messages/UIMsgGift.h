#pragma once

// The older message window. Its first pane lists friends who have answered on their boards, the second one
// gives gifts.

#include "features/messages/UIWndGift.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/Pages.h"

namespace velora {

/// A friend whose board holds an answer.
class UIItemMsg : public zk::ListItem {
  void initView() override { createSkin("item_zenglixitong"); }
  void updateView() override;
  PlacedPicture portrait_;
};

class UIMsgGift : public IUIModule {
 public:
  enum State { UI_STATE_INIT, UI_STATE_MSG, UI_STATE_GIFT };

  void show(Ref<rt::DisplayObject> skin) override;
  void showNoTween(Ref<rt::DisplayObject> skin) override;
  void setUIState(State state);
  /// Goes on to the friends who can be asked for this gift.
  void setWantGift(const cspkg::CSResPackage& gift);

 private:
  void fill();
  void updateNotices();
  void visit(const cspkg::CSMessage notice);

  State state_ = UI_STATE_INIT;
  std::optional<UIWndGift> gifts_;
  std::optional<Pages<UIItemMsg, cspkg::CSMessage>> notices_;
};

}  // namespace velora
