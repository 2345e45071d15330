#pragma once

// Dice duels in a party room: somebody challenges another one for a drink, both throw five dice, and the
// loser treats the winner. The window (features/rooms/UIDice.h) shows one; who wins is the server's to say.
//
//   g_diceMgr->sendDiceReq(2, uin);      // challenges somebody for a drink of the second kind

#include "base/Scope.h"
#include "features/dice/IDiceMgr.h"
#include "features/dice/dice.schema.h"

namespace velora {

class DiceMgr : public IDiceMgr {
 public:
  DiceMgr();

  void sendDiceReq(int wineType, std::uint32_t opponent) override;
  void sendDiceReset(const std::vector<std::uint32_t>& again) override;
  void sendResultReq() override;
  std::string nameOf(std::uint32_t uin) const override;
  bool isDuelling() const override;
  bool hasTable() const override;

 private:
  void onChallenge(const rtppkg::CSDiceChallengeFromOtherRsp& challenge);
  void answer(const rtppkg::CSDiceChallengeFromOtherRsp& challenge, bool yes);
  void onRefused(std::uint32_t why);
  void onDiceBegin(const rtppkg::CSDiceBeginRsp& duel);
  void onDiceResult(const rtppkg::CSDiceResultRsp& result);
  static void onBoardDiceResult(const rtppkg::CSWineDiceEvent& duel);

  std::uint32_t asking_ = 0;  // whose challenge waits for the player's answer
  bool isUnderWay_ = false;
  Scope question_, window_, scope_;
};

}  // namespace velora
