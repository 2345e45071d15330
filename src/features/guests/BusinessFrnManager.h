#pragma once

// The club's pieces that earn money by themselves: how long each still runs, what it has brought, and whether
// it is broken. The server says so every minute, the seconds between are counted here. Each piece shows its
// state itself (club/BusinessIcons.h), and its taps come back here. Pieces may come and go with the scene:
// each second those that stand there are told.

#include <set>
#include <vector>

#include "app/GameServer.h"
#include "app/InterfaceMgr.h"
#include "club/BusinessIcons.h"
#include "features/guests/IBusinessFurniture.h"

namespace cspkg {
struct CSCommericalFurnitureItem;
}

namespace velora {

class BusinessFrnManager : public IBusinessFrnManager, public IBusinessFurniture {
 public:
  BusinessFrnManager();

  void onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList& list) override;
  void onMinute(const cspkg::CSCommericalFurnitureList& list);
  void sendRepair(std::uint32_t uid) override;
  /// One piece is collected at a time.
  bool sendGetMoney(std::uint32_t uid) override;

  /// None for a piece that the server has not told of.
  const BusinessFrn* getBusinessFrn(std::uint32_t uid) const;
  bool isBroken(std::uint32_t uid) const override {
    const BusinessFrn* state = getBusinessFrn(uid);
    return state && state->status == BusinessFrn::BROKEN;
  }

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
  /// Shows the state of all pieces that stand in the club now.
  void updateFrnStatus() const;
  void show(const Entry& entry) const;
  /// What the server answered: the piece runs anew, or is broken.
  void begin(std::uint32_t uid, std::uint32_t leftSeconds, std::uint32_t status);
  /// A request brought nothing. When nobody knows whether the server did it, the server is asked first.
  void failed(std::uint32_t uid, ServerReply::End end, std::function<void()> giveBack);

  std::vector<Entry> entries_;
  std::set<std::uint32_t> asked_;  // pieces whose tap the server has not answered yet: they show nothing
  bool collecting_ = false;
  Scope scope_;
};

}  // namespace velora
