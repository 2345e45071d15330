/*
 * Shows one shared tip beside whatever was pressed and takes it away at the next press. A press on
 * a bound object sets pressing_ and goes through showToolTipAtTarget to showNear, which fills,
 * sizes and places the skin. The same press then reaches the stage listener, which clears the flag
 * instead of hiding the tip. showAlone has to run before showNear, since it finds the text field
 * and the background that showNear works on.
 */
#include "shell/legacy/mui_ToolTip.h"

#include "app/EventDef.h"
#include "app/InterfaceMgr.h"
#include "base/Text.h"
#include "runtime/Runtime.h"
#include "runtime/display/Picture.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/Button.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {

constexpr double kBorder = 12;
constexpr double kWidth = 200, kLongWidth = 300;  // of the text
constexpr std::size_t kLong = 10;                 // characters

constexpr trelis::SizeGrid kSheetGrid{14, 14, 14, 14};

struct Shared {
  Ref<mui_ToolTip> tip;
};

}  // namespace

Ref<mui_ToolTip> mui_ToolTip::instance() {
  auto& tip = rt::the<Shared>().tip;
  // Made at first use. If that yields nothing, tip stays null and the next call tries again, so
  // callers test the result.
  if (!tip) tip = InterfaceMgr::g_ui->createUI(UIDefines::UIID_TIPS, 0, 0).as<mui_ToolTip>();
  return tip;
}

Subscription mui_ToolTip::bindToolTip(Scope& scope, rt::DisplayObject& object, Tip tip) {
  return object.on(scope, rt::PointerEvent::Press,
                   [&object, tip = std::move(tip)](const rt::PointerEvent& event) {
                     // Walks up from what was hit to the bound object. A Button on the way keeps
                     // the tip away; the object itself is not tested, so a bound Button still
                     // shows its tip.
                     for (auto* hit = event.target(); hit && hit != &object; hit = hit->parent()) {
                       if (dynamic_cast<trelis::Button*>(hit)) return;  // it does something else
                     }
                     if (const auto shared = instance()) shared->pressing_ = true;
                     showToolTipAtTarget(object, tip);
                   });
}

void mui_ToolTip::showToolTipAtTarget(rt::DisplayObject& object, const Tip& tip) {
  if (const auto shared = instance()) shared->showNear(object.boundsIn(rt::Runtime::current().stage()), tip);
}

void mui_ToolTip::hideToolTip() {
  // Reads the shared tip directly, not through instance(), so that hiding does not create one.
  const auto tip = rt::the<Shared>().tip;
  if (!tip || !tip->getRes()->parent()) return;
  const Ref<rt::DisplayObject> skin(tip->getRes());
  rt::Runtime::current().tweens().to(tip->scope, skin, 500, {{rt::prop::alpha, 0}},
                                     {.onEnd = [skin = skin.get()] { skin->remove(); }});
}

void mui_ToolTip::showAlone(Ref<rt::DisplayObject> skin) {
  IUIModule::showAlone(skin);
  skin->setTakesPointer(false);
  if (auto* box = dynamic_cast<rt::Container*>(skin.get())) box->setChildrenTakePointer(false);
  // Kept as first drawn, because showNear replaces the picture's data: each size is scaled from
  // this one, not from the last result. Stays null when bkg is no Picture, and then nothing is
  // scaled.
  if (const auto* sheet = dynamic_cast<rt::Picture*>(&control("bkg"))) sheet_ = sheet->data();
  content_ = &text("content");
  content_->setWordWrap(true);
  content_->setAutoSize(rt::TextField::AutoSize::Left);
  content_->setWidth(kWidth);
  content_->setPosition(kBorder, kBorder);
  EventCenter::instance().addActionListener(this, EventDef::MOUSE_DOWN);
  rt::Runtime::current().stage().pointer.listen(scope, [this](const rt::PointerEvent& event) {
    // The type is tested first, so that a move or release does not use up the flag.
    if (event.type() == rt::PointerEvent::Press.name && !std::exchange(pressing_, false)) hideToolTip();
  });
}

void mui_ToolTip::showNear(const rt::Rect& target, const Tip& tip) {
  const std::string text = tip.text();
  if (text.empty()) return;
  // 9 characters still wrap at 200, 10 at 300. The narrow width is set in showAlone alone, so
  // short texts after a long one wrap at 300 too.
  if (utf16Length(text) >= kLong) content_->setWidth(kLongWidth);  // and so it stays
  tip.isHtml ? content_->setMarkup(text) : content_->setText(text);
  // A text of 100 by 20 gives a tip of 124 by 50.
  const rt::Point size{content_->textWidth() + 2 * kBorder, content_->textHeight() + 2.5 * kBorder};
  if (sheet_) {
    static_cast<rt::Picture&>(control("bkg"))
        .setData(trelis::BitmapUtils::scale9Bmd(sheet_, kSheetGrid, static_cast<int>(size.x),
                                                static_cast<int>(size.y)));
  }

  rt::Stage& stage = rt::Runtime::current().stage();
  const Ref<rt::DisplayObject> skin(getRes());
  // A fade from hideToolTip may still be running; left alone, it would dim the new tip and remove
  // it at its end. The alpha is set back below for the same reason.
  rt::Runtime::current().tweens().stop(skin.get());
  const rt::Point place = placeNear(target, size, {stage.stageWidth(), rt::Stage::kHeight});
  skin->setPosition(place.x, place.y);
  skin->setAlpha(1);
  stage.add(skin);
  constexpr int kLook = 50;  // ms
  // Compares the number of open dialogs with the number when the tip came up. The watch also ends
  // once the skin has lost its parent.
  covering_ = rt::Runtime::current().timers().every(
      scope, kLook, [this, skin, boxes = trelis::App::dialog().shown().size()] {
        if (trelis::App::dialog().shown().size() <= boxes && skin->parent()) return;
        skin->remove();  // no tip lies over a box
        covering_.end();
      });
}

// The first place that fits wins, and touching the stage's edge counts as not fitting. A tip of
// 124 by 50 for a target at (700, 10), 50 by 20, on a stage 760 wide and 600 high: 700 + 124 is
// too wide for below and above, 750 + 124 for the right, so it stands left at (576, 10).
rt::Point mui_ToolTip::placeNear(const rt::Rect& target, rt::Point size, rt::Point stage) {
  const bool below = target.bottom() + size.y < stage.y, rightwards = target.x + size.x < stage.x;
  const bool beside = target.y + size.y < stage.y;
  if (below && rightwards) return {target.x, target.bottom()};
  if (target.y - size.y > 0 && rightwards) return {target.x, target.y - size.y};
  if (beside && target.right() + size.x < stage.x) return {target.right(), target.y};
  if (beside && target.x - size.x > 0) return {target.x - size.x, target.y};
  // No side has room: the tip goes up and left, pushed back onto the stage. The inner max keeps
  // the upper bound from falling below 0, which std::clamp does not allow; a tip larger than the
  // stage starts at 0.
  return {std::clamp(target.x - size.x, 0.0, std::max(0.0, stage.x - size.x)),
          std::clamp(target.y - size.y, 0.0, std::max(0.0, stage.y - size.y))};
}

void mui_ToolTip::onAction(const IEvent&) {
  // Leaves the flag as it is; clearing it belongs to the stage listener.
  if (!pressing_) hideToolTip();
}

}  // namespace velora
