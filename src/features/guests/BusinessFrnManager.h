#pragma once

// The club's pieces that earn money by themselves: how long each still runs, what it has brought, and whether
// it is broken. The server says so every minute, the seconds between are counted here. Each piece shows its
// state itself (club/BusinessIcons.h), and its taps come back here, one at a time. Pieces may come and go
// with the scene: each second those that stand there are told.

#include <map>
#include <vector>

#include "app/InterfaceMgr.h"
#include "club/BusinessIcons.h"
#include "features/guests/IBusinessFurniture.h"
#include "features/guests/business.schema.h"
#include "shell/Act.h"

namespace velora {

class BusinessFrnManager : public IBusinessFrnManager, public IBusinessFurniture {
 public:
  BusinessFrnManager();

  void onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList& list) override;
  void onMinute(const cspkg::CSCommericalFurnitureList& list);
  void sendRepair(std::uint32_t uid) override;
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
  /// What the server answered: the piece runs anew, or is broken. A sign of it rises there.
  void begin(std::uint32_t uid, std::uint32_t leftSeconds, std::uint32_t status,
             const Ref<rt::DisplayObject>& sign);
  using Union = cspkg::CSCommercialFurnitureUnion;
  /// `what` takes a point of stamina. What can't be done shows its sign again.
  template <class Request, class Answer>
  bool send(const std::string& what, Request Union::*request, std::uint32_t uid, Answer Union::*answer,
            Deed<typename Answer::Value> deed);

  std::vector<Entry> entries_;
  std::map<std::uint32_t, Busy> busy_;  // pieces whose tap the server has not answered yet: they show nothing
  Scope scope_;
};

}  // namespace velora
