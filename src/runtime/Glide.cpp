/*
 * Passes on input, steps the tweens, sends `moved` and settles layouts, with a flag up throughout
 * for underWay().
 */
#include "runtime/Glide.h"

namespace velora::rt {

namespace {
bool glides = false;
}

bool Glide::underWay() {
  return glides;
}

void Glide::run() {
  Runtime& game = Runtime::current();
  glides = true;
  game.input().deliver();
  game.tweens().step();
  moved.send();
  game.stage().tellRender();
  glides = false;
}

}  // namespace velora::rt
