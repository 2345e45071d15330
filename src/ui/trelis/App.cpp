/*
 * Sets the frame rate from the settings and puts the five layers on the stage; the order of the
 * calls is their order from back to front, so moving one changes what covers what.
 */
#include "ui/trelis/App.h"

#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/LangManager.h"
#include "ui/trelis/LogManager.h"
#include "ui/trelis/TipManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora::trelis {

ClassCast& App::classCast() {
  return rt::the<ClassCast>();
}
LangManager& App::lang() {
  return rt::the<LangManager>();
}

void App::init() {
  rt::Runtime::current().setFrameRate(Config::current().GAME_FPS);
  const auto put = [](rt::DisplayObject& layer) { stage().add(Ref<rt::DisplayObject>(&layer)); };
  put(hud());
  put(windowStack());
  put(dialog());
  put(tip());
  put(log());
}

}  // namespace velora::trelis
