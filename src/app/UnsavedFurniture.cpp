/*
 * Books pieces that the server has granted into the user's storage, then passes them on to whoever
 * is furnishing the club, if anybody is.
 */
#include "app/UnsavedFurniture.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"

namespace velora {

void receiveFurniture(std::uint32_t id, int count, std::uint32_t endUseTime) {
  InterfaceMgr::g_user->addToStorage(id, count, endUseTime, true);
  if (const auto& received = rt::the<UnsavedFurniture>().received) received(id, count, endUseTime);
}

}  // namespace velora
