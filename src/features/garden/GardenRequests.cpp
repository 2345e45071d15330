// What the garden asks of the server, and what becomes of the answers.

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/friends/ICloseFriends.h"
#include "features/friends/IVisits.h"
#include "features/garden/GardenInfo.h"
#include "features/garden/GardenMgr.h"
#include "features/garden/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/TextField.h"
#include "shell/Act.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

const cspkg::CSResSeed* seedOf(std::uint32_t id) {
  return ResManager::row<cspkg::CSResSeed>(static_cast<std::int32_t>(id));
}

// Narrows the values to the widths of the message. The handlers get this same request back, to
// know what an answer belongs to.
cspkg::CSDoFlowerReq request(std::uint32_t operation, std::uint32_t id, int position) {
  return {.type = static_cast<std::uint8_t>(operation),
          .id = id,
          .position = static_cast<std::uint16_t>(position)};
}

}  // namespace

// --- asking ---

void GardenMgr::sendDealPlantAreaReq(std::uint32_t operation, std::uint32_t id, int position) {
  const auto asked = request(operation, id, position);
  // Keeps a copy of the pots from before the request; any difference from it counts as the request
  // having taken effect.
  const auto isDone = [this, before = info_.planting.planting] { return info_.planting.planting != before; };
  const auto refused = [this, position](wire::Said said) { return onRefused(said.code, position, 0); };
  // A harvest is answered by a message of its own, which brings the basket and the yield besides
  // the pots. The other operations bring back just the pots and the stamina.
  if (operation == cspkg::CS_FLOWER_GARDEN_GET) {
    act(scope_, &cspkg::CSPkgBody::garden, &Union::doPlantAreaReq, asked, &Union::getPlantAreaRsp,
        {.busy = &sendingReq_,
         .take = [this, position](const cspkg::CSGetFlowerRsp& harvest) { onHarvest(harvest, position); },
         .isDone = isDone,
         .refused = refused});
  } else {
    act(scope_, &cspkg::CSPkgBody::garden, &Union::doPlantAreaReq, asked, &Union::doPlantAreaRsp,
        {.busy = &sendingReq_,
         .take = [this, asked](const cspkg::CSGardenPlanting& pots) { onPlantArea(pots, asked); },
         .isDone = isDone,
         .refused = refused});
  }
}

void GardenMgr::sendDealShowAreaReq(std::uint32_t operation, std::uint32_t id, int position) {
  const auto asked = request(operation, id, position);
  act(scope_, &cspkg::CSPkgBody::garden, &Union::doShowAreaReq, asked, &Union::doShowAreaRsp,
      {.busy = &sendingReq_,
       .take = [this, asked](const cspkg::CSGardenShow& flowers) { onShowArea(flowers, asked); },
       .isDone = [this, before = info_.show.show] { return info_.show.show != before; },
       .refused = [this, position](wire::Said said) { return onRefused(said.code, position, 0); },
       .over =
           [this, operation](bool done) {
             // Goes on to the next withered flower once this one is gone, so they are cleared one
             // request at a time. A deletion that is not done ends the chain.
             if (done && operation == cspkg::CS_FLOWER_GARDEN_DELETE && isQuickDelFlower_) removeNext();
           }});
}

void GardenMgr::sendDealFrdFlowerReq(std::uint32_t operation, int position) {
  // The friend's uin is kept in the request, because info_.friendUin may have changed by the time
  // the answer comes.
  const cspkg::CSDoFrdFlowerReq asked{.uin = info_.friendUin,
                                      .type = static_cast<std::uint8_t>(operation),
                                      .position = static_cast<std::uint16_t>(position)};
  // Shared by the two callbacks below, so that `over` can tell whether `take` has run.
  const auto taken = std::make_shared<bool>(false);
  act(scope_, &cspkg::CSPkgBody::garden, &Union::doFrdFlowerReq, asked, &Union::doFrdFlowerRsp,
      {.busy = &sendingReq_,
       .take =
           [this, asked, taken](const cspkg::CSGardenPlanting& pots) {
             *taken = true;
             onHelped(pots, asked);
           },
       .isDone = [this, before = info_.helpCount] { return info_.helpCount < before; },
       .refused = [this, asked](wire::Said said) { return onRefused(said.code, asked.position, asked.uin); },
       .over =
           [this, taken](bool) {
             if (!*taken) info_.askFriend();  // the own state was read anew, if need be, but not the friend's
           }});
}

void GardenMgr::onUseLoveWater(std::uint32_t uin, std::uint32_t count) {
  // An item missing from the bag counts as 0, so using up the last one still shows as fewer than
  // before.
  const auto held = [] {
    const auto* item = InterfaceMgr::g_user->getBagItem(GardenRules::kLoveWaterItem);
    return item ? item->number : 0;
  };
  act(scope_, &cspkg::CSPkgBody::garden, &Union::useMagicWaterReq, {.uin = uin, .num = count},
      &Union::useMagicWaterRsp,
      {.busy = &givesWater_,
       .take =
           [uin, count](std::uint32_t) {
             // The bag and the closeness are brought up to date here from the count that was asked
             // for: 3 items add 3 * 20 = 60.
             InterfaceMgr::g_user->removeFromBag(GardenRules::kLoveWaterItem, count);
             g_closeFriends->addExp(uin, count * GardenRules::kLoveWater);
           },
       .isDone = [held, before = held()] { return held() < before; },
       .refused = [](wire::Said said) -> std::string {
         // A refusal that comes in this request's own answer is told as too few items; other
         // refusals get their text from the code.
         return said.member == cspkg::CS_FLOWER_GARDEN_MAGIC_WATER_RSP ? "道具不够" : gardenError(said.code);
       }});
}

void GardenMgr::removeFlower(int position) {
  const auto& flower = info_.show.show.at(position);
  // Withered flowers start a chain that clears the others too, a fresh one is removed alone. While
  // a request is under way the flag stays, so that a tap cannot change the course of a running
  // chain.
  if (!sendingReq_) isQuickDelFlower_ = GardenRules::isWithered(flower, TimeUtil::getServerSeconds());
  sendDealShowAreaReq(cspkg::CS_FLOWER_GARDEN_DELETE, flower.id, position);
}

// --- the own garden ---

void GardenMgr::onHarvest(const cspkg::CSGetFlowerRsp& harvest, int position) {
  // Has to come before takePots(): its refresh() may clear the pot, and flyFlower() needs the
  // flower still standing there.
  if (GardenInfo::isOwnShown() && currShowing_ == 0 && position < static_cast<int>(views_.size())) {
    const auto* seed = seedOf(harvest.id);
    showTip(position, "pic_jiasushengzhang", {-20, 30},
            seed ? "+" + std::to_string(harvest.num) + " " + seed->name : "");
    if (changeTab_) views_[position]->flyFlower(changeTab_->toStage({}));
  }
  info_.basket = harvest.basket;
  takePots(harvest.planting, static_cast<int>(harvest.sp));
  // Friends' help was for the plant just harvested, so its entry must not carry over to the next
  // one in this pot.
  forgetHelp(static_cast<std::uint32_t>(position));
}

void GardenMgr::onPlantArea(const cspkg::CSGardenPlanting& pots, const cspkg::CSDoFlowerReq& asked) {
  GameUser& user = *InterfaceMgr::g_user;
  if (asked.type == cspkg::CS_FLOWER_GARDEN_PLANT) {
    // The answer brings pots and stamina but no bag, so the planted seed is taken out here.
    user.removeFromBag(asked.id, 1);
    fire(EventDef::UI_UPDATE_BAG);
  } else if (asked.type == cspkg::CS_FLOWER_GARDEN_UPDATE) {
    const std::size_t count = pots.planting.size();
    // The show area has as many places as there are pots; the added ones start empty.
    info_.show.show.resize(count);
    // The row is found by the new count, which is the pot just paid for: when 4 pots come back,
    // row 4 gives the price.
    const auto* row = ResManager::row<cspkg::CSResFlowerpot>(static_cast<std::int32_t>(count));
    // Made signed and 64 bits wide before the minus, so that the negation cannot wrap round.
    if (row) user.addMoney(-std::int64_t{row->money});
  } else if (asked.type != cspkg::CS_FLOWER_GARDEN_DELETE && GardenInfo::isOwnShown() && currShowing_ == 0) {
    // What is left here is watering and fertilising, shown just while the pots are in view.
    showCare(asked.type, asked.position, asked.id, "pic_kou10tili");
  }
  takePots(pots, static_cast<int>(pots.sp));
  if (asked.type == cspkg::CS_FLOWER_GARDEN_DELETE) forgetHelp(asked.position);
}

void GardenMgr::takePots(const cspkg::CSGardenPlanting& pots, int stamina) {
  // Pots and stamina are both replaced by the server's values before refresh(), so the redraw sees
  // them together.
  info_.planting = pots;
  InterfaceMgr::g_user->setHP(stamina);
  refresh();
}

/// The plant is gone that a friend has cared for.
void GardenMgr::forgetHelp(std::uint32_t position) {
  std::erase_if(info_.frdHelp.help, [position](const auto& help) { return help.position == position; });
  refreshHelp();
}

void GardenMgr::onShowArea(const cspkg::CSGardenShow& flowers, const cspkg::CSDoFlowerReq& asked) {
  info_.show = flowers;
  auto& basket = info_.basket.basket;
  if (asked.type == cspkg::CS_FLOWER_GARDEN_PLANT) {
    const auto held = std::ranges::find(basket, asked.id, &cspkg::CSFlowerBasket::id);
    // The answer does not bring the basket, so one flower is taken off here. An entry that falls
    // from 1 to 0 is erased, and an id that is not in the basket changes nothing.
    if (held != basket.end() && --held->num == 0) basket.erase(held);
  }
  // Counted anew from the flowers just stored, before refresh() draws.
  info_.updateComfort();
  refresh();
}

void GardenMgr::removeNext() {
  const auto& flowers = info_.show.show;
  const std::int64_t now = TimeUtil::getServerSeconds();
  // Searches the list that onShowArea() has just stored, so a flower already removed is not found
  // again. When none is left, the player is told once for the whole chain.
  const auto next = std::ranges::find_if(
      flowers, [now](const auto& flower) { return GardenRules::isWithered(flower, now); });
  if (next == flowers.end()) return MsgBox::ShowMsgBox("成功铲除枯萎植物");
  // A flower's index in the list is its position for the server.
  sendDealShowAreaReq(cspkg::CS_FLOWER_GARDEN_DELETE, next->id, static_cast<int>(next - flowers.begin()));
}

// --- helping ---

void GardenMgr::onHelped(const cspkg::CSGardenPlanting& pots, const cspkg::CSDoFrdFlowerReq& asked) {
  info_.onHelped(asked.uin, pots);
  // The closeness is added once: when the drop is collected if the pot is in view, or else at
  // once.
  const auto closer = [uin = asked.uin] {
    g_closeFriends->addExp(uin, 1);
    fire(EventDef::UPDATE_CLOSE_FRIEND_NUM);
  };
  // The player may have left for a party, another club or another tab while the request was under
  // way; then there is no pot to show anything over.
  const bool isSeen = !InterfaceMgr::g_partyState->isInParty() && g_visits->clubUinKX() == asked.uin &&
                      currShowing_ == 0 && asked.position < pots.planting.size();
  if (isSeen) {
    showCare(asked.type, asked.position, pots.planting[asked.position].id, "pic_jianyibangzu");
    const RoomTile tile = GardenSpot::cornerOf(asked.position, InterfaceMgr::g_map->getCurSize().height);
    rt::the<Drops>().add(tile, {.picture = UIManager::createClipRes("pic_qinmizhi60"),
                                .collected = closer,
                                .flight = UIManager::FLYTYPE_TIP,
                                .fallsTo = {-80, 0}});
  } else {
    closer();
  }
  fire(EventDef::UPDATE_CLOSE_FRIEND_HELP_COUNT);
  refresh();
}

// --- refusals ---

Obstacle GardenMgr::onRefused(std::uint32_t code, int position, std::uint32_t friendUin) {
  // What the server knows better shows at once.
  const std::int64_t now = TimeUtil::getServerSeconds();
  // A friendUin of 0 means the own pots. The reference lets the corrections below change the
  // stored state directly.
  auto& pots = (friendUin ? info_.frdPlanting : info_.planting).planting;
  // Another friend may be on show by now, and the pot with this number would then be someone
  // else's.
  const bool isKnown =
      (!friendUin || friendUin == info_.friendUin) && position < static_cast<int>(pots.size());
  if (isKnown) {
    auto& plant = pots[position];
    const auto seconds = static_cast<std::uint32_t>(now);
    // Counts as cared for just now, so the mark goes and comes back after a full interval.
    if (code == cspkg::CS_GARDEN_ERROR_NOT_FERTILIZE_CD) plant.lastFertilizeTime = seconds;
    if (code == cspkg::CS_GARDEN_ERROR_NOT_WATER_CD) plant.lastWaterTime = seconds;
    // isRipe() wants a time later than endTime, so the end is set at least one second back: at
    // 1000 it becomes 999 or stays earlier, and the plant is ripe at once.
    if (code == cspkg::CS_GARDEN_ERROR_AFTER_HARVEST) plant.endTime = std::min(plant.endTime, seconds - 1);
    // Just the friend's plant is emptied here; for the own garden this code falls to the default
    // below, which asks for the state anew.
    if (code == cspkg::CS_GARDEN_ERROR_DELETED && friendUin) plant = {};
  }
  refresh();
  // For an own plant this is good news and no error, so after the redraw nothing is told to the
  // player.
  if (code == cspkg::CS_GARDEN_ERROR_AFTER_HARVEST && !friendUin) {
    InterfaceMgr::g_client->sendTimerReq();  // a friend has watered it
    return Obstacle::none();
  }
  // These four codes are settled by the corrections above or by waiting, so their text is enough.
  // Any other code means the stored state disagrees with the server's, and it is asked for again.
  switch (code) {
    case cspkg::CS_GARDEN_ERROR_NOT_FERTILIZE_CD:
    case cspkg::CS_GARDEN_ERROR_NOT_WATER_CD:
    case cspkg::CS_GARDEN_ERROR_NOT_TIME_GET:
    case cspkg::CS_GARDEN_ERROR_AFTER_HARVEST:
      break;
    default:  // the game was wrong
      InterfaceMgr::g_client->askOwned(scope_);
  }
  return {.text = gardenError(code)};
}

// --- what rises from the pots ---

void GardenMgr::showTip(int position, const char* symbol, rt::Point from, const std::string& text) const {
  const Ref<rt::Clip> tip = UIManager::createClipRes(symbol);
  // The view may be gone by the time an answer arrives, so a missing pot or clip shows nothing.
  if (!tip || position >= static_cast<int>(views_.size())) return;
  // An empty text leaves the label as the clip has it.
  if (auto* label = tip->child<rt::TextField>("label_1"); label && !text.empty()) label->setText(text);
  InterfaceMgr::g_ui->addFlyObjectExisted(InterfaceMgr::g_ui->scope, tip, views_[position]->place() + from,
                                          UIManager::FLYTYPE_TIP);
}

void GardenMgr::showCare(std::uint32_t operation, int position, std::uint32_t id, const char* cost) const {
  // Two tips rise from the pot: first the cost, then the effect 30 lower and 20 further left, so
  // that both can be read.
  showTip(position, cost, {-40, -130});
  const auto* seed = seedOf(id);
  const bool waters = operation == cspkg::CS_FLOWER_GARDEN_WATER;
  // waterAcce is in minutes and the countdown takes seconds: 5 becomes 300. Fertilising, or a seed
  // without a row, passes no text.
  showTip(position, waters ? "pic_jiasushengzhang" : "pic_jiachanliang", {-60, -100},
          waters && seed ? "加速植物成长" + TimeUtil::getFormatedCountDown(seed->waterAcce * 60.0) : "");
}

}  // namespace velora
