// Counts the steps of the vampires' tutorial; see IVampireTask.h.

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/tasks/IVampireTask.h"

namespace velora {

namespace {

class VampireTaskManager : public IVampireTask {
 public:
  VampireTaskManager() {
    listen(scope_, EventDef::TASK_VAMPIRE_FINISH, [this](int ended) {
      // An event for another step is passed over, so one told twice counts once. After maxTaskNum
      // comes 0, for no tutorial; the test for 0 keeps an event from starting it.
      if (ended != 0 && ended == getCurStep()) step_ = step_ == maxTaskNum ? 0 : step_ + 1;
    });
  }

  void startListen() override {
    step_ = kFirstStep;
    player_ = InterfaceMgr::g_user->userid;
  }
  // Gives 0 to anybody but the player who began, though step_ is kept.
  int getCurStep() const override { return player_ == InterfaceMgr::g_user->userid ? step_ : 0; }
  void goBack(int step) override {
    // A step ahead, the current one or one below kFirstStep changes nothing.
    if (step >= kFirstStep && step < getCurStep()) step_ = step;
  }

 private:
  int step_ = 0;
  std::uint32_t player_ = 0;  // who is in the tutorial
  Scope scope_;
};

const JoinsGame<VampireTaskManager> joins(g_vampireTask);

}  // namespace

}  // namespace velora
