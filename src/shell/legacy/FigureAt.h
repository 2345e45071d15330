#pragma once

// Somebody who shows themselves off where a skin leaves room for them, 150×220 with the feet in the middle:
//
//   figure_.show(control("pic_xingxiang"), outfit);
//
// A new one takes the place of the old one at once, also while that is still on its way.

#include "actors/Avatar.h"
#include "core/Animation.h"

namespace velora {

class FigureAt {
 public:
  FigureAt() = default;
  FigureAt(const FigureAt&) = delete;
  ~FigureAt() { clear(); }

  /// In this outfit; nobody in one that the table does not have. The same again changes nothing.
  void show(rt::DisplayObject& place, std::uint32_t outfit);
  void clear();
  void setVisible(bool visible) { figure_->setVisible(visible); }

 private:
  Ref<Avatar> avatar_;
  const Ref<Animation> figure_ = make<Animation>();
  Scope load_;
};

}  // namespace velora
