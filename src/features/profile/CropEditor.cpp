/*
 * Lets the player place a frame over a photograph and renders what lies inside as the portrait.
 * The frame's state is in cut_, in stage coordinates; pointer and keys change it, and placeCut()
 * must follow each change, because it redraws both the frame and the preview whose picture
 * portrait() hands out. showPhoto() sets everything up anew, at the start and whenever the stage
 * changes size.
 */
#include "features/profile/CropEditor.h"

#include <SDL_keycode.h>

#include <cmath>

#include "runtime/display/Clip.h"
#include "runtime/display/Shape.h"
#include "runtime/input/Back.h"
#include "runtime/text/Markup.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

constexpr double kMargin = 50;  // left free of a stage by a large picture
constexpr rt::Pixel kPaper = 0xFFE9F1F6;
constexpr rt::Point kPreviewAt{2, 2};

/// The skin's first picture.
Ref<rt::PictureData> pictureIn(const rt::Container& skin) {
  // Searches depth first, in the order of the children; null if there is no picture at all.
  for (const auto& child : skin.children()) {
    if (const auto* picture = dynamic_cast<const rt::Picture*>(child.get())) return picture->data();
    const auto* inside = dynamic_cast<const rt::Container*>(child.get());
    if (const auto found = inside ? pictureIn(*inside) : nullptr) return found;
  }
  return nullptr;
}

// A missing symbol gives an empty clip, so callers need not check for null.
Ref<rt::Clip> skin(std::string_view symbol) {
  const Ref<rt::Clip> made = UIManager::createClipRes(symbol);
  return made ? made : make<rt::Clip>(std::make_shared<rt::ClipData>(), nullptr);
}

std::string coloured(const char* colour, const std::string& text) {
  return std::string("<font color='") + colour + "'>" + text + "</font>";
}

}  // namespace

// Margins are chosen so that the result covers at least a portrait once scaled. On a stage of 1050
// × 650, a photo of 4000 × 400 gets scale 0.25; its height would show as 100, so the canvas grows
// to 880, which shows as 220. A photo is never enlarged, as the scale stops at 1.
CropEditor::Fitted CropEditor::fit(Ref<rt::PictureData> photo, rt::Point stage) {
  const double largest = rt::PictureData::kMostInFile;
  const auto scaleOf = [&stage](const rt::PictureData& picture) {
    return std::min({(stage.x - kMargin) / picture.width(), (stage.y - kMargin) / picture.height(), 1.0});
  };
  const auto canvas = [&](double scale) {
    return rt::Point{std::max(photo->width(), CropFrame::PHOTO_WIDTH / scale),
                     std::max(photo->height(), CropFrame::PHOTO_HEIGHT / scale)};
  };
  double scale = scaleOf(*photo);
  // The limit is on the area, margins included, hence the root: four times too large means halving
  // both sides. The smaller photo then needs a new scale to fill the same room on the stage.
  if (const double area = canvas(scale).x * canvas(scale).y; area > largest) {
    const double less = std::sqrt(largest / area);
    photo = photo->scaled(photo->width() * less, photo->height() * less);
    scale = scaleOf(*photo);
  }
  const rt::Point size = canvas(scale);
  // Nothing to add, so the photo is passed on without drawing a copy.
  if (size == rt::Point{photo->width(), photo->height()}) return {photo, scale};
  const auto paper = rt::PictureData::create(size.x, size.y, kPaper, photo->density());
  const auto picture = make<rt::Picture>(photo);
  paper->draw(*picture, rt::Matrix::move((size.x - photo->width()) / 2, (size.y - photo->height()) / 2));
  return {paper, scale};
}

// The order matters: showPhoto() reads chosen_ and fills the objects made by createChildren(),
// which must have run by then.
Ref<CropEditor> CropEditor::open(const Ref<rt::PictureData>& photo) {
  const auto editor = make<CropEditor>();
  editor->chosen_ = photo;
  editor->show();
  editor->showPhoto();
  editor->takeKeys();
  return editor;
}

void CropEditor::createChildren() {
  trelis::Dialog::createChildren();
  // The order of these calls is the stacking order: the ground lies lowest and the preview, put
  // last, covers the frame and the menu.
  const auto put = [this](auto object) {
    add(object);
    return object;
  };
  const auto ground = put(make<rt::Shape>());
  // One unit square, as showPhoto() stretches it to the stage by width and height.
  ground->rect({0, 0, 1, 1}, {.fill = 0x1B0F2E, .fillAlpha = 0.95});  // the preview lies over nothing else
  m_backGroud_ = ground;
  m_tip_ = put(make<rt::Picture>());
  m_tfTip_ = put(make<rt::TextField>());
  m_tfTip_->setFormat({.size = 14, .colour = 0x07304D});
  m_tfTip_->setAutoSize(rt::TextField::AutoSize::Left);
  m_photo_ = put(make<rt::Picture>());
  frameArt_ = pictureIn(*skin("pic_jietu"));
  frame_ = put(make<rt::Container>());
  m_uiCut_ = make<rt::Picture>();
  // The art sits inside frame_, so it can be swapped for another size while the listener stays on
  // the container.
  frame_->add(m_uiCut_);
  const auto menu = skin("group_menu");
  m_uiMenu_ = put(menu);
  zk::ButtonUtil::toButton(menu->child("btn_queding"))->on(scope, rt::PointerEvent::Click, [this] {
    if (onSave) onSave();
  });
  zk::ButtonUtil::toButton(menu->child("btn_quxiao"))->on(scope, rt::PointerEvent::Click, [this] {
    close();
  });
  m_cutPhoto_ = put(make<rt::Picture>());
  m_cutPhoto_->setFilters({rt::Glow{.colour = 0x921AFF}, rt::Glow{.colour = 0x921AFF}});
  m_cutPhoto_->setPosition(kPreviewAt.x, kPreviewAt.y);

  frame_->on(scope, rt::PointerEvent::Press, [this](rt::PointerEvent& event) { holdon(event); });
  on(
      scope, rt::PointerEvent::Press, [this] { takeKeys(); }, -1);
  on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) { onKeyDown(event); });
  on(scope, rt::Back, [this] { close(); });
  // The stage outlives the editor's time on it, so a resize is ignored while the editor is not
  // shown.
  trelis::App::stage().on(scope, rt::Event::Resize, [this] {
    if (stage()) showPhoto();
  });
  showTip(TIP_TIP, "拖动方框选择位置，拖动" + coloured("#ff0000", "右下角") + "改变大小");
}

void CropEditor::showPhoto() {
  const rt::Point stage{trelis::App::stage().stageWidth(), trelis::App::stage().stageHeight()};
  setScale(1);
  setPosition(0, 0);
  m_backGroud_->setWidth(stage.x);
  m_backGroud_->setHeight(stage.y);
  // Starts from chosen_ rather than the picture on show, so repeated resizing does not add up
  // shrinking and margins.
  const Fitted fitted = fit(chosen_, stage);
  m_photo_->setData(fitted.picture);
  m_photo_->setScale(fitted.scale);
  const double width = fitted.picture->width() * fitted.scale,
               height = fitted.picture->height() * fitted.scale;
  cut_.photo = {(stage.x - width) / 2, (stage.y - height) / 2, width, height};
  cut_.photoScale = fitted.scale;
  m_photo_->setPosition(cut_.photo.x, cut_.photo.y);
  // Needs the photo's new place and scale, set just above.
  cut_.centre();
  // A hold from before is dropped, as held_ was measured against the old place.
  pointer_.end();
  placeCut();
  showMenu();
  placeTip();
}

void CropEditor::placeCut() {
  constexpr std::array<double, 4> kMargins{32, 32, 32, 32};  // the corners, with the handle
  if (frameArt_) {
    // The corners keep their 32 pixels and the parts between them stretch, so the handle looks the
    // same at every size.
    m_uiCut_->setData(rt::PictureData::stretched(frameArt_, kMargins, cut_.width(), cut_.height()));
  }
  frame_->setPosition(cut_.x, cut_.y);
  drawCutPhoto();
}

// Draws from the fitted picture, not from its scaled image on the stage, so no detail is lost to
// the display. The part's corner is moved to the origin and then scaled: 300 × 440 pixels shrink
// by 0.5 to 150 × 220. One factor, taken from the width, serves both directions, so the part must
// have the portrait's proportions.
void CropEditor::drawCutPhoto() {
  const rt::Rect part = cut_.part();
  const double scale = CropFrame::PHOTO_WIDTH / part.width;
  const auto portrait = rt::PictureData::create(CropFrame::PHOTO_WIDTH, CropFrame::PHOTO_HEIGHT, kPaper, 1);
  portrait->draw(*make<rt::Picture>(m_photo_->data()),
                 rt::Matrix::scale(scale, scale) * rt::Matrix::move(-part.x, -part.y));
  m_cutPhoto_->setData(portrait);

  const rt::Rect frame = cut_.bounds();
  const auto at = [this](rt::Point place) { m_cutPhoto_->setPosition(place.x, place.y); };
  // Keeps the preview out from under the frame. From the upper left it moves to the lower right
  // once the frame reaches its lower right corner. The second check works on the place just chosen
  // and sends it back if the frame covers its upper left corner there; so if both places are
  // covered, the upper left wins.
  if (frame.contains(
          {m_cutPhoto_->x() + CropFrame::PHOTO_WIDTH, m_cutPhoto_->y() + CropFrame::PHOTO_HEIGHT})) {
    at({trelis::App::stage().stageWidth() - CropFrame::PHOTO_WIDTH - kPreviewAt.x,
        trelis::App::stage().stageHeight() - CropFrame::PHOTO_HEIGHT - kPreviewAt.y});
  }
  if (frame.contains({m_cutPhoto_->x(), m_cutPhoto_->y()})) at(kPreviewAt);
}

// The menu hangs below the frame at its right side, but not past the stage's left edge. Without
// room below it moves up into the frame: with a stage 600 high, a frame ending at 580 and a menu
// of 40, it ends BOUND_THICKNESS above 580.
void CropEditor::showMenu() {
  const rt::Rect menu = m_uiMenu_->localBounds(), frame = cut_.bounds();
  const double x = std::max(0.0, frame.right() - menu.width - CropFrame::BOUND_THICKNESS);
  double y = frame.bottom();
  if (y + menu.height > trelis::App::stage().stageHeight()) y -= menu.height + CropFrame::BOUND_THICKNESS;
  m_uiMenu_->setPosition(x, y);
  m_uiMenu_->setVisible(true);
}

// --- pointer and keys ---

void CropEditor::holdon(rt::PointerEvent& event) {
  // Done here too, because the event is stopped next and the editor's own press listener may not
  // see it.
  takeKeys();
  event.stop();
  m_uiMenu_->setVisible(false);
  // The distance from the frame's corner to the pointer. Subtracting it on each move keeps the
  // grabbed spot under the pointer instead of making the frame jump.
  held_ = {event.stage.x - cut_.x, event.stage.y - cut_.y};
  m_isInScale_ = cut_.hitInCorner(held_);
  // Ends an earlier hold first, so that two listeners do not move the frame at once. The new one
  // is on the stage, as the pointer may leave the frame while dragging.
  pointer_.end();
  trelis::App::stage().pointer.listen(pointer_, [this](const rt::PointerEvent& event) { onPointer(event); });
}

void CropEditor::onPointer(const rt::PointerEvent& event) {
  if (event.type() == rt::PointerEvent::Release.name) {
    pointer_.end();
    return showMenu();
  }
  if (event.type() != rt::PointerEvent::Move.name) return;
  // Resizing takes the pointer's own place, dragging the frame's new corner.
  m_isInScale_ ? cut_.scaleTo(event.stage) : cut_.dragTo({event.stage.x - held_.x, event.stage.y - held_.y});
  placeCut();
}

void CropEditor::takeKeys() {
  rt::Stage& stage = trelis::App::stage();
  // Focus that is already somewhere inside the editor is left where it is.
  if (!holds(stage.focus())) stage.setFocus(this);
}

// Arrows move the frame by 2; with control held, up and down change its zoom by 0.1. Enter saves
// and other keys are ignored, both without a redraw.
void CropEditor::onKeyDown(rt::KeyEvent& event) {
  constexpr double kStep = 2, kZoomStep = 0.1;
  switch (event.key) {
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      if (onSave) onSave();
      return;
    case SDLK_LEFT:
      cut_.moveBy(-kStep, 0);
      break;
    case SDLK_RIGHT:
      cut_.moveBy(kStep, 0);
      break;
    case SDLK_UP:
      event.control ? cut_.setZoom(cut_.zoom + kZoomStep) : cut_.moveBy(0, -kStep);
      break;
    case SDLK_DOWN:
      event.control ? cut_.shrink(kZoomStep) : cut_.moveBy(0, kStep);
      break;
    default:
      return;
  }
  placeCut();
  showMenu();
}

// --- the tip ---

void CropEditor::showTip(Tip kind, const std::string& text) {
  m_tfTip_->setMarkup((kind == TIP_TIP ? coloured("#bb5400", "提示：") : coloured("#ff0000", "错误：")) +
                      text);
  placeTip();
}

// The background is as wide as the text plus kRoom: text 200 wide gets 260, which on a stage 1000
// wide starts at 370, with the text at 385. kBelow pushes its lower edge 15 past the stage.
// Without the art, its height counts as 0.
void CropEditor::placeTip() {
  constexpr double kRoom = 60, kLeft = 15, kTop = 20, kBelow = 15;
  const rt::Stage& stage = trelis::App::stage();
  const auto art = rt::Symbols::shared().picture("tips_baisedi");
  const double height = art ? art->height() : 0, width = m_tfTip_->textWidth() + kRoom;
  if (art) m_tip_->setData(rt::PictureData::stretched(art, {16, 16, 16, 16}, width, height));
  m_tip_->setPosition((stage.stageWidth() - width) / 2, stage.stageHeight() - height + kBelow);
  m_tfTip_->setPosition(m_tip_->x() + kLeft, m_tip_->y() + kTop);
}

}  // namespace velora
