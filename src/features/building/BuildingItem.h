#pragma once

// A card in the lists of the building mode: a model of furniture to buy, or a stack of the storage.

#include "features/building/BuildingItemUI.h"
#include "features/building/FurnitureLists.h"

namespace velora {

class BuildingItem : public BuildingItemUI {
 public:
  void show(const FurnitureLists::Row& offer, std::function<void()> take);
  void show(const FurnitureLists::Stack& stack, std::function<void()> take);

 private:
  void onCompCreated() override;
  /// `term` tells of a rented piece for how long.
  void showBoth(const FurnitureLists::Row& row, const std::string& term);
  void showTerm();

  std::function<void()> take_;
  std::uint32_t end_ = 0;  // of a rented piece in storage
};

}  // namespace velora
