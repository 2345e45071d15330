/*
 * Lays a frozen picture of the screen over the stage and lets the player drag out the part to
 * share. It goes round in steps: waitForPress() shows a tip, beginDrag() follows the pointer, and
 * endDrag() opens a menu to repeat, cancel or share. Two scopes keep the steps apart: `press_`
 * lives while a press is awaited, `pointer_` while one is held. The corners `start_` and `end_`
 * serve the outline, the menu's place and the final rectangle.
 */
#include "features/profile/PrintMode.h"

#include <cmath>

#include "runtime/input/Back.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

constexpr const char *UI_TIP = "club_jietutishi", *UI_PRINT = "club_jietu";

rt::Point stageSize() {
  return {trelis::App::stage().stageWidth(), trelis::App::stage().stageHeight()};
}

}  // namespace

Ref<PrintMode> PrintMode::start(const Ref<rt::PictureData>& snapshot) {
  const auto mode = make<PrintMode>();
  mode->m_bmp_->setData(snapshot);
  mode->show();
  // Scale 1 at 0, 0 lets the dialog's coordinates match the stage's, in which the selection is
  // measured.
  mode->setScale(1);
  mode->setPosition(0, 0);
  mode->waitForPress();
  return mode;
}

void PrintMode::createChildren() {
  trelis::Dialog::createChildren();
  // The picture is added before the shape, so that the outline is drawn above it.
  add(m_bmp_ = make<rt::Picture>());
  add(m_rect_ = make<rt::Shape>());
  on(scope, rt::Back, [this] { close(); });
  // What was frozen does not fit any more.
  for (const auto& change : {rt::Event::Resize, rt::Event::FullScreen}) {
    trelis::App::stage().on(scope, change, [this] {
      if (stage()) close();
    });
  }
}

void PrintMode::waitForPress() {
  constexpr int kTipWidth = 262, kTipY = 80;
  const auto tip = createUI(UI_TIP, static_cast<int>((stageSize().x - kTipWidth) / 2), kTipY);
  button(tip, "btn_quxiaos", [this] { close(); });
  on(press_, rt::PointerEvent::Press, [this](rt::PointerEvent& event) { beginDrag(event.stage); });
}

// --- choosing ---

void PrintMode::beginDrag(rt::Point at) {
  // Ended first, so that another press cannot restart the selection while this one lasts or while
  // the menu is open.
  press_.end();
  hideUI(UI_TIP);
  // Both corners start equal; if they still are at the release, endDrag() takes it for a tap.
  start_ = end_ = {std::floor(at.x), std::floor(at.y)};
  trelis::App::stage().pointer.listen(pointer_, [this](const rt::PointerEvent& event) { onPointer(event); });
}

void PrintMode::onPointer(const rt::PointerEvent& event) {
  const bool released = event.type() == rt::PointerEvent::Release.name;
  if (!released && event.type() != rt::PointerEvent::Move.name) return;
  // The release also sets the corner, so the selection ends where the pointer was let go.
  end_ = {std::floor(event.stage.x), std::floor(event.stage.y)};
  drawSelectRect();
  if (released) endDrag();
}

void PrintMode::drawSelectRect() {
  // Keeps a tiny selection visible: from 100 to 101 the outline runs from 98 to 100. The shared
  // part is not affected.
  const auto extent = [](double size) { return std::abs(size) < 2 ? -2 : size; };
  const double width = extent(end_.x - start_.x), height = extent(end_.y - start_.y);
  m_rect_->clear();
  m_rect_->rect({std::min(start_.x, start_.x + width), std::min(start_.y, start_.y + height), std::abs(width),
                 std::abs(height)},
                {.fill = {}, .line = 3, .lineColour = 0x0085FF});
}

void PrintMode::endDrag() {
  pointer_.end();
  // A tap selects the whole stage. The corners are the first and last pixels, so a stage of 1000 ×
  // 600 gives 999, 599.
  if (start_ == end_) {
    start_ = {};
    end_ = {std::floor(stageSize().x) - 1, stageSize().y - 1};
    drawSelectRect();
  }
  const auto menu = createUI(UI_PRINT);
  button(menu, "btn_chongxinjietus", [this] { onRePrint(); });
  button(menu, "btn_quxiaos", [this] { close(); });
  button(menu, "btn_fengxiangs", [this] { share(); });
}

void PrintMode::onRePrint() {
  hideUI(UI_PRINT);
  m_rect_->clear();
  waitForPress();
}

rt::Rect PrintMode::chosen(rt::Point start, rt::Point end, rt::Point stage) {
  const auto on = [&stage](rt::Point at) {
    // Cuts off what was dragged past the stage. At a width of 1000, a drag from 990 to 1200 ends
    // at 999.
    return rt::Point{std::clamp(at.x, 0.0, std::floor(stage.x) - 1), std::clamp(at.y, 0.0, stage.y - 1)};
  };
  start = on(start);
  end = on(end);
  // Both corner pixels belong to the part, hence the 1: from 990 to 999 it is 10 wide.
  return {std::min(start.x, end.x), std::min(start.y, end.y), std::abs(end.x - start.x) + 1,
          std::abs(end.y - start.y) + 1};
}

void PrintMode::share() {
  // Worked out before closing; onShare follows the closing, so its receiver does not run with this
  // dialog still in use.
  const rt::Rect part = chosen(start_, end_, stageSize());
  close();
  if (onShare) onShare(part);
}

// --- panels ---

Ref<rt::Clip> PrintMode::createUI(const std::string& uiName, int posx, int posy) {
  // A name has one panel at most; an older one is removed before its entry is replaced.
  hideUI(uiName);
  const Ref<rt::Clip> panel = UIManager::createClipRes(uiName);
  if (!panel) return nullptr;
  panel->setName(uiName);
  add(panel);
  m_uiDict_[uiName] = panel;
  // Without this a press on the tip's cancel button would reach the dialog and begin a selection.
  panel->on(scope, rt::PointerEvent::Press, [](rt::PointerEvent& event) { event.stop(); });
  const rt::Point beside = besideSelection(panel->localBounds());
  // A position of 0, 0 stands for none given and puts the panel beside the selection.
  const bool placed = posx != 0 || posy != 0;
  moveUI(uiName, placed ? posx : static_cast<int>(beside.x), placed ? posy : static_cast<int>(beside.y));
  return panel;
}

void PrintMode::hideUI(const std::string& uiName) {
  const auto panel = m_uiDict_.find(uiName);
  if (panel == m_uiDict_.end()) return;
  // Taken off the display before the entry is erased, since the iterator is invalid afterwards.
  panel->second->remove();
  m_uiDict_.erase(panel);
}

void PrintMode::moveUI(const std::string& uiName, int posx, int posy) {
  const auto panel = m_uiDict_.find(uiName);
  if (panel != m_uiDict_.end()) panel->second->setPosition(posx, posy);
}

/// Left of the selection's right side, at its lower one.
rt::Point PrintMode::besideSelection(const rt::Rect& panel) const {
  constexpr double kGap = 5;
  const double x = std::max(start_.x, end_.x) - panel.width - kGap, y = std::max(start_.y, end_.y);
  // A panel that would reach below the stage goes above the line: at y 580, 50 high on a stage of
  // 600, it moves to 530.
  return {std::max(x, 0.0), y + panel.height > stageSize().y ? y - panel.height : y};
}

void PrintMode::button(const Ref<rt::Clip>& panel, const char* name, std::function<void()> tapped) {
  // Accepts the null that createUI() returns for a panel that could not be made.
  if (!panel || !panel->child(name)) return;
  zk::ButtonUtil::toButton(panel->child(name))
      ->on(scope, rt::PointerEvent::Click, [this, tapped = std::move(tapped)] {
        // The action may close the dialog, and share() still reads `onShare` after that; this
        // reference keeps the object alive until it returns.
        const Ref<PrintMode> self(this);
        tapped();
      });
}

}  // namespace velora
