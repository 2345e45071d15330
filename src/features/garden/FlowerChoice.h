#pragma once

// Asks which kind of seed to plant, or which flower to put on show.

#include <functional>
#include <vector>

#include "features/garden/FlowerChoiceUI.h"

namespace velora {

class FlowerChoice : public FlowerChoiceUI {
 public:
  struct Kind {
    std::uint32_t id = 0, count = 0;
  };
  using Take = std::function<void(std::uint32_t id)>;
  static void open(bool seeds, std::vector<Kind> kinds, Take take);

 private:
  void onCompCreated() override;
  void showPage();

  bool seeds_ = true;
  std::vector<Kind> kinds_;
  Take take_;
};

}  // namespace velora
