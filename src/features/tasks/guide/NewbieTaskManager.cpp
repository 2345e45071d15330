/*
 * Keeps the number of the task that a new player is at and shows what belongs to it: a guide step,
 * or for 501 to 520 a box that ends the whole guide. setNewbieTaskID() stores number and player
 * before showNewbieTaskUI() reads them. Taps on a step and newbieTaskFinish() both end in
 * finishCurrTask(), which only tells the task manager; the next step takes another
 * setNewbieTaskID().
 */
#include "features/tasks/guide/NewbieTaskManager.h"

#include "app/GameUser.h"
#include "features/tasks/TaskManager.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

constexpr int kFirstButton = 501, kLastButton = 520;

bool isButtonTask(int id) {
  return id >= kFirstButton && id <= kLastButton;
}

/// Which task a button finishes, and with which value, if that matters.
struct Guided {
  INewbieTask::Button button;
  int task;
  std::optional<int> value = {};
};
constexpr Guided kGuided[] = {
    {INewbieTask::BTN_CLICK_WINE, 502},        {INewbieTask::BTN_CLICK_WINE_MIX, 504},
    {INewbieTask::BTN_CLICK_WINE_MIX, 517},    {INewbieTask::BTN_CLICK_ADD_WINE, 505, 1},
    {INewbieTask::BTN_CLICK_ADD_WINE, 506, 2}, {INewbieTask::BTN_CLICK_BEGIN_MIX_WINE, 507},
    {INewbieTask::BTN_CLICK_QUICK_MIX, 508},   {INewbieTask::BTN_CLICK_FINISH_WINE, 509},
    {INewbieTask::BTN_CLICK_BUILD, 510},       {INewbieTask::BTN_CLICK_FRN_DOWN, 511, 0},
    {INewbieTask::BTN_CLICK_FRN_UP, 512},      {INewbieTask::BTN_CLICK_FRN_OK, 513},
    {INewbieTask::BTN_CLICK_WINE_STORE, 518},  {INewbieTask::BTN_CLICK_WINESTORE_FINISH, 519},
};

}  // namespace

// The number is stored even if nothing is shown for it, so each call checks it afresh against the
// club's level and the user who is playing now.
int NewbieTaskManager::getNewbieTaskID() const {
  const GameUser& user = *InterfaceMgr::g_user;
  const bool shown = isButtonTask(m_newbieTaskID) || GuideStep::of(m_newbieTaskID);
  const bool over = m_newbieTaskID == GuideStep::kLast || user.clubLevel >= 2 || player_ != user.userid;
  return shown && !over ? m_newbieTaskID : 0;
}

// The player is compared too, so that the same number is shown again for another user.
void NewbieTaskManager::setNewbieTaskID(int id) {
  const std::uint32_t player = InterfaceMgr::g_user->userid;
  if (id == m_newbieTaskID && player == player_) return;
  m_newbieTaskID = id;
  player_ = player;
  showNewbieTaskUI();
}

void NewbieTaskManager::showNewbieTaskUI() {
  const GuideStep* step = GuideStep::of(m_newbieTaskID);
  const bool byButton = isButtonTask(m_newbieTaskID);
  if (InterfaceMgr::g_user->clubLevel >= 2 || !(step || byButton)) return;
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_ADS);
  if (byButton) {
    return GameUtil::showUIOK(scope_,
                              "老板，您太聪明了！<br/>这么快就掌握了夜店的经营技巧！现在，我们开始迎客吧！",
                              [this] { quickNewbie(); });
  }
  // Made at the first step and reused for the later ones, so the two callbacks are set once.
  if (!host_) {
    host_ = make<GuideMainControl>();
    host_->finish = [this] { finishCurrTask(); };
    host_->skip = [this] { askToSkip(); };
  }
  host_->show(*step);
}

// Button and running task must both fit, as BTN_CLICK_WINE_MIX stands for 504 and 517. While 505
// runs, BTN_CLICK_ADD_WINE counts with value 1 but not with 2; an entry without a value takes
// whatever comes.
bool NewbieTaskManager::newbieTaskFinish(INewbieTask::Button button, int value) {
  for (const Guided& guided : kGuided) {
    if (guided.button != button || guided.task != m_newbieTaskID) continue;
    if (guided.value.value_or(value) != value) return false;
    finishCurrTask();
    return true;
  }
  return false;
}

void NewbieTaskManager::finishCurrTask() {
  m_taskManager.finishNewbieTask(m_newbieTaskID);
}

void NewbieTaskManager::askToSkip() {
  GameUtil::showUIYesNo(question_, "您确定要<font color='#ff0000'>跳过新手引导</font>吗？",
                        [this] { quickNewbie(); });
}

void NewbieTaskManager::quickNewbie() {
  if (host_) host_->leave();
  GuideStep::all().front().open();  // back in the club
  // Cleared before the message goes out, so getNewbieTaskID() says 0 from here on.
  m_newbieTaskID = 0;
  m_taskManager.sendNewbieFinishTask();
}

void NewbieTaskManager::end() {
  question_.end();
  if (host_) host_->leave();
  fire(EventDef::GENERATOR_WORKER);
}

}  // namespace velora
