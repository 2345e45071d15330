/*
 * Shows a page with its tab for each kind of gift still to be had, or a notice when there is none.
 * open() waits for the gift state before the window appears; then each UI_UPDATE_VIP_GIFT_STATUS
 * redraws the pages and may add new ones. Pages are added but not removed, so a collected gift
 * keeps its tab, with the mark set.
 */
#include "features/membership/GiftMainWindow.h"

#include <algorithm>

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/activities/IActivityMgr.h"
#include "features/membership/ActView.h"
#include "features/membership/NewbieGoldView.h"
#include "features/membership/SceneBonusView.h"
#include "runtime/Runtime.h"
#include "shell/Act.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"

namespace velora {

void GiftMainWindow::open() {
  g_activityMgr->getGiftState([](bool known) {
    if (!known) return GameUtil::showUIOK(kNoServer);
    fire(EventDef::MOUSE_DOWN);
    InterfaceMgr::g_nuiDialog->showNUI<GiftMainWindow>();
  });
}

void GiftMainWindow::onCompCreated() {
  addPages();
  empty->label_what->setText("今天的礼品都领完了");
  empty->label_how->setText("明天还有新的礼品等着你");

  tab_libaos->setSelectHandler([this] {
    refresh();
    vs_libaos->setSelectedIndex(tab_libaos->selectedIndex());
  });
  listen(scope, EventDef::UI_UPDATE_VIP_GIFT_STATUS, [this] {
    refresh();
    // A new day brings new gifts. What tells of it may be a page's own request.
    rt::Runtime::current().timers().after(scope, 0, [this] { addPages(); });
  });
}

void GiftMainWindow::addPages() {
  const std::size_t before = views_.size();
  addPage<NewbieGoldView>();
  addPage<ActView>();
  addPage<SceneBonusView>();
  empty->setVisible(views_.empty());
  if (views_.size() == before) return;
  tab_libaos->initItems();
  refresh();
}

template <class Page>
void GiftMainWindow::addPage() {
  const auto isPage = [](IGiftView* view) { return dynamic_cast<Page*>(view) != nullptr; };
  // addPages() runs again after each change, so a kind already shown must not get a second tab.
  if (std::ranges::any_of(views_, isPage)) return;
  const auto page = make<Page>();
  // A hidden page is dropped here and made afresh next time, when it may have a gift.
  if (page->isHide()) return;
  const Ref<trelis::Button> tab = page->getButton();
  tab->setName("item" + std::to_string(views_.size()));
  // Counted before push_back: with one page present and a tab 40 high, the new one is item1 at 48.
  // Tabs, stack and views_ grow together, so one index fits all three.
  tab->setPosition(0, views_.size() * (tab->height() + 8));
  tab_libaos->add(tab);
  vs_libaos->add(page);
  vs_libaos->addItem(page);
  views_.push_back(page.get());
}

void GiftMainWindow::refresh() {
  for (IGiftView* view : views_) {
    view->onClick();
    view->getButton()->child<trelis::Clip>("clip")->setFrame(view->isDone() ? 1 : 0);
  }
}

namespace {
const HudButton gifts("button_lipin", [] { GiftMainWindow::open(); });
const GameScreen screen("GiftCentre", [] { GiftMainWindow::open(); });
}  // namespace

}  // namespace velora
