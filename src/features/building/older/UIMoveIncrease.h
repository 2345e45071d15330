#pragma once

// The older box that hands over what a scene brings each day. Nothing opens it: the gift centre does so now.

#include <cstdint>

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIMoveIncrease : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// What is granted, and the server's money with it. It counts once it has flown to the balance.
  void updateInfo(std::uint32_t add, std::uint32_t total);
  void hide() override;

 private:
  std::uint32_t income_ = 0;
};

}  // namespace velora
