/*
 * Runs the hire window, which is either a row of posts or a list of candidates. choose() hides the
 * other posts, gives the list its post and slides the chosen one to the left, and when the slide
 * ends showFriends() brings up the list. returnToHireWindow() undoes all this and is also run
 * whenever the window comes on stage. Events about hires and friends refresh both views, and a
 * timer only redraws the remaining times.
 */
#include "features/staff/HireController.h"

#include "app/EventDef.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"

namespace velora {

namespace {

const HudButton button("button_guyong", HudButton::window<HireController>(), HudButton::Rests);
const GameScreen window("Hire", GameScreen::window<HireController>());

}  // namespace

void HireController::onCompCreated() {
  friendList_part.emplace(*group_friendList);
  button_chakanhaoyou->setClickHandler([this] { showFriends(true); });
  button_return->setClickHandler([this] { returnToHireWindow(); });
  group_friendList->on(scope, rt::Event::Change, [this] {
    pager->updatePage(group_friendList->curPageIndex(), group_friendList->totalPage());
  });
  for (int post = 0; HireMainListItem * slot : slots())
    slot->chosen = [this, post = post++] { choose(post); };

  listen(scope, EventDef::HIRE_CHANGE, [this] {
    updateHireData();
    friendsChanged_();
  });
  listen(scope, EventDef::BUDDY_INFO_LOADED, [this] {
    updateHireData();
    friendsChanged_();
  });
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] {
    for (HireMainListItem* slot : slots()) slot->updateTime();
    friendList_part->updateTime();
  });
  rt::the<HireManager>().hired.listen(scope, [this](int post) {
    // Goes back only if the list is still open for the post that was filled. While the player just
    // looks, the list has no post, the comparison is false and the view stays.
    if (friendList_part->post() == post) returnToHireWindow();
  });
}

void HireController::onStage() {
  HireControllerUI::onStage();
  returnToHireWindow();
  updateHireData();
  friendList_part->update();
}

void HireController::offStage() {
  // Ends the slide, or its last step would open the list in a window that has left the stage.
  sliding_.end();
  HireControllerUI::offStage();
}

std::array<HireMainListItem*, StaffRules::kPosts> HireController::slots() const {
  std::array<HireMainListItem*, StaffRules::kPosts> all{};
  for (int post = 0; const auto& view : {item0, item1, item2, item3, item4}) {
    // The cast is unchecked, so the five views must have been created as HireMainListItem.
    all[post++] = static_cast<HireMainListItem*>(view.get());
  }
  return all;
}

void HireController::updateHireData() {
  for (int post = 0; HireMainListItem * slot : slots()) {
    slot->show(post, rt::the<HireManager>().own().at(post));
    ++post;
  }
}

void HireController::returnToHireWindow() {
  sliding_.end();
  // With no post set, a tap in the list hires nobody.
  friendList_part->setPost({});
  for (int post = 0; HireMainListItem * slot : slots()) {
    slot->setVisible(true);
    // Puts a post that had slid away back in its place: 0, 152, 304 and so on.
    slot->setX(getDis() * post++);
    slot->button_guyong->setVisible(true);
  }
  group_hire->setVisible(true);
  button_chakanhaoyou->setVisible(true);
  for (trelis::Component* part :
       {(trelis::Component*)group_friendList.get(), (trelis::Component*)pager.get(),
        (trelis::Component*)button_return.get(), (trelis::Component*)clip_chakan.get()}) {
    part->setVisible(false);
  }
}

void HireController::choose(int post) {
  constexpr int kCounters = 2;  // the player works behind the first
  // With one counter the player needs it, so a bartender is refused before anything moves.
  if (post == StaffRules::Bartender && InterfaceMgr::g_map->counterNum() < kCounters) {
    return GameUtil::showUIOK("雇佣调酒师吧台需要大于2个，请增加吧台！");
  }
  const auto all = slots();
  for (HireMainListItem* slot : all) slot->setVisible(slot == all[post]);
  all[post]->button_guyong->setVisible(false);
  button_chakanhaoyou->setVisible(false);
  button_return->setVisible(true);
  constexpr int kSlide = 1000;
  // The post is set before the slide starts, so it is in place when the list appears and can be
  // tapped.
  friendList_part->setPost(post);
  rt::Runtime::current().tweens().to(sliding_, Ref<rt::DisplayObject>(all[post]), kSlide, {{rt::prop::x, 0}},
                                     {.onEnd = [this] { showFriends(false); }});
}

void HireController::showFriends(bool looking) {
  group_hire->setVisible(!looking);
  clip_chakan->setVisible(looking);
  button_chakanhaoyou->setVisible(false);
  button_return->setVisible(true);
  // Starts from the first page each time, and the pager is then given the numbers that belong to
  // it.
  group_friendList->setCurPageIndex(0);
  group_friendList->setVisible(true);
  pager->setVisible(true);
  pager->updatePage(group_friendList->curPageIndex(), group_friendList->totalPage());
}

}  // namespace velora
