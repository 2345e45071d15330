#pragma once

// A duel with five dice each, of which the player sees three of the opponent's. For twelve seconds the player
// may mark own dice to throw them again, once. Then both hands are shown, and who has won.
//
// The window hears of a duel by events and answers through the feature that the duel belongs to:
//
//   UI_UPDATE_SROOM_DICE  with a guest of a private room, by StateRoomMgr; with the room's number alone when
//                         there will be no result
//   UI_UPDATE_DICE        at a party, by IDiceMgr
//
// Each beginning resets all of it, and what comes late of a duel that was left is passed over. Whether
// somebody wins is the server's to say.

#include <array>
#include <optional>

#include "features/dice/dice.schema.h"
#include "features/rooms/private-rooms.schema.h"
#include "runtime/display/Clip.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIDice : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  static constexpr int kDice = 5, kSeen = 3;  // of the opponent's
  enum State { Opened, STATE_RESET, STATE_WAIT_RESET, STATE_RESULT };
  using Hand = std::vector<std::uint32_t>;  // of five
  using Dice = std::array<Ref<rt::Clip>, kDice>;
  enum Outcome { Draw, Won, Lost };

  void reset();
  void take(const rtppkg::CSDiceBeginRsp& duel);
  void take(const cspkg::CSRoomSystemBeginDiceRsp& duel);
  void begin(const Hand& mine, const Hand& others);
  bool isIn(int room) const { return !party_ && room == room_; }
  void showStake(std::int64_t amount, std::string_view sign);
  void showPortrait(std::string_view frame, std::uint32_t uin);

  void choose(int die);
  void onSecond();
  /// Sends the marks as they are.
  void onResetOK();
  void onResetCancle();
  void take(const rtppkg::CSDiceResetRsp& thrown);

  void take(const rtppkg::CSDiceResultRsp& duel);
  void take(const cspkg::CSRoomSystemDiceResultRsp& duel);
  /// A room whose duel gets no result.
  void take(int room) {
    if (!isIn(room)) return;
    over_ = true;
    leaving_.end();
  }
  static std::string textOf(Outcome outcome);
  void end(const Hand& mine, const Hand& others, Outcome outcome, const std::string& text);
  void onBetAgain();
  void bet(int wineType);
  void onExit();

  Ref<rt::Clip> die(std::string_view place);
  /// Lets dice roll for a moment, and then lie as they were thrown.
  void roll(bool all, int others);
  void showHand(std::string_view name, const Hand& hand);
  void see(std::string_view name, bool shown) { control(name).setVisible(shown); }

  State state_ = Opened;
  std::optional<rtppkg::CSDiceBeginRsp> party_;  // the duel at a party; none with a guest
  int room_ = 0;
  bool over_ = false;  // there will be no result
  std::vector<std::uint32_t> again_;
  int seconds_ = 0;
  Dice myDice_, otherDice_;
  Hand mine_, others_;
  std::vector<Ref<rt::DisplayObject>> portraits_;
  PictureAt guest_;
  std::array<UITooltip, 3> tips_;
  Scope duel_, rolling_;
  Scope leaving_;  // the question whether to give the duel up
};

}  // namespace velora
