/*
 * Shows one named part of a shared symbol, raised by 95, and turns the first tap on it into a
 * request to StateRoomMgr for its room.
 */
#include "features/rooms/RoomIcons.h"

#include "features/rooms/StateRoomMgr.h"
#include "runtime/Runtime.h"
#include "runtime/display/Container.h"

namespace velora {

RoomIcon::RoomIcon(int room, std::string_view part) : HeadIcon("pic_baofang"), room_(room) {
  constexpr double kRise = 95;
  auto* picture = dynamic_cast<rt::Container*>(getRes().get());
  if (!picture) return;
  picture->setPosition(picture->x(), picture->y() - kRise);
  for (const auto& child : picture->children()) child->setVisible(child->name() == part);
}

void RoomIcon::onClick() {
  if (tapped_) return;
  tapped_ = true;
  // Keeps the icon alive until tapped() has run, in case flyup() drops the last other reference.
  const Ref<RoomIcon> self(this);
  flyup();
  tapped(room_);
}

void SRoomHeartIcon::tapped(int room) {
  rt::the<StateRoomMgr>().sendClickRed(room);
}

void DiceIcon::tapped(int room) {
  rt::the<StateRoomMgr>().sendDiceBegin(room);
}

}  // namespace velora
