#pragma once

// The club's pieces that earn money by themselves: how long each still runs, what it has brought, and whether
// it is broken. The server says so every minute, the seconds between are counted here. Each piece shows its
// state itself (club/BusinessIcons.h), and its taps come back here.

#include <vector>

#include "app/InterfaceMgr.h"
#include "club/BusinessIcons.h"

namespace cspkg {
struct CSCommericalFurnitureItem;
}

namespace velora {

class BusinessFrnManager : public IBusinessFrnManager {
 public:
  BusinessFrnManager();

  void onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList& list) override;
  void sendRepair(std::uint32_t uid) override;
  /// One piece is collected at a time.
  bool sendGetMoney(std::uint32_t uid) override;

  /// None for a piece that the server has not told of.
  const BusinessFrn* getBusinessFrn(std::uint32_t uid) const;
  /// Shows the state of all pieces that stand in the club now.
  void updateFrnStatus() const;

  /// The piece that a guest chooses, or none; each is taken as often as its row says.
  Ref<Furniture> getWorkBusinessFrn() const;
  /// A guest has paid at a piece.
  void sellOnce(std::uint32_t uid);

 private:
  struct Entry {
    std::uint32_t uid;
    BusinessFrn state;
    int price, weight;  // of a guest's visit; in ten thousandths
  };
  Entry* find(std::uint32_t uid);
  static Ref<Furniture> pieceOf(std::uint32_t uid);
  static void show(const Entry& entry);
  /// What the server answered: the piece runs anew, or is broken.
  void begin(std::uint32_t uid, std::uint32_t leftSeconds, std::uint32_t status);

  std::vector<Entry> entries_;
  bool collecting_ = false;
  Scope scope_;
};

}  // namespace velora
