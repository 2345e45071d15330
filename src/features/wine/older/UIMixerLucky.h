#pragma once

// The draws at the bartender's: one of three prices buys one, ten or a hundred. A single one is shown by a
// light that runs over the prizes and slows down on the one that was won. Whatever is won belongs to the
// player as soon as the answer is there, with or without the window.

#include "features/wine/giving.schema.h"
#include "features/wine/older/SkinCell.h"
#include "shell/Act.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UINumber.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"
#include "tables/items.schema.h"

namespace velora {

/// Where the light stands among so many prizes.
class RunningLight {
 public:
  int at() const { return at_; }
  void run(int cells);
  /// It is to stop here: from `before` cells ahead on it goes slower and slower, but not within so many
  /// ticks.
  void land(int cell, int before, int ticks);
  /// True when it has landed.
  bool tick();

 private:
  int cells_ = 1, at_ = 0;
  int stop_ = -1, slowFrom_ = -1, ticks_ = -1;
  int pause_ = 0, waited_ = 0;  // while it slows down
};

/// A prize on the board.
class UIItemMixerLucky : public SkinCell {
 public:
  UIItemMixerLucky() : SkinCell("item_haoyin") {}

 private:
  void initView() override;
  void updateView() override;
  Ref<trelis::Image> picture_;
  UITooltip tip_;
};

class UIMixerLucky : public IUIModule {
 public:
  using Prizes = cspkg::CSGiveGiftLotteryRsp;
  void show(Ref<rt::DisplayObject> skin) override;

  /// The place of a won prize on the board, -1 for none.
  static int cellOf(const Prizes& won, const std::vector<cspkg::CSResLotteryRewards>& board);

 private:
  void release() override;
  void chooseTier(int tier);
  void updateFree();
  void updateRecord();
  void sendLuckyCore(int draws);
  /// Without prizes the draw has failed.
  void onAnswer(const Prizes* won);
  void onTick();
  void startLight();
  void stopLight();
  static void credit(const Prizes& won);
  /// The prizes are shown by the window, or alone when it has gone.
  static void finish(const WeakRef<UIMixerLucky>& here, const Prizes* won);
  static Obstacle whyRefused(wire::Said said);

  int tier_ = 0;
  std::vector<cspkg::CSResLotteryRewards> board_;  // of the present tier
  Ref<zk::SimpleTileList> list_;
  UITabGroup tabs_;
  Ref<UINumber> gold_;
  Ref<rt::DisplayObject> mark_;
  RunningLight light_;
  Subscription running_;
  std::optional<Prizes> result_;  // won, but not shown yet
};

/// What a draw has brought.
class UIMixerPrize : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void setPrizes(const UIMixerLucky::Prizes& won);
  static void open(const UIMixerLucky::Prizes& won);
};

class UIMixerLuckyRule : public IUIModule {
  void show(Ref<rt::DisplayObject> skin) override;
};

}  // namespace velora
