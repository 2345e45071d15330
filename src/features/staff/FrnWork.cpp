/*
 * Puts a worker into a piece of furniture and lets the figure work and rest by turns. addWorker()
 * clears the previous worker, picks a figure and its actions, and has act() place it; a timer then
 * calls next(), which switches the action and places the figure again. Tips, task bubbles and the
 * skill icon are added on top, depending on the post and on who works there. removeWorker() undoes
 * all of it and also runs at destruction.
 */
#include "features/staff/FrnWork.h"

#include "app/GDef.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/staff/HireManager.h"
#include "features/staff/HireSkillIcon.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

// What sets the posts apart. An empty entry in feet means that nobody is drawn at a piece turned
// that way.
struct FrnWork::Post {
  int figure;                                    // of who has no name
  const char *free, *work;                       // what figures of the staff do
  const char *friendFree, *friendWork;           // what friends in their outfits do
  std::array<std::optional<rt::Point>, 2> feet;  // in the piece, for the two directions in which it is used
  bool hidden;                                   // the piece's front lies before the worker
};

const FrnWork::Post& FrnWork::postData(int post) {
  static const Post dj{1, "free", "dj", "free_dj", "free_dj", {{{{-30, -38}}, {{30, -42}}}}, true};
  static const Post bartender{2, "stand", "free", "stand", "mixdrink", {{{{-30, -15}}, {{30, -15}}}}, true};
  // Work and rest are the same action here, so the turns of next() don't show. There are feet for
  // direction 0 only.
  static const Post dancer{49, "dance_a", "dance_a", "dance_a", "dance_a", {{{{0, -30}}, {}}}, false};
  return post == StaffRules::Dj ? dj : post == StaffRules::LeadDancer ? dancer : bartender;
}

std::optional<int> FrnWork::postOf(const Furniture& piece) {
  constexpr int kForStaff = 2;  // others of the kind serve guests
  const bool forStaff = piece.getServiceType() == kForStaff;
  // A counter is a bartender's whatever its service type; the other two kinds must be for the
  // staff.
  if (piece.getTypeID() == Furniture::FRN_TYPE_COUNTER) return StaffRules::Bartender;
  if (piece.getTypeID() == Furniture::FRN_TYPE_DJ && forStaff) return StaffRules::Dj;
  if (piece.getTypeID() == Furniture::FRN_TYPE_DANCE && forStaff) return StaffRules::LeadDancer;
  return {};
}

// The avatarID of an assistant is the figure itself; that of a friend is an outfit, whose row
// names the figure. Nobody, an outfit without a row and a figure of 0 all give the fallback.
int FrnWork::figureOf(const HireInfo* who, int otherwise) {
  constexpr int kOfficial = 95;
  if (!who) return otherwise;
  if (who->uin() == GDef::TECHER_MIREL) return kOfficial;
  int figure = 0;
  if (who->isAssistant()) {
    figure = static_cast<int>(who->avatarID);
  } else if (const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(who->avatarID))) {
    figure = static_cast<int>(outfit->actionId);
  }
  return figure == 0 ? otherwise : figure;
}

void FrnWork::addWorker(const HireInfo* who, int jobType) {
  // Ends the timer and listeners of the one before, so that they don't go on beside the new ones.
  removeWorker();
  post_ = jobType;
  who_ = who ? std::optional(*who) : std::nullopt;
  const Post& post = postData(post_);
  // Someone with an outfit's figure needs the friends' actions; a friend whose outfit has no row
  // gets the figure of the post and so the staff's actions.
  const bool dressed = who_ && !who_->isAssistant() &&
                       (who_->uin() == GDef::TECHER_MIREL ||
                        ResManager::row<cspkg::CSResAvatar>(static_cast<int>(who_->avatarID)));
  free_ = dressed ? post.friendFree : post.free;
  work_ = dressed ? post.friendWork : post.work;
  working_ = true;
  actor_ = make<Actor>(figureOf(who, post.figure));
  if (who_) {
    actor_->setActorName(who_->name);
    if (!who_->isAssistant()) InterfaceMgr::g_npcGenerator->setFriendInScene(who_->uin(), true);
  }
  act(work_);
  // act() has set no action if the post has no feet for this direction, for instance a dancer's
  // platform in direction 1. The turns, tips and tasks are then left out.
  if (!actor_->getCurrAction()) return;  // nobody works at a piece that looks this way

  constexpr int kShortest = 5000, kLongest = 10000;
  // The interval is drawn once for each worker and then repeats.
  rt::Runtime::current().timers().every(scope_, Random::getIntRandom(kShortest, kLongest),
                                        [this] { next(); });
  const bool isOwner = who_ && who_->uin() == rt::the<HireManager>().shown().owner;
  if (!who_ || !InterfaceMgr::g_buddy->isAtHome()) return;
  if (!isOwner) tip_ = std::make_unique<HireTip>(actor_, *who_);
  // Of those behind the counters only the player has a task.
  const auto place = DairyTask_Worker::placeOf(post_);
  // At the counter the owner must be the one who works, at the other posts somebody else: a hired
  // DJ gives false == false and gets the bubble, a hired bartender gives false == true and gets
  // none.
  if (place && isOwner == (post_ == StaffRules::Bartender)) {
    task_ = std::make_unique<DairyTask_Worker>(actor_, *place);
  }
  if (post_ == StaffRules::Bartender && !isOwner) {
    rt::the<HireManager>().skillsChanged.listen(scope_, [this] { updateSkillIcon(); });
    updateSkillIcon();
  }
}

void FrnWork::removeWorker() {
  // First the timer and listeners, which use actor_, then the task and the tip, which hang on it,
  // and the actor last. Taking actor_ out by exchange lets a second call stop at the check below.
  scope_.end();
  task_.reset();
  tip_.reset();
  const Ref<Actor> actor = std::exchange(actor_, nullptr);
  if (!actor) return;
  // Takes back what addWorker() reported, and so has to come before who_ is emptied.
  if (who_ && !who_->isAssistant()) InterfaceMgr::g_npcGenerator->setFriendInScene(who_->uin(), false);
  who_.reset();
  actor->removeHeadIcon();
  actor->removeActorName();
  if (rt::DisplayObject* figure = actor->getCurrAction()) figure->remove();
  InterfaceMgr::g_map->removeWrapper(actor->getWrapper());
  actor->removeActorData();
  actor->release();
}

void FrnWork::act(const std::string& action) {
  const int direction = piece_.getDir();
  const Post& post = postData(post_);
  if (direction > 1 || !post.feet[direction]) return;
  rt::Point feet = *post.feet[direction];
  if (post_ == StaffRules::Bartender) {  // behind the middle of the counter, however long it is
    // Half the way along the counter: at length 3 the shift is 30, which takes the feet in
    // direction 0 from (-30, -15) to (0, -30). The halving is in whole numbers, so length 2 gives
    // 15 across and 7 up.
    const int along = 15 * ((direction == 0 ? piece_.getHeight() : piece_.getWidth()) - 1);
    feet.x += direction == 0 ? along : -along;
    feet.y -= along / 2;
  }
  actor_->setHost({}, direction, &piece_);
  // Figures that lack the action stand instead.
  actor_->setAction(actor_->haveActionName(action) ? action : "stand", direction);
  auto* figure = static_cast<ActorAction*>(actor_->getCurrAction());
  if (!figure) return;
  figure->setPosition(feet.x, feet.y);
  piece_.add(Ref<rt::DisplayObject>(figure));  // in front of its pictures
  if (const auto mask = post.hidden ? piece_.getMask(direction) : nullptr) {
    // The mask is set on the figure, which stands at the feet, so their position is taken off. For
    // a flipped figure scale and x change sign: a mask at x 40 with feet at -30 gets -10, or 10
    // when flipped.
    const int mirrored = actor_->isFlip() ? -1 : 1;
    mask->setScaleX(mask->scaleX() * mirrored);
    mask->setPosition(mirrored * (-mask->x() - feet.x), -mask->y() - feet.y);
    figure->setMaskBitmap(mask);
  }
  const Ref<rt::DisplayObject> wrapper(actor_->getWrapper());
  // The wrapper lies in the map and not in the piece, so the position of the piece is added: feet
  // at (0, -30) in a piece at (400, 300) give (400, 270).
  wrapper->setPosition(piece_.x() + feet.x, piece_.y() + feet.y);
  InterfaceMgr::g_map->addWrapper(wrapper);
}

void FrnWork::next() {
  // addWorker() starts with work, so the first turn is a rest.
  working_ = !working_;
  act(working_ ? work_ : free_);
}

void FrnWork::updateSkillIcon() {
  const bool can = rt::the<HireManager>().canFinishMixing();
  // skillsChanged may come without a change for this icon; leaving here avoids adding a second
  // one.
  if (can == static_cast<bool>(actor_->getHeadIcon())) return;
  can ? actor_->addHeadIcon(make<HireSkillIcon>()) : actor_->removeHeadIcon();
}

}  // namespace velora
