/*
 * Shows the player's messages as three sections in one scrolling panel, under four tabs. Events
 * and finished rows ask for a redraw through changed_, while a change of tab and entering the
 * stage call updateMessages directly. The outcome of an answer reaches onAnswered, which finds the
 * row in its section and either refills it or lets it fade.
 */
#include "features/messages/MessageMainWindow.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "runtime/Runtime.h"
#include "shell/Badge.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"

namespace velora {

void MessageMainWindow::onCompCreated() {
  sections_ = {make<OneMessageTypeView>("好友动态"), make<OneMessageTypeView>("礼物信息"),
               make<OneMessageTypeView>("礼包信息")};
  empty->label_what->setText("这里还没有消息");
  empty->label_how->setText("好友送来的礼物和请求会在这里等你");
  tab_types->setSelectHandler([this] {
    updateMessages();
    panel_messageItems->scrollReset();
  });
  button_finishAll->setClickHandler([this] {
    // Hidden at once; updateMessages keeps it so as long as the manager is still fetching.
    button_finishAll->setVisible(false);
    rt::the<MsgGiftMgr>().sendFetchAll();
  });
  listen(scope, EventDef::MOBILE_UPDATE_MSGCOUNT, [this] { changed_(); });
  listen(scope, EventDef::BUDDY_INFO_LOADED, [this] { changed_(); });
  rt::the<MsgGiftMgr>().answered.listen(
      scope, [this](const auto& message, auto outcome) { onAnswered(message, outcome); });
}

void MessageMainWindow::onStage() {
  MessageMainWindowUI::onStage();
  updateMessages();
  panel_messageItems->scrollReset();
  // What is already known is drawn first. The reply to this request comes back as
  // MOBILE_UPDATE_MSGCOUNT and redraws.
  rt::the<MsgGiftMgr>().sendGetAllMsg();  // some may have come since
}

void MessageMainWindow::onAnswered(const cspkg::CSMessage& message, MsgGiftMgr::Outcome outcome) {
  for (const auto& section : sections_) {
    MessageItem* row = section->getMsgItem(message);
    if (!row) continue;
    // Open means that the message stays, as an accepted gift does that can now be returned.
    if (outcome == MsgGiftMgr::Open) return row->setMessage(message);
    // A row fades on while the window closes.
    return row->setStateOver(outcome, scope.guard([this] { changed_(); }));
  }
}

void MessageMainWindow::updateMessages() {
  const MsgGiftMgr& manager = rt::the<MsgGiftMgr>();
  const std::array lists{manager.friendsMsg(), manager.giftsMsg(), manager.giftBagMsg()};
  // A negative index, with no tab selected, counts as All.
  const int tab = std::max(tab_types->selectedIndex(), 0);
  trelis::FlingPanel& panel = *panel_messageItems;

  std::array<int, 4> counts{};
  std::array<bool, 4> hasRows{};  // also those that are still going
  for (int i = 0; i < 3; ++i) {
    sections_[i]->setMsg(lists[i]);
    // Sections run from 0 to 2 and their tabs from 1 to 3, hence i + 1. A section taller than its
    // title still has rows, even if its list is already empty.
    hasRows[i + 1] = sections_[i]->height() > OneMessageTypeView::TITLE_HEIGHT;
    hasRows[All] |= hasRows[i + 1];
  }
  double top = 0;
  for (int i = 0; i < 3; ++i) {
    const int count = static_cast<int>(lists[i].size());
    counts[All] += counts[i + 1] = count;
    // On All, one section with rows is enough to show all three; on its own tab a section needs
    // rows itself.
    const bool isShown = hasRows[tab] && (tab == All || tab == i + 1);
    if (isShown != (sections_[i]->parent() != nullptr)) {
      isShown ? panel.addElement(sections_[i], 0, 0) : panel.removeElement(sections_[i]);
    }
    if (!isShown) continue;
    sections_[i]->setY(top);
    top += sections_[i]->height();
  }
  for (int i = 0; i < 4; ++i) {
    showCount(*child<BadgeUI>("msgCount" + std::to_string(i)), counts[i]);
  }
  // This goes by messages, not rows, so the hint can appear while the last row is still fading.
  empty->setVisible(counts[tab] == 0);
  label_count->setText(counts[All] == 0 ? "" : "共" + std::to_string(counts[All]) + "条消息");
  button_finishAll->setVisible(tab == All && counts[All] > 0 && !manager.isFetchingAll());
  panel.fixOffLimit();
}

namespace {
const HudButton messages("group_message", HudButton::windowAtOnce<MessageMainWindow>(), HudButton::Rests);
const GameScreen window("MessageMain", GameScreen::window<MessageMainWindow>());
}  // namespace

}  // namespace velora
