#pragma once

// With whom the player has talked, five to a page, and on a second tab the black list. From there a talk goes
// on, a card opens, and people come onto the black list and off it.

#include "features/chat/ChatHistory.h"
#include "runtime/input/DoubleClick.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITabGroup.h"
#include "ui/zk/ListItem.h"

namespace velora {

struct ChatHistoryItem {
  std::uint32_t uin = 0;
  bool bInBlacklist = false;
  bool operator==(const ChatHistoryItem&) const = default;
};

/// Shows somebody with the last line, if any is kept.
class UIChatHistoryItem : public zk::ListItem {
  void initView() override;
  void updateView() override;

  PictureAt head_;
  Ref<zk::BaseButton> release_;
  rt::DoubleClick tap_;
};

class UIChatHistory : public IUIModule {
 public:
  /// Unless it is on the screen already.
  static void open();

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void update();

  std::optional<Pages<UIChatHistoryItem, ChatHistoryItem>> pages_;
  UITabGroup tabs_;
};

}  // namespace velora
