#pragma once

// Lets the player pick friends whom to ask for a close friendship, fifteen to a page. Nothing opens it yet.

#include "features/friends/IFriendList.h"
#include "runtime/text/TextField.h"
#include "shell/legacy/IUIModule.h"
#include "ui/trelis/Image.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIItemCloseFriendsApply : public zk::ListItem {
 private:
  void initView() override;
  void updateView() override;
  void toggle();
  void showTick();

  std::uint32_t uin_ = 0;
  Ref<trelis::Image> portrait_;
};

class UICloseFriendApply : public IUIModule {
 public:
  static constexpr int kOfPage = 15;

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void release() override { list_->dispose(); }
  void fill();
  void turn(int pages);
  int lastPage() const;

  int page_ = 0;
  std::vector<Ref<BuddyInfo>> rows_;
  Ref<zk::SimpleTileList> list_;
};

}  // namespace velora
