/*
 * Handles the tap on a vampire's heart, from the request to the gains on the floor. onClick()
 * checks stamina and sends the request; take() books the answer, lets the vampire change its looks
 * and drops the gains or, after a lost answer, asks the server for the balances. Once the request
 * is done, the heart flies to the rating. busy_ and doubted_ carry the state from one tap to the
 * next.
 */
#include "features/vampires/VampireExpIcon.h"

#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/GuestScore.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/vampires/VampireGuests.h"
#include "runtime/Runtime.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

VampireExpIcon::VampireExpIcon(Actor& vampire)
    : HeadIcon("pic_hart"), vampire_(&vampire), id_(vampire.neutralVampireID) {
  constexpr double kAboveFeet = 118;
  // Centred over the vampire with its lower edge 118 above the feet: a heart 40 wide and 36 high
  // is put at -20, -154.
  if (rt::DisplayObject* heart = getRes().get())
    heart->setPosition(-heart->width() / 2, -kAboveFeet - heart->height());
}

void VampireExpIcon::onClick() {
  // One request at a time; further taps are dropped until it is over.
  if (busy_) return;
  if (const Obstacle obstacle = needsStamina(1, "体力不足，无法升级吸血鬼")) return obstacle.tell();
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(id_);
  if (!row) return;
  // The vampire's id and experience show whether a tap counted. If they differ from those before
  // it, isDone takes the request as done even without its answer.
  const auto state = [type = row->type] {
    const auto& kind = rt::the<VampireGuests>().neutralVampire[type];
    return std::pair(kind.id, kind.exp);
  };
  // The callbacks hold a Ref to this heart, since busy_ is lent to the request and the heart may
  // be taken off its vampire while that is still running.
  act(InterfaceMgr::g_ui->scope, &cspkg::CSPkgBody::guestScore, &cspkg::CSGuestScoreUnion::VampireUpgradeReq,
      {.vampireId = id_}, &cspkg::CSGuestScoreUnion::VampireUpgradeRsp,
      {.busy = &busy_,
       .take = [self = Ref<VampireExpIcon>(this)](const auto& gains) { self->take(gains); },
       .isDone = [state, before = state()] { return state() != before; },
       .refused = [](wire::Said said) -> std::string {
         if (said.code == cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SP) return "体力不够，无法点击红心";
         if (said.code != 0) return "服务器返回错误" + std::to_string(said.code);
         return "服务器错误，无法点击红心";
       },
       .over =
           [self = Ref<VampireExpIcon>(this)](bool done) {
             // Remembered for the next tap: take() then must not drop the gains, as they may be
             // booked already.
             self->doubted_ = !done;
             if (!done) return;
             rt::the<VampireGuests>().heartTaken(*self->vampire_);
             self->flyToRating();
           }});
}

void VampireExpIcon::take(const cspkg::CSVampireUpgradeRsp& gains) {
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(gains.vampireId);
  // Checked before anything is booked, so a missing row leaves stamina, money and vampire
  // unchanged.
  if (!row) return GameUtil::showUIOK("吸血鬼表格资源获取失败<br/>请刷新游戏更新数据");
  InterfaceMgr::g_user->setHP(static_cast<int>(gains.curSP));
  if (doubted_) {
    InterfaceMgr::g_client->askOwned(InterfaceMgr::g_ui->scope);
  } else {
    drop(gains);
  }
  // Another id means the next level. The looks change if the vampire is still there; the growth
  // below is passed on either way.
  if (gains.vampireId != id_ && getActor()) {
    vampire_->neutralVampireID = gains.vampireId;
    vampire_->changeView(static_cast<int>(row->resId));
    vampire_->resetAction();
  }
  rt::the<VampireGuests>().grown({.id = gains.vampireId, .exp = gains.curVampireExp});
}

void VampireExpIcon::drop(const cspkg::CSVampireUpgradeRsp& gains) const {
  GameUser& user = *InterfaceMgr::g_user;
  const StarGains all{.money = gains.addPaperMoney,
                      .exp = static_cast<int>(gains.addExp),
                      .materials = gains.materialList.material};
  // Held before anything is dropped, and in full, since the drops and collectGains() give out the
  // same sums.
  user.holdMoney(all.money);
  user.holdExp(all.exp);
  // In somebody else's club nothing is laid on the floor; the gains are collected at once.
  if (!GameMap::isOwnClub()) return collectGains(all);

  const RoomTile tile = vampire_->getPos();
  UIManager& ui = *InterfaceMgr::g_ui;
  ui.addFlyObject(ui.scope, "pic_koutili", InterfaceMgr::g_map->tileToStage(tile) + rt::Point{0, -100},
                  UIManager::FLYTYPE_TIP);
  Drops& drops = rt::the<Drops>();
  constexpr std::uint32_t kEach = 100, kMost = 50;
  for (std::uint32_t left = all.money, n = 1; left > 0; ++n) {
    // Pieces of 100, the last one taking the rest so that no tiny one remains: 250 falls as 100
    // and 150, and 199 as one piece. The fiftieth takes all that is left: of 6000, 49 pieces make
    // 4900 and the last is 1100.
    const std::uint32_t money = left < 2 * kEach || n == kMost ? left : kEach;
    const double x = Random::getNumberRandom(0, 1), y = Random::getNumberRandom(0, 1);  // within the tile
    // Two numbers from 0 to 1 become a point in the tile's diamond, up to 30 to the sides and 15
    // up or down; 0.5 and 0.5 give its middle.
    drops.add(tile, dropMoney(money, {(x - y) * 30, (x + y - 1) * 15}));
    left -= money;
  }
  if (all.exp > 0) drops.add(tile, dropExp(all.exp, {40, 0}));
  for (const auto& material : all.materials) drops.add(tile, dropItem(material, {}));
}

void VampireExpIcon::flyToRating() {
  MapActor* vampire = getActor();
  // When the vampire has left, the heart has no place to fly from.
  if (!vampire) return;
  const Ref<rt::DisplayObject> heart = getRes();
  // The place on the stage is taken before the heart is removed from the vampire, as it depends on
  // where the heart hangs. The Ref above keeps the heart alive in between.
  const rt::Point from = heart->toStage({});
  vampire->removeHeadIcon();
  UIManager& ui = *InterfaceMgr::g_ui;
  ui.addFlyObjectExisted(ui.scope, heart, from, UIManager::FLYTYPE_EVALUATE);
}

}  // namespace velora
