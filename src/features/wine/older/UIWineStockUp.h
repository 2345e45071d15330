#pragma once

// The older question whether to make room for one more batch. Whoever asks says what yes and no do; both
// close it themselves.

#include <functional>

#include "features/wine/WineStore.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UIBarview.h"

namespace velora {

class UIWineStockUp : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void updateStockUpInfo(const WineStoreInfo& drink);
  void setContext(const std::string& money, std::uint32_t seconds, std::function<void()> yes,
                  std::function<void()> no);

 private:
  std::optional<UIBarview> now_, then_;
  std::function<void()> yes_, no_;
};

}  // namespace velora
