/*
 * Draws one garden spot in two containers, one for the planter and flower and one for the marks
 * above them. update() stores the spot, then works out the flower picture and the marks from it
 * and the server time; showFlower() and mark() compare that with what already stands and touch
 * just the differences. A tap on a mark first asks the garden through beginTap(), then runs its
 * action, which checks, asks the player or sends a request. Pots are redrawn when a new spot comes
 * in through update(), not by the request itself. The constructor sets no position, so updatePos()
 * has to follow it.
 */
#include "features/garden/GardenPlanetBitmap.h"

#include "app/Amount.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "club/MapSign.h"
#include "core/MobileLoaderManager.h"
#include "features/friends/IFriendList.h"
#include "features/garden/GardenInfo.h"
#include "features/garden/GardenMgr.h"
#include "features/garden/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/display/Seen.h"
#include "runtime/text/TextField.h"
#include "shell/GameUtil.h"
#include "shell/HeadPictures.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "ui/zk/BaseButton.h"

namespace velora {

namespace {

constexpr rt::Point kHold{-60, -49};
constexpr std::int64_t kSecondHalf = 300;  // ms within which a double click may still be meant for the flower

const cspkg::CSResSeed* seedOf(std::uint32_t id) {
  return ResManager::row<cspkg::CSResSeed>(static_cast<std::int32_t>(id));
}

// The level is tested before the money, so a player who lacks both is told about the level. An
// empty obstacle means the pot can be opened.
Obstacle mayOpen(const cspkg::CSResFlowerpot& next) {
  const Obstacle obstacle = needsLevel(static_cast<int>(next.level));
  return obstacle ? obstacle : needsMoney(next.money);
}

/// Of the player's own plants.
Obstacle mayCare(const std::string& how) {
  return needsStamina(GardenRules::kStamina, "体力不足，无法" + how);
}

/// Where a mark stands over the pot: the middle of its lower edge.
rt::Point placeOf(std::string_view symbol, double height) {
  // mark() stands the bottom of the mark on this point. The tool is raised by its own height: one
  // 40 high has its foot at -40 and covers y from -80 to -40.
  if (symbol == "pic_huayuantouxiang") return {10, -50};
  if (symbol == "pic_jiantou") return {30, 0};
  if (symbol == "pic_jiayige") return {0, -10};
  if (symbol == "btn_chanchu") return {0, -height};
  return {0, -60};
}

}  // namespace

GardenPlanetBitmap::GardenPlanetBitmap(GardenMgr& garden, int index) : garden_(garden), index_(index) {
  for (const auto& part : {container_, front_}) {
    part->setName("garden" + std::to_string(index));
    part->setTakesPointer(false);
  }
  MobileLoaderManager::getBitmapLoader(scope_, "res/garden/hold.png",
                                       [this](const Ref<rt::PictureData>& data) {
                                         const auto hold = make<rt::Picture>(data);
                                         hold->setTakesPointer(false);
                                         hold->setPosition(kHold.x, kHold.y);
                                         // The planter goes to the back whenever its picture
                                         // arrives, even if a flower was put in before it.
                                         container_->addAt(hold, 0);
                                       });
  InterfaceMgr::g_map->layerObj().add(container_);
  InterfaceMgr::g_map->layerWrapperObject().add(front_);
}

GardenPlanetBitmap::~GardenPlanetBitmap() {
  // The map's layers hold the containers too, so they must be taken out here or they would stay on
  // screen after the view is gone.
  tip_.removeTip();
  container_->remove();
  front_->remove();
}

void GardenPlanetBitmap::updatePos(int roomHeight) {
  constexpr int kHalfTile = 15;  // its origin is the middle of the four tiles
  const MapPoint corner = GameMap::tileToScreen(toMap(GardenSpot::cornerOf(index_, roomHeight)));
  // Both containers get the same origin, so the offsets of placeOf() count from the pot although
  // the marks lie in another layer.
  container_->setPosition(corner.x, corner.y - kHalfTile);
  front_->setPosition(corner.x, corner.y - kHalfTile);
}

// --- how it looks ---

void GardenPlanetBitmap::update(const GardenSpot& spot) {
  // Stored first, because updateExpand() and the tips read spot_ and not the argument.
  spot_ = spot;
  const std::int64_t now = TimeUtil::getServerSeconds();
  const auto* seed = seedOf(spot.id);
  showFlower(spot.pictureAt(now, seed));
  const bool isPlant = spot.type == GardenSpot::Planting && spot.id != 0;
  const bool isRipe = isPlant && spot.statusAt(now) == GardenSpot::STATUS_ADULT;
  // Without a seed row there are no intervals to test, and isThirsty() and isHungry() take the row
  // by reference.
  const bool grows = isPlant && !isRipe && seed;
  const bool isThirsty = grows && GardenRules::isThirsty(spot.plantInfo, *seed, now);
  // Thirst hides hunger and a ripe plant has neither, so at most one of these three marks shows;
  // they share one place over the pot. With waterInter 30, a plant watered at second 1000 is
  // thirsty from 1000 + 30 * 60 = 2800.
  mark(kWater, isThirsty, &GardenPlanetBitmap::onWater);
  mark(kFood, grows && !isThirsty && GardenRules::isHungry(spot.plantInfo, *seed, now),
       &GardenPlanetBitmap::onFood);
  mark(kGathe, isRipe && GardenInfo::isOwnShown(), &GardenPlanetBitmap::onGathe);
  if (spot.id == 0) removeTool();
  updateExpand();
}

void GardenPlanetBitmap::mark(const char* symbol, bool shown, Action action) {
  // A mark that already stands keeps its object, text and action. To change any of these, take it
  // away first, as showHelp() does.
  if (shown == isMarked(symbol)) return;
  if (!shown) {
    // The parent is the MapSign made below; taking out the sign takes the mark with it.
    marks_.at(symbol)->parent()->remove();
    marks_.erase(symbol);
    return;
  }
  Ref<rt::Container> object;
  rt::DisplayObject* looks = nullptr;  // a button has no size of its own
  if (std::string_view(symbol).starts_with("btn_")) {
    const auto button = UIManager::createSimpleButtonRes(symbol);
    if (button) looks = button->skin();
    object = button;
  } else {
    object = UIManager::createClipRes(symbol);
    looks = object.get();
  }
  // If the resource gives nothing to show, no mark is entered. Callers that go on to use the mark
  // therefore ask isMarked() again.
  if (!looks) return;
  object->setName(symbol);
  // Puts the middle of the lower edge on the sign's origin: a mark of 80 by 40 goes to (-40, -40).
  object->setPosition(-looks->width() / 2, -looks->height());
  const auto sign = make<MapSign>();
  const rt::Point foot = placeOf(symbol, looks->height());
  sign->setPosition(foot.x, foot.y);
  sign->add(object);
  if (object->name() == kHelp) sign->setOnlyNear();
  marks_[symbol] = object;
  if (action) {
    listenForTap(*object, action);
  } else {
    object->setTakesPointer(false);
    object->setChildrenTakePointer(false);
  }
  front_->add(sign);
  if (isMarked(kHelp)) front_->add(Ref<rt::DisplayObject>(marks_.at(kHelp)->parent()));  // stays in front
  // What is wide or has just been asked for is not covered by the marks of other pots.
  if (object->name() == kHelp || object->name() == kTool)
    InterfaceMgr::g_map->layerWrapperObject().add(front_);
}

void GardenPlanetBitmap::listenForTap(rt::Container& mark, Action action) {
  mark.on(scope_, rt::PointerEvent::Click, [this, action] {
    // The garden is told whether the tap would clear the spot, and the action runs just when it
    // agrees.
    if (garden_.beginTap(*this, action == &GardenPlanetBitmap::onDel)) (this->*action)();
  });
}

void GardenPlanetBitmap::showFlower(const std::string& picture) {
  // The new path is stored and compared with the old one in one step, so repeated updates with the
  // same picture load nothing.
  if (std::exchange(picture_, picture) == picture) return;
  // The old load must end before flower_ changes: its callback adds to whatever flower_ holds
  // then, which may be nothing or the next plant.
  loading_.end();
  tip_.removeTip();
  if (flower_) flower_->remove();
  flower_ = nullptr;
  if (picture.empty()) return;
  flower_ = make<rt::Shaped>();
  flower_->setName("flower");
  // Index 1 is in front of the planter. While the planter is still loading the container is empty,
  // so the index drops to 0.
  container_->addAt(flower_, std::min<int>(1, static_cast<int>(container_->children().size())));
  MobileLoaderManager::getBitmapLoader(loading_, picture, [this](const Ref<rt::PictureData>& data) {
    const auto plant = make<rt::Picture>(data);
    // Centred, with its foot 10 above the origin: a picture of 100 by 80 goes to (-50, -90).
    plant->setPosition(-plant->width() / 2, -(plant->height() + 10));
    flower_->add(plant);
  });
  // The text is made in the callback, since it changes with the time and with isLocked_ while the
  // flower stays the same.
  tip_.addTip(flower_, [this] { tip_.msg = tip(); });
}

std::string GardenPlanetBitmap::tip() const {
  if (const auto* next = isLocked_ ? garden_.nextPot() : nullptr) return mayOpen(*next).text;
  return spot_.tipAt(TimeUtil::getServerSeconds(), seedOf(spot_.id), GardenInfo::isOwnShown());
}

void GardenPlanetBitmap::flyFlower(rt::Point to) {
  if (!flower_) return;
  // Holds the flower through showFlower(""), which lets go of flower_. That call also empties
  // picture_, so a later update() with the same picture draws it again.
  const auto flower = flower_;
  const rt::Point from = place();
  showFlower("");
  constexpr int kFlight = 1000;
  InterfaceMgr::g_ui->addFlyObjectExistedPos(InterfaceMgr::g_ui->scope, flower, from,
                                             to + rt::Point{40, 32 + flower->height()}, kFlight);
}

void GardenPlanetBitmap::showHelp(const cspkg::CSGardenHelp* help) {
  // Somebody who is not in the friend list counts as no helper, and the mark goes.
  const auto buddy = help ? g_friendList->getBuddyInfo(help->uin) : nullptr;
  const std::uint32_t helper = buddy ? help->uin : 0;
  // A change of helper removes the mark, so that it is built anew with the other name and
  // portrait.
  if (std::exchange(helper_, helper) != helper) mark(kHelp, false, {});
  if (!buddy || isMarked(kHelp)) return;
  mark(kHelp, true, &GardenPlanetBitmap::onHelp);
  if (!isMarked(kHelp)) return;
  // The symbol starts with "pic_", so mark() made it with createClipRes() and it is a Clip.
  auto& bubble = dynamic_cast<rt::Clip&>(*marks_.at(kHelp));
  const auto write = [&](const char* name, const std::string& text) {
    if (auto* field = dynamic_cast<rt::TextField*>(bubble.child(name))) field->setText(text);
  };
  write("label_name", "帮助了你");
  write("label_meilizhi", buddy->name());
  if (auto* head = bubble.child("pic_touxiang")) {
    HeadPictures::getPortrait({{help->uin, Ref<rt::DisplayObject>(head)}});
  }
}

// --- the next pot ---

void GardenPlanetBitmap::updateExpand() {
  const auto* next = garden_.nextPot();
  // `had` is read before mark() changes the answer; the tip is added just when the mark is new.
  const bool isExpand = spot_.type == GardenSpot::Expand && next, had = isMarked(kExpand);
  mark(kExpand, isExpand, &GardenPlanetBitmap::onExpand);
  // Lack of money locks the pot as well as lack of level, since mayOpen() tests both.
  const bool locked = isExpand && mayOpen(*next);
  if (std::exchange(isLocked_, locked) != locked) {
    GameUtil::dislayObjToGray(container_, locked);
    GameUtil::dislayObjToGray(front_, locked);
  }
  if (!had && isMarked(kExpand)) tip_.addTip(marks_.at(kExpand), [this] { tip_.msg = tip(); });
}

void GardenPlanetBitmap::onExpand() {
  const auto* next = garden_.nextPot();
  if (!next) return;
  // Tested again at the tap, because level and money may have changed since the last update().
  if (const Obstacle obstacle = mayOpen(*next)) return obstacle.tell();
  const std::string cost = shortAmount(next->money, 0, 4);
  GameUtil::showUIYesNo(scope_, "您确定消耗" + cost + "钞票开启新花盆吗？", [&garden = garden_] {
    // Opening a pot concerns no plant or place, so both are 0; onPlantArea() learns the new count
    // from the answer.
    garden.sendDealPlantAreaReq(cspkg::CS_FLOWER_GARDEN_UPDATE, 0, 0);
  });
}

// --- what taps do ---

void GardenPlanetBitmap::care(std::uint32_t how, const char* name) {
  // In the own garden care costs stamina; at a friend's it takes one of the limited helps. With no
  // helps left the player is offered a potion, to use if the bag has one and otherwise to buy.
  // Either choice just deals with the potion, so the plant has to be tapped again.
  if (GardenInfo::isOwnShown()) {
    if (const Obstacle obstacle = mayCare(name)) return obstacle.tell();
    return garden_.sendDealPlantAreaReq(how, spot_.id, index_);
  }
  if (rt::the<GardenInfo>().helpCount > 0) return garden_.sendDealFrdFlowerReq(how, index_);
  const auto* potion = InterfaceMgr::g_user->getBagItem(GDef::HELP_TIMES_ITEM);
  if (potion && potion->number > 0) {
    return GameUtil::showUIYesNo(scope_, "你的帮助次数不足，是否使用【帮助药水】*1补充？",
                                 [] { InterfaceMgr::g_bag->useItem(GDef::HELP_TIMES_ITEM); });
  }
  GameUtil::showUIYesNo(scope_, "你的帮助次数不足，是否购买补充【帮助药水】？",
                        [] { InterfaceMgr::g_bag->buyItem(GDef::HELP_TIMES_ITEM); });
}

void GardenPlanetBitmap::onWater() {
  care(cspkg::CS_FLOWER_GARDEN_WATER, "浇水");
}

void GardenPlanetBitmap::onFood() {
  care(cspkg::CS_FLOWER_GARDEN_FERTILIZE, "施肥");
}

void GardenPlanetBitmap::onGathe() {
  garden_.sendDealPlantAreaReq(cspkg::CS_FLOWER_GARDEN_GET, spot_.id, index_);
}

void GardenPlanetBitmap::onHelp() {
  garden_.clickHelpInfo();
}

bool GardenPlanetBitmap::isAmongBlossoms(rt::Point stage) const {
  // Tests the surrounding box and not the drawn shape, so gaps between leaves count. A flower off
  // the stage has no box there to test.
  return flower_ && flower_->stage() && flower_->boundsIn(*flower_->stage()).contains(stage);
}

void GardenPlanetBitmap::onTap() {
  if (!GardenInfo::isOwnShown() || spot_.type == GardenSpot::Expand) return;
  if (spot_.id == 0) return garden_.plant(index_);
  const bool isRipe = spot_.type == GardenSpot::Planting &&
                      spot_.statusAt(TimeUtil::getServerSeconds()) == GardenSpot::STATUS_ADULT;
  if (isRipe) return onGathe();
  // Reached by a growing plant or a flower on show. If the tool already stands, this changes
  // nothing, but the waiting time below starts again.
  mark(kTool, true, &GardenPlanetBitmap::onDel);
  offered_ = rt::Runtime::current().clock().now();
}

void GardenPlanetBitmap::onDel() {
  // The tool appears under the finger, so a quick second click would hit it. Offered at 5000 ms, a
  // click at 5200 is ignored and one at 5300 counts.
  if (!GardenInfo::isOwnShown() || rt::Runtime::current().clock().now() - offered_ < kSecondHalf) return;
  if (spot_.type == GardenSpot::Show) return garden_.removeFlower(index_);
  GameUtil::showUIYesNo(scope_, "您确定要永久铲除该种子吗？",
                        [&garden = garden_, id = spot_.id, index = index_] {
                          garden.sendDealPlantAreaReq(cspkg::CS_FLOWER_GARDEN_DELETE, id, index);
                        });
}

}  // namespace velora
