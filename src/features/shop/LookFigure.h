#pragma once

// A look that shows itself off, whole, with its feet on the lower edge. It moves while it is in view. Layouts
// name it:
//
//   <LookFigure var="figure" x="10" y="12" width="96" height="118"/>
//
//   LookFigure::show(*cell.figure, outfit.actionId);

#include "actors/Avatar.h"
#include "core/Animation.h"
#include "features/shop/LookFigureUI.h"

namespace velora {

class LookFigure : public LookFigureUI {
 public:
  /// By the number of its figure; nobody for one that the table does not have.
  static void show(LookFigureUI& place, std::uint32_t figure) {
    dynamic_cast<LookFigure&>(place).show(figure);
  }

 private:
  void show(std::uint32_t figure);
  void onCompCreated() override;
  void changeSize() override;
  void place();

  Ref<Avatar> preview_;
  Ref<Animation> animation_;
  Scope load_;
};

}  // namespace velora
