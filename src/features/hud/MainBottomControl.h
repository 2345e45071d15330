#pragma once

// The menu in the lower right corner: the features' buttons, the messages, the settings; and beside it what
// the club lacks, what the drinks tell, and how many messages wait. At the closed menu an exclamation mark
// stands for as long as no drink is on sale, or nobody works in the club.
//
// What the buttons open is said by the features (shell/HudButton.h).

#include "features/hud/HudText.h"
#include "features/hud/MainHudDownUI.h"

namespace velora {

class MainBottomControl {
 public:
  explicit MainBottomControl(MainHudDownUI& ui);

  /// The menu has opened or closed: what points at its buttons moves along.
  void onMenu();

 private:
  void updateMessageCentre();
  void updateMusicSwitch();
  void switchMusic();

  void checkReminders();
  void showReminder(hud::Reminder reminder);
  void placeReminder();
  void updateMark();
  void bob();
  void showTipsOntarget(const std::string& notice);
  void placeNotice();

  bool menuOpen() const { return m_UI_.folder->state_open(); }

  MainHudDownUI& m_UI_;
  hud::Reminder reminder_ = hud::TIP_NONE;
  std::string context_;  // the notice that is up
  bool up_ = false;      // the exclamation mark is at the top of its bobbing
  Subscription reminderEnd_, noticeEnd_, bobbing_;
  Scope scope_;
};

}  // namespace velora
