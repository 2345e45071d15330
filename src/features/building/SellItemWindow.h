#pragma once

// Asks whether to sell a piece of furniture while the club is furnished. The sale is only noted; the server
// pays when the club is saved.

#include "features/building/SellItemWindowUI.h"

namespace velora {

class SellItemWindow : public SellItemWindowUI {
 public:
  /// A piece of the storage, of the stack with this end of use. `sell` takes the place of the sale itself,
  /// for one that is elsewhere.
  void setSellItemID(std::uint32_t itemID, std::uint32_t endUseTime, std::function<void()> sell = {});

 private:
  void onCompCreated() override;
  void sellStored() const;

  std::uint32_t m_itemID_ = 0, m_sellEndUseTime_ = 0;
  std::function<void()> sellFun_;
};

}  // namespace velora
