#pragma once

// The talk of a party room, in the lower left corner: what all say, and once more what was said to the player
// alone. It can be let down, so that more of the room is seen.

#include <array>

#include "features/party/PartyTalk.h"
#include "shell/legacy/ChatInput.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/TextScroll.h"
#include "shell/legacy/UITabGroup.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIChat : public IUIModule {
 public:
  enum Mode { CHAT_PUBLIC, CHAT_PRIVATE };
  static constexpr int kMostLines = 200;
  static constexpr int kPause = 500;    // ms between two lines
  static constexpr int kLetDown = 160;  // by which it goes down

  void show(Ref<rt::DisplayObject> skin) override;
  void setPos(int x, int y) override;
  void setScreenState(bool full, bool screenChange = true) override;
  /// Shows what all say, or the private lines.
  void autoChangeToPrivate(int mode) { tabs_.setSel(mode); }

 private:
  struct View {
    Ref<rt::TextField> text;
    int lines = 0;
  };

  void setUpViews();
  void setUpPartners();
  void release() override;

  void add(Mode mode, const std::string& line);
  void send();
  void showPartner();
  void letDown(bool down);
  rt::TextField& shown() { return *views_[tabs_.curIndex() == CHAT_PRIVATE ? 1 : 0].text; }
  void scrollToBottom();

  std::array<View, 2> views_;
  UITabGroup tabs_;
  std::optional<TextScroll> scroll_;
  std::optional<ChatInput> writing_;
  std::vector<PrivateChat> partnerRows_;
  Ref<zk::SimpleTileList> partners_;
  std::optional<std::int64_t> sent_;  // ms, the last time
  bool isDown_ = false;
  int x_ = 0, y_ = 0;
};

}  // namespace velora
