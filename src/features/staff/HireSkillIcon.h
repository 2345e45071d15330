#pragma once

// Over the hired bartender: a tap offers to finish all mixing at once.

#include "actors/HeadIcon.h"

namespace velora {

class HireSkillIcon : public HeadIcon {
 public:
  HireSkillIcon();
  void onClick() override;
};

}  // namespace velora
