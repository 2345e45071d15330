/*
 * Connects whole screens with the layers that show them and fits them to the stage. Showing and
 * closing are handed on to the window stack or the dialog layer; closing first puts the screen on
 * a list that keeps it alive for the moment. Size comes before place: a screen that is not
 * full-screen is scaled to the stage and only then measured by centred().
 */
#include "ui/trelis/Screens.h"

#include "ui/trelis/Button.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/WindowStack.h"

namespace velora::trelis {

namespace {

/// A screen may close itself in the middle of its work, so it stays whole until that is done.
void untilNextFrame(const Ref<Component>& closed) {
  struct Closing {
    std::vector<Ref<Component>> screens;
    Scope scope;
  };
  Closing& closing = rt::the<Closing>();
  if (closing.screens.empty()) {
    // Only the first screen on an empty list starts the timer, so this test has to come before the
    // push. The exchange empties the list before the screens are released; one closed during that
    // release starts a new round.
    rt::Runtime::current().timers().after(closing.scope, 0,
                                          [&closing] { std::exchange(closing.screens, {}); });
  }
  closing.screens.push_back(closed);
}

}  // namespace

rt::Point centred(Component& screen) {
  // Measured from 0, 0, so that an earlier place does not count. The screen stays there until the
  // caller moves it.
  screen.setPosition(0, 0);
  // Layout still waiting would change the bounds after they were read.
  screen.validate();
  const rt::Rect drawn = screen.bounds();
  // On a stage 800 wide, a drawing 400 wide that begins at -20 gives 200 + 20 = 220.
  return {(App::stage().stageWidth() - drawn.width) / 2 - drawn.x,
          (App::stage().stageHeight() - drawn.height) / 2 - drawn.y};
}

const Properties& FittedScreen::properties() {
  static const Properties table(&AdaptView::properties(),
                                {property("fullScreen", &FittedScreen::setFullScreen)});
  return table;
}

void FittedScreen::setSize(double width, double height) {
  if (fullScreen_) return AdaptView::setSize(width, height);
  keepSize(0, 0);
  // The tighter side decides: on 400 × 480 units the scale is min(0.5, 1) = 0.5.
  setScale(std::min(width / kWidth, height / kHeight));
}

const Properties& NitekoWindow::properties() {
  static const Properties table(
      &FittedScreen::properties(),
      {property("coveredBackground", &NitekoWindow::setCoveredBackground),
       property("appearEffectDirection", &NitekoWindow::setAppearEffectDirection).oneOf(effectDirections()),
       property("disappearEffectDirection", &NitekoWindow::setDisappearEffectDirection)
           .oneOf(effectDirections())});
  return table;
}

void NitekoWindow::adoptComps() {
  FittedScreen::adoptComps();
  if (auto* button = child<Button>("btn_close")) button->setClickHandler([this] { close(); });
}

void NitekoWindow::show() {
  App::windowStack().showWindow(Ref<NitekoWindow>(this));
}
void NitekoWindow::close() {
  // Held before it is taken off, since the stack's reference may be the last one.
  untilNextFrame(Ref<Component>(this));
  App::windowStack().hideWindow(Ref<NitekoWindow>(this));
}

void Hud::createChildren() {
  setAdaptType("scaleThenAdapt");
  keepSize(FittedScreen::kWidth, FittedScreen::kHeight);
}

void GuideBase::adoptComps() {
  FittedScreen::adoptComps();
  if (auto* group = child<Box>("group")) btn = Ref<Component>(group->child<Button>("btn_tiaoguoyindao"));
}

void GuideBase::setPos() {
  const rt::Stage& stage = App::stage();
  setSize(stage.stageWidth(), stage.stageHeight());
  // Comes after setSize(), because the scale changes what centred() measures.
  const rt::Point corner = fullScreen() ? rt::Point{} : centred(*this);
  setPosition(corner.x, corner.y);
}

void Dialog::show() {
  App::dialog().show(Ref<Dialog>(this));
}
void Dialog::popup() {
  App::dialog().popup(Ref<Dialog>(this));
}
void Dialog::close() {
  untilNextFrame(Ref<Component>(this));
  App::dialog().remove(Ref<Dialog>(this));
}

}  // namespace velora::trelis
