/*
 * Answers from the party server drive a small state machine that swaps the map between the
 * player's club and a party room. enterParty() and createParty() wrap their request as an errand
 * in a Journey; travel() sets out at once from Outside, and otherwise asks to leave the present
 * room first. The errand goes out through PartyTcp, and onRoom() turns its answer into a stay.
 * isInParty_ runs longer than the Inside state: it holds from the first room until restoreClub(),
 * also while one room is exchanged for another. Listeners and the journey and heartbeat timers
 * hang on scope_, whereas way_ holds what ends with the window.
 */
#include "features/party/PartySession.h"

#include "features/party/OnTheWayUI.h"
#include "features/party/PartyTreats.h"
#include "features/party/codes.schema.h"

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/PartyRules.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "base/Text.h"
#include "club/Controller.h"
#include "features/building/IClubExpand.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisits.h"
#include "features/hall/IPartyHall.h"
#include "features/hud/IHuds.h"
#include "features/party/PartyRing.h"
#include "features/party/PartyRooms.h"
#include "features/party/PartyTexts.h"
#include "features/party/events.schema.h"
#include "runtime/text/Markup.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<PartySession> joins(InterfaceMgr::g_partyState, g_partyManager);

/// The bars around a room. Some belong to other features, and are left out as long as nobody shows them.
constexpr std::string_view kBars[] = {UIDefines::UIID_PARTYTOP1, UIDefines::UIID_CHAT,
                                      UIDefines::UIID_PARTY_TOOL, UIDefines::UIID_PARTY_INFO,
                                      UIDefines::UIID_PARTY_HOT};
/// What belongs to the club, or has led here.
constexpr std::string_view kBefore[] = {
    UIDefines::UIID_FRIEND_SPY_BTN, UIDefines::UIID_ACT_ENTER,        UIDefines::UIID_PARTY,
    UIDefines::UIID_PARTY_JOIN,     UIDefines::UIID_QUICK_PARTY,      UIDefines::UIID_BAG,
    UIDefines::UIID_PARTY_CREATE,   UIDefines::UIID_PARTY_CHARM_VIEW, UIDefines::UIID_WINE_MIXED,
    UIDefines::UIID_DICE,           UIDefines::UIID_DICE_INFO,        UIDefines::UIID_MASQUERADE};
/// What belongs to the room besides its bars.
constexpr std::string_view kInside[] = {UIDefines::UIID_LUCKY_LIGHT,
                                        UIDefines::UIID_VTABLE_BET,
                                        UIDefines::UIID_POEM,
                                        UIDefines::UIID_DICE,
                                        UIDefines::UIID_DICE_INFO,
                                        UIDefines::UIID_VIP,
                                        UIDefines::UIID_BUY_VIP,
                                        UIDefines::UIID_MASKDRESS,
                                        UIDefines::UIID_HALLOWEEN_GAME,
                                        UIDefines::UIID_HALLOWEEN_GAME_TIME,
                                        UIDefines::UIID_PARTY_INVITE_FRIEND,
                                        UIDefines::UIID_PARTY_JOIN};

// The length is deduced from the array, so tables of different sizes can be passed without a
// count.
template <std::size_t count>
void hideAll(const std::string_view (&screens)[count]) {
  for (const auto id : screens) InterfaceMgr::g_ui->hideUI(id);
}

// A cast to a reference throws std::bad_cast if another kind of controller is installed, where a
// pointer cast would give null.
Controller& controller() {
  return dynamic_cast<Controller&>(*InterfaceMgr::g_controller.operator->());
}

constexpr const char* kSilent = "派对服务器没有回应，请稍后再试";

/// Cut to ten letters where it is long, as the servers have room for it.
std::string fitting(const std::string& name) {
  // The test counts bytes, the cut counts letters: a name of 28 ASCII letters passes whole, one of
  // 29 is cut to ten.
  constexpr std::size_t kBytes = 28, kLetters = 10;
  return name.size() <= kBytes ? name : std::string(cutToUtf16(name, kLetters));
}

// 0 means that no outfit was chosen for parties; then the figure comes as it is dressed otherwise.
std::uint32_t outfit() {
  const std::uint32_t chosen = g_party->partyOutfit();
  return chosen != 0 ? chosen : InterfaceMgr::dressup->avatarId();
}

// Closed shares the text after the switch. As there is no default, compilers can warn when a new
// LinkEnd isn't handled here.
const char* textOf(LinkEnd how) {
  switch (how) {
    case LinkEnd::NotReached:
      return "连接派对失败";
    case LinkEnd::Full:
      return "派对服务器人数已满，请稍后再试";
    case LinkEnd::Elsewhere:
      return "您的账号已在其他地方登录";
    case LinkEnd::Closed:
      break;
  }
  return "与派对的连接断开了，请稍后再来";
}

}  // namespace

void PartyInput::onTap(rt::Point stage) {
  rt::the<PartyRing>().onClick(stage);
}

// These listeners outlast a single journey, so answers to a request that was given up still
// arrive. Each handler that could move the player therefore checks state_ or creating_ itself.
PartySession::PartySession() {
  const auto answered = [this](auto member, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::room, member, std::move(call));
  };
  answered(&CSRoomUnion::enterRoomRsp, [this](const auto& answer) { onRoom(answer.roomData); });
  answered(&CSRoomUnion::createRoomRsp, [this](const auto& answer) {
    // Once the journey is over this balance is passed over; goHome() has then asked for fresh
    // figures with sendTimerReq().
    if (state_ == Connecting) user().setMoney(answer.totalMoney);
    onRoom(answer.roomData);
  });
  answered(&CSRoomUnion::preCreateRoomRsp, [this](const auto& answer) {
    if (!creating_) return;  // the player has given it up
    // Closes the window before the creation screen opens. While window_ is set, travel() turns
    // every journey away, createParty()'s too.
    endWay();
    if (answer.result != 1) {
      // The answer has no error package of its own, so one is made up from the command's numbers
      // to find the fitting text.
      return PartyTexts::why({.mainCmd = rtppkg::CS_TCP_CMD_ROOM, .subCmd = rtppkg::CS_ROOM_PRECREATE_RSP})
          .tell();
    }
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PARTY);
    // Loading hangs on the scope of the UI, since way_ has just been ended.
    InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_PARTY_CREATE,
                                      [] { InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_CREATE); });
  });
  answered(&CSRoomUnion::destroyRoomRsp, [this](const auto& result) { onRoomDestroy(result); });
  PartyTcp::on(scope_, &CSTcpPkgBody::broadcastEvent, &rtppkg::CSBroadcastEventUnion::leaveEvent,
               [this](const auto& event) {
                 // The event is broadcast for whoever leaves, so the player's own id is picked
                 // out; userid is compared with the low half of the 64-bit uin.
                 if (event.uin.low() == user().userid) onLeft(static_cast<int>(event.type));
               });
  PartyTcp::on(scope_, &CSTcpPkgBody::error, [this](const auto& error) { onError(error); });
  PartyTcp::instance().ended.listen(scope_, [this](LinkEnd how) { onEnded(how); });
}

// --- setting out ---

Obstacle PartySession::maySetOut() const {
  // isInParty_ stays true between two rooms, so onRoom() can repeat this test on arrival without
  // the controller having to be in NORMAL.
  const bool canLeave = isInParty_ || (InterfaceMgr::g_controller->state() == IController::NORMAL &&
                                       g_visits->canEnterPartyFromBuddy());
  return canLeave ? Obstacle::none() : Obstacle{.text = "现在不能去派对，请先做完手上的事"};
}

void PartySession::showWay() {
  const auto window = make<OnTheWayUI>();
  window->button_cancel->setClickHandler([this] { giveUp(); });
  window->show();
  window_ = window;
}

// Ending way_ also stops the timer behind creating_, which marks that request as over. window_ is
// emptied before close(), so whatever closing sets off already finds isEnteringParty() false. A
// second call does no harm.
void PartySession::endWay() {
  way_.end();
  if (const auto window = std::exchange(window_, nullptr)) window->close();
}

// What follows depends on where the player is. Inside, they just stay; in Leaving, the way home
// goes on. From Changing the goal turns to home, without a second request to leave. Outside and
// Connecting drop the connection through goHome().
void PartySession::giveUp() {
  endWay();
  rt::the<PartyVisit>().givenUp.send();
  if (state_ == Changing) return leave(Leaving);
  if (state_ == Outside || state_ == Connecting) goHome("");
}

// The caller hangs its requests on the returned scope, and finishes with endJoin(). Null means
// that nothing was begun: either a way is already open, or the obstacle has been told to the
// player.
Scope* PartySession::beginJoin() {
  if (isEnteringParty()) return nullptr;
  if (const Obstacle obstacle = maySetOut()) return obstacle.tell(), nullptr;
  showWay();
  return &way_;
}

void PartySession::endJoin(const std::string& why) {
  endWay();
  if (!why.empty()) GameUtil::showUIOK(why);
}

void PartySession::enterParty(const PartyTarget& target) {
  if (state_ == Inside && target.room == room_.id) return GameUtil::showUIOK("您已经在派对里了哦");
  // The errand runs later, when there is a connection, so it holds its own copy of the target.
  // Name, portrait and outfit are read at that moment.
  travel({target.server, [target] {
            const auto me = g_friendList->getMyInfo();
            PartyTcp::send(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq,
                           {.roomId = target.room,
                            .playerName = fitting(me ? me->name() : std::to_string(user().userid)),
                            .playerHeadUrl = me ? me->urlPortrait : "",
                            .password = target.password,
                            .awatarId = outfit(),
                            .enterType = static_cast<std::uint32_t>(target.enterType)});
          }});
}

void PartySession::createParty(const PartyWish& wish) {
  // The empty address makes travel() fill in the current party server; the true at the end lets
  // setOut() keep an existing connection.
  travel({{},
          [wish] {
            const auto me = g_friendList->getMyInfo();
            const std::string& nick = user().personInfo.partyNickName;
            const std::uint32_t hall = rt::the<PartyRooms>().createPartyType;
            const bool isClub = hall == GDef::PARTY_MAIN_ROOM;
            // The party nickname comes first, then the name from the friend list, and the user id
            // if neither is there.
            const std::string name = fitting(!nick.empty() ? nick
                                             : me          ? me->name()
                                                           : std::to_string(user().userid));
            PartyTcp::send(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
                           {.roomInfo = {.name = wish.name,
                                         .roomType = rtppkg::ROOM_TYPE_PRIVATE,
                                         .desc = "test",
                                         .masterName = name,
                                         .masterHeadUrl = me ? me->urlPortrait : "",
                                         .password = wish.password,
                                         .requireClubLv = static_cast<std::uint32_t>(wish.clubLevel),
                                         .requireCharmLv = static_cast<std::uint32_t>(wish.charmLevel),
                                         .maxMemberCount = static_cast<std::uint32_t>(wish.members),
                                         .city = wish.city,
                                         .themePartyID = wish.theme},
                            .awatarId = g_party->partyOutfit(),
                            .style = isClub ? 0u : 2u,
                            .subStyle = hall});
          },
          true});
}

void PartySession::tryCreateParty() {
  // The state is tested first, because beginJoin() already opens the window.
  if ((state_ != Outside && state_ != Inside) || !beginJoin()) return;
  // creating_ is both the time limit and the mark that an answer is awaited. state_ stays as it
  // is, so a refusal leaves a player who is Inside in their room.
  creating_ = rt::Runtime::current().timers().after(way_, kPatience, [this] {
    giveUp();
    GameUtil::showUIOK(kSilent);
  });
  PartyTcp::instance().startConnect(Servers::current().party, [] {
    PartyTcp::send(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomReq, {});
  });
}

void PartySession::travel(Journey journey) {
  if (isEnteringParty()) return;
  if (const Obstacle obstacle = maySetOut()) return obstacle.tell();
  showWay();
  journey_ = std::move(journey);
  if (journey_.server.host.empty()) journey_.server = Servers::current().party;
  // From Outside there is no room to leave. Otherwise onLeft() calls setOut() later, with the
  // journey_ stored here. Somebody already Leaving is merely redirected, as leave() changes the
  // goal of a request under way.
  state_ == Outside ? setOut() : leave(Changing);
}

void PartySession::setOut() {
  state_ = Connecting;
  patience_.end();
  // One limit covers both connecting and the answer; onRoom() ends it.
  patience_ = rt::Runtime::current().timers().after(scope_, kPatience, [this] { goHome(kSilent); });
  if (!journey_.isOwn) PartyTcp::instance().disconnect();
  PartyTcp::instance().startConnect(journey_.server, journey_.errand);
}

// --- what the server says ---

void PartySession::onEnded(LinkEnd how) {
  // While Leaving, any end of the connection serves as the farewell. In Changing just a plain
  // Closed does; a full server or a login elsewhere ends the journey too, with its text. Outside,
  // an end matters only to a pending creating_.
  if (state_ == Leaving) return goHome("");
  if (state_ == Changing && how == LinkEnd::Closed) return onLeft(rtppkg::LEAVE_TYPE_ACTIVE);
  if (state_ != Outside) return goHome(textOf(how));
  if (creating_) endJoin(textOf(how));
}

void PartySession::onError(const rtppkg::CSErrorPkg& error) {
  const bool isOfRoom = error.mainCmd == rtppkg::CS_TCP_CMD_ROOM;
  if (isOfRoom && creating_) endWay();
  const Obstacle why = PartyTexts::why(error);
  // goHome() shows the text itself, so tell() is kept for the other cases.
  if (isOfRoom && state_ == Connecting) {
    goHome(why.text);
  } else {
    why.tell();
  }
  if (isOfRoom) fire(EventDef::PARTY_ITEM_STATUS);
}

void PartySession::onRoom(const rtppkg::CSRoomData& data) {
  // An answer that comes after giving up or after the time limit finds another state, and is
  // dropped. The checks below come before anything on the map is touched, so a refusal can still
  // turn back.
  if (state_ != Connecting) return;
  const auto* size = ResManager::row<cspkg::CSResExpansion>(static_cast<int>(data.roomInfo.expansionId));
  if (!size) return goHome("派对的房间打不开，请尝试其他派对哦");
  if (const Obstacle obstacle = maySetOut()) return goHome(obstacle.text);  // it changed on the way
  patience_.end();
  endWay();
  fireTaskEvent(TaskFinishEvent::ENTER_PARTY);
  // Coming from another room, own_ is already filled and must stay so, because restoreClub() puts
  // back what it holds. It has to be taken before createMap() replaces the view.
  if (!own_) {
    own_ = g_visits->ownClub();
    g_visits->setAtHome();
    hideAll(kBefore);
    fire(EventDef::GENERATOR_GUEST_STOP);
    rt::the<Drops>().takeAlong();
  }
  state_ = Inside;
  // Set before showBars(), whose callbacks show nothing unless isInParty() holds.
  isInParty_ = true;
  controller().setStateObject(IController::PARTY, &input_);
  controller().setState(IController::PARTY);
  InterfaceMgr::g_client->sendTimerReq();  // what the guests at home have paid can be spent here
  room_ = data.roomInfo;
  if (room_.roomType == rtppkg::ROOM_TYPE_SYSTEM) {
    room_.masterName = "官方派对" + std::to_string(room_.id);
    room_.masterHeadUrl = "res/actor/nitevo.png";
  }
  // The client's clock on arrival, from which getPartyTimeLeft() counts. Clearing destroyAsked_
  // lets the end of this room be asked for at once, whatever was sent in the last one.
  entered_ = TimeUtil::clientTime();
  destroyAsked_ = 0;

  // backgrdId 0 means no background of its own, and the scene's is taken. The map must stand
  // before scene_.build() fills it.
  map().createMap(static_cast<int>(room_.backgrdId != 0 ? room_.backgrdId : data.sceneId),
                  static_cast<int>(size->XPos), static_cast<int>(size->YPos));
  g_clubExpand->hideExpandBtn();
  scene_.build(data);
  rt::the<PartyVisit>().entered.send(data);
  g_huds->showParty();
  showBars();
  map().setMapScale();
  constexpr double kBelowBar = 60;  // so far down the names and words of those at the door can be read
  map().moveView(0, kBelowBar);
  heart_ = rt::Runtime::current().timers().every(scope_, HEART_TIME,
                                                 [] { PartyTcp::send(&CSTcpPkgBody::heartBeat); });
  fire(EventDef::UI_UPDATE_PARTY_ACTOR_NUM);
  fire(EventDef::UI_ENTER_PARTY, room_.id);
  const Ref<Actor> self = scene_.self();
  if (room_.themePartyID == PartyRules::kMasquerade && self) {
    // The message is read as markup, so the name is escaped to appear literally.
    GameUtil::showUIOK("假面舞会所有玩家都将使用临时昵称，你的昵称为【" +
                       rt::escapeMarkup(self->getActorName()) + "】");
  }
}

// --- the room ---

bool PartySession::isPartyOwner() const {
  // Id 0 means no room: leaveRoom() empties room_, and nobody is owner from then on.
  return room_.id != 0 && room_.creatorUin.low() == user().userid;
}

Ref<Actor> PartySession::getRingActor() const {
  return scene_.find(rt::the<PartyRing>().target());
}

void PartySession::showBars() {
  for (const auto id : kBars) {
    InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, id, [id] {
      // Asked again when the module has loaded, since the player may have gone home meanwhile, or
      // the bar may have been shown.
      if (InterfaceMgr::g_partyState->isInParty() && !InterfaceMgr::g_ui->getUI(id))
        InterfaceMgr::g_ui->showUI(id);
    });
  }
}

void PartySession::sendKickBuddy(std::uint32_t uin, const std::string& name) {
  // The question hangs on question_, which leaveRoom() ends, so a late yes can't send a kick from
  // the next room.
  GameUtil::showUIYesNo(
      question_, "您要赶走<font color='#a16f11'>" + name + "</font>吗？\n玩家当天无法再次参加你的派对",
      [uin] { PartyTcp::send(&CSTcpPkgBody::room, &CSRoomUnion::kickRoomReq, {.uin = wire::UInt64(uin)}); });
}

void PartySession::setHotValue(std::uint32_t now, std::uint32_t total) {
  // Stored before the event is fired, as the event carries no values and listeners have to look
  // them up in room().
  room_.hotDegree = now;
  room_.totalHotDegree = total;
  fire(EventDef::UI_UPDATE_PARTY_HOT);
}

void PartySession::setGreat(std::uint32_t praise) {
  room_.praise = praise;
  fire(EventDef::UPDATE_PARTY_GREAT);
}

void PartySession::onDrinkActive(const rtppkg::CSPlayerDrinkActiveRsp& paid) {
  PartyTreats::onDrinkActive(paid);
}
void PartySession::onDrinkPassive(const rtppkg::CSPlayerDrinkPassiveRsp& treat) {
  PartyTreats::onDrinkPassive(treat);
}

std::optional<int> PartySession::getPartyTimeLeft() const {
  if (room_.roomType == rtppkg::ROOM_TYPE_SYSTEM) return std::nullopt;
  const std::int64_t here = (TimeUtil::clientTime() - entered_) / 1000;
  // createTime and currentTime both come from the server, so its clock needn't agree with the
  // client's. A room 600 s old on entering, after a stay of 90 s, has kLasts - 690 left. Past the
  // end the result is negative. Starting with an int64_t keeps 32-bit times from wrapping.
  return static_cast<int>(std::int64_t{PartyRules::kLasts} + room_.createTime - room_.currentTime - here);
}

void PartySession::sendDestroyParty() {
  constexpr std::int64_t kPause = 5000;
  const std::int64_t now = TimeUtil::clientTime();
  // 0 means not asked yet in this room. A repeat after exactly 5000 ms is still held back, one
  // after 5001 ms goes out.
  if (destroyAsked_ != 0 && now - destroyAsked_ <= kPause) return;
  destroyAsked_ = now;
  PartyTcp::send(&CSTcpPkgBody::room, &CSRoomUnion::destroyRoomReq);
}

void PartySession::onRoomDestroy(const rtppkg::CSRoomDestroyRsp& result) {
  // Guests get no result. The state isn't changed here; the way home starts with the leave event
  // or the end of the connection.
  if (!isPartyOwner()) return;
  InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_RESULT);
  fire(EventDef::UPDATE_PARTY_RESULT, result);
  const int heat = static_cast<int>(result.roomHotDegree);
  // The highest value is kept: with 500 stored, a room that reached 300 changes nothing.
  if (user().partyData.popularity < result.roomHotDegree) user().setPartyData(-1, -1, -1, -1, -1, heat);
  fireTaskEvent(TaskFinishEvent::CREATE_ROOM, 0, heat);
}

// --- leaving ---

void PartySession::exitParty() {
  // Settles a journey first: Connecting ends at home, Changing becomes Leaving. Only a player who
  // is still Inside then has to ask to leave.
  giveUp();
  if (state_ == Inside) leave(Leaving);
}

// The server is asked once per departure; a further call just changes where it leads, and the
// first timer runs on. Leaving at 0 s and choosing another room at 1 s, the player sets out at 3 s
// at the latest.
void PartySession::leave(State state) {
  const bool isAsked = state_ == Leaving || state_ == Changing;
  state_ = state;
  if (isAsked) return;
  PartyTcp::send(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq);
  patience_ = rt::Runtime::current().timers().after(scope_, kLeavePatience,
                                                    [this] { onLeft(rtppkg::LEAVE_TYPE_ACTIVE); });
}

void PartySession::onLeft(int how) {
  // The leave event, the timer and a closed connection can all report the same departure. The
  // first moves state_ on to Connecting or Outside, so the others end here.
  if (!isInParty_ || state_ == Connecting || state_ == Outside) return;
  const bool isOwner = isPartyOwner();
  // Being thrown out or a room's end leads home even from Changing, and the planned journey is
  // dropped.
  if (how == rtppkg::LEAVE_TYPE_BE_KICKED) return goHome("你被房主踢出了派对!");
  if (how == rtppkg::LEAVE_TYPE_ROOM_DESTROY)
    return goHome(isOwner ? "" : "欢乐的时光总是短暂\n欢迎下次再来我的派对");
  if (state_ != Changing) return goHome("");
  leaveRoom();
  setOut();
}

// Listeners to left and PARTY_EXIT still find room_ and the figures; both are emptied afterwards,
// and the last event reports the empty room. own_ and isInParty_ stay untouched, as another room
// may follow.
void PartySession::leaveRoom() {
  heart_.end();
  question_.end();
  hideAll(kBars);
  hideAll(kInside);
  rt::the<PartyVisit>().left.send();
  fire(EventDef::PARTY_EXIT);
  rt::the<Drops>().takeAlong();
  scene_.clear();
  map().removeAllActor();
  map().removeAllFurniture();
  map().clearObjectList();
  room_ = {};
  fire(EventDef::UI_UPDATE_PARTY_ACTOR_NUM);
}

void PartySession::goHome(const std::string& why) {
  // Both are read first, because the steps below overwrite state_ and empty room_.
  const bool wasInside = room_.id != 0, mayHavePaid = state_ == Connecting && journey_.isOwn;
  if (state_ != Leaving) endWay();  // a way that began at the door goes on from home
  // Set before disconnect(), so that an end reported by it finds the player Outside and doesn't
  // come back here.
  state_ = Outside;
  patience_.end();
  PartyTcp::instance().disconnect();
  if (wasInside) leaveRoom();
  if (own_) {
    restoreClub();
  } else if (mayHavePaid) {
    InterfaceMgr::g_client->sendTimerReq();  // the party may have been opened all the same
  }
  if (!why.empty()) GameUtil::showUIOK(why);
}

void PartySession::restoreClub() {
  // Needs a filled own_, which goHome() has checked. Emptying it makes the next onRoom() take the
  // club anew.
  const ClubContent own = *std::exchange(own_, std::nullopt);
  isInParty_ = false;
  controller().setState(IController::NORMAL);
  map().setSpWidth(0);
  // The map is created first, at the club's own size, and then filled by restore().
  map().createMap(user().bkID != 0 ? user().bkID : user().sceneID, user().roomSizeX, user().roomSizeY);
  own.restore(map());
  // The host may still have the result open from onRoomDestroy(); it is brought back above the
  // rest.
  InterfaceMgr::g_ui->bringUITop(UIDefines::UIID_PARTY_RESULT);
  g_huds->showMain();
  g_clubExpand->setExpandBtn();
  fire(EventDef::UI_UPDATE_ALL);
  InterfaceMgr::g_npcGenerator->createRandomActor();
  fire(EventDef::GENERATOR_GUEST_START, user().clubExpandLevel);
  map().setMapScale();
  InterfaceMgr::g_client->sendTimerReq();  // how business has gone meanwhile
}

}  // namespace velora
