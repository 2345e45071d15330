#pragma once

// The older box above the club that is furnished: comfort, money and gold, and what the visit changes.
// Nothing opens it: the building mode's own display shows all of that.

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UINumber.h"

namespace velora {

class UIBuildComfort : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void update();
  /// For a second, what the piece that was just bought brings.
  void showPiece();
  void showChange(const std::string& in, const std::string& number, std::int64_t change);

  Ref<UINumber> money_, gold_;
  int comfort_ = 0;  // of all that stood in the club at first
  Subscription note_;
};

}  // namespace velora
