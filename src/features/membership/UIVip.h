#pragma once

// The membership: the player's level, how it grows, when it ends, and what each level allows.

#include <cstdint>
#include <optional>
#include <string>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UITooltip.h"

namespace cspkg {
struct CSVIPRights;
}

namespace velora {

class UIVip : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void hide() override;

  /// What a level allows, a line for each right; empty for a level that doesn't exist.
  static std::string getVipDesc(int level);
  /// Level, growth and end of a membership, at a server's time in seconds.
  static std::string standing(const cspkg::CSVIPRights& held, std::int64_t now);

 private:
  void updateInfo();
  void showStanding();
  void showLevel(int level);
  void showRights(const char* column, int level);

  std::optional<UIBarview> growth_;
  UITooltip tip_;
};

}  // namespace velora
