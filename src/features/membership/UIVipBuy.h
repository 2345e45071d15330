#pragma once

// Buys months or years of membership. Opened by the panel of the membership.

#include <cstdint>
#include <string>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"

namespace cspkg {
struct CSVIPRights;
}

namespace velora {

class UIVipBuy : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

  /// What so many cards add to the growth, and what is missing for the next level then.
  static std::string growth(const cspkg::CSVIPRights& held, std::uint32_t kind, std::uint32_t cards);

 private:
  std::uint32_t kind() const;
  std::int64_t price() const;
  void count(int step);
  void updateInfo();
  void buy();

  UITabGroup tabs_;
  std::uint32_t m_numSel = 1;
  UITooltip tip_;
};

}  // namespace velora
