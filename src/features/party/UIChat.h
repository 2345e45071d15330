#pragma once

// The talk of a party room, in the lower left corner: what all say, and once more what was said to the player
// alone. It can be let down, so that more of the room is seen.

#include <array>

#include "features/party/PartyTalk.h"
#include "runtime/text/InputField.h"
#include "shell/legacy/FacePicker.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITabGroup.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIChat : public IUIModule {
 public:
  enum Mode { CHAT_PUBLIC, CHAT_PRIVATE };
  static constexpr int kMostLines = 200;
  static constexpr int kPause = 500;    // ms between two lines
  static constexpr int kLetDown = 160;  // by which it goes down
  static constexpr std::size_t kMostBytes = 253;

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
  void setUpScrolling();
  void setUpPanels();
  void setUpPartners();
  void release() override;

  void add(Mode mode, const std::string& line);
  void send();
  void chooseColour(std::uint32_t index);
  void showPartner();
  void letDown(bool down);
  rt::TextField& shown() { return *views_[tabs_.curIndex() == CHAT_PRIVATE ? 1 : 0].text; }
  void scroll(int lines);
  void scrollToBottom();
  void showScrollBar();

  std::array<View, 2> views_;
  UITabGroup tabs_;
  rt::InputField* input_ = nullptr;
  std::optional<FacePicker> faces_;
  std::vector<PrivateChat> partnerRows_;
  Ref<zk::SimpleTileList> partners_;
  Ref<zk::BaseButton> up_, down_, thumb_;
  double trackTop_ = 0, trackBottom_ = 0;  // of the thumb's upper edge
  std::optional<double> dragged_;          // where the thumb is held, from its upper edge
  std::uint32_t colour_ = 0;
  std::optional<std::int64_t> sent_;  // ms, the last time
  bool isDown_ = false;
  int x_ = 0, y_ = 0;
};

}  // namespace velora
