/*
 * Shows a dice duel from its first throw to its result. News of both kinds of duel goes through an
 * overload of take(), which fills in names and stake and hands over to begin(); results pass
 * through end() in the same way. Whether party_ is set decides where the player's answers go.
 * state_ moves from STATE_RESET to STATE_WAIT_RESET once the marks are sent, and to STATE_RESULT
 * in end(). Timers and questions hang on duel_, rolling_ and leaving_, which reset() ends before a
 * new duel touches the window.
 */
#include "features/rooms/UIDice.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/dice/IDiceMgr.h"
#include "features/friends/IFriendList.h"
#include "features/profile/IScreenPrinter.h"
#include "features/rooms/RoomRules.h"
#include "features/rooms/StateRoomMgr.h"
#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HeadPictures.h"
#include "shell/TreatTip.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"
#include "tables/items.schema.h"
#include "tables/social.schema.h"

namespace velora {

namespace {

// The event has to follow showUI(), because the window listens from show() on. The fixed duel
// names room 1, which take() turns into index 0.
const OlderScreen<UIDice> window(UIDefines::UIID_DICE, [] {
  InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_DICE, [] {
    InterfaceMgr::g_ui->showUI(UIDefines::UIID_DICE);
    fire(EventDef::UI_UPDATE_SROOM_DICE,
         cspkg::CSRoomSystemBeginDiceRsp{
             .myDice = {1, 2, 3, 4, 6}, .opponentDice = {5, 5, 3, 2, 1}, .roomId = 1});
  });
});

constexpr int kRollTime = 500, kArrowTime = 2000, kSecond = 1000;  // ms
constexpr int kSeconds = 12;                                       // to choose
// A die is shown by stopping its clip at the frame of its value, so a covered one needs a frame
// beyond 1 to 6.
constexpr int kCovered = 7;                                        // look of a die

/// What a duel at a party is about.
struct Drink {
  // Compared with the wineType of a duel, and sent as such by bet().
  int type;
  const char *picture, *button;
};
// The numbers in the names do not run in step: type 2 has pic_jiu2 but btn_jiu1, so names must
// come from the row and not be built from the type. tips_ holds three entries and is indexed along
// with this table, so both must grow together.
constexpr Drink kDrinks[] = {
    {2, "pic_jiu2", "btn_jiu1"}, {3, "pic_jiu1", "btn_jiu2"}, {4, "pic_jiu3", "btn_jiu3"}};

// Indices count from 0 and the skin's names from 1: index 0 of "p1_touzi" gives "p1_touzi1".
std::string numbered(std::string_view name, int number) {
  return std::string(name) + std::to_string(number + 1);
}

}  // namespace

void UIDice::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (int i = 0; i < kDice; ++i) {
    otherDice_[i] = die(numbered("p1_touzi", i));
    myDice_[i] = die(numbered("p2_touzi", i));
    if (myDice_[i]) myDice_[i]->on(scope, rt::PointerEvent::Press, [this, i] { choose(i); });
    // Arrows and selection marks lie above the dice and would otherwise catch the presses meant
    // for choose().
    for (const char* mark : {"pic_jiantou", "pic_xuanzhong"})
      control(numbered(mark, i)).setTakesPointer(false);
  }
  closingButton("btn_quxiao", [this] { onExit(); });
  button("group_2/btn_queding", [this] { onResetOK(); });
  button("group_2/btn_fangqi", [this] { onResetCancle(); });
  button("group_1/btn_queding", [this] { close(); });
  button("btn_fenxiang", [this] {
    // The picture to share is cut from the stage, so the window's bounds are needed in stage
    // coordinates.
    const rt::Rect place = getRes()->boundsIn(*getRes()->stage());
    g_screenPrinter->shareUI(place.x, place.y, place.width, place.height,
                             "#Velora拍照分享#参加派对骰子斗酒，你敢不敢也和我来一盘？");
  });
  button("btn_zailaiyiju", [this] { onBetAgain(); });
  for (std::size_t i = 0; i < std::size(kDrinks); ++i) {
    button(kDrinks[i].button, [this, i] { bet(kDrinks[i].type); });
    showPrice(control(kDrinks[i].button), kDrinks[i].type);
    tips_[i].useHtml = true;
    // The words are made in the callback and not here, so they are not fixed at the moment the
    // window is built.
    tips_[i].addTip(Ref<rt::DisplayObject>(&control(kDrinks[i].button)),
                    [this, i] { tips_[i].msg = treatTip(kDrinks[i].type); });
  }
  // Comes after the dice are made, since it also stops and hides them, and before listening, so
  // that no news is wiped out by it.
  reset();
  // The news is a variant, and its held type picks the overload of take(). A hidden window drops
  // what it hears.
  const auto hear = [this](const auto& news) {
    if (!isHiding()) std::visit([this](const auto& each) { take(each); }, news);
  };
  listen(scope, EventDef::UI_UPDATE_DICE, [hear](const PartyDice& news) { hear(news); });
  listen(scope, EventDef::UI_UPDATE_SROOM_DICE, [hear](const GuestDice& news) { hear(news); });
}

// Puts a clip where the skin has a placeholder, which stays hidden for good. Gives null if the
// clip can't be made or the placeholder has no parent, so users of myDice_ and otherDice_ check
// for null.
Ref<rt::Clip> UIDice::die(std::string_view place) {
  rt::DisplayObject& spot = control(place);
  spot.setVisible(false);
  const auto made = rt::Clip::create("pic_b_saizi");
  if (!made || !spot.parent()) return nullptr;
  made->setPosition(spot.x(), spot.y());
  spot.parent()->addAt(made, spot.parent()->indexOf(&spot));  // below marks and outcome
  return made;
}

// Returns the window to its bare look. The scopes end first, so that no timer or question of the
// last duel acts on the next. state_, seconds_ and the hands are left alone, as begin() sets them.
void UIDice::reset() {
  duel_.end();
  leaving_.end();
  rolling_.end();
  over_ = false;
  // One entry per die, 0 to keep it and 1 to throw it again; the list is sent in this form.
  again_.assign(kDice, 0);
  for (const auto& portrait : std::exchange(portraits_, {})) portrait->remove();
  guest_.clear();
  for (const char* part :
       {"pic_win", "pic_lose", "pic_draw", "pic_jiu1", "pic_jiu2", "pic_jiu3", "pic_chaopiaozhonghao",
        "pic_jinbi", "label_duzhu", "pic_touxiang1", "pic_touxiang2", "pic_paixing1", "pic_paixing2",
        "pic_think", "group_1", "group_2", "group_zailaiyiju"}) {
    see(part, false);
  }
  for (const char* label :
       {"label_name1", "label_name2", "label_tips", "group_1/label_time", "group_2/label_time"}) {
    text(label).setText("");
  }
  for (int i = 0; i < kDice; ++i) {
    see(numbered("pic_jiantou", i), false);
    see(numbered("pic_xuanzhong", i), false);
    for (const auto& die : {otherDice_[i], myDice_[i]}) {
      if (!die) continue;
      die->stop();
      die->setVisible(false);
    }
  }
}

// --- the beginning ---

void UIDice::take(const rtppkg::CSDiceBeginRsp& duel) {
  reset();
  // Must follow reset(). The message is kept beyond the result, because bet() takes the opponent
  // from it.
  party_ = duel;
  // A type without a row in kDrinks shows no picture, and the duel goes on.
  const auto drink = std::ranges::find(kDrinks, static_cast<int>(duel.wineType), &Drink::type);
  if (drink != std::end(kDrinks)) see(drink->picture, true);
  if (const auto* row =
          ResManager::row<cspkg::CSResInteractRewards>(static_cast<std::int32_t>(duel.wineType))) {
    // Money goes before ZB: a row with both shows the money, and a row with neither shows no
    // stake.
    if (row->money > 0) {
      showStake(row->money, "pic_chaopiaozhonghao");
    } else if (row->ZB > 0) {
      showStake(row->ZB, "pic_jinbi");
    }
  }
  const auto nameOf = [](std::uint32_t uin) {
    const std::string name = g_diceMgr->nameOf(uin);
    return name.empty() ? "?" : name;
  };
  text("label_name1").setText(nameOf(duel.opponentUin));
  text("label_name2").setText(nameOf(InterfaceMgr::g_user->userid));
  showPortrait("pic_touxiang1", duel.opponentUin);
  begin(duel.myDice, duel.opponentDice);
}

void UIDice::take(const cspkg::CSRoomSystemBeginDiceRsp& duel) {
  reset();
  // Without this isIn() would turn down the news of this room.
  party_.reset();
  // The message counts rooms from 1 and the manager from 0, so roomId 3 becomes room_ 2.
  room_ = static_cast<int>(duel.roomId) - 1;
  const auto* room = rt::the<StateRoomMgr>().getRoomInfo(room_);
  const auto* guest =
      room ? ResManager::row<cspkg::CSResRoomGuestAttr>(static_cast<std::int32_t>(room->curGuest.id))
           : nullptr;
  // Without a known room or a row for its guest the stake stays hidden.
  if (guest) showStake(RoomRules::stake(guest->level), "pic_chaopiaozhonghao");
  const auto me = g_friendList->getMyInfo();
  text("label_name1").setText("包房客人");
  guest_.show(control("pic_touxiang1"), rt::the<StateRoomMgr>().pictureOf(room_, 1));
  text("label_name2").setText(me ? me->name() : InterfaceMgr::g_user->clubName);
  begin(duel.myDice, duel.opponentDice);
}

// The part shared by both kinds of duel. The hands are stored before roll(), whose timer reads
// them.
void UIDice::begin(const Hand& mine, const Hand& others) {
  state_ = STATE_RESET;
  mine_ = mine;
  others_ = others;
  showPortrait("pic_touxiang2", InterfaceMgr::g_user->userid);
  for (int i = 0; i < kDice; ++i) {
    for (const auto& die : {otherDice_[i], myDice_[i]}) {
      if (die) die->setVisible(true);
    }
    // With kSeen at 3, the dice at index 3 and 4 stay covered until end() rolls all five.
    if (i >= kSeen && otherDice_[i]) otherDice_[i]->gotoAndStop(kCovered);
    see(numbered("pic_jiantou", i), true);
  }
  roll(true, kSeen);
  see("pic_think", true);
  see("group_2", true);
  text("label_tips").setText("您现在有机会可以选择任意数量的骰子重投");
  seconds_ = kSeconds;
  text("group_2/label_time").setText(std::to_string(seconds_) + "秒");
  rt::Timers& timers = rt::Runtime::current().timers();
  // Twelve ticks take seconds_ from 12 to 0, and the last one sends the marks. This timer and the
  // one for the arrows belong to duel_, so end() stops both.
  timers.every(
      duel_, kSecond, [this] { onSecond(); }, kSeconds);
  timers.after(duel_, kArrowTime, [this] {
    for (int i = 0; i < kDice; ++i) see(numbered("pic_jiantou", i), false);
  });
}

void UIDice::showStake(std::int64_t amount, std::string_view sign) {
  see(sign, true);
  see("label_duzhu", true);
  text("label_duzhu").setText(std::to_string(amount));
}

void UIDice::showPortrait(std::string_view name, std::uint32_t uin) {
  // Each duel has frames of its own: the pictures may come when the next one has begun.
  const rt::DisplayObject& frame = control(name);
  if (!frame.parent()) return;
  const auto holder = make<rt::Container>();
  const auto area = make<rt::Shape>();
  // Invisible, but it gives the portrait an area of the frame's size.
  area->rect({0, 0, frame.width(), frame.height()}, {.fillAlpha = 0});
  holder->setPosition(frame.x(), frame.y());
  holder->add(area);
  // Taking the frame's own index puts the picture right beneath it, so the frame's border stays on
  // top.
  frame.parent()->addAt(holder, frame.parent()->indexOf(&frame));
  // Remembered so that reset() can remove it again.
  portraits_.push_back(holder);
  HeadPictures::getPortrait({{uin, area}});
}

// --- the dice ---

void UIDice::roll(bool all, int others) {
  // Drops the landing of an earlier roll, which would stop these dice too soon.
  rolling_.end();
  const auto start = [](const Ref<rt::Clip>& die) {
    if (die) die->gotoAndPlay(1);
  };
  for (int i = 0; i < kDice; ++i) {
    if (all || again_[i]) start(myDice_[i]);
    if (i < others) start(otherDice_[i]);
  }
  // The hands are read when the timer fires, so callers set mine_ and others_ first. Own dice that
  // did not roll are set to their value too, which changes nothing for those kept.
  rt::Runtime::current().timers().after(rolling_, kRollTime, [this, others] {
    for (int i = 0; i < kDice; ++i) {
      if (myDice_[i]) myDice_[i]->gotoAndStop(static_cast<int>(mine_[i]));
      if (i < others && otherDice_[i]) otherDice_[i]->gotoAndStop(static_cast<int>(others_[i]));
    }
    showHand("pic_paixing2", mine_);
  });
}

void UIDice::showHand(std::string_view name, const Hand& hand) {
  see(name, true);
  // The frame number is the rank of the hand. A control that is no clip is merely made visible.
  if (auto* clip = dynamic_cast<rt::Clip*>(&control(name))) clip->gotoAndStop(GameUtil::getDiceResult(hand));
}

void UIDice::choose(int die) {
  // Once the marks are sent, a press must not change them.
  if (state_ != STATE_RESET) return;
  again_[die] = !again_[die];
  see(numbered("pic_xuanzhong", die), again_[die]);
}

void UIDice::onSecond() {
  text("group_2/label_time").setText(std::to_string(--seconds_) + "秒");
  if (seconds_ > 0) return;
  // Does nothing if the player has already confirmed, as the countdown runs on after that.
  onResetOK();
  // At a party the result is a request of its own and is asked for here, even if the marks went
  // out earlier. With a guest it was asked for along with the marks.
  if (party_) g_diceMgr->sendResultReq();
}

// The button, the countdown and onResetCancle() all end here. Changing state_ first lets the marks
// through once.
void UIDice::onResetOK() {
  if (state_ != STATE_RESET) return;
  state_ = STATE_WAIT_RESET;
  see("group_2", false);
  for (int i = 0; i < kDice; ++i) see(numbered("pic_jiantou", i), false);
  party_ ? g_diceMgr->sendDiceReset(again_) : rt::the<StateRoomMgr>().sendDiceResultReq(room_, again_);
}

// Giving up the second throw still sends an answer: five zeros, by the same path.
void UIDice::onResetCancle() {
  again_.assign(kDice, 0);
  for (int i = 0; i < kDice; ++i) see(numbered("pic_xuanzhong", i), false);
  onResetOK();
}

void UIDice::take(const rtppkg::CSDiceResetRsp& thrown) {
  // An answer that comes after the result, or after a new duel has begun, must not replace the
  // hand.
  if (state_ != STATE_WAIT_RESET) return;
  mine_ = thrown.dice;
  // Rolls just the marked own dice and leaves the opponent's as they lie.
  roll(false, 0);
  text("label_tips").setText("等待对方中");
}

// --- the result ---

std::string UIDice::textOf(Outcome outcome) {
  return outcome == Draw  ? "双方平局"
         : outcome == Won ? "你的牌型比对方大，挑战成功"
                          : "对方的牌型比你大，挑战失败";
}

void UIDice::take(const rtppkg::CSDiceResultRsp& duel) {
  const std::string drink = nameOfTreat(static_cast<int>(duel.wineType));
  // A winUin of 0 means a draw; any other number that is not the player's own is a loss.
  const Outcome outcome = duel.winUin == 0 ? Draw : duel.winUin == InterfaceMgr::g_user->userid ? Won : Lost;
  const std::string more = outcome == Won    ? "\n对方请你喝了一杯" + drink
                           : outcome == Lost ? "\n你请对方喝了一杯" + drink
                                             : "";
  // An opponent whose name is no longer known counts as gone, which matters for the wording of a
  // win alone.
  const bool isAlone = outcome == Won && g_diceMgr->nameOf(duel.otherUin).empty();
  end(duel.myDice, duel.otherDice, outcome,
      (isAlone ? "对方已经离开，你赢得了比赛" : textOf(outcome)) + more);
  see("btn_fenxiang", true);
  // Another round is offered after a draw or a loss, not after a win.
  see("group_zailaiyiju", outcome != Won);
  see("group_doujiu", false);
}

void UIDice::take(const cspkg::CSRoomSystemDiceResultRsp& duel) {
  if (!isIn(static_cast<int>(duel.roomId) - 1)) return;
  // Here the result is a code, not a player: 0 is a draw, 1 a win, anything else a loss.
  const Outcome outcome = duel.diceResult == 0 ? Draw : duel.diceResult == 1 ? Won : Lost;
  end(duel.myDice, duel.opponentDice, outcome, textOf(outcome));
  see("btn_fenxiang", false);
}

// Closes a duel of either kind. Ending duel_ and leaving_ stops the countdown and drops the
// question about leaving, which has no meaning once the result is there.
void UIDice::end(const Hand& mine, const Hand& others, Outcome outcome, const std::string& told) {
  state_ = STATE_RESULT;
  duel_.end();
  leaving_.end();
  mine_ = mine;
  others_ = others;
  for (int i = 0; i < kDice; ++i) see(numbered("pic_jiantou", i), false);
  see("group_2", false);
  see("group_1", true);
  see("group_1/label_time", false);
  see("pic_think", false);
  for (const Drink& each : kDrinks) see(each.picture, false);  // the outcome stands in its place
  // again_ still holds this duel's marks, so the marked own dice roll along with all five of the
  // opponent's, and the covered ones land on their values.
  roll(false, kDice);
  showHand("pic_paixing1", others);
  showHand("pic_paixing2", mine);
  see(outcome == Draw ? "pic_draw" : outcome == Won ? "pic_win" : "pic_lose", true);
  text("label_tips").setText(told);
}

void UIDice::onBetAgain() {
  if (g_diceMgr->hasTable()) see("group_doujiu", true);
}

void UIDice::bet(int wineType) {
  if (!party_) return;
  // The obstacle explains itself to the player, and the window stays open without a request being
  // sent.
  if (const Obstacle obstacle = mayTreat(wineType)) return obstacle.tell();
  g_diceMgr->sendDiceReq(wineType, party_->opponentUin);
  close();
}

void UIDice::onExit() {
  // With a result, or with word that none will come, nothing is lost by leaving, so no question is
  // asked.
  if (state_ == STATE_RESULT || over_) return close();
  if (party_) {
    return GameUtil::showUIYesNo(leaving_, "退出游戏将不返回押金", [this] {
      // Leaving a party duel finishes it at once: the marks go out as they stand and the result is
      // requested without waiting for the countdown. A duel with a guest is just closed.
      g_diceMgr->sendDiceReset(again_);
      g_diceMgr->sendResultReq();
      close();
    });
  }
  GameUtil::showUIYesNo(leaving_, "退出游戏后\n需要等待1小时才能开始下局比赛\n是否退出", [this] { close(); });
}

}  // namespace velora
