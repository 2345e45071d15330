#pragma once

// Asks whether to make room for one more batch of a drink.

#include "features/wine/StorageUpdateConfirmUI.h"

namespace velora {

class StorageUpdateConfirm : public StorageUpdateConfirmUI {
 public:
  void setContext(int wineID);
  /// The two largest units: "2小时", "1小时1分", "1分钟30秒".
  static std::string duration(std::uint32_t seconds);

 private:
  void onCompCreated() override;
  int wineID_ = 0;
};

}  // namespace velora
