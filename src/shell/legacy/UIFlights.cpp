// UIManager's flights and arrows.

#include <algorithm>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

/// Where gains go without a counter of their own, on a stage 800 wide; on a wider one as far towards its
/// right edge.
constexpr std::pair<int, rt::Point> kPlaces[] = {
    {UIManager::FLYTYPE_MONEY, {300, 45}},       {UIManager::FLYTYPE_EXP, {0, 0}},
    {UIManager::FLYTYPE_ITEM, {800, 480}},       {UIManager::FLYTYPE_EVALUATE, {760, 166}},
    {UIManager::FLYTYPE_PARTY_SCORE, {500, 45}}, {UIManager::FLYTYPE_PARTY_CHARM, {500, 45}},
    {UIManager::FLYTYPE_PARTY_SP, {500, 45}},    {UIManager::FLYTYPE_GOLD, {500, 45}},
    {UIManager::FLYTYPE_DECRATION, {480, 480}},  {UIManager::FLYTYPE_AVATAR, {800, 480}},
    {UIManager::FLYTYPE_SP, {200, 45}},          {UIManager::FLYTYPE_KXGAME, {480, 480}},
};

}  // namespace

// Tries the rule for tips first, then the counter the HUD has set, then the fixed places. A type
// that none of them knows goes to the stage's upper left corner.
rt::Point UIManager::getFlyDestPos(int flyType, rt::Point start) const {
  if (flyType == FLYTYPE_TIP) return {start.x, start.y - 100};
  const auto counter = counters_.find(flyType);
  // Counters are held weakly, so one that is gone gives null here and the fixed place is used
  // instead.
  if (const auto object = counter == counters_.end() ? nullptr : counter->second.get())
    return object->toStage({});
  for (const auto& [type, place] : kPlaces) {
    // Money on a stage 1200 wide goes to x 450, from 300 * 1200 / 800; y stays 45.
    if (type == flyType) return {place.x * rt::Runtime::current().stage().stageWidth() / 800, place.y};
  }
  return {};
}

bool UIManager::addFlyObject(Scope& scope, std::string_view symbol, rt::Point start, int flyType,
                             Landed landed) {
  const Ref<rt::Clip> picture = createClipRes(symbol);
  if (picture) addFlyObjectExisted(scope, picture, start, flyType, std::move(landed));
  return static_cast<bool>(picture);
}

void UIManager::addFlyObjectExisted(Scope& scope, const Ref<rt::DisplayObject>& object, rt::Point start,
                                    int flyType, Landed landed) {
  addFlyObjectExistedPos(scope, object, start, getFlyDestPos(flyType, start), getFlyDestTime(flyType),
                         std::move(landed));
}

void UIManager::addFlyObjectExistedPos(Scope& caller, const Ref<rt::DisplayObject>& object, rt::Point start,
                                       rt::Point end, int milliseconds, Landed landed) {
  const rt::Point from = fromStage(start), to = fromStage(end);
  object->setTakesPointer(false);  // nothing that passes by takes a tap
  object->setPosition(from.x, from.y);
  addAt(object, 0);  // behind open screens
  // Only the call is bound to the caller. The tween runs in the layer's own scope, so the picture
  // still flies to its end and is removed when the caller is gone.
  if (landed) landed = caller.guard(std::move(landed));
  rt::Runtime::current().tweens().to(scope, object, milliseconds, {{rt::prop::x, to.x}, {rt::prop::y, to.y}},
                                     {.onEnd = [this, object = object.get(), landed] {
                                       removeChild(object);
                                       if (landed) landed();
                                     }});
}

void UIManager::flyMoney(std::uint32_t money, rt::Point start, const Ref<rt::DisplayObject>& picture) {
  const auto collect = [money] {
    InterfaceMgr::g_user->collectMoney(money);
    fire(EventDef::UI_SHOW_MONEYADD);
  };
  // Passes the layer's scope as the caller's, so the money is collected even if the screen it came
  // from has closed.
  picture ? addFlyObjectExisted(scope, picture, start, FLYTYPE_MONEY, collect) : collect();
}

void UIManager::addTaskGuide(std::string_view id, int type, double x, double y) {
  removeTaskGuide();
  // A new request replaces a waiting one as well as the visible arrow; a type outside 1 to 3
  // therefore just clears both.
  nextTaskGuide_.reset();
  constexpr std::string_view kArrows[] = {"pic_a", "pic_s", "pic_d"};
  if (type < TASK_GUIDE_LEFT || type > TASK_GUIDE_RIGHT) return;
  const Ref<IUIModule> module = getUI(id);
  auto* skin = module ? dynamic_cast<rt::Container*>(module->getRes()) : nullptr;
  if (!skin) {
    // Kept until showUI() shows this id and calls here again, or until another request takes its
    // place.
    nextTaskGuide_ = {std::string(id), type, x, y};
    return;
  }
  // Types count from 1: TASK_GUIDE_DOWN is 2 and takes pic_s at index 1.
  currTaskGuide_ = createClipRes(kArrows[type - 1]);
  if (!currTaskGuide_) return;
  currTaskGuide_->setTakesPointer(false);
  currTaskGuide_->setPosition(x, y);
  skin->add(currTaskGuide_);
}

void UIManager::removeTaskGuide() {
  if (const auto arrow = std::exchange(currTaskGuide_, nullptr)) arrow->remove();
}

// Called for MOUSE_DOWN_EVENT, which the constructor listens to. The visible arrow goes at the
// first press, while a guide that waits for its screen stays.
void UIManager::onAction(const IEvent&) {
  removeTaskGuide();
}

}  // namespace velora
