#pragma once

// What to pay an outfit with: gold or party credit, as far as it is sold for them.

#include "features/shop/BuySuitItemWindowUI.h"
#include "features/shop/dressUp.h"

namespace velora {

class BuySuitItemWindow : public BuySuitItemWindowUI {
 public:
  /// Shows the box, unless it is up already. For an outfit that nobody sells it says so.
  static void offer(const dressUp::Row& outfit);

 private:
  void onCompCreated() override;
  void setPrice(const dressUp::Row& outfit);
  void choose(dressUp::Way way);

  std::uint32_t outfit_ = 0;
  dressUp::Way way_ = dressUp::Gold;
};

}  // namespace velora
