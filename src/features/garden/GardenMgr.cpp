/*
 * Draws the garden beside the club and turns taps into planting and other care. The data stay in
 * GardenInfo: spots() makes a list of what the current place and tab have, and refresh() fits
 * views_ to it, so that the view at index i stands for position i. A change of place goes through
 * enter(), which picks the tab, and choose(), which drops the old views and refreshes. A tap goes
 * from tapPot() to the view it hits, and plant() finds out what to put there.
 */
#include "features/garden/GardenMgr.h"

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "club/MapSign.h"
#include "club/SignTap.h"
#include "core/EventCenter.h"
#include "features/building/IClubExpand.h"
#include "features/friends/ICloseFriends.h"
#include "features/friends/IVisits.h"
#include "features/garden/FlowerChoice.h"
#include "features/garden/GardenInfo.h"
#include "features/garden/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/display/Seen.h"
#include "shell/Drops.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

const GameScreen garden("Garden", [] { rt::the<GardenMgr>().moveIntoView(); });

constexpr int kRefresh = 10'000;  // ms

// The user's id is part of the name, so players who share a device do not dismiss each other's
// help.
std::string helpFile() {
  return std::to_string(InterfaceMgr::g_user->userid) + "_gardenHelp";
}

}  // namespace

GardenMgr::GardenMgr()
    : info_(rt::the<GardenInfo>()),
      store_(rt::Runtime::current().files()),
      dismissed_(store_.load(helpFile()).value.field("dismissed").integer()) {
  // Set before anything is placed, because getDepth() gives 0 until then and the tab's position
  // depends on it.
  info_.isShown = true;
  const auto takeFriends = [this] {
    g_closeFriends->initCloseFriends(info_.closeFriends);
    g_closeFriends->addDetails();
  };
  takeFriends();
  // The friends' details come from the buddies, so they are added again once those are loaded, and
  // the help is drawn anew.
  listen(scope_, EventDef::BUDDY_INFO_LOADED, [this] {
    g_closeFriends->addDetails();
    refreshHelp();
  });
  info_.read.listen(scope_, [this, takeFriends] {
    takeFriends();
    refresh();
  });
  info_.changed.listen(scope_, [this] { refresh(); });
  info_.moved.listen(scope_, [this] {
    enter();
    checkFriend();
  });
  info_.begun.listen(scope_, [this] {
    GameUtil::showUIOK("您已解锁亲密花园，可邀请亲密好友帮您种植各类夜店之花");
    enter();
    g_clubExpand->setExpandBtn();
    InterfaceMgr::g_client->askOwned(scope_);  // who the friend is
  });
  listen(scope_, EventDef::UPDATE_CLUB_LEVEL, [this] { refresh(); });
  listen(scope_, EventDef::UI_UPDATE_BUILD_MONEY, [this] { refresh(); });  // the room may have grown
  // Time alone changes the picture, as when a flower withers, and no signal tells of that.
  rt::Runtime::current().timers().every(scope_, kRefresh, [this] { refresh(); });

  rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) { tapPot(tap); });
  // The tab comes first, since enter() selects in it and places it.
  createTab();
  enter();
  g_clubExpand->setExpandBtn();
}

GardenMgr::~GardenMgr() {
  // The views hold a reference to this manager, so they go while all its members still exist. Left
  // to the members' own order, they would outlive the scope and the store.
  views_.clear();
}

// --- what is shown ---

void GardenMgr::createTab() {
  changeTab_ = UIManager::createClipRes("group_huayuanfenye");
  if (!changeTab_) return;
  // The order gives the areas their numbers: the first button is 0, the pots, and the second 1,
  // the flowers on show.
  for (const char* name : {"pic_zhongzhiqu", "pic_guanshangqu"}) {
    const auto button = zk::ButtonUtil::toButton(changeTab_->child(name));
    button->setName(name);
    tabGroup_.addBtn(button);
  }
  tabGroup_.setClickFunc([this](int area) { choose(area); });
  // No callback here, as enter() makes the first choice itself.
  tabGroup_.setSel_noCallBack(0);
  if (auto* bubble = changeTab_->child("pic_youshiwukuwei")) {
    bubble->on(scope_, rt::PointerEvent::Click, [this] {
      // Flowers withered up to now count as seen, so the bubble goes until another one withers.
      noted_ = TimeUtil::getServerSeconds();
      placeTab();
    });
  }
  const auto sign = make<MapSign>();
  sign->add(changeTab_);
  InterfaceMgr::g_map->layerObj().add(sign);
}

void GardenMgr::placeTab() {
  if (!changeTab_) return;
  const bool inParty = InterfaceMgr::g_partyState->isInParty();
  // The own garden needs pots to have a tab, and a friend's needs the close friendship. A party
  // has none.
  const bool isOpen = GardenInfo::isOwnShown() ? !info_.planting.planting.empty()
                                               : g_closeFriends->isCloseFriend(info_.friendUin);
  changeTab_->setVisible(!inParty && isOpen);
  const int height = InterfaceMgr::g_map->getCurSize().height;
  // Around the garden's left corner, as the sign for growing is: they stay apart when the club is shown smaller.
  const MapPoint corner = GameMap::tileToScreen(toMap({0, height + info_.getDepth()}));
  const MapPoint at = GameMap::tileToScreen(toMap({-6, height - 1}));
  changeTab_->parent()->setPosition(corner.x, corner.y);
  // The corner cancels out against the parent's position, so on the map the tab lies 10 to the
  // left of `at` and 15 below it.
  changeTab_->setPosition(at.x - 10 - corner.x, at.y + 15 - corner.y);
  if (auto* bubble = changeTab_->child("pic_youshiwukuwei")) {
    const std::int64_t now = TimeUtil::getServerSeconds();
    const auto isNews = [&](const cspkg::CSFlowerShow& flower) {
      // With noted_ at 100, a flower that ended at 90 is old news, and one that ended at 110 is
      // news.
      return GardenRules::isWithered(flower, now) && flower.endTime > noted_;
    };
    bubble->setVisible(GardenInfo::isOwnShown() && currShowing_ == 0 &&
                       std::ranges::any_of(info_.show.show, isNews));
  }
}

void GardenMgr::choose(int area) {
  // Views are otherwise used again by index, so those of the other area have to go first.
  views_.clear();
  currShowing_ = area;
  if (area == 1) noted_ = TimeUtil::getServerSeconds();
  refresh();
}

void GardenMgr::enter() {
  // At a party, and in the club of somebody who is no close friend, there are only flowers to look
  // at and no pots.
  const bool onlyShow = InterfaceMgr::g_partyState->isInParty() ||
                        (!GardenInfo::isOwnShown() && !g_closeFriends->isCloseFriend(info_.friendUin));
  tabGroup_.setSel_noCallBack(0);
  // Withered flowers count as news again at each entry. This comes before choose(), which sets the
  // time anew for area 1.
  noted_ = 0;
  choose(onlyShow ? 1 : 0);
  if (!onlyShow && !GardenInfo::isOwnShown()) moveIntoView();
}

void GardenMgr::checkFriend() {
  const std::uint32_t uin = info_.friendUin;
  const auto isThere = [uin] {
    return !InterfaceMgr::g_partyState->isInParty() && g_visits->clubUinKX() == uin;
  };
  // Only a club that has pots, but whose owner is not known as a close friend, is worth the
  // question.
  if (!isThere() || g_closeFriends->isCloseFriend(uin) || info_.frdPlanting.planting.empty()) return;
  InterfaceMgr::g_client->askOwned(scope_, [this, uin, isThere](const cspkg::CSClubRsp*) {
    // The player may have gone elsewhere while the answer was on its way, so the place is checked
    // again, and the friendship too.
    if (isThere() && g_closeFriends->isCloseFriend(uin)) enter();
  });
}

std::vector<GardenSpot> GardenMgr::spots() const {
  std::vector<GardenSpot> all;
  if (InterfaceMgr::g_partyState->isInParty()) {
    for (const auto& flower : info_.partyShow.show) {
      all.push_back(GardenSpot::of(GardenSpot::PartyShow, flower));
    }
    return all;
  }
  const bool own = GardenInfo::isOwnShown();
  if (currShowing_ == 0) {
    for (const auto& plant : (own ? info_.planting : info_.frdPlanting).planting) {
      all.push_back(GardenSpot::of(plant));
    }
  } else {
    for (const auto& flower : (own ? info_.show : info_.frdShow).show) {
      all.push_back(GardenSpot::of(GardenSpot::Show, flower));
    }
  }
  // The place to expand comes last, in both areas, so it does not shift the positions before it.
  // It is missing without any pots and once there are kMostPots.
  if (own && !all.empty() && all.size() < GardenRules::kMostPots) all.push_back({.type = GardenSpot::Expand});
  return all;
}

void GardenMgr::refresh() {
  const auto all = spots();
  const int height = InterfaceMgr::g_map->getCurSize().height;
  // Surplus views go and missing ones are added at the end; the rest are kept, so that what they
  // show is only updated.
  if (views_.size() > all.size()) views_.resize(all.size());
  bool needsGuide = GardenInfo::isOwnShown();
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (i == views_.size())
      views_.push_back(std::make_unique<GardenPlanetBitmap>(*this, static_cast<int>(i)));
    views_[i]->updatePos(height);
    views_[i]->update(all[i]);
    // Only the first empty place gets the guide: with ids 5, 0, 0 it is the second. The place to
    // expand does not count as empty.
    const bool isFirstEmpty = needsGuide && all[i].id == 0 && all[i].type != GardenSpot::Expand;
    views_[i]->showGuide(isFirstEmpty);
    if (isFirstEmpty) needsGuide = false;
  }
  placeTab();
  // Comes after the loop, since it goes through the views that were just made.
  refreshHelp();
}

void GardenMgr::refreshHelp() {
  const bool shown = GardenInfo::isOwnShown() && currShowing_ == 0;
  for (std::size_t i = 0; i < views_.size(); ++i) {
    const cspkg::CSGardenHelp* last = nullptr;
    for (const auto& help : info_.frdHelp.help) {
      // A later entry for the same pot replaces an earlier one. With dismissed_ at 120, help from
      // 120 is left out and help from 121 shows. When none is left, null is passed on to the view.
      if (shown && help.position == i && help.time > dismissed_) last = &help;
    }
    views_[i]->showHelp(last);
  }
}

void GardenMgr::clickHelpInfo() {
  // Starts from the old value, so the time never goes back. It is saved as well, and read again by
  // the constructor.
  for (const auto& help : info_.frdHelp.help) dismissed_ = std::max<std::int64_t>(dismissed_, help.time);
  store_.save(scope_, helpFile(), rt::Object{"gardenHelp", {{"dismissed", dismissed_}}});
  refreshHelp();
}

const cspkg::CSResFlowerpot* GardenMgr::nextPot() const {
  // The table is asked by the number of the pot to come: with three pots it is row 4.
  return ResManager::row<cspkg::CSResFlowerpot>(
      static_cast<std::int32_t>(info_.planting.planting.size() + 1));
}

void GardenMgr::moveIntoView() {
  GameMap& map = *InterfaceMgr::g_map;
  const rt::Stage& stage = rt::Runtime::current().stage();
  // Zoomed before the corner is measured, because its place on the stage depends on the scale. At
  // 0.5 the factor is 2.
  if (map.scale() < 1) map.zoom({}, 1 / map.scale());  // fingers have to find the pots' marks
  // Clear of the HUD, with the tab at its left.
  const rt::Point at = map.tileToStage(GardenSpot::cornerOf(0, map.getCurSize().height));
  // Moves by the difference between where the corner should be and where it is: on a stage 1000
  // wide, a corner at 700 moves by 450 - 700 = -250.
  map.moveView(stage.stageWidth() * 0.45 - at.x, stage.stageHeight() * 0.62 - at.y);
}

// --- taps ---

bool GardenMgr::beginTap(const GardenPlanetBitmap& on, bool isTool) {
  // The tools go even if the tap turns out not to count. Only a tap on a tool spares the tool of
  // its own view.
  for (const auto& view : views_) {
    if (!isTool || view.get() != &on) view->removeTool();
  }
  // On the way to a friend the own plants are still shown.
  return InterfaceMgr::g_controller->state() == IController::NORMAL && g_visits->canEnterPartyFromBuddy();
}

void GardenMgr::tapPot(SignTap& tap) {
  // With false for the tool, it does not matter which view is passed: the tools of all are
  // removed.
  if (views_.empty() || !beginTap(*views_.front(), false)) return;
  rt::SeenAt<GardenPlanetBitmap*> seen(tap.at);
  for (const auto& view : views_) seen.offer(&view->pot(), view.get());
  GardenPlanetBitmap* pot = seen.found();
  for (const auto& view : views_) {
    // Blossoms are tried only when no pot was hit, and the first view that matches wins.
    if (!pot && view->isAmongBlossoms(tap.at)) pot = view.get();
  }
  if (pot) tap.offerGround([pot] { pot->onTap(); });
}

void GardenMgr::plant(int position) {
  const bool isPot = currShowing_ == 0;
  std::vector<FlowerChoice::Kind> kinds;
  if (isPot) {
    // Pots take seeds from the bag, which holds other things too, so only items with a row in the
    // seed table count. Places for show take harvested flowers from the basket.
    for (const auto& item : InterfaceMgr::g_user->bagItems) {
      const auto* seed = ResManager::row<cspkg::CSResSeed>(static_cast<std::int32_t>(item.id));
      if (seed && item.number > 0) kinds.push_back({item.id, item.number});
    }
  } else {
    for (const auto& flower : info_.basket.basket) kinds.push_back({flower.id, flower.num});
  }
  if (kinds.empty()) {
    return isPot ? GameScreen::all().at("ShopSeeds")()
                 : MsgBox::ShowMsgBox("还没有收获的花，先去种植区种一些吧");
  }
  // Area and position are fixed when the question is asked, so changing the tab while the dialog
  // is open does not send the choice elsewhere. The manager is looked up only when the choice is
  // made.
  const auto take = [isPot, position](std::uint32_t id) {
    GardenMgr& garden = rt::the<GardenMgr>();
    isPot ? garden.sendDealPlantAreaReq(cspkg::CS_FLOWER_GARDEN_PLANT, id, position)
          : garden.sendDealShowAreaReq(cspkg::CS_FLOWER_GARDEN_PLANT, id, position);
  };
  kinds.size() == 1 ? take(kinds.front().id) : FlowerChoice::open(isPot, std::move(kinds), take);
}

}  // namespace velora
