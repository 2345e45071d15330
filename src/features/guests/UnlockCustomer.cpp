/*
 * Queues a box for a special guest and fills it when its turn comes. announce() hands showList a
 * function that looks up the guest, opens the box and calls update() on it, so a caller needs
 * nothing but the table row.
 */
#include "features/guests/UnlockCustomer.h"

#include "app/InterfaceMgr.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/showList.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

const GameScreen screen("UnlockCustomer", [] {
  if (const auto* guest = ResManager::row<cspkg::CSResSpecialGuest>(5)) UnlockCustomer::announce(*guest);
});

}  // namespace

void UnlockCustomer::onCompCreated() {
  button_ok->setClickHandler([this] { close(); });
}

void UnlockCustomer::update(const cspkg::CSResSpecialGuest& guest, const cspkg::CSResNPCAction& figure) {
  pic_keren->setUrl("res/icon/unlocknpc/" + std::to_string(guest.id) + ".png");
  // The figure's name is escaped because it stands within markup, next to the font tag.
  label_xiexueguimiaoshu->setMarkup(
      {"解锁新客人  <font color='#ffcc33'>" + rt::escapeMarkup(figure.Name) + "</font>"});
}

void UnlockCustomer::announce(const cspkg::CSResSpecialGuest& guest) {
  // Keeps the id and not the reference, since the function may run after the caller's row is out
  // of reach. If a row is missing by then, it returns null and opens no box.
  rt::the<showList>().setUIInArray(
      [id = static_cast<int>(guest.id)]() -> Ref<rt::DisplayObject> {
        const auto* guest = ResManager::row<cspkg::CSResSpecialGuest>(id);
        const auto* figure = guest ? ResManager::row<cspkg::CSResNPCAction>(guest->resId) : nullptr;
        if (!figure) return nullptr;
        const auto box = InterfaceMgr::g_nuiDialog->showNUI<UnlockCustomer>();
        box->update(*guest, *figure);
        return box;
      },
      showList::Briefly);
}

}  // namespace velora
