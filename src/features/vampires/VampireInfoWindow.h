#pragma once

// The five kinds of vampire guests: name, level and experience, how far the day's rating is from inviting
// them, and how much they drink. It follows every star.

#include "features/vampires/VampireInfoWindowUI.h"

namespace velora {

class VampireInfoWindow : public VampireInfoWindowUI {
 private:
  void onCompCreated() override;
  void update();
};

}  // namespace velora
