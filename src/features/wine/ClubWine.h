#pragma once

// The club's cellar: the drinks in stock, the mixing queue, and all that the player does with them.
//
// Screens show what it holds and pass taps on; they redraw when it fires UI_WINE_MIX_TIMER, after every
// change and each second while something is being mixed, or UI_STOCK_UP_TIME, each second while room is being
// made. "May I?" and "do it" are one question: each mayX() tells what stands in the way, and x() does nothing
// while something does.
//
// Requests go to the server one after another, as each builds on those before it. Whichever answer shows that
// batches have left the queue, each is told once. A batch whose request got no answer is asked for again as
// soon as all has been read anew and it is not there.

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"
#include "features/wine/IClubWine.h"
#include "features/wine/WineMixed.h"
#include "features/wine/WineStore.h"
#include "shell/Act.h"
#include "shell/MsgBox.h"

namespace cspkg {
struct CSClubRsp;
}

namespace velora {

/// Something that an upgrade takes from the bag.
struct WineMixGlassInfo {
  std::uint32_t unlockMaterialID = 0;
  int unlockMaterialCount = 0;
  int held() const;
  int missing() const;
};

class ClubWine : public IClubWine {
 public:
  ClubWine();

  // --- what there is ---

  /// All 16 drinks by their ids, those too that are still locked.
  std::vector<WineStoreInfo> getWineStoreInfo() const;
  const WineStoreInfo* getWineStoreInfoByID(int wineID) { return store_.find(wineID); }
  /// The id of the drink that is getting more room, 0 for none.
  int getStockID() { return store_.growing() ? store_.growing()->id : 0; }
  std::array<WineMixingInfo, WineRules::kPlaces> getWinesMixingInfo() const { return mixed_.slots(); }
  const std::array<bool, 4>& getUnlockInfoOfSpecial() const { return known_; }
  /// Seconds until all that the server has is mixed.
  double getMixWineTime() const { return mixed_.getMixingTime(); }
  std::int64_t getPreMixCost() const { return mixed_.getPreMixCost(); }
  int getPreMixTime() const { return mixed_.getPreMixTime(); }

  // --- mixing ---

  Obstacle mayMix(int wineID);
  /// Picks a batch, which takes its place at once and goes to the server as soon as that listens.
  void mixWine(int wineID);
  /// Asks once more for batches that were refused.
  void mixWaiting();
  void cancelMixing(int place) override;
  int getAllWineMixFshGold() const override { return WineRules::finishGold(mixed_.getMixingTime()); }
  void finishAllWineMixing(int goldUsed);

  // --- drinks, room and places ---

  Obstacle mayUnlock(int wineID);
  void unlockWine(int wineID);

  static std::vector<WineMixGlassInfo> materialsOf(const cspkg::CSResWine& row);
  static std::vector<WineMixGlassInfo> materialsOf(const cspkg::CSResMixingGlass& row);
  /// Whether a drink can come to another level at the club's level.
  static bool canLevelUp(const WineStoreInfo& drink);
  Obstacle mayLevelUp(int wineID);
  void upLvlWine(int wineID);

  /// The row that tells what the next glass takes; none when there is no further one.
  const cspkg::CSResMixingGlass* nextGlass() const;
  /// Whether the club is large enough for the next glass.
  Obstacle mayOpenNextGlass() const;
  Obstacle mayAddGlass() const;
  void upLvlWineMixGlass();

  Obstacle mayAddStock(int wineID);
  void upWineStock(int wineID) override;
  void cancelUpStock(int wineID);
  int getStockGold(int wineID);
  void finishUpStock(int wineID, int goldUsed);

  /// What the missing materials cost together, in gold.
  static int priceOfMissing(const std::vector<WineMixGlassInfo>& materials);
  void buyMissing(const std::vector<WineMixGlassInfo>& materials);

  // --- what the others ask, and tell ---

  void onOwned(const cspkg::CSClubRsp& club);
  void onGetWineStoreInfo(const cspkg::CSWineCabinet& cabinet) override;
  void onGetWineMixedInfo(const cspkg::CSMixingGlass& queue) override;
  void onGetServerTimerInfo(const cspkg::CSWineCabinet& cabinet);
  std::vector<Drink> drinks() const override;
  std::optional<Drink> getRandomWine() const override;
  double getAvrSellMoney() const override { return store_.getAvrSellMoney(); }
  int getMaxWineStockByID(int wineID) const override;
  int getMixGlassNum() const override { return mixed_.getMixGlassNum(); }
  int lastPlace() const override { return static_cast<int>(mixed_.batches.size()) - 1; }
  void calcTimeForSale() override;
  void tellNextSoldOut(std::string& name, int& minutes) override;
  Cellar cellar() const override;

 private:
  using Cmd = cspkg::CSWineMakingCmd;
  /// One of each waits at a time: a second "yes" on a slow network would buy the next step too. Only drinks
  /// are taken out one by one.
  enum Kind { Make, Cancel, FinishAll, Query, Unlock, LevelUp, Glass, Stock, StockResult };
  struct Errand {
    Kind kind;
    std::function<bool()> send;  // false when nothing was sent
  };
  /// How long to wait before the same is asked again: longer each time.
  struct Pause {
    std::int64_t until = 0;
    int seconds = 0;
    bool over() const;
    void begin();
    void reset() { *this = {}; }
  };

  /// Puts a deed in the line. `prepare` writes its request when its turn has come, and may say no.
  template <class Request, class Answer>
  void add(Kind kind, Request Cmd::*request, std::function<bool(typename Request::Value&)> prepare,
           Answer Cmd::*answer, std::type_identity_t<Deed<typename Answer::Value>> deed,
           std::source_location caller = std::source_location::current());
  bool waits(Kind kind) const;
  void next();
  void ended(bool done);

  void sendPicks();
  void queryWineMixingLst();
  void queryAddStockResult(int wineID);

  void onSecond();
  void takeQueue(const cspkg::CSMixingGlass& queue, WineMixed::Certainty certainty = WineMixed::AllArrived);
  static void countForTasks(const WineMixed::Finished& batch);
  void tellFinished(const WineMixed::Finished& batch);
  /// Units of stock that a drink has.
  int unitsOf(int wineID);
  /// What more room takes and brings.
  Deed<cspkg::CSWineMakingAddStockRsp> stockDeed(std::function<bool()> isDone);
  void tellStock(int wineID, int units);
  void openColours();
  void changed();

  std::uint32_t userid_ = 0;  // whose cellar it is
  WineStore store_;
  WineMixed mixed_{store_};
  std::array<bool, 4> known_{};  // the colours that the player has been told of
  bool hasQueue_ = false;

  std::deque<Errand> line_;  // the first one is under way while busy_
  Busy busy_;
  bool buying_ = false;
  Pause query_, stock_;
  Scope scope_;
};

template <class Request, class Answer>
void ClubWine::add(Kind kind, Request Cmd::*request, std::function<bool(typename Request::Value&)> prepare,
                   Answer Cmd::*answer, std::type_identity_t<Deed<typename Answer::Value>> deed,
                   std::source_location caller) {
  if (kind != Cancel && waits(kind)) return deed.aloud ? MsgBox::ShowMsgBox(kStillBusy) : void();
  deed.busy = &busy_;
  deed.over = [this, over = std::move(deed.over)](bool done) {
    if (over) over(done);
    ended(done);
  };
  line_.push_back(
      {kind, [this, request, prepare = std::move(prepare), answer, deed = std::move(deed), caller] {
         typename Request::Value value;
         return prepare(value) &&
                act(scope_, &cspkg::CSPkgBody::wineMaking, request, std::move(value), answer, deed, caller);
       }});
  next();
}

}  // namespace velora
