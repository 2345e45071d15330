// A newcomer plays for half an hour, and hardly ever has to tap a box away to go on.

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/guests/EvaluationIcon.h"
#include "features/staff/IStaff.h"
#include "features/tasks/TaskManager.h"
#include "features/wine/ClubWine.h"
#include "runtime/input/Back.h"
#include "tests/Playing.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/WindowStack.h"

namespace velora {
namespace {

class FirstHour : public testing::Test, protected Playing {
 protected:
  /// One thing at a time, the most rewarding first. None of it asks a question.
  void play() {
    // At most one step is taken per call, since each branch returns. Tasks that are done come
    // first, then guests, glasses, drinks and last the staff.
    auto& wine = rt::the<ClubWine>();
    for (const auto& task : rt::the<TaskManager>().runningTasks()) {
      if (task.finished) return void(rt::the<TaskManager>().sendFinishTask(task.id));
    }
    for (const auto& person : map().getActorList()) {
      const auto guest = person.as<Actor>();
      const auto star = guest && guest->getHeadIcon() ? guest->getHeadIcon().as<EvaluationIcon>() : nullptr;
      if (star && !star->isBig() && user().actorHP > 0) return star->onClick();
    }
    // The `may` calls name an obstacle: only an empty or zero answer leads to the step.
    if (!wine.mayAddGlass()) return wine.upLvlWineMixGlass();
    for (int id = 1; id <= WineRules::kDrinks; ++id) {
      if (!wine.mayUnlock(id)) return wine.unlockWine(id);
      if (!wine.mayLevelUp(id)) return wine.upLvlWine(id);
      if (!wine.mayMix(id)) return wine.mixWine(id);
    }
    if (user().clubLevel > 1 && g_staff->vacantPosts() > 0) g_staff->sendInnerAllHire();
  }
  // A dialog goes before a window, and the last one shown before the others. Null means that
  // nothing is open and play can go on.
  static const rt::DisplayObject* box() {
    const auto& dialogs = trelis::App::dialog().shown();
    if (!dialogs.empty()) return dialogs.back().get();
    return trelis::App::windowStack().top();
  }
};

// Each round is one second. A box first seen in second 10 counts as waiting in second 15, and is
// then closed with the back key. One that goes by itself before that adds to `boxes` but not to
// `waits`.
TEST_F(FirstHour, HasFewBoxesThatWaitForATap) {
  constexpr int kSeconds = 1800, kWaits = 5;
  ASSERT_TRUE(enterClub("10001"));
  std::string waited;
  int waits = 0, boxes = 0;
  for (int second = 0, since = 0; second < kSeconds; ++second) {
    const rt::DisplayObject* before = box();
    pass(1000);
    const rt::DisplayObject* now = box();
    if (now != before) since = second;
    boxes += now && now != before;
    if (!now) play();
    if (!now || second - since < kWaits) continue;
    ++waits;
    waited += texts() + "\n\n";
    rt::goBack(runtime->stage());
  }
  // The texts of the boxes that waited are printed if there are too many.
  EXPECT_LE(waits, 3) << waited;
  EXPECT_GE(boxes, 13) << "much has happened, at level " << user().clubLevel;
}

}  // namespace
}  // namespace velora
