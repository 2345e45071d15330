/*
 * Applies prizes to the player's state and puts them into words. grantPrizes hands each one to
 * grant, which changes the purse, bag, furniture, wardrobe, experience or stamina, and joins the
 * names from nameOfPrize. That asks rowNameOf for a table name first and falls back on fixed words
 * by kind.
 */
#include "app/Prizes.h"

#include "app/Amount.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/UnsavedFurniture.h"
#include "runtime/text/Markup.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

void grant(const Prize& prize) {
  GameUser& user = *InterfaceMgr::g_user;
  // Bag and furniture get an int, so a count above INT32_MAX is capped there instead of turning
  // negative.
  const int count = static_cast<int>(std::min<std::uint32_t>(prize.count, INT32_MAX));
  switch (prize.kind) {
    case Prize::Gold:
      return user.addGold(prize.count);
    case Prize::Money:
      return user.addMoney(prize.count);
    case Prize::Item:
      return user.addToBag(prize.id, count);
    case Prize::Furniture:
      return receiveFurniture(prize.id, count, prize.endUseTime);
    case Prize::Outfit:
      return InterfaceMgr::dressup->addToAvatar(prize.id, prize.endUseTime);
    case Prize::Experience:
      return user.addExp(prize.count);
    case Prize::Stamina:
      // setHP takes the new total, not the gain; the sum is made in 64 bits so that a large count
      // can't wrap.
      return user.setHP(user.actorHP + std::int64_t{prize.count});
    default:
      return;
  }
}

}  // namespace

std::string rowNameOf(const Prize& prize) {
  // Works for rows of any table. The name is escaped because the result is marked-up text; a
  // missing row gives an empty one.
  const auto nameOf = [](const auto* row, auto name) { return row ? rt::escapeMarkup(row->*name) : ""; };
  switch (prize.kind) {
    case Prize::Item:
      return nameOf(ResManager::row<cspkg::CSResPackage>(prize.id), &cspkg::CSResPackage::name);
    case Prize::Furniture:
      return nameOf(ResManager::row<cspkg::CSResDecoration>(prize.id), &cspkg::CSResDecoration::Name);
    case Prize::Outfit:
      // An outfit id of 0 isn't looked up at all and counts as having no name.
      return nameOf(prize.id ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(prize.id)) : nullptr,
                    &cspkg::CSResAvatar::name);
    default:
      return "";
  }
}

std::string nameOfPrize(const Prize& prize) {
  const std::string count = std::to_string(prize.count), times = "x" + count;
  const std::string name = rowNameOf(prize);
  // An outfit stands without its count. An item whose row is missing has no name and goes on to
  // the default below: three of them read "未知x3".
  if (!name.empty()) return prize.kind == Prize::Outfit ? name : name + times;
  switch (prize.kind) {
    case Prize::Gold:
      return "金币" + times;
    case Prize::Money:
      // The amount is shortened: 25,000 reads "钞票2万".
      return "钞票" + shortAmount(prize.count, 10'000);
    case Prize::Experience:
      return "经验" + times;
    case Prize::Stamina:
      return "体力" + times;
    default:
      return "未知" + times;
  }
}

std::string grantPrizes(const std::vector<Prize>& prizes) {
  std::string names;
  bool bag = false;
  for (const Prize& prize : prizes) {
    grant(prize);
    // Remembered so that the bag's screens are told once, after all prizes are in, and not for
    // each item.
    bag = bag || prize.kind == Prize::Item;
    names += (names.empty() ? "" : "、") + nameOfPrize(prize);
  }
  if (bag) fire(EventDef::UI_UPDATE_BAG);
  return names;
}

}  // namespace velora
