/*
 * Shows one step of the guide at a time, driven by the frames. show() merely stores the step;
 * onFrame() then calls its open() until its control is found and stands still, and build() puts up
 * the view, with a copy of the control for steps that point at one. A tap goes through onTap() to
 * act(), which runs the effect and ends in finish(). The listeners and timers of one showing
 * belong to acting_ and end with it in clear().
 */
#include "features/tasks/guide/GuideMainControl.h"

#include <cmath>

#include "app/EventDef.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "features/tasks/FindControl.h"
#include "features/tasks/guide/DanceFloor.h"
#include "features/tasks/guide/GuideCardUI.h"
#include "features/tasks/guide/GuideCopiesUI.h"
#include "features/tasks/guide/xinshou1UI.h"
#include "features/tasks/guide/xinshou2UI.h"
#include "features/tasks/guide/xinshou6UI.h"
#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"
#include "runtime/input/Back.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

using trelis::App;

// With nothing found, open() is called at frames 0, 12 and so on up to 120, eleven times; right
// after that the step counts as done, so that the guide can't hang on it.
constexpr int kOpenEvery = 12, kMenuGoes = 8, kHidden = 24, kGiveUp = 120;  // frames
constexpr int kPraise = 1000;                                               // ms

/// Whether it can be seen, as far as those that hold it go.
bool isShown(const rt::DisplayObject* object) {
  for (; object; object = object->parent()) {
    if (!object->visible()) return false;
  }
  return true;
}

/// Puts a hint beside what it tells of, on the first side that has room for it. Both stand in `view`.
void putBeside(const rt::Rect& target, trelis::Box& hint, const trelis::GuideBase& view) {
  constexpr double kGap = 20, kEdge = 8;
  const rt::Rect size = hint.bounds();
  const double right = App::stage().stageWidth() / view.scale() - kEdge - size.width,
               bottom = App::stage().stageHeight() / view.scale() - kEdge - size.height;
  const rt::Point middle = target.centre();
  // Right, left, below, above; if none leaves the target free, the last stays. For a target at x
  // 100, 50 wide, and a hint 200 wide, the right gives x 170, while the left, at -120, is pushed
  // to 8 and covers the target.
  const rt::Point sides[] = {{target.x + target.width + kGap, middle.y - size.height / 2},
                             {target.x - kGap - size.width, middle.y - size.height / 2},
                             {middle.x - size.width / 2, target.y + target.height + kGap},
                             {middle.x - size.width / 2, target.y - kGap - size.height}};
  rt::Point at;
  for (const rt::Point side : sides) {
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // forbids, when the hint is larger than the screen.
    at = {std::clamp(side.x, kEdge, std::max(right, kEdge)),
          std::clamp(side.y, kEdge, std::max(bottom, kEdge))};
    const bool clear = at.x >= target.x + target.width || at.x + size.width <= target.x ||
                       at.y >= target.y + target.height || at.y + size.height <= target.y;
    if (clear) break;
  }
  hint.setPosition(at.x, at.y);
}

}  // namespace

// --- the layer ---

void GuideMainControl::createChildren() {
  auto dim = make<rt::Shape>();
  constexpr double kDark = 0x60 / 255.0;
  // One unit square; takePlace() stretches it to the stage and 5 more on each side.
  dim->rect({0, 0, 1, 1}, {.fill = 0, .fillAlpha = kDark});
  dim->setPosition(-5, -5);
  dim_ = dim;
  dim_->setAlpha(0);
  add(dim_);
  on(scope, rt::Back, [] {});
  rt::Runtime::current().frameStart.listen(scope, [this] { onFrame(); });
  rt::Runtime::current().frameEnd.listen(scope, [this] {
    if (!step_) return;
    isFree() ? takePlace() : remove();
    for (const auto& sheet : InterfaceMgr::g_ui->getAllUI(UIDefines::UIID_MBTOP_BG)) {
      sheet->getRes()->setVisible(!parent());  // nothing gets dark twice
    }
  });
}

void GuideMainControl::show(const GuideStep& step) {
  clear();
  step_ = &step;  // the next frame shows it, if nothing is in the way
}

void GuideMainControl::leave() {
  clear();
  step_ = nullptr;
  dim_->setAlpha(0);
  remove();
}

// step_ and the dark stay, so the same step is looked for again from frame 0 unless show() sets
// another. Ending acting_ stops timers and listeners that could otherwise finish the step that
// comes next.
void GuideMainControl::clear() {
  acting_.end();
  if (view_) view_->remove();
  for (rt::DisplayObject* part :
       {static_cast<rt::DisplayObject*>(copy_.get()), static_cast<rt::DisplayObject*>(light_.get())}) {
    if (part) part->remove();
  }
  view_ = nullptr;
  copy_ = nullptr;
  light_ = nullptr;
  held_.reset();
  frames_ = 0;
  acts_ = done_ = false;
  seen_.reset();
  placed_.reset();
}

// Needs a step. Its own screen in front is free even when that is a dialog, as for step 541.
// Otherwise an open dialog blocks, and so does a window, unless the effect has happened or it is
// the drinks window.
bool GuideMainControl::isFree() const {
  const rt::Container* front = frontScreen();
  if (front && findControl(*front, step_->screen)) return true;
  if (!App::dialog().shown().empty()) return false;
  // The drinks window may have to go, or to open a dialog, for the step to come up.
  return !App::windowStack().top() || done_ || findControl(*App::windowStack().top(), "list_mixingWineInfo");
}

void GuideMainControl::takePlace() {
  rt::Stage& stage = App::stage();
  dim_->setScaleX(stage.stageWidth() + 10);
  dim_->setScaleY(stage.stageHeight() + 10);
  if (!parent()) stage.addAt(Ref<rt::DisplayObject>(this), stage.indexOf(&App::dialog()) + 1);
}

void GuideMainControl::onFrame() {
  if (!step_) return;
  if (!isFree()) return remove();
  takePlace();
  // An effect that saves has to bring up the pending box before the next frame: without the box, a
  // step still under way begins anew.
  if (acts_ && step_->task == GuideStep::kSave && !InterfaceMgr::g_ui->getUI(UIDefines::UIID_PENDING)) {
    clear();  // it was not saved
  }
  if (done_ || acts_) return;

  const rt::Container* front = frontScreen();
  const bool there = front && findControl(*front, step_->screen);
  const rt::DisplayObject* control = there ? step_->controlIn(*front) : nullptr;
  const bool found = there && (control || !step_->control);
  if (view_ && !found) return clear();  // it has gone from below the step
  if (view_ && step_->look == GuideStep::Drag) return keepMark();
  if (view_) return control ? point(control->rootMatrix()) : void();

  if (frames_++ % kOpenEvery == 0) return step_->open();
  if (frames_ > kGiveUp) {
    done_ = true;
    return finish();
  }
  // What stays hidden is not needed any more, such as the button that ends a mixing which has ended by
  // itself.
  if (!found || (control && !isShown(control) && frames_ < kHidden)) return;
  if (!control && frames_ < kMenuGoes) return;
  if (control) {
    const rt::Matrix now = control->rootMatrix();
    // Needs the same place in two looks running; the first finds seen_ empty and so waits as well.
    if (std::exchange(seen_, now) != now) return;  // it still moves
  }
  build();
}

// --- the step ---

void GuideMainControl::build() {
  InterfaceMgr::g_map->removeAllActor();
  switch (step_->look) {
    case GuideStep::Girl: {
      const auto view = make<xinshou1UI>();
      const bool first = step_->task == GuideStep::kFirst;
      view->btn_queding->setLabel(first ? "开始" : "确 定");
      view->pic_jiantou->setVisible(first);
      view->btn_queding->setClickHandler([this] { onTap(); });
      view_ = view;
      break;
    }
    case GuideStep::Hostess: {
      const auto view = make<xinshou6UI>();
      view->btn_queding->setClickHandler([this] { onTap(); });
      view_ = view;
      break;
    }
    case GuideStep::Drag:
      buildDrag();
      break;
    default:
      buildPointer();
  }
  add(view_);
  view_->setPos();
  auto* group = view_->child<trelis::Box>("group");
  group->child<trelis::Label>("text_content")->setMarkup({step_->hint});
  if (const auto button = view_->btn.as<trelis::Button>()) button->setClickHandler([this] { skip(); });
  view_->validate();
  if (step_->look == GuideStep::Drag) keepMark();
  if (copy_) point(*seen_);
  dim_->setAlpha(1);
}

void GuideMainControl::buildPointer() {
  view_ = make<xinshou2UI>();
  const auto copies = make<GuideCopiesUI>();
  copy_ = Ref<trelis::Component>(copies->child<trelis::Component>(std::to_string(step_->task)));
  if (auto* card = dynamic_cast<GuideCardUI*>(copy_.get())) {
    // Step 534 gives drink 1, step 535 drink 2. Without a row the card keeps what it has.
    if (const auto* drink = ResManager::row<cspkg::CSResWine>(step_->task - 533, 1)) {
      card->pic_icon->setUrl("res/wine/" + std::to_string(drink->resId1) + ".png");
      card->label_wineName->setText(drink->name);
      card->label_wineMoney->setText(std::to_string(drink->costPerUnitWine));
      card->label_wineTime->setText(TimeUtil::getFormatedCountDown(drink->produceTimeInSecondPerUnitWine));
      card->group_tong->setDataSource(trelis::Value::Record{{"bar_kong1", 0.5},
                                                            {"bar_red1", 0.0},
                                                            {"bar_green1", 0.0},
                                                            {"bar_kong2", 0.0},
                                                            {"bar_red2", 0.0},
                                                            {"bar_green2", 0.0}});
    }
  }
  // The part to light and to tap. A copy without one is lit as a whole, and its children are kept
  // from the pointer so that the tap lands on the copy itself.
  auto* live = copy_->child<trelis::Component>("lit");
  if (!live) {
    live = copy_.get();
    live->setName("lit");
    live->setMouseChildren(false);
  }
  live->on(acting_, rt::PointerEvent::Click, [this] { onTap(); });
  add(copy_);
  light_ = make<trelis::Clip>(
      step_->look == GuideStep::Ring ? "png.xinshou.clip_yuang" : "png.xinshou.clip_chang", 1, 3);
  light_->setName("light");
  light_->setTakesPointer(false);
  light_->setInterval(300);
  light_->setAutoPlay(true);
  add(light_);
}

void GuideMainControl::point(const rt::Matrix& control) {
  // Called frame after frame, so it leaves at once when the control has not moved.
  if (std::exchange(placed_, control) == control) return;
  copy_->setPosition(control.tx, control.ty);
  copy_->setScale(control.a);
  copy_->validate();
  const auto place = [this](const trelis::Component& part) {
    const rt::Point corner = part.convert({0, 0}, *this);
    return rt::Rect{corner.x, corner.y, part.width() * copy_->scale(), part.height() * copy_->scale()};
  };
  const auto* lit = copy_->child<trelis::Component>("lit");
  const rt::Rect area = place(lit ? *lit : *copy_);
  if (step_->look == GuideStep::Ring) {
    constexpr double kSize = 100, kHole = 80;
    // An area of 72 by 40 gives (72 + 8) / 80 = 1: the clip is then 100 wide, and its corner goes
    // 50 left of and above the centre.
    const double scale = (std::max(area.width, area.height) + 8) / kHole;
    light_->setScale(scale);
    light_->setPosition(area.centre().x - kSize * scale / 2, area.centre().y - kSize * scale / 2);
  } else {
    constexpr double kRim = 10;
    light_->setAutoSize(true);
    light_->setSizeGrid("24,24,24,24");
    light_->setSize(area.width + 2 * kRim, area.height + 2 * kRim);
    light_->setPosition(area.x - kRim, area.y - kRim);
  }
  const rt::Rect all = place(*copy_);
  const rt::Point corner = view_->fromStage({all.x, all.y});
  putBeside({corner.x, corner.y, all.width / view_->scale(), all.height / view_->scale()},
            *view_.as<xinshou2UI>()->group, *view_);
}

void GuideMainControl::onTap() {
  // A second tap while the praise or the effect runs would do it twice; one after the end tells
  // finish() again.
  if (acts_) return;
  if (done_) return finish();
  acts_ = true;
  if (!step_->praise) return act();
  // Holds for Ring and Frame steps, which buildPointer() shows; a step with praise has to be one
  // of them.
  const auto view = view_.as<xinshou2UI>();
  view->label_tips->setText(step_->praise);
  view->group_tips->setVisible(true);
  // Who asks to skip meanwhile, and then does not, sees the step again.
  rt::Runtime::current().timers().after(acting_, kPraise, [this] { isFree() ? act() : clear(); });
}

void GuideMainControl::act() {
  // Set up before the effect, so that an answer which comes during it is not missed.
  if (step_->task == GuideStep::kSave) {
    // The step ends when the server has taken the club, and begins anew when it has not.
    listen(acting_, EventDef::TASK_UPDATE_FINISH_EVENT, [this](const TaskFinishEvent& happened) {
      if (happened.eventType != TaskFinishEvent::BUILDING) return;
      done_ = true;
      finish();
    });
  }
  if (step_->effect) step_->effect();
  if (step_->task == GuideStep::kSave) return;
  // acting_ owns the timer, so a clear() before it runs out also keeps finish() from being called.
  rt::Runtime::current().timers().after(acting_, step_->lasts, [this] {
    acts_ = false;
    done_ = true;
    finish();
  });
}

// --- the dance floor on the finger ---

void GuideMainControl::buildDrag() {
  const auto view = make<xinshou14UI>();
  view->group_pic->on(acting_, rt::PointerEvent::Press,
                      [this](rt::PointerEvent& event) { held_ = event.stage; });
  // Listens on the whole stage, so that a finger that slides off the picture still moves it.
  App::stage().pointer.listen(acting_, [this](const rt::PointerEvent& event) { drag(event); });
  view_ = view;
}

/// On its tile, also when the stage has another size.
void GuideMainControl::keepMark() {
  const rt::Matrix club = InterfaceMgr::g_map->rootMatrix();
  // While held, placed_ is left alone, so a club that moved meanwhile is noticed after the finger
  // lifts.
  if (held_ || std::exchange(placed_, club) == club) return;
  view_->setPos();
  view_->validate();
  placeDrag();
}

void GuideMainControl::placeDrag() {
  const auto view = view_.as<xinshou14UI>();
  const GameMap& map = *InterfaceMgr::g_map;
  const rt::Point tile = view->fromStage(map.tileToStage(DanceFloor::place()));
  const double scale = map.scale() / view->scale();
  // The mark's diamond lies around the two by two tiles of which this is the front one.
  constexpr rt::Point kFront{72, 56}, kFloor{12, 11};
  constexpr double kMark = 82;
  // At scale 1 with the tile at (500, 300), the mark goes to (428, 244) and the floor to (440,
  // 162); the hint keeps clear of the 144 by 164 from (428, 162).
  view->pic_kuang->setScale(scale);
  view->pic_kuang->setPosition(tile.x - kFront.x * scale, tile.y - kFront.y * scale);
  const rt::Point mark{view->pic_kuang->x(), view->pic_kuang->y()};
  view->group_pic->setScale(scale);
  view->group_pic->setPosition(mark.x + kFloor.x * scale, mark.y - kMark * scale);
  putBeside({mark.x, mark.y - kMark * scale, 2 * kFront.x * scale, 2 * kMark * scale}, *view->group, *view);
}

void GuideMainControl::drag(const rt::PointerEvent& event) {
  if (!held_ || !view_) return;
  const auto view = view_.as<xinshou14UI>();
  trelis::Box& floor = *view->group_pic;
  const rt::Point by = view->fromStage(event.stage) - view->fromStage(std::exchange(*held_, event.stage));
  floor.setPosition(floor.x() + by.x, floor.y() + by.y);
  if (event.held) return;
  held_.reset();
  const rt::Point drop = view->fromStage(event.stage);
  const rt::Rect size = floor.bounds();
  // The finger counts, not the picture: it may be off the mark's corner by less than the floor's
  // size in either direction. A miss leaves the floor where it is, to be taken up again.
  const bool hits = std::abs(drop.x - view->pic_kuang->x()) < size.width &&
                    std::abs(drop.y - view->pic_kuang->y()) < size.height;
  if (hits) onTap();
}

}  // namespace velora
