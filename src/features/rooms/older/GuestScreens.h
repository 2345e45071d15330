#pragma once

// The older screens of the private rooms, which no button opens: what a room is like, the board from which
// guests are chosen, and the question in which room they are served. StateRoomMgr does all of it.

#include <array>

#include "core/EventCenter.h"
#include "features/rooms/private-rooms.schema.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UISRoomInfo : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void showRoom(int room);
  UITabGroup tabs_;
  std::string firstCondition_;  // for the first room, as the skin has it
};

class UISRoomChoose : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void choose(int room);
  bool kept_ = false;  // whether the guest comes from those who were kept
};

class UISRoomCallActor : public IUIModule {
 public:
  static constexpr int kOffered = 3, kKept = 5;
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void update();
  void updateOffered(int place, const cspkg::CSGuest& guest);
  void updateTime();
  /// A guest who was kept can be let go where the pointer is.
  void updateRemoving();
  void grey(const std::string& name, bool grey);
  std::string tipOf(int kept) const;
  void refresh(bool gold);
  void unlock(int place);

  std::array<PictureAt, kOffered * 4> pictures_;  // head and figure of both persons of each guest
  std::array<UITooltip, kKept> tips_, locks_;
  std::array<Ref<zk::BaseButton>, kKept> serve_;  // the guests' groups have a button of the same name
};

}  // namespace velora
