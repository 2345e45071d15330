/*
 * Describes, prices and permits the treats of a party, looked up in tables by their kind. treatTip
 * writes the marked-up tip, showPrice puts the price on a button, and mayTreat says what stands in
 * the way of buying. The tip and the refusal share isForHigher and needed, so that they agree on
 * the rank and its wording.
 */
#include "shell/TreatTip.h"

#include <sstream>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MemberRights.h"
#include "app/PartyRules.h"
#include "runtime/display/Container.h"
#include "runtime/text/TextField.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"
#include "tables/items.schema.h"
#include "tables/social.schema.h"

namespace velora {

namespace {

bool isForHigher(int kind) {
  return PartyRules::isForHigher(kind, memberRights().wineLv);
}

std::string needed(int kind) {
  for (const auto& rank : ResManager::rows<cspkg::CSResVIPRights>()) {
    // Takes the first rank that reaches the kind, which is the lowest one as long as the rows are
    // in rising order.
    if (static_cast<int>(rank.wineLv) >= kind) return "VIP" + std::to_string(rank.level) + "及以上才能购买";
  }
  return "现在没有这种酒水";
}

}  // namespace

std::string treatTip(int kind, bool forAll) {
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(kind);
  if (!row) return "";
  const auto green = [](auto value) { return "<font color='#3aff3a'>" + std::to_string(value) + "</font>"; };
  // Marks amounts that are multiplied by the number of guests.
  const char* each = forAll ? "*全场人数" : "";
  std::string text;
  // Gold goes before money, as in showPrice and mayTreat, so the three name the same currency.
  if (row->ZB > 0) {
    text = "【金币】" + green(row->ZB) + each + "\n";
  } else if (row->money > 0) {
    text = "【钞票】" + green(row->money) + each + "\n";
  }
  text += "派对+" + green(row->hotDegree) + "热度" + each + "\n";
  if (forAll) {
    text += "您+" + green(row->rewards[0].credit) + "积分" + each + "\n";
    text += "您+ " + green(row->rewards[0].charm) + "魅力" + each + "\n";
  } else {
    text += "您+" + green(row->rewards[0].credit) + "积分 +" + green(row->rewards[0].charm) + "魅力\n";
  }
  // rewards[0] is the buyer's share, rewards[1] that of the others; the latter is per head and so
  // isn't multiplied.
  text += (forAll ? "全场+" : "对方+") + green(row->rewards[1].credit) + "积分 +" +
          green(row->rewards[1].charm) + "魅力\n";

  const auto level = static_cast<std::uint32_t>(memberLevel());
  const auto rights = ResManager::rows<cspkg::CSResVIPRights>();
  // At level 0 the tip ends here, before the ranks.
  if (level == 0) return text;
  for (std::size_t i = 0; i < rights.size(); ++i) {
    const auto& rank = rights[i];
    if (rank.doubleHotDegree == 0) continue;
    // Green for ranks that the player has reached, red for those above.
    const std::string colour = level >= rank.level ? "<font color='#00ff6c'>" : "<font color='#FF0000'>";
    std::ostringstream times;
    // The table counts in hundredths: 150 becomes "1.5" and 200 becomes "2", without the zeros
    // that std::to_string would add.
    times << rank.doubleHotDegree / 100.0;
    text +=
        colour + "VIP" + std::to_string(i + 1) + "</font>可以使热度翻" + colour + times.str() + "</font>倍\n";
  }
  return text + (isForHigher(kind) ? "\n<font color='#FF0000'>" + needed(kind) + "</font>" : "");
}

void showPrice(rt::DisplayObject& button, int kind) {
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(kind);
  // The price becomes a neighbour of the button and not its child, so it needs a parent to go to.
  // Each call adds one more text, so call this once for a button.
  rt::Container* beside = button.parent();
  if (!row || !beside) return;
  constexpr double kHeight = 18;
  const auto price = make<rt::TextField>();
  price->setFormat({.size = 14, .colour = 0xFFE08A, .bold = true});
  price->setOutline(rt::TextField::Outline{.colour = 0x170702});
  price->setAutoSize(rt::TextField::AutoSize::Centre);
  price->setText(std::to_string(row->ZB > 0 ? row->ZB : row->money));
  const rt::Rect at = button.boundsIn(*beside);
  // Centred across, 18 above the lower edge: for a button at 100 that is 80 wide, a text of 30
  // starts at 125.
  price->setPosition(at.x + (at.width - price->width()) / 2, at.y + at.height - kHeight);
  beside->add(price);
}

Obstacle mayTreat(int kind, int guests) {
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(kind);
  if (!row) return {.text = "现在没有这种酒水"};
  // Rank goes before funds, so nobody is sent to recharge for a treat that they couldn't buy
  // anyway.
  if (isForHigher(kind)) return {.text = needed(kind)};
  // Widened before multiplying, so that a high price times many guests doesn't overflow.
  return row->ZB > 0 ? needsGold(std::int64_t{row->ZB} * guests)
                     : needsMoney(std::int64_t{row->money} * guests);
}

int wineOfTreat(int kind) {
  // Kinds count from 2: kind 2 gives wine 1 and kind 6 gives 15, while 1 and 7 fall outside and
  // give 0.
  constexpr int kFirst = 2, kWines[] = {1, 11, 16, 2, 15};
  const int index = kind - kFirst;
  return index >= 0 && index < static_cast<int>(std::size(kWines)) ? kWines[index] : 0;
}

std::string nameOfTreat(int kind) {
  const auto* row = ResManager::row<cspkg::CSResWine>(wineOfTreat(kind), 1);
  // A kind without a row in the wine table gets the general word for drinks.
  return row ? row->name : "酒水";
}

}  // namespace velora
