#pragma once

// The spy tool at the edge of a friend's club: the player's five vampires, with a button that sends each
// there. What is the matter with one, its tip says.
//
// Its list is out only during the tutorial; nothing else opens it yet.

#include <array>
#include <memory>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIFriendSpyBtn : public IUIModule {
 public:
  /// Comes up when the player arrives in somebody's club.
  static void showFor(std::uint32_t owner);

  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override;
  /// Slides the list out, or in again.
  void showList(bool out);

 private:
  enum Slot { NeverCame, Locked, Away, HereAlready, Free };
  static Slot slotOf(int type);
  static std::string tipOf(int type, Slot slot);
  void update();
  void call(int type);
  void visit(int type);

  struct Tips {
    std::array<UITooltip, 5> vampires;
    UITooltip holyWater;
  };
  Tips tips_;
  bool sliding_ = false;
};

}  // namespace velora
