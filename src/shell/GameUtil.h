#pragma once

// What nearly every screen needs: the boxes in which the game tells and asks things, and small helpers for
// texts.
//
// Contents of boxes are marked-up text: whatever players or servers wrote goes through rt::escapeMarkup()
// first. A question goes with the scope of who asks it. Notices are dropped while a piece of furniture hangs
// on the player's finger.

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"
#include "shell/DynamicMoneyMsgbox.h"

namespace velora {

class GameUtil {
 public:
  using Call = std::function<void()>;

  // --- boxes ---

  static void showUIOK(const std::string& content);
  static void showUIOK(Scope& scope, const std::string& content, Call callback);
  static void showUIYesNo(Scope& scope, const std::string& content, Call yes, Call no = {});
  /// A question with the recharge button in place of OK.
  static void showUIRecharge(Scope& scope, const std::string& content, Call yes, Call no = {});
  /// `yes` gets the option that was chosen, from 0.
  static void showUIOption(Scope& scope, const std::array<std::string, 3>& options,
                           std::function<void(int)> yes, Call no = {});
  static void showMoneyUIYesNo(Scope& scope, const std::string& content, std::int64_t amount, Call yes,
                               bool paperMoney = true, Call no = {});
  static void showMoneyUIOK(const std::string& content, std::int64_t amount, bool paperMoney = true);
  static void showGiftTipOK(const std::string& content);
  /// A price in money that may change while the question is up: see DynamicMoneyMsgbox::setMoneyGold(). `yes`
  /// gets what it was last.
  static Ref<DynamicMoneyMsgbox> showDynamicGoldUI(Scope& scope, const std::string& content,
                                                   std::function<void(int)> yes, Call no = {});
  /// Offers a stamina potion. One offer stands at a time, and none while a new player is being shown around.
  static void showAddSpUI(const std::string& content);

  // --- texts ---

  /// "" for a city that the table does not have.
  static std::string getCityName(std::uint32_t province, std::uint32_t city);
  static std::string getZodiacByBirth(std::uint32_t month, std::uint32_t day);

  // --- others ---

  /// What five dice are worth: GDef::DiceResult.
  static int getDiceResult(const std::vector<std::uint32_t>& faces);
  static void dislayObjToGray(const Ref<rt::DisplayObject>& object, bool grey);
};

/// Lets the layers below show boxes.
class MessageBoxes : public IMessageBoxes {
 public:
  void showUIOK(const std::string& content) override { GameUtil::showUIOK(content); }
  void showUIYesNo(Scope& scope, const std::string& content, GameUtil::Call onYes,
                   GameUtil::Call onNo) override {
    GameUtil::showUIYesNo(scope, content, onYes, onNo);
  }
  void showAddSpUI(const std::string& content) override { GameUtil::showAddSpUI(content); }
  void say(const std::string& plain) override;
};

}  // namespace velora
