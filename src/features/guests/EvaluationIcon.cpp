/*
 * Hangs a star over a guest, if the day's rating still allows one, and turns a tap into a request.
 * The tap is checked for stamina and for room in the rating; take then books the answer, lets the
 * gains fall in the player's own club and sends the star flying. Several stars can be under way at
 * once, so Together keeps, across the icons, the highest rating answered and the rating expected.
 * With these an answer out of order doesn't set the player back, and a star can be judged by the
 * rating alone.
 */
#include "features/guests/EvaluationIcon.h"

#include "actors/codes.schema.h"
#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "features/activities/IActivityMgr.h"
#include "features/vampires/IVampires.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "shell/Drops.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

Ref<rt::DisplayObject> picture(bool big) {
  const auto star = make<rt::Picture>(rt::Symbols::shared().picture("png.xixuegui.star"));
  star->setScale(big ? 1 : 0.5);
  star->setPosition(-star->width() / 2, (big ? -120 : -110) - star->height() / 2);
  return star;
}

/// Stars that are collected together.
struct Together {
  int underWay = 0;
  std::uint32_t rating = 0;
  int counted = 0;  // the day's rating, with all of them of which something is known

  void begin() {
    // Only the first star of a batch sets the start values. Reset by a later one, they would lose
    // what the others have already counted.
    if (underWay++ > 0) return;
    rating = 0;
    counted = InterfaceMgr::g_user->evaluation;
  }

  /// After all has been read anew: whether the rating holds this star, too.
  bool holds(int size) {
    // Each star needs room of its own: from 40 counted, a rating of 41 holds one small star and
    // moves the count to 41. The next asks for 42 and is told no.
    if (InterfaceMgr::g_user->evaluation < counted + size) return false;
    g_vampires->findUnheard(std::exchange(counted, counted + size));
    return true;
  }

  /// They are answered in any order. The day's rating grows with each, so the answer with the highest one is
  /// the latest, and says how the player stands.
  cspkg::CSScore withLatest(cspkg::CSScore score) {
    // If 42 is answered before 41, the 41 is older: its rating and stamina are replaced by what
    // the user has now, so booking it changes neither back.
    if (score.score < rating) {
      score.score = static_cast<std::uint32_t>(InterfaceMgr::g_user->evaluation);
      score.curSP = static_cast<std::uint32_t>(InterfaceMgr::g_user->actorHP);
    } else {
      rating = score.score;
    }
    return score;
  }
};

}  // namespace

StarRules starRules() {
  return {.rights = memberRights(), .holidays = g_activityMgr->isActive(ActivityDef::NATIONAL)};
}

void EvaluationIcon::show(Actor& guest) {
  const StarRules::Star star = starRules().starAt(InterfaceMgr::g_user->evaluation);
  if (star != StarRules::None) guest.addHeadIcon(make<EvaluationIcon>(guest, star == StarRules::Big));
}

EvaluationIcon::EvaluationIcon(Actor& guest, bool big) : HeadIcon(picture(big)), guest_(&guest), big_(big) {
  // Stars don't get into photographs.
  listen(scope_, EventDef::GO_PRINT_STATE, [this] { getRes()->setVisible(!getRes()->visible()); });
}

Obstacle EvaluationIcon::mayCollect() const {
  const char* lacking = big_ ? "体力不足10点，无法收集巨型星星" : "体力不够，无法收集评价";
  if (const Obstacle tired = needsStamina(size(), lacking)) return tired;
  // Asked again at the tap, since stars that were given out earlier may have filled the day by
  // now. A big one needs room for its whole size.
  if (InterfaceMgr::g_user->evaluation + size() <= starRules().most()) return Obstacle::none();
  return {.text = "今天的评价已经收满了"};
}

void EvaluationIcon::onClick() {
  // isTaken_ is never cleared, so a star that has flown can't be sent a second time.
  if (busy_ || isTaken_) return;
  if (const Obstacle obstacle = mayCollect()) {
    return obstacle.lacks == Obstacle::Nothing ? MsgBox::ShowMsgBox(obstacle.text) : obstacle.tell();
  }
  // Not tied to the guest, who may leave before the answer comes.
  const bool sent = act(
      InterfaceMgr::g_ui->scope, &cspkg::CSPkgBody::guestScore, &cspkg::CSGuestScoreUnion::CollectScoreReq,
      {.scenarioId = 1,
       .NpcId = guest_->unlockNPCID,
       .type = static_cast<std::uint32_t>(big_ ? cspkg::CS_SCORE_LARGE : cspkg::CS_SCORE_SMALL)},
      &cspkg::CSGuestScoreUnion::CollectScoreRsp,
      {.busy = &busy_,
       .take = [self =
                    Ref<EvaluationIcon>(this)](const cspkg::CSCollectScoreRsp& stars) { self->take(stars); },
       .isDone =
           [self = Ref<EvaluationIcon>(this)] {
             // A yes also adds the star to the count, so this may be asked successfully only once
             // for each star.
             const bool taken = rt::the<Together>().holds(self->size());
             if (taken) self->flyToRating();
             return taken;
           },
       .over = [](bool) { --rt::the<Together>().underWay; }});
  // A request that was not sent is left out: nothing would be there to count it down, and the
  // batch would never end.
  if (sent) rt::the<Together>().begin();
}

void EvaluationIcon::take(const cspkg::CSCollectScoreRsp& stars) {
  const auto& list = stars.scoreList.score;
  for (const auto& each : list) {
    if (each.result != cspkg::CS_COLLECT_SCORE_OK) continue;
    const cspkg::CSScore score = rt::the<Together>().withLatest(each);
    // Keeps the expected rating in step, so that another star judged by the rating alone isn't
    // credited with this one.
    rt::the<Together>().counted += size();
    if (GameMap::isOwnClub()) {
      takeScore(score, [this](const StarGains& gains) { drop(gains); });
    } else {
      takeScore(score);
    }
  }
  // With an empty list or a refused first entry the star stays over the guest and isn't marked as
  // taken.
  if (!list.empty() && list.front().result == cspkg::CS_COLLECT_SCORE_OK) flyToRating();
}

void EvaluationIcon::drop(const StarGains& gains) const {
  const RoomTile tile = guest_->getPos();
  UIManager& ui = *InterfaceMgr::g_ui;
  ui.addFlyObject(ui.scope, "pic_koutili", InterfaceMgr::g_map->tileToStage(tile) + rt::Point{0, -200},
                  UIManager::FLYTYPE_TIP);
  Drops& drops = rt::the<Drops>();
  const auto beside = [](double x) {
    return rt::Point{x + Random::getIntRandom(-10, 10), 1.0 * Random::getIntRandom(-10, 10)};
  };
  // So far apart that the numbers which rise from both don't touch, however small the club is shown.
  const double aside = 65 / InterfaceMgr::g_map->scale();
  if (gains.money > 0) drops.add(tile, dropMoney(gains.money, beside(-aside)));
  if (gains.exp > 0) drops.add(tile, dropExp(gains.exp, beside(aside)));
  for (std::size_t i = 0; i < gains.materials.size(); ++i) {
    drops.add(tile, dropItem(gains.materials[i], {0, 60.0 * i}));
  }
}

void EvaluationIcon::flyToRating() {
  // Set before the guest is looked for, so the star counts as taken even when he has left and
  // nothing can fly.
  isTaken_ = true;
  MapActor* guest = getActor();
  if (!guest) return;
  const Ref<rt::DisplayObject> star = getRes();
  // Read while the star still hangs on the guest; once removed, it has no place on the stage to
  // start from.
  const rt::Point from = star->toStage({});
  guest->removeHeadIcon();
  UIManager& ui = *InterfaceMgr::g_ui;
  ui.addFlyObjectExisted(ui.scope, star, from, UIManager::FLYTYPE_EVALUATE,
                         [] { fire(EventDef::UI_UPDATE_EVALUTION_ADD); });
}

}  // namespace velora
