#pragma once

// The older list of the five vampires. The game shows VampireInfoWindow; this one also says what each visit
// is worth, and who brings the giant stars.

#include <array>
#include <optional>

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UIBarview.h"
#include "tables/figures.schema.h"

namespace velora {

class UIVampireInfo : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

  /// What a vampire would pay for what is in stock now.
  static std::uint64_t wineEstimate(const cspkg::CSResNeutralVampireAttr& vampire);

 private:
  void update();
  std::array<std::optional<UIBarview>, 5> bars_;
};

}  // namespace velora
