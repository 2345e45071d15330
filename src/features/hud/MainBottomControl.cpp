/*
 * Wires the buttons of the corner menu and keeps the hints around it in step with the game. Events
 * and timers change a small state, namely the current reminder and the current notice, and the
 * place methods then put it on the screen. Most hints exist twice, for the open and for the closed
 * menu, so onMenu has to be called whenever the menu changes. Timed hints remove themselves: their
 * timer clears the state and places it again.
 */
#include "features/hud/MainBottomControl.h"

#include <array>

#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "core/EventCenter.h"
#include "features/hud/HudBubble.h"
#include "features/messages/IMsgGift.h"
#include "features/staff/IStaff.h"
#include "features/wine/IClubWine.h"
#include "runtime/text/Markup.h"
#include "shell/Badge.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/LoadingResourcesWindow.h"

namespace velora {

namespace {

constexpr int kRemindersFrom = 3;  // the club's level
// The checks are five minutes apart. kBob is both the time between two movements of the mark and
// the length of each.
constexpr int kFirstCheck = 1000, kCheck = 300'000, kReminder = 3000, kNotice = 2000, kBob = 300;  // ms
// The mark's y at rest and the way it rises: it moves between 232 and 222.
constexpr double kMark = 232, kBobHeight = 10;

/// The bubbles of a reminder, with the menu open and closed.
std::array<HudBubbleUI*, 2> bubbles(MainHudDownUI& ui, int reminder) {
  // The rows follow the values of hud::Reminder, which index them directly. A new reminder needs
  // its row at the same place, ahead of TIP_NONE, which has no row and must not be passed.
  const std::array<std::array<HudBubbleUI*, 2>, 4> all{{{ui.tip_1.get(), ui.tip_8.get()},
                                                        {ui.tip_4.get(), ui.tip_7.get()},
                                                        {ui.tip_3.get(), ui.tip_6.get()},
                                                        {ui.tip_2.get(), ui.tip_5.get()}}};
  return all[reminder];
}

}  // namespace

MainBottomControl::MainBottomControl(MainHudDownUI& ui) : m_UI_(ui) {
  const std::pair<const char*, trelis::Button*> buttons[] = {
      {"button_jiushui", m_UI_.button_jiushui.get()}, {"button_zhuangxiu", m_UI_.button_zhuangxiu.get()},
      {"button_guyong", m_UI_.button_guyong.get()},   {"button_daban", m_UI_.button_daban.get()},
      {"button_item", m_UI_.button_item.get()},       {"button_shop", m_UI_.button_shop.get()}};
  for (const auto& [name, button] : buttons) {
    // The pointer is copied into the handler. It points to a string literal, so it outlives the
    // table.
    button->setClickHandler([name = name] { HudButton::press(name); });
  }
  m_UI_.group_message->setClickHandler([] { HudButton::press("group_message"); });
  for (int reminder = 0; reminder < hud::TIP_NONE; ++reminder) {
    for (HudBubbleUI* bubble : bubbles(m_UI_, reminder)) {
      bubble->setClickHandler([reminder] {
        // A vacancy leads to the same place as the staff button, and the other reminders lead to
        // the drinks.
        reminder == hud::TIP_HIRE ? HudButton::press("button_guyong") : GameScreen::all().at("WineMain")();
      });
    }
  }
  m_UI_.tip_9->on(scope_, rt::PointerEvent::Click, [this] {
    // The menu opens first, so that the reminder is placed in the bubble for the open menu.
    m_UI_.folder->setStateOpen(true);
    checkReminders();  // says why
  });
  m_UI_.clip_music->on(scope_, rt::PointerEvent::Click, [this] { switchMusic(); });
  m_UI_.button_resource->setClickHandler(
      [] { InterfaceMgr::g_nuiDialog->showNUI<LoadingResourcesWindow>(); });

  // Furniture stands still; nothing in the game turns that on.
  GameConfig& settings = *InterfaceMgr::g_config;
  settings.config.animationOn = false;
  settings.syncSetting();

  listen(scope_, EventDef::DECORATE_ROOM, [] { HudButton::press("button_zhuangxiu"); });
  listen(scope_, EventDef::UI_SHOW_JOINPARTY, [] { HudButton::press("party"); });
  listen(scope_, EventDef::MOBILE_UPDATE_MSGCOUNT, [this] { updateMessageCentre(); });
  listen(scope_, EventDef::MOBILE_MUSIC_CHANGE, [this] { updateMusicSwitch(); });
  listen(scope_, EventDef::MOBILE_MIXINGWINE, [this] { checkReminders(); });
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { updateMark(); });
  listen(scope_, EventDef::UI_MAINDOWN_WINE_SHOW,
         [this](const std::string& notice) { showTipsOntarget(notice); });
  rt::Timers& timers = rt::Runtime::current().timers();
  // An early check soon after the start, as the repeating one would leave the player without a
  // hint for five minutes.
  timers.after(scope_, kFirstCheck, [this] { checkReminders(); });
  timers.every(scope_, kCheck, [this] { checkReminders(); });
  updateMusicSwitch();
  updateMessageCentre();
}

void MainBottomControl::onMenu() {
  placeReminder();
  placeNotice();
  updateMark();
}

// --- settings ---

void MainBottomControl::switchMusic() {
  GameConfig& settings = *InterfaceMgr::g_config;
  settings.config.musicOn = !settings.config.musicOn;
  settings.syncSetting();
  updateMusicSwitch();
}

void MainBottomControl::updateMusicSwitch() {
  const bool on = InterfaceMgr::g_config->config.musicOn;
  m_UI_.clip_music->setFrame(on ? 0 : 1);
  m_UI_.pic_ca1->setVisible(!on);
}

// --- messages ---

void MainBottomControl::updateMessageCentre() {
  const int count = g_msgGift->getMsgNum();
  // Both boxes get the number, then the one that does not fit the menu's state is hidden. That has
  // to stay the last step.
  m_UI_.folder->_hasMsg = count > 0;
  showCount(*m_UI_.box_msg, count);
  showCount(*m_UI_.box_msg_ouiter, count);
  (menuOpen() ? m_UI_.box_msg_ouiter : m_UI_.box_msg)->setVisible(false);
}

// --- reminders ---

void MainBottomControl::checkReminders() {
  if (InterfaceMgr::g_user->clubLevel < kRemindersFrom) return;
  const auto cellar = g_clubWine->cellar();
  const int vacant = g_staff->vacantPosts();
  const hud::Reminder reminder = hud::reminderFor({.onSale = cellar.onSale,
                                                   .soldOut = cellar.soldOut,
                                                   .hasRoom = cellar.hasRoom,
                                                   .mixing = cellar.mixing,
                                                   .vacantPosts = vacant});
  // Finding nothing does not take away a reminder that is up; its own timer does that.
  if (reminder != hud::TIP_NONE) showReminder(reminder);
}

void MainBottomControl::showReminder(hud::Reminder reminder) {
  reminder_ = reminder;
  placeReminder();
  // The old timer has to end first. With one reminder at 0 s and another at 2 s, it would
  // otherwise remove the second at 3 s instead of 5 s.
  reminderEnd_.end();
  reminderEnd_ = rt::Runtime::current().timers().after(scope_, kReminder, [this] {
    reminder_ = hud::TIP_NONE;
    placeReminder();
  });
}

// Goes through all bubbles, so the previous one is hidden as well. With TIP_NONE no index matches
// and all of them vanish.
void MainBottomControl::placeReminder() {
  for (int reminder = 0; reminder < hud::TIP_NONE; ++reminder) {
    const auto [open, closed] = bubbles(m_UI_, reminder);
    open->setVisible(reminder == reminder_ && menuOpen());
    closed->setVisible(reminder == reminder_ && !menuOpen());
    if (reminder == reminder_)
      hud::say(menuOpen() ? *open : *closed, hud::reminderText(reminder_, menuOpen()));
  }
}

void MainBottomControl::updateMark() {
  const bool shown = !menuOpen() && InterfaceMgr::g_user->clubLevel >= kRemindersFrom &&
                     (!g_clubWine->cellar().onSale || g_staff->vacantPosts() == IStaff::kPosts);
  // This runs every second. Without the early return, the bobbing would be started afresh each
  // time.
  if (shown == m_UI_.tip_9->visible()) return;
  m_UI_.tip_9->setVisible(shown);
  bobbing_.end();
  if (shown) bobbing_ = rt::Runtime::current().timers().every(scope_, kBob, [this] { bob(); });
}

void MainBottomControl::bob() {
  up_ = !up_;
  const double y = kMark - (up_ ? kBobHeight : 0);
  rt::Runtime::current().tweens().to(scope_, m_UI_.tip_9, kBob, {{rt::prop::y, y}});
}

// --- what the drinks tell ---

void MainBottomControl::showTipsOntarget(const std::string& notice) {
  context_ = notice;
  placeNotice();
}

// A notice is either plain text or a name and a message parted by the first bar: "a|b|c" gives the
// name a and the message "b|c". Without a bar the name is empty and its line break is left out.
// Placing it again, as onMenu does, starts its two seconds anew.
void MainBottomControl::placeNotice() {
  const bool shown = !context_.empty();
  m_UI_.group_tip1->setVisible(shown && menuOpen());
  m_UI_.group_tip2->setVisible(shown && !menuOpen());
  noticeEnd_.end();
  if (!shown) return;
  const std::size_t bar = context_.find('|');
  const std::string name = bar == std::string::npos ? "" : context_.substr(0, bar);
  const std::string message = bar == std::string::npos ? context_ : context_.substr(bar + 1);
  hud::say(menuOpen() ? *m_UI_.group_tip1 : *m_UI_.group_tip2,
           "<font color='#cc9900'>" + rt::escapeMarkup(name) + "</font>" + (name.empty() ? "" : "<br/>") +
               rt::escapeMarkup(message));
  noticeEnd_ = rt::Runtime::current().timers().after(scope_, kNotice, [this] {
    context_.clear();
    // With the text cleared, this second call only hides both bubbles and returns before it sets
    // another timer.
    placeNotice();
  });
}

}  // namespace velora
