// The older window of one task. Nothing in the game opens it; it does what TaskDialogWindow does.

#include "features/tasks/ITaskList.h"
#include "features/tasks/TaskGuideController.h"
#include "features/tasks/TaskManager.h"
#include "features/tasks/TaskReward.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/tasks.schema.h"

namespace velora {

namespace {

// Knows no task at first: SET_TASK_UI_ID names one, setTask() fills the skin from its table row
// and its running state, and the buttons then act on id_.
class UITaskNew : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    dim();
    IUIModule::show(std::move(skin));
    for (const char* name : {"btn_queding", "btn_quxiao"}) closingButton(name, [this] { close(); });
    button("btn_lingqujiangli", [this] {
      // Stays open when sendFinishTask() returns false.
      if (rt::the<TaskManager>().sendFinishTask(id_)) close();
    });
    button("btn_zhijiewancheng",
           [this] { rt::the<TaskManager>().askToFinishNow(scope, id_, [this] { close(); }); });
    button("btn_yindaoanniu", [this] {
      close();
      rt::the<TaskGuideController>().guide(id_);
    });
    listen(scope, EventDef::SET_TASK_UI_ID, [this](std::uint32_t id) { setTask(id); });
  }

 private:
  // An id without a table row, or one that the manager doesn't find, changes nothing: the window
  // keeps the task it had, and so does id_.
  void setTask(std::uint32_t id) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(id));
    const auto* task = rt::the<TaskManager>().find(id);
    if (!row || !task) return;
    id_ = id;
    // The text and the count, such as 3/10, are those of the first condition, while isMet() is
    // asked about the task as a whole.
    const auto& condition = row->finishCondition[0];
    const int now = TaskManager::getTaskFinishNum(*row, *task, 0);
    const bool done = TaskManager::isMet(*row, *task);
    text("label_renwuname").setText(row->name);
    text("label_renwutiaojian").setText(condition.desc);
    text("label_renwushuliang").setText(std::to_string(now) + "/" + std::to_string(condition.objValue));
    text("label_NPCname").setText(row->npcName + "说:");
    text("label_txt").setText(row->dialog);
    text("label_btn").setText(row->guideDesc);
    control("label_btn").setVisible(row->guideId > 0 && !done);
    const TaskRewards rewards = TaskRewards::of(*row);
    showReward("pic_chaopiao", "label_money", rewards.money);
    showReward("pic_exp2", "label_exp", rewards.experience);
    showReward("pic_jiangli", "label_wupin", rewards.thing.amount);
    // The reward button shows once the task is done, the guide and the finish for gold just before
    // that.
    control("pic_gou").setVisible(done);
    control("btn_lingqujiangli").setVisible(done);
    control("btn_yindaoanniu").setVisible(row->guideId > 0 && !done);
    control("btn_zhijiewancheng").setVisible(TaskManager::kindOf(*row) == TaskManager::Kind::Daily && !done);
  }

  // Zero hides the sign and empties the label, so that nothing of the task shown before stays.
  void showReward(const char* sign, const char* label, std::uint32_t amount) {
    control(sign).setVisible(amount > 0);
    text(label).setText(amount > 0 ? "+" + std::to_string(amount) : "");
  }

  std::uint32_t id_ = 0;
};

const OlderScreen<UITaskNew> screen(UIDefines::UIID_TASK_NEW, [] {
  UIManager& screens = *InterfaceMgr::g_ui;
  // The event comes last because the window listens from show() on; fired earlier, it would not
  // reach it. Without a running task the window opens unfilled.
  InterfaceMgr::g_mdLoader->loadFor(screens.scope, UIDefines::UIID_TASK_NEW, [&screens] {
    screens.showUI(UIDefines::UIID_TASK_NEW);
    const auto running = g_taskList->runningTasks();
    if (!running.empty()) fire(EventDef::SET_TASK_UI_ID, running.front().id);
  });
});

}  // namespace

}  // namespace velora
