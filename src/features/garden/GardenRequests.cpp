// What the garden asks of the server, and what becomes of the answers.

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/friends/ICloseFriends.h"
#include "features/garden/GardenInfo.h"
#include "features/garden/GardenMgr.h"
#include "features/garden/codes.schema.h"
#include "features/messages/IVisits.h"
#include "runtime/Runtime.h"
#include "runtime/text/TextField.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"

namespace velora {

namespace {

constexpr std::uint32_t kLoveWaterItem = 12034;

const cspkg::CSResSeed* seedOf(std::uint32_t id) {
  return ResManager::findResSeed(static_cast<std::int32_t>(id));
}

cspkg::CSDoFlowerReq deed(std::uint32_t operation, std::uint32_t id, int position) {
  return {.type = static_cast<std::uint8_t>(operation),
          .id = id,
          .position = static_cast<std::uint16_t>(position)};
}

}  // namespace

template <class Request>
void GardenMgr::send(bool& busy, Request Union::*request, typename Request::Value value, Answered answered,
                     Refused refused) {
  if (std::exchange(busy, true)) return;
  ask(
      scope_, &cspkg::CSPkgBody::garden, request, std::move(value),
      [this, &busy, answered = std::move(answered), refused = std::move(refused)](
          const cspkg::CSFrdGardenPkg* reply, ServerReply::End end) {
        busy = false;
        const auto* error = reply ? wire::chosen(*reply, &Union::errorRsp) : nullptr;
        if (error) {
          refused(*error);
        } else if (reply) {
          answered(*reply);
        } else if (mayBeDone(end)) {
          InterfaceMgr::g_client->askOwned(scope_);
          if (!GardenInfo::isOwnShown()) askFriend();
        } else {
          GameUtil::showUIOK(end == ServerReply::End::NotSent ? "没有连上服务器，请再试一次。"
                                                              : gardenError(0));
        }
      },
      "GardenMgr:send");
}

// --- asking ---

void GardenMgr::sendDealPlantAreaReq(std::uint32_t operation, std::uint32_t id, int position) {
  const auto asked = deed(operation, id, position);
  send(
      sendingReq_, &Union::doPlantAreaReq, asked,
      [this, asked](const auto& reply) { onPlantArea(reply, asked); },
      [this, position](std::uint32_t code) { onRefused(code, position, 0); });
}

void GardenMgr::sendDealShowAreaReq(std::uint32_t operation, std::uint32_t id, int position) {
  const auto asked = deed(operation, id, position);
  send(
      sendingReq_, &Union::doShowAreaReq, asked,
      [this, asked](const auto& reply) { onShowArea(reply, asked); },
      [this, position](std::uint32_t code) { onRefused(code, position, 0); });
}

void GardenMgr::sendDealFrdFlowerReq(std::uint32_t operation, int position) {
  const cspkg::CSDoFrdFlowerReq asked{.uin = info_.friendUin,
                                      .type = static_cast<std::uint8_t>(operation),
                                      .position = static_cast<std::uint16_t>(position)};
  send(
      sendingReq_, &Union::doFrdFlowerReq, asked,
      [this, asked](const auto& reply) { onHelped(reply, asked); },
      [this, asked](std::uint32_t code) { onRefused(code, asked.position, asked.uin); });
}

void GardenMgr::onUseLoveWater(std::uint32_t uin, std::uint32_t count) {
  send(
      givesWater_, &Union::useMagicWaterReq, {.uin = uin, .num = count},
      [uin, count](const cspkg::CSFrdGardenPkg& reply) {
        const auto* result = wire::chosen(reply, &Union::useMagicWaterRsp);
        if (!result || *result != 0) return GameUtil::showUIOK("道具不够");
        InterfaceMgr::g_user->removeFromBag(kLoveWaterItem, count);
        closeFriends->addExp(uin, count * GardenRules::kLoveWater);
      },
      [](std::uint32_t code) { GameUtil::showUIOK(gardenError(code)); });
}

void GardenMgr::removeFlower(int position) {
  const auto& flower = info_.show.show.at(position);
  isQuickDelFlower_ = GardenRules::isWithered(flower, TimeUtil::getServerSeconds());
  sendDealShowAreaReq(cspkg::CS_FLOWER_GARDEN_DELETE, flower.id, position);
}

void GardenMgr::askFriend() {
  ask(
      scope_, &cspkg::CSPkgBody::garden, &Union::frdInfoReq, info_.friendUin, &Union::frdInfoRsp,
      [this, uin = info_.friendUin](const cspkg::CSFrdGardenInfo* garden) {
        if (!garden || uin != info_.friendUin) return;
        info_.onGetFrdFlowerInfo(uin, *garden);
        refresh();
      },
      "GardenMgr:askFriend");
}

// --- the own garden ---

void GardenMgr::onPlantArea(const cspkg::CSFrdGardenPkg& reply, const cspkg::CSDoFlowerReq& asked) {
  const auto* pots = wire::chosen(reply, &Union::doPlantAreaRsp);
  const auto* harvest = wire::chosen(reply, &Union::getPlantAreaRsp);
  if (!pots && !harvest) return;
  GameUser& user = *InterfaceMgr::g_user;
  const bool isSeen = GardenInfo::isOwnShown() && currShowing_ == 0;
  if (harvest) {
    info_.basket = harvest->basket;
    const auto* seed = seedOf(harvest->id);
    if (isSeen) {
      showTip(asked.position, "pic_jiasushengzhang", {-20, 30},
              seed ? "+" + std::to_string(harvest->num) + " " + seed->name : "");
      if (asked.position < views_.size() && changeTab_) {
        views_[asked.position]->flyFlower(changeTab_->toStage({}));
      }
    }
  }
  info_.planting = harvest ? harvest->planting : *pots;
  user.setHP(harvest ? harvest->sp : pots->sp);
  switch (asked.type) {
    case cspkg::CS_FLOWER_GARDEN_WATER:
    case cspkg::CS_FLOWER_GARDEN_FERTILIZE:
      if (isSeen) showCare(asked.type, asked.position, asked.id, "pic_kou10tili");
      break;
    case cspkg::CS_FLOWER_GARDEN_PLANT:
      user.removeFromBag(asked.id, 1);
      fire(EventDef::UI_UPDATE_BAG);
      break;
    case cspkg::CS_FLOWER_GARDEN_UPDATE: {
      info_.show.show.resize(info_.planting.planting.size());
      const auto* row =
          ResManager::findResGardenExpend(static_cast<std::int32_t>(info_.planting.planting.size()));
      if (row) user.addMoney(-std::int64_t{row->money});
      break;
    }
    default:
      break;
  }
  if (asked.type == cspkg::CS_FLOWER_GARDEN_GET || asked.type == cspkg::CS_FLOWER_GARDEN_DELETE) {
    std::erase_if(info_.frdHelp.help, [&](const auto& help) { return help.position == asked.position; });
  }
  refresh();
}

void GardenMgr::onShowArea(const cspkg::CSFrdGardenPkg& reply, const cspkg::CSDoFlowerReq& asked) {
  const auto* flowers = wire::chosen(reply, &Union::doShowAreaRsp);
  if (!flowers) return;
  info_.show = *flowers;
  auto& basket = info_.basket.basket;
  if (asked.type == cspkg::CS_FLOWER_GARDEN_PLANT) {
    const auto held = std::ranges::find(basket, asked.id, &cspkg::CSFlowerBasket::id);
    if (held != basket.end() && --held->num == 0) basket.erase(held);
  }
  info_.updateComfort();
  refresh();
  if (asked.type != cspkg::CS_FLOWER_GARDEN_DELETE || !isQuickDelFlower_) return;
  const std::int64_t now = TimeUtil::getServerSeconds();
  const auto next = std::ranges::find_if(
      info_.show.show, [now](const auto& flower) { return GardenRules::isWithered(flower, now); });
  if (next == info_.show.show.end()) return GameUtil::showUIOK("成功铲除枯萎植物");
  sendDealShowAreaReq(cspkg::CS_FLOWER_GARDEN_DELETE, next->id,
                      static_cast<int>(next - info_.show.show.begin()));
}

// --- helping ---

void GardenMgr::onHelped(const cspkg::CSFrdGardenPkg& reply, const cspkg::CSDoFrdFlowerReq& asked) {
  const auto* pots = wire::chosen(reply, &Union::doFrdFlowerRsp);
  if (!pots) return;
  if (info_.helpCount > 0) --info_.helpCount;
  if (asked.uin == info_.friendUin) info_.frdPlanting = *pots;
  const auto closer = [uin = asked.uin] {
    closeFriends->addExp(uin, 1);
    fire(EventDef::UPDATE_CLOSE_FRIEND_NUM);
  };
  const bool isSeen = !InterfaceMgr::g_partyRooms->isInParty() && g_visits->clubUinKX() == asked.uin &&
                      currShowing_ == 0 && asked.position < pots->planting.size();
  if (isSeen) {
    showCare(asked.type, asked.position, pots->planting[asked.position].id, "pic_jianyibangzu");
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

void GardenMgr::onRefused(std::uint32_t code, int position, std::uint32_t friendUin) {
  // What the server knows better shows at once.
  const std::int64_t now = TimeUtil::getServerSeconds();
  auto& pots = (friendUin ? info_.frdPlanting : info_.planting).planting;
  const bool isKnown =
      (!friendUin || friendUin == info_.friendUin) && position < static_cast<int>(pots.size());
  if (isKnown) {
    auto& plant = pots[position];
    const auto seconds = static_cast<std::uint32_t>(now);
    if (code == cspkg::CS_GARDEN_ERROR_NOT_FERTILIZE_CD) plant.lastFertilizeTime = seconds;
    if (code == cspkg::CS_GARDEN_ERROR_NOT_WATER_CD) plant.lastWaterTime = seconds;
    if (code == cspkg::CS_GARDEN_ERROR_AFTER_HARVEST) plant.endTime = std::min(plant.endTime, seconds - 1);
    if (code == cspkg::CS_GARDEN_ERROR_DELETED && friendUin) plant = {};
  }
  refresh();
  if (code == cspkg::CS_GARDEN_ERROR_AFTER_HARVEST && !friendUin) return;
  GameUtil::showUIOK(gardenError(code));
  switch (code) {
    case cspkg::CS_GARDEN_ERROR_NOT_FERTILIZE_CD:
    case cspkg::CS_GARDEN_ERROR_NOT_WATER_CD:
    case cspkg::CS_GARDEN_ERROR_NOT_TIME_GET:
    case cspkg::CS_GARDEN_ERROR_AFTER_HARVEST:
      return;
    default:  // the game was wrong
      InterfaceMgr::g_client->askOwned(scope_);
      if (friendUin) askFriend();
  }
}

// --- what rises from the pots ---

void GardenMgr::showTip(int position, const char* symbol, rt::Point from, const std::string& text) const {
  const Ref<rt::Clip> tip = UIManager::createClipRes(symbol);
  if (!tip || position >= static_cast<int>(views_.size())) return;
  if (auto* label = tip->child<rt::TextField>("label_1"); label && !text.empty()) label->setText(text);
  InterfaceMgr::g_ui->addFlyObjectExisted(InterfaceMgr::g_ui->scope, tip, views_[position]->place() + from,
                                          UIManager::FLYTYPE_TIP);
}

void GardenMgr::showCare(std::uint32_t operation, int position, std::uint32_t id, const char* cost) const {
  showTip(position, cost, {-40, -130});
  const auto* seed = seedOf(id);
  const bool waters = operation == cspkg::CS_FLOWER_GARDEN_WATER;
  showTip(position, waters ? "pic_jiasushengzhang" : "pic_jiachanliang", {-60, -100},
          waters && seed ? "加速植物成长" + std::to_string(seed->waterAcce) + "分钟" : "");
}

}  // namespace velora
