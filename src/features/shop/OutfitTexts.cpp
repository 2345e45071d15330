/*
 * Puts an outfit's name, charm, term and dates into short texts for the screens. Each text joins
 * two sources: the table row, which holds for everyone, and the player's own entry from dressUp,
 * which is null when the outfit is not owned. Whether that entry exists, and whether it ends,
 * decides which wording is chosen.
 */
#include "features/shop/OutfitTexts.h"

#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const cspkg::CSAvatar* owned(const dressUp::Row& outfit) {
  return rt::the<dressUp>().getAvatarInfo(outfit.id);
}

std::string dates(const std::string& from, const std::string& to) {
  return TimeUtil::getTimeFormatMonthDay(from) + " - " + TimeUtil::getTimeFormatMonthDay(to);
}

/// Behind a word for what is left, or for how long it would be the player's.
std::string termOf(const dressUp::Row& outfit, const std::string& left, const std::string& whole) {
  // An owned outfit is described by its own end time, one not owned by the row's full term: 7 days
  // behind "限" read "限7天".
  if (const auto* own = owned(outfit)) return Rented::timeLeft(own->endUseTime, left);
  return whole + std::to_string(outfit.limitDays) + "天";
}

// An end time of 0 means no end. An outfit that is not owned is never for good.
bool isForGood(const dressUp::Row& outfit) {
  return owned(outfit) && owned(outfit)->endUseTime == 0;
}

}  // namespace

std::string OutfitTexts::nameOf(const dressUp::Row& outfit) {
  const auto* figure = ResManager::row<cspkg::CSResNPCAction>(outfit.actionId);
  return figure ? figure->Name : outfit.name;
}

std::string OutfitTexts::charmWith(const dressUp::Row& outfit) {
  const std::string charm = std::to_string(dressUp::getCharm());
  // With a charm of 120, an outfit not owned that adds 30 reads "当前魅力:120+30"; an owned one gets
  // no addition.
  if (outfit.id == rt::the<dressUp>().avatarId()) return "当前派对魅力:" + charm;
  return "当前魅力:" + charm + (owned(outfit) ? "" : "+" + std::to_string(outfit.increaseCharm));
}

std::string OutfitTexts::datesOfSale(const dressUp::Row& outfit) {
  return dates(outfit.startSellTime, outfit.endSellTime);
}

std::string OutfitTexts::gainOf(const dressUp::Row& outfit) {
  const std::string time = timeOf(outfit);
  return "+" + std::to_string(outfit.increaseCharm) + (dressUp::isMasquerade(outfit) ? "魅力" : "派对魅力") +
         (time.empty() ? "" : "，" + time);
}

std::string OutfitTexts::timeOf(const dressUp::Row& outfit) {
  // The masquerade comes first, so it hides a time limit. After it, limitDays 0 means fixed dates
  // for everyone rather than a term.
  if (dressUp::isMasquerade(outfit)) return "限假面舞会";
  if (outfit.isLimitTimeToUse != 1 || isForGood(outfit)) return "";
  if (outfit.limitDays == 0) return dates(outfit.startUseTime, outfit.endUseTime);
  return termOf(outfit, "剩余", "限");
}

std::string OutfitTexts::tipOf(const dressUp::Row& outfit) {
  // The name and the way to get it are escaped because the tip is read as markup.
  std::string tip = rt::escapeMarkup(nameOf(outfit)) + (owned(outfit) ? "—已拥有\n+" : "—未拥有\n+") +
                    std::to_string(outfit.increaseCharm) + "派对魅力\n" + rt::escapeMarkup(outfit.gainWay);
  if (dressUp::isMasquerade(outfit)) tip += "\n只能在假面舞会中穿";
  if (outfit.isLimitTimeToUse != 1 || isForGood(outfit)) return tip;
  return tip + "\n" +
         (outfit.limitDays != 0 ? "使用期限：" + termOf(outfit, "", "")
                                : dates(outfit.startUseTime, outfit.endUseTime));
}

}  // namespace velora
