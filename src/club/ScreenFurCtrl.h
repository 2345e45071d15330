#pragma once

// Remembers what stood in the club when furnishing began, and tells whether anything is different now.
//
// Pieces that only moved or turned leave the list as it was: who moves one says so with setChanged().

#include <algorithm>
#include <vector>

#include "club/Furniture.h"

namespace velora {

class ScreenFurCtrl {
 public:
  void saveCurFurList(const std::vector<Ref<Furniture>>& list) {
    saved_ = idsOf(list);
    changed_ = false;
  }
  bool checkHadChanged(const std::vector<Ref<Furniture>>& list) const {
    return changed_ || idsOf(list) != saved_;
  }

  bool changed() const { return changed_; }
  void setChanged(bool changed) { changed_ = changed; }

 private:
  static std::vector<int> idsOf(const std::vector<Ref<Furniture>>& list) {
    std::vector<int> ids;
    for (const auto& piece : list) ids.push_back(piece->getID());
    std::sort(ids.begin(), ids.end());
    return ids;
  }

  std::vector<int> saved_;
  bool changed_ = false;
};

}  // namespace velora
