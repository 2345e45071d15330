/*
 * Carries one furnishing visit from entry to exit and brings map, storage and money in line with
 * the server. enter() takes a snapshot; save() checks the layout, and send() starts with the deal
 * if there is one, otherwise with the layout. Answers arrive in onDeal() and onEditScene(), and
 * what goes wrong passes through fail(), which leaves the edit open, restores the snapshot by
 * discard() or fetches the club by reload(). dealt_ steers that choice: once a deal is accepted,
 * the snapshot no longer matches the server.
 */
#include "features/building/Building.h"

#include <set>

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/UnsavedFurniture.h"
#include "app/club.schema.h"
#include "club/Diagram.h"
#include "club/GameFloor.h"
#include "core/EventCenter.h"
#include "features/building/BuildSaveMsg.h"
#include "features/building/BuildingEditor.h"
#include "features/building/BuildingHud.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/IClubExpand.h"
#include "features/building/codes.schema.h"
#include "features/friends/IVisits.h"
#include "features/guests/IBusinessFurniture.h"
#include "features/hud/IHuds.h"
#include "features/party/IPartyManager.h"
#include "features/rooms/IPrivateRooms.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "features/tasks/INewbieTask.h"
#include "shell/Act.h"
#include "shell/Drops.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/ItemDeals.h"
#include "shell/MsgBox.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "ui/trelis/App.h"
#include "ui/trelis/HudManager.h"

namespace velora {

namespace {

constexpr const char* kFailed = "装修失败";
constexpr const char* kChanged = "当前已对装修进行了更改\n是否保存？";

constexpr const char* kClosed = "从门口到吧台的路被堵住了，\n客人会进不来。仍要保存吗？";

const JoinsGame<Building> joins(g_building);
// While the guide runs, a click is reported to it and does not open the editor from here.
const HudButton decorate("button_zhuangxiu", [] {
  if (InterfaceMgr::g_task->guiding()) {
    g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_BUILD);
  } else {
    rt::the<Building>().enter();
  }
});
// Both functions are empty, so either answer just closes the box.
const GameScreen question("BuildSave", [] {
  InterfaceMgr::g_nuiDialog->showNUI<BuildSaveMsg>()->setFunc({}, {}, kChanged);
});

FurnitureDeals& deals() {
  return rt::the<FurnitureDeals>();
}

/// Covers the screen while the server is asked.
void wait(bool waits) {
  // Nothing to do when the box is already as wanted. reload() relies on this: it asks for the
  // cover again while the one from send() may still be up.
  if (waits == static_cast<bool>(InterfaceMgr::g_ui->getUI(UIDefines::UIID_PENDING))) return;
  if (!waits) return InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PENDING);
  if (const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_PENDING)) box->setTips("装修中...");
}

/// Why the server refuses a layout; "" for what only happens to other games.
std::string refusal(std::uint32_t result) {
  switch (result) {
    case cspkg::CS_DECORATION_RESULT_NOT_EXIST:
      return "家具不存在，装修失败";
    case cspkg::CS_DECORATION_RESULT_NOT_FIND:
      return "没有找到指定家具，装修失败";
    case cspkg::CS_DECORATION_RESULT_NO_SPACE:
      return "空间不够，装修失败";
    case cspkg::CS_DECORATION_RESULT_EXCEED_MAX_DECORATION_COUNT:
      return "场景家具数量超过最大限制，装修失败";
    case cspkg::CS_DECORATION_RESULT_LOW_CLUB_LEVEL:
      return "夜店等级不够，装修失败";
    case cspkg::CS_DECORATION_RESULT_IN_REPAIR:
      return "维修中的商业家具无法装修，装修失败";
    case cspkg::CS_DECORATION_RESULT_LOW_MIN_DECORATION_COUNT:
      return "您的派对房间缺少吧台和舞池等必需家具";
    default:
      return kFailed;
  }
}

/// Whether the same things stand in the same places.
bool isSame(const cspkg::CSClubDecorationList& one, const cspkg::CSClubDecorationList& other) {
  using Place = std::tuple<std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t>;
  // A multiset ignores the order of the list but still counts duplicates: two equal entries differ
  // from one. End times are left out, so a piece that merely got another end time does not count
  // as changed.
  const auto places = [](const cspkg::CSClubDecorationList& list) {
    std::multiset<Place> all;
    for (const auto& item : list.items) all.emplace(item.id, item.xpos, item.ypos, item.direction);
    return all;
  };
  return places(one) == places(other);
}

}  // namespace

Building::Building() {
  rt::the<BuildingEditor>();  // brings the controller's states
}

// --- coming and going ---

void Building::enter() {
  if (!GameMap::isOwnClub() || InterfaceMgr::g_controller->state() != IController::NORMAL) return;
  if (g_partyManager->isEnteringParty()) return MsgBox::ShowMsgBox("正在去派对的路上，请稍等");
  // The snapshot comes before anything on the map is touched, because discard() rebuilds the club
  // from it.
  saved_ = ClubContent::capture(map());
  keepState(user().buildItems);
  // Lends other code a view of this visit. What arrives meanwhile is noted in received_, so that
  // discard() can add it to the old storage. exitUI() takes these functions back.
  rt::the<UnsavedFurniture>() = {
      .comfort = [this] { return comfortAdded(); },
      .received =
          [this](std::uint32_t id, int count, std::uint32_t endUseTime) {
            received_.push_back(
                {.id = id, .number = static_cast<std::uint32_t>(count), .endUseTime = endUseTime});
          },
      .isChanged = [this] { return isChanged(); }};
  fire(EventDef::GENERATOR_GUEST_STOP);
  rt::the<Drops>().takeAlong();
  map().removeAllActor();
  for (const auto id : {UIDefines::UIID_VIP, UIDefines::UIID_BUY_VIP, UIDefines::UIID_ACT_ENTER}) {
    InterfaceMgr::g_ui->hideUI(id);
  }
  g_visits->closeFriendBar();
  BuildingEditor::controller().setState(IController::SELECT);
  trelis::App::hud().setCurHud<BuildingHud>();
  prepare();
  constexpr double kAboveLists = 210;
  const double before = map().y();
  map().moveView(0, std::min(0.0, kAboveLists - g_clubExpand->lowerEdge()));
  // Measures how far the club really moved instead of trusting the request. With a lower edge at
  // 260, the request is min(0, 210 - 260) = -50; if y falls by just 30, lifted_ is 30, and
  // exitUI() moves it back by 30. An edge at 180 asks for no move.
  lifted_ = before - map().y();
}

void Building::keepState(std::vector<cspkg::CSStorageDecorationItem> storage) {
  savedStorage_ = std::move(storage);
  received_.clear();
  // Read from the map, so the map must already show the saved layout when this is called.
  savedComfort_ = map().getAllFrnComfort();
}

// Undone piece by piece in exitUI(). It runs again after a save with `stay`, because show() has
// rebuilt the furniture by then.
void Building::prepare() {
  map().getDialogMap();
  map().diagram().showGrid(true);
  map().gameFloor().removeUnlockSRoomBtn();
  map().unbatchFrn();
  for (const auto& piece : map().getFurnitureList()) {
    piece->getWrapper().setVisible(g_businessFurniture->isBroken(piece->getUID()));
  }
}

bool Building::buy(std::uint32_t decoration, RoomTile tile) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(decoration);
  // The purchase must be noted before the piece appears. An unknown id or a refused purchase
  // leaves the map alone.
  if (!row || !deals().buyFrn(decoration)) return false;
  rt::the<BuildingEditor>().add(*row, SelectedBuildingProperty::TYPE_BUY_FURNITURE, 0, tile);
  return true;
}

int Building::comfortAdded() const {
  return map().getAllFrnComfort() - savedComfort_;
}

bool Building::isChanged() const {
  return deals().hasDeals() || !isSame(ClubContent::capture(map()).layout, saved_.layout);
}

void Building::leave() {
  if (!isChanged()) return discard();
  InterfaceMgr::g_nuiDialog->showNUI<BuildSaveMsg>()->setFunc([this] { save(false); }, [this] { discard(); },
                                                              kChanged);
}

void Building::discard() {
  // Purchases and sales noted since the last accepted deal are undone first, whichever way it goes
  // on.
  deals().undoDeals();
  if (dealt_) return reload("");  // what was saved last is no longer what the server has
  // The old storage replaces the present one, then what came during the visit is added again; the
  // other way round it would be lost.
  user().resetStorage(savedStorage_);
  for (const auto& each : received_) {
    user().addToStorage(each.id, static_cast<int>(each.number), each.endUseTime);
  }
  show(saved_.layout);
  exitUI();
}

void Building::show(const cspkg::CSClubDecorationList& club) {
  // The edit must end before the map is cleared, since it holds on to a piece of that map.
  rt::the<BuildingEditor>().end();
  map().clearObjectList();
  ClubContent{club}.restore(map());
}

void Building::exitUI() {
  rt::the<BuildingEditor>().end();
  dealt_ = false;
  rt::the<UnsavedFurniture>() = {};
  deals().clearDeals();
  map().diagram().removeMap();
  BuildingEditor::controller().setState(IController::NORMAL);
  g_huds->showMain();
  map().unHideAllFrn();
  map().batchFrn();
  map().gameFloor().addUnlockSRoomBtn();
  g_clubExpand->setExpandBtn();
  // The exchange leaves 0 behind, so the lift is given back once.
  map().moveView(0, std::exchange(lifted_, 0));
  fire(EventDef::GENERATOR_GUEST_START, user().clubExpandLevel);
  fire(EventDef::GENERATOR_WORKER);
  InterfaceMgr::g_client->sendTimerReq();  // what has been sold meanwhile
}

// --- saving: the deal ---

void Building::save(bool stay) {
  if (!InterfaceMgr::g_controller->isBuilding()) return;
  // Comes before the checks, so that they judge the layout without the pieces that have run out.
  dropOver();
  if (!map().checkFurnitureLimit()) return;
  // minBar() is asked right after the path has been worked out; without a result the player
  // decides whether to send anyway.
  map().genMinBarPath();
  if (map().minBar()) return send(stay);
  GameUtil::showUIYesNo(scope_, kClosed, [this, stay] { send(stay); });
}

/// The world has taken back what ended meanwhile, and would refuse a layout with it.
void Building::dropOver() {
  deals().dropOver();
  map().checkFurnitureTimeout();
}

void Building::send(bool stay) {
  // Asked again because the visit may have ended while the yes/no question was open.
  if (!InterfaceMgr::g_controller->isBuilding()) return;
  stay_ = stay;
  wanted_ = ClubContent::capture(map());
  wait(true);
  deals().hasDeals() ? sendBuyFrn() : sendEditScene();
}

void Building::sendBuyFrn() {
  cspkg::CSDealReq deal{.clubDecoration = wanted_.layout};
  // Clears the times in the deal's copy; wanted_ keeps its own.
  for (auto& item : deal.clubDecoration.items) item.endUseTime = 0;
  const auto buy = [&deal](const std::vector<std::uint32_t>& list, std::uint32_t method) {
    // One entry of number 1 per listed id: three pieces of a kind make three entries.
    for (const std::uint32_t id : list)
      deal.buyGoodsInfo.push_back({.ID = id, .buyMethod = method, .number = 1});
  };
  buy(deals().buyListMoney, cspkg::CS_SHOP_BUY_METHOD_PAPER_MONEY);
  buy(deals().buyListGold, cspkg::CS_SHOP_BUY_METHOD_GOLD);
  // Both currencies go into the same two lists, where equal positions belong together: id n goes
  // with end time n.
  for (const auto* sales : {&deals().sellListMoney, &deals().sellListGold}) {
    for (const auto& sale : *sales) {
      deal.sellGoodsId.push_back(sale.id);
      deal.sellGoodsEndUseTime.push_back(sale.endUseTime);
    }
  }
  ask(scope_, &cspkg::CSPkgBody::shop, &cspkg::CSShopCmd::dealReq, std::move(deal),
      [this](const cspkg::CSShopPkg* shop, End end) { onDeal(shop, end); });
}

void Building::onDeal(const cspkg::CSShopPkg* shop, End end) {
  const auto* deal = shop ? wire::chosen(*shop, &cspkg::CSShopCmd::dealRsp) : nullptr;
  if (deal) {
    takeDeal(*deal);
    return sendEditScene();
  }
  // A shortage is no failure of the visit: the deals stay noted and the pieces stay on the map, so
  // the next save sends them again. Anything else goes to fail().
  const Obstacle missing = shop ? missingFor(wire::saidBy(*shop)) : Obstacle::none();
  if (!missing) return fail(end, kFailed);
  wait(false);  // the player can do with less
  missing.tell();
  InterfaceMgr::g_client->askOwned(scope_);
}

void Building::takeDeal(const cspkg::CSDealRsp& deal) {
  for (const auto& bought : deal.buySuccessGoodsId) {
    if (bought.endUseTime == 0) continue;
    const auto& all = map().getFurnitureList();
    // Looks for a piece that has no end time yet, so that equal purchases each get their own. With
    // two of id 7 and times 100 and 200, the first piece takes 100 and no longer matches, and the
    // second takes 200.
    const auto piece = std::ranges::find_if(
        all, [&](const auto& each) { return each->row().ID == bought.ID && each->getEndUseTime() == 0; });
    if (piece != all.end()) (*piece)->setEndUseTime(bought.endUseTime);
  }
  // From here until the layout is accepted, restoring saved_ would contradict the server.
  dealt_ = true;
  deals().clearDeals();
  user().setMoney(deal.totalMoneyInPaperLeft);
  user().setGold(deal.totalMoneyInGoldLeft);
  fire(EventDef::UI_UPDATE_BAG);
}

// --- saving: the layout ---

void Building::sendEditScene() {
  // Captured anew, because takeDeal() may have given pieces their end times since send().
  wanted_ = ClubContent::capture(map());
  ask(scope_, &cspkg::CSPkgBody::decoration, &cspkg::CSDecorationUnion::decorationReq,
      {.type = cspkg::CS_DECORATION_TYPE_CLUB, .decoration = wanted_.layout},
      &cspkg::CSDecorationUnion::decorationRsp,
      [this](const cspkg::CSDecorationRsp* laid, End end) { onEditScene(laid, end); });
  g_privateRooms->sendEditSRoom();
}

void Building::onEditScene(const cspkg::CSDecorationRsp* laid, End end) {
  if (!laid || laid->result != cspkg::CS_DECORATION_RESULT_OK)
    return fail(end, laid ? refusal(laid->result) : kFailed);
  wait(false);
  dealt_ = false;
  // The server's layout goes onto the map first; keepState() below reads its comfort from there.
  // Together with saved_ this becomes the snapshot for further furnishing.
  show(laid->clubDecoration);
  saved_ = ClubContent{laid->clubDecoration};
  user().resetStorage(laid->decorations.items);
  keepState(laid->decorations.items);
  user().clubAssets = static_cast<int>(laid->assets);
  user().setComfort(static_cast<int>(laid->comfort));
  fireTaskEvent(TaskFinishEvent::ASSETS, 0, static_cast<int>(laid->assets));
  fireTaskEvent(TaskFinishEvent::BUILDING);
  g_businessFurniture->onGetBusinessFrnInfo(laid->commercialFurniture);
  fire(EventDef::UI_UPDATE_STORAGE);
  if (stay_) {
    prepare();
    fire(EventDef::UI_UPDATE_BUILD_MONEY);
  } else {
    exitUI();
    fire(EventDef::UI_EDIT_SCENE_OK);
  }
}

// --- when it does not come through ---

void Building::fail(End end, const std::string& text) {
  // An outcome that may have been carried out calls for the server's state, and so does a refused
  // layout after an accepted deal. With NotSent after a deal, the player keeps the map and can
  // save again. A deal refused outright, with dealt_ false, goes to discard().
  if (mayBeDone(end) || (dealt_ && end != End::NotSent)) return reload(text);
  wait(false);
  if (end != End::NotSent) {
    discard();
    fire(EventDef::UI_EDIT_SCENE_FAILD);
  }
  GameUtil::showUIOK(end == End::NotSent ? kNoServer : text);
}

void Building::reload(const std::string& text) {
  wait(true);
  // Marks the snapshot as outdated, so that a discard() before the answer also leads back here.
  dealt_ = true;
  deals().clearDeals();
  InterfaceMgr::g_client->askOwned(scope_,
                                   [this, text](const cspkg::CSClubRsp* club) { onReload(club, text); });
}

void Building::onReload(const cspkg::CSClubRsp* club, const std::string& text) {
  wait(false);
  // Without an answer the visit stays open, and the message leads to another attempt.
  if (!club) return GameUtil::showUIOK(scope_, "没能取得您的夜店数据。", [this, text] { reload(text); });
  // If the server has what was sent last, a lost answer still ends as a success and `text` is not
  // shown.
  const bool saved = isSame(club->clubDecoration, wanted_.layout);
  user().resetStorage(club->storageDecoration.items);
  show(club->clubDecoration);
  exitUI();
  g_businessFurniture->onGetBusinessFrnInfo(club->commercialFurniture);
  user().setCalComfort();
  fire(saved ? EventDef::UI_EDIT_SCENE_OK : EventDef::UI_EDIT_SCENE_FAILD);
  if (!saved && !text.empty()) GameUtil::showUIOK(text);
}

}  // namespace velora
