/*
 * Connects the music bar with MusicLogic, which holds the track, the position and whether it
 * sounds. The buttons only call it; its change event and the folder's change both end in updateUi,
 * which redraws the bar and decides whether the clock and the sliding title need to run.
 */
#include "features/hud/MainMusicPartController.h"

#include "app/EventDef.h"
#include "app/InterfaceMgr.h"
#include "app/MusicLogic.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "shell/legacy/mui_ToolTip.h"

namespace velora {

using Finger = trelis::DragBehavior_Util;

MainMusicPartController::MainMusicPartController(MainHudMusicUI& ui) : mui_(ui) {
  MusicLogic& music = *InterfaceMgr::g_music_mobile;
  music.musicInit();
  mui_.button_next->setClickHandler([&music] { music.NextMusic(); });
  mui_.button_prev->setClickHandler([&music] { music.PrevMusic(); });
  mui_.button_pause->setClickHandler([&music] { music.pauseCurrentMusic(); });
  mui_.button_play->setClickHandler([&music] { music.resumeMusic(); });
  mui_ToolTip::bindToolTip(scope_, *mui_.textBox, {[] { return title(); }});
  resetPos();
  listen(scope_, EventDef::MOBILE_MUSIC_CHANGE, [this] { updateUi(); });
  mui_.folder->on(scope_, rt::Event::Change, [this] { updateUi(); });

  swipe_ = std::make_unique<Finger>(*mui_.folder, Finger::LEFT, 0.5);
  swipe_->draged_callback = [this](const Finger::Report&) {
    mui_.folder->setStateOpen(false);
    return true;
  };
  updateUi();
}

std::string MainMusicPartController::title() {
  // Without a current track the title is empty, and updateUi hides the whole bar.
  const MusicLogic& music = *InterfaceMgr::g_music_mobile;
  const MusicDesc* track = music.getCurMusic();
  return track ? (music.sounding() ? "正在播放:" : "暂停中:") + track->ResDesc : "";
}

void MainMusicPartController::updateUi() {
  const MusicLogic& music = *InterfaceMgr::g_music_mobile;
  mui_.setVisible(music.getCurMusic() != nullptr);
  mui_.label_curstate->setText(title());
  mui_.button_pause->setVisible(music.sounding());
  mui_.button_play->setVisible(!music.sounding());
  run();

  // Only what can be seen is kept up to date.
  clock_.end();
  sliding_.end();
  mui_.clip_miuse->stop();
  if (!mui_.visible() || !mui_.folder->state_open()) return;
  if (music.sounding()) mui_.clip_miuse->play();
  rt::Runtime& game = rt::Runtime::current();
  clock_ = game.timers().every(scope_, 1000, [this] { run(); });
  sliding_ = game.frameStart.listen(scope_, [this] { resetPos(); });
}

void MainMusicPartController::run() {
  const auto seconds = static_cast<std::uint32_t>(InterfaceMgr::g_music_mobile->position() / 1000);
  mui_.label_time->setText(TimeUtil::UintToTime(seconds, false));
}

void MainMusicPartController::resetPos() {
  const double box = mui_.textBox->width(), text = mui_.label_curstate->width();
  // Up to 10 units too many are tolerated without sliding. With a box of 100, a text of 150 starts
  // at 0, moves by 5 to 55, where 155 exceeds 150, and turns back until it reaches 0.
  if (text < box + 10) {
    x_ = 0;
  } else {
    if (x_ + box > text) pointTo_ = false;
    if (x_ <= 0) pointTo_ = true;
    x_ += pointTo_ ? kStep : -kStep;
  }
  const rt::Rect window{x_, 0, box, mui_.textBox->height()};
  // Set only when it differs, so that a title at rest causes no drawing.
  if (mui_.textBox->scrollRect() != window) mui_.textBox->setScrollRect(window);
}

}  // namespace velora
