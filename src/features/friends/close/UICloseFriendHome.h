#pragma once

// The badge in a close friend's club: how far intimacy has come.

#include <optional>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UIBarview.h"

namespace velora {

class UICloseFriendHome : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void update();

  std::optional<UIBarview> bar_;
};

}  // namespace velora
