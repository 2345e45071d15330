#pragma once

// The vampire turntable: six vampires with what is bet on them, the light that picks one, the last ten
// results and a line for each bet. VampireTableMgr says when the light turns.

#include <array>
#include <optional>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/TextScroll.h"

namespace velora {

class VampireTableMgr;

class UILuckyLight : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

  /// The light moves to and fro, and stops on this vampire.
  void biginLight(int vampire);
  /// It has stopped, and everybody knows who has won.
  void setTurnOverState();
  /// The next turn takes bets.
  void clearState();

 private:
  void setUpVampire(int vampire);
  void setUpLog();
  void bet(int vampire);
  double middleOf(int vampire);
  void startMove(int leg);
  /// How long bets are taken, that the light turns, or what came of it.
  void showTitle();
  void showBets();
  void showHistory();
  void animate(int vampire, bool moves);

  std::vector<Ref<rt::DisplayObject>> marks_;
  rt::Point firstMark_;
  std::optional<TextScroll> scroll_;
  double home_ = 0, target_ = 0;  // x of the light
  Scope light_;
};

}  // namespace velora
