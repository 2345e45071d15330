/*
 * Writes, once as the window is made, which comfort each special place needs, and hides text and
 * lock of those already open.
 */
#include "features/wine/SpecialWineDescribe.h"

#include "features/wine/ClubWine.h"
#include "shell/GameScreen.h"

namespace velora {

void SpecialWineDescribe::onCompCreated() {
  const auto& open = rt::the<ClubWine>().getUnlockInfoOfSpecial();
  trelis::Label* const texts[] = {label_one.get(), label_two.get(), label_three.get(), label_four.get()};
  trelis::Image* const locks[] = {img1.get(), img2.get(), img3.get(), img4.get()};
  // All four lists go by one index, so there can be no more than four places.
  for (std::size_t i = 0; i < open.size(); ++i) {
    texts[i]->setText("奢华度到达" + std::to_string(WineRules::kComfort[i]) + "时解锁");
    texts[i]->setVisible(!open[i]);
    locks[i]->setVisible(!open[i]);
  }
}

namespace {
const GameScreen screen("WineColours", GameScreen::window<SpecialWineDescribe>());
}  // namespace

}  // namespace velora
