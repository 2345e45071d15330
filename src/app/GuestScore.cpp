/*
 * Turns the stars of a guest's rating into changes of the player's state. collectScore asks the
 * server and passes each accepted star to takeScore, which puts money and experience on hold and
 * hands the gains to `drop` or straight to collectGains. Holding has to come first, because
 * collecting releases what is pending. Materials wait for collectGains, whereas a prize is granted
 * within takeScore, whatever becomes of the gains. The player is reached through
 * `InterfaceMgr::g_user`, which must be set before.
 */
#include "app/GuestScore.h"

#include "actors/codes.schema.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/PartyRules.h"
#include "app/Prizes.h"
#include "app/TaskFinishEvent.h"

namespace velora {

namespace {

/// What was won, in words; empty for nothing.
std::string takeReward(const cspkg::CSScore& score) {
  const Prize prize{score.addRewardsType, score.addValueByActivitiy, score.addCountByActivitiy,
                    score.endUseTime};
  const std::string count = std::to_string(prize.count), name = rowNameOf(prize);
  const auto named = [&name](const char* where) {
    // Without a name in the tables the text stays empty, so takeScore shows no box, although the
    // prize is granted all the same.
    return name.empty() ? "" : "【" + name + "】<br/>请前往" + where + "中查看";
  };
  // ZB lies outside this range: it is announced below, but nothing is added to the player here.
  if (prize.kind >= Prize::Gold && prize.kind <= Prize::Outfit) grantPrizes({prize});
  switch (prize.kind) {
    case Prize::Gold:
      return "【" + count + "金币】";
    case Prize::Money:
      return "【" + count + "钞票】";
    case Prize::Item:
      return named("背包");
    case Prize::Furniture:
      return named("仓库");
    case Prize::Outfit:
      return named("个人衣柜");
    case cspkg::CS_REWARDS_TYPE_ZB:
      return "【" + count + "ZB】<br/>具体发放方式请留意更新公告";
    default:
      return "";
  }
}

}  // namespace

void collectGains(const StarGains& gains) {
  GameUser& user = *InterfaceMgr::g_user;
  if (gains.money > 0) user.collectMoney(gains.money);
  if (gains.exp > 0) user.collectExp(gains.exp);
  for (const auto& material : gains.materials) {
    // The exchange check is off for each material, and one bag event follows after the loop.
    user.addToBag(material.id, static_cast<int>(material.quantity), false);
  }
  if (!gains.materials.empty()) fire(EventDef::UI_UPDATE_BAG);
}

bool takeScore(const cspkg::CSScore& score, const std::function<void(const StarGains&)>& drop) {
  GameUser& user = *InterfaceMgr::g_user;
  StarGains gains{.money = clampedSum(score.addPaperMoney, score.addMoneyByKXGame),
                  .exp = static_cast<int>(score.addExp),
                  .materials = score.materialList.material};
  if (static_cast<int>(score.curClubLevel) > user.clubLevel) {
    user.setExp(static_cast<int>(score.curClubExp), static_cast<int>(score.curClubLevel));
    gains.exp = 0;  // the new total holds it
  }
  // Candy counts for the day as soon as the star is taken, not when it is picked up.
  for (const auto& material : gains.materials) {
    if (material.id == PartyRules::kCandy) user.addCandy(1);
  }
  user.holdMoney(gains.money);
  user.holdExp(gains.exp);
  if (drop) {
    drop(gains);
  } else {
    collectGains(gains);
  }
  user.setHP(static_cast<int>(score.curSP));
  user.evaluation = static_cast<int>(score.score);
  fire(EventDef::UI_UPDATE_EVALUTION);
  if (score.vampireId != 0) {
    InterfaceMgr::g_vampireGuests->vampireCame(score.vampireId, score.addMoneyByConsumeWine);
  }
  fireTaskEvent(TaskFinishEvent::EVALUATION_CLICK);
  const std::string reward = takeReward(score);
  if (!reward.empty()) InterfaceMgr::g_boxes->showUIOK("点星星，领大奖<br/>恭喜你获得了" + reward);
  return score.addRewardsType != 0;
}

void collectScore(Scope& scope, std::function<void(std::optional<bool>)> done) {
  ask(scope, &cspkg::CSPkgBody::guestScore, &cspkg::CSGuestScoreUnion::CollectScoreReq, {.scenarioId = 1},
      &cspkg::CSGuestScoreUnion::CollectScoreRsp,
      [done = std::move(done)](const cspkg::CSCollectScoreRsp* stars) {
        // An empty answer means that the request failed, which `done` can tell from false, a
        // success without a prize.
        if (!stars) return done(std::nullopt);
        bool won = false;
        for (const auto& score : stars->scoreList.score) {
          // takeScore stands left of `||` so that it runs for every accepted star. The other way
          // round, stars after the first prize would be skipped.
          if (score.result == 0) won = takeScore(score) || won;
        }
        done(won);
      });
}

}  // namespace velora
