#pragma once

// What hangs over the guests of a private room: a heart over the first, dice over the second. Each takes one
// tap, rises and is gone; StateRoomMgr hangs up another one when there is reason to.

#include "actors/HeadIcon.h"

namespace velora {

class RoomIcon : public HeadIcon {
 public:
  void onClick() override;

 protected:
  /// Shows one part of the symbol.
  RoomIcon(int room, std::string_view part);
  virtual void tapped(int room) = 0;

 private:
  const int room_;
  bool tapped_ = false;
};

class SRoomHeartIcon : public RoomIcon {
 public:
  explicit SRoomHeartIcon(int room) : RoomIcon(room, "pic_xin") {}

 private:
  void tapped(int room) override;
};

class DiceIcon : public RoomIcon {
 public:
  explicit DiceIcon(int room) : RoomIcon(room, "pic_saizi") {}

 private:
  void tapped(int room) override;
};

}  // namespace velora
