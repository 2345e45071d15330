#pragma once

// The windows in which candies are exchanged: how many there are, a button to buy more, and lists of what
// they bring.

#include <list>
#include <vector>

#include "features/shop/ExchangeManager.h"
#include "shell/legacy/IUIModule.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class CandyWindow : public IUIModule {
 protected:
  /// The names of the line and of what it says between its two numbers when the window opens.
  void begin(Ref<rt::DisplayObject> skin, const char* line, const char* between);
  /// Shows the exchanges of the masquerade that give one of these in a place of the skin.
  template <class Cell>
  void addShelf(const char* place, int sepW, int sepH, bool (*gives)(std::uint32_t prizeType)) {
    const auto list = make<zk::SimpleTileList>(sepW, sepH);
    list->setCellRenderer<Cell>();
    fill(list, place, gives);
  }
  void postShow() override { showShelves(); }
  void release() override;

 private:
  struct Shelf {
    Ref<zk::SimpleTileList> list;
    std::vector<const ExchangeManager::Row*> rows;
  };
  void fill(const Ref<zk::SimpleTileList>& list, const char* place, bool (*gives)(std::uint32_t prizeType));
  void showShelves();

  std::list<Shelf> shelves_;
};

/// Costumes alone. In a party room this is also where they are put on.
class UIMaskDress : public CandyWindow {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
};

/// Furniture and costumes, and the ways to a masquerade.
class UIMasquerade : public CandyWindow {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
};

}  // namespace velora
