/*
 * Opens the ring for a chosen figure and keeps it in place until something closes it. A tap
 * arrives in onClick, which passes it to the masquerade, to choose, to hideRing or to the scene,
 * in that order of precedence. The subscriptions that move the ring live in open_, so hideRing
 * ends them together with the ring.
 */
#include "features/party/PartyRing.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "club/GameMap.h"
#include "features/masquerade/IPumpkinSpy.h"
#include "features/party/PartySession.h"
#include "features/profile/IPlayerCards.h"
#include "runtime/Glide.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

const JoinsGame<PartyRing> joins;

PartyScene& scene() {
  return rt::the<PartySession>().scene();
}

}  // namespace

PartyRing::PartyRing() {
  listen(scope_, EventDef::CLICK_PLAYER, [this](std::uint32_t uin) {
    if (!scene().isDancing()) choose(uin);
  });
  listen(scope_, EventDef::UI_UPDATE_PARTY_ACTOR_NUM, [this] {
    if (target_ != 0 && !scene().find(target_)) hideRing();
  });
  rt::the<PartyVisit>().left.listen(scope_, [this] { hideRing(); });
}

PartyRing::~PartyRing() = default;

void PartyRing::choose(std::uint32_t uin) {
  const Ref<Actor> who = scene().find(uin);
  if (!who) return;
  PartyScene::lookAt(*who);
  if (uin == InterfaceMgr::g_user->userid) return g_playerCards->showOwnCard();
  if (uin == target_) return;
  hideRing();
  target_ = uin;
  chosen_.isSecond();  // the tap that has led here is the first half
  ring_ = InterfaceMgr::g_ui->createUI(UIDefines::UIID_PARTY_ACTORRING, 0, 0);
  // target_ is set already, so a ring that could not be made must go through hideRing to reset it.
  if (!ring_) return hideRing();
  ring_->getRes()->setTakesPointer(false);  // its buttons do; who stands within the ring can be tapped
  InterfaceMgr::g_ui->add(
      Ref<rt::DisplayObject>(ring_->getRes()));  // before the bars: all of it can be tapped
  // Both the figure and the gliding view can shift the place on the stage, hence two signals for
  // one follow().
  for (Signal<>* moved : {&rt::Runtime::current().frameEnd, &rt::the<rt::Glide>().moved}) {
    moved->listen(open_, [this] { follow(); });
  }
  follow();
}

void PartyRing::hideRing() {
  open_.end();
  target_ = 0;
  const Ref<IUIModule> ring = std::exchange(ring_, nullptr);
  if (!ring) return;
  ring->getRes()->remove();
  ring->hideAlone();
}

void PartyRing::follow() {
  const Ref<Actor> who = scene().find(target_);
  if (!who) return hideRing();
  // While the ring keeps still the old feet_ stay in use, but the limits below are applied again.
  if (!isStill_) feet_ = who->getWrapper()->toStage({});
  rt::DisplayObject& ring = *ring_->getRes();
  const rt::Rect box = ring.localBounds();  // around the feet
  const auto within = [](double wanted, double from, double size, double room) {
    // Keeps the whole box on the stage. With from -100, size 200 and room 1000 the result lies
    // between 100 and 900, so a wanted 950 becomes 900. If the box is larger than the room, the
    // outer max wins and its left or upper edge stays visible.
    return std::max(std::min(wanted, room - from - size), -from);
  };
  ring.setPosition(within(feet_.x, box.x, box.width, rt::Runtime::current().stage().stageWidth()),
                   within(feet_.y, box.y, box.height, rt::Stage::kHeight));
}

void PartyRing::onClick(rt::Point stage) {
  const Ref<MapActor> who = map().getHitActor(stage);
  const std::uint32_t uin = who ? who->getUinKX() : 0;
  if (g_pumpkinSpy->isThemeGaming() && uin != 0) return g_pumpkinSpy->themeGameClick(uin);
  // The second half of a double tap is swallowed while a ring is open; otherwise it would close
  // the ring that the first half opened.
  if (scene().isDancing() || (target_ != 0 && chosen_.isSecond())) return;
  if (uin != 0 && uin != target_ && uin != InterfaceMgr::g_user->userid) return choose(uin);
  if (target_ != 0) return hideRing();
  scene().go(stage);
}

}  // namespace velora
