// What can be done with somebody in a party room, around their figure; see PartyRing.h. Dice duels belong to
// whoever fills g_diceMgr, the vote to whoever claims its button.

#include <list>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/activities/IActivityMgr.h"
#include "features/dice/IDiceMgr.h"
#include "features/party/IPartyTrial.h"
#include "features/party/PartyFriends.h"
#include "features/party/PartyRing.h"
#include "features/party/PartySession.h"
#include "features/party/PartyTalk.h"
#include "features/party/PartyTreats.h"
#include "features/party/UIChat.h"
#include "features/profile/IPlayerCards.h"
#include "features/staff/IStaff.h"
#include "features/staff/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/TreatTip.h"
#include "shell/legacy/PopUp.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

namespace {

/// After a confession the next one has to wait.
struct Confessions {
  static constexpr int kPause = 10'000;  // ms
  Subscription pause;
  Scope scope;
  // The timer's callback does nothing; only whether pause is still active matters. Each further
  // success replaces the subscription and starts the ten seconds anew.
  Confessions() {
    listen(scope, EventDef::UI_SPEAKOUT_SUCESS,
           [this] { pause = rt::Runtime::current().timers().after(scope, kPause, [] {}); });
  }
};

// A bunch with a gold price is named by it, the others by their number of roses: the 520 roses
// read "5200G", the 99 read "99朵玫瑰".
std::string priceOf(const RoseRules& bunch) {
  return bunch.gold != 0 ? std::to_string(bunch.gold) + "G" : std::to_string(bunch.roses) + "朵玫瑰";
}

// The target and name are fixed in showAlone and used by all the buttons. Most actions send their
// request and then hide the ring; the buttons with a list open that first.
class UIPartyActorRing : public IUIModule {
 public:
  void showAlone(Ref<rt::DisplayObject> skin) override;

 private:
  static constexpr const char* kLists[] = {"group_hejiu1", "group_vipkuozhan", "group_doujiu", "group_qiubo"};

  /// The ring acts when a finger comes down.
  void press(const std::string& name, std::function<void()> call);
  void open(const std::string& list);
  void tip(const std::string& name, std::function<std::string()> text);
  void grey(const std::string& name, bool grey) {
    GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&control(name)), grey);
  }
  void setUpTreats();
  void setUpDice();
  void setUpRoses();
  void setUpOwner();
  void confess(const RoseRules& bunch);

  std::uint32_t uin_ = 0;
  std::string name_;  // marked up
  // A list, because tip hands out references to its elements and later additions must not move
  // them.
  std::list<UITooltip> tips_;
};

// Opens the ring for the first player who is not the user by sending the same event as a tap in
// the guest list. PartyTrial::room runs this once two actors are there, or at once when the player
// is already inside; with nobody else it does nothing.
const OlderScreen<UIPartyActorRing> screen(UIDefines::UIID_PARTY_ACTORRING, PartyTrial::room([] {
                                             const auto& players = g_partyManager->getPlayerInfo();
                                             for (const auto& player : players) {
                                               if (player.uin.low() == InterfaceMgr::g_user->userid) continue;
                                               return fire(EventDef::CLICK_PLAYER, player.uin.low());
                                             }
                                           }));

void hideRing() {
  rt::the<PartyRing>().hideRing();
}

void UIPartyActorRing::showAlone(Ref<rt::DisplayObject> skin) {
  IUIModule::showAlone(std::move(skin));
  uin_ = rt::the<PartyRing>().target();
  const Ref<Actor> who = g_partyManager->findActor(uin_);
  // Escaped because the name is later joined into questions and passed on as markup. It stays
  // empty when the actor is not found on the map.
  name_ = who ? rt::escapeMarkup(who->getActorName()) : "";
  // Brings the lists into a known state, all shut, before the listener below is in place.
  open("");
  keepsPresses(scope, *getRes());
  listen(scope, EventDef::MOUSE_DOWN, [this] { open(""); });
  setUpTreats();
  setUpDice();
  setUpRoses();
  setUpOwner();

  press("btn_jiahaoyou", [uin = uin_] {
    PartyFriends::sendAddFriend(uin);
    hideRing();
  });
  press("btn_chakan", [uin = uin_] { g_playerCards->showCard(uin); });
  // The private tab is selected only if the chat window is there; the partner is added in either
  // case.
  press("btn_shiliao", [uin = uin_] {
    if (const auto talk = InterfaceMgr::g_ui->getUI(UIDefines::UIID_CHAT).as<UIChat>())
      talk->autoChangeToPrivate(UIChat::CHAT_PRIVATE);
    rt::the<PartyTalk>().addPrivateChat(uin);
    hideRing();
  });
  press("btn_tiaowu", [uin = uin_] {
    rt::the<PartyTreats>().sendDanceInvite(uin);
    hideRing();
  });
}

void UIPartyActorRing::press(const std::string& name, std::function<void()> call) {
  button(name, {})->on(scope, rt::PointerEvent::Press, [this, call = std::move(call)] {
    // The call may hide the ring, so this reference keeps the module alive until the call has
    // returned.
    const Ref<IUIModule> self(this);
    call();
  });
}

/// One list is open at a time.
void UIPartyActorRing::open(const std::string& list) {
  // The event shuts whatever else is open, this ring's own lists included, as showAlone listens to
  // it with open(""). It therefore comes before the new list is shown, and the empty name does not
  // fire again, which keeps the two from calling each other endlessly.
  if (!list.empty()) fire(EventDef::MOUSE_DOWN);
  for (const std::string each : kLists) control(each).setVisible(each == list);
  // The ring is held still just as long as a list is open.
  rt::the<PartyRing>().keepStill(!list.empty());
}

void UIPartyActorRing::tip(const std::string& name, std::function<std::string()> text) {
  UITooltip& made = tips_.emplace_back();
  made.useHtml = true;
  // The text is worked out when the callback runs, not here. The reference to made stays good
  // because the list does not move its elements.
  made.addTip(Ref<rt::DisplayObject>(&control(name)), [&made, text = std::move(text)] { made.msg = text(); });
}

// --- drinks ---

void UIPartyActorRing::setUpTreats() {
  // The order matters: the index is added to kFirstDrink to get the type that is checked, priced
  // and sent. The third button, index 2, thus stands for kFirstDrink + 2.
  static constexpr const char* kDrinks[] = {"group_hejiu1/btn_jiu1", "group_hejiu1/btn_jiu2",
                                            "group_hejiu1/btn_jiu3", "group_vipkuozhan/btn_jiu4",
                                            "group_vipkuozhan/btn_jiu5"};
  constexpr int kCount = std::size(kDrinks);
  press("btn_qinghejiu", [this] {
    open("group_hejiu1");
    // This has to follow open, which shows one list and hides the members' list with the rest.
    // Members see both side by side.
    control("group_vipkuozhan").setVisible(memberLevel() > 0);
    // Greyed anew at each opening, since what stands in the way of a treat can change while the
    // ring is up.
    for (int i = 0; i < kCount; ++i) grey(kDrinks[i], bool(mayTreat(PartyTreats::kFirstDrink + i)));
  });
  for (int i = 0; i < kCount; ++i) {
    const int type = PartyTreats::kFirstDrink + i;
    press(kDrinks[i], [type, uin = uin_] {
      // Asked again at the press, so that an obstacle is explained to the player and no invitation
      // goes out.
      if (const Obstacle obstacle = mayTreat(type)) return obstacle.tell();
      PartyTreats::sendWineInvite(uin, type);
      hideRing();
    });
    tip(kDrinks[i], [type] { return treatTip(type); });
    showPrice(control(kDrinks[i]), type);
  }
}

// --- dice ---

void UIPartyActorRing::setUpDice() {
  const bool hasTable = g_diceMgr->hasTable();
  grey("btn_doujiu", !hasTable);
  press("btn_doujiu", [this, hasTable] {
    if (!g_diceMgr) return GameUtil::showUIOK("敬请期待");
    if (hasTable) open("group_doujiu");
  });
  if (!hasTable) tip("btn_doujiu", [] { return std::string("需要购买并放置骰子斗酒桌才能玩该游戏"); });
  // The stakes are the first three drinks, so they share the types, obstacles, tips and prices of
  // the treats.
  for (int i = 0; i < 3; ++i) {
    const std::string stake = "group_doujiu/btn_jiu" + std::to_string(i + 1);
    const int type = PartyTreats::kFirstDrink + i;
    press(stake, [type, uin = uin_] {
      if (const Obstacle obstacle = mayTreat(type)) return obstacle.tell();
      g_diceMgr->sendDiceReq(type, uin);
      hideRing();
    });
    tip(stake, [type] { return treatTip(type); });
    showPrice(control(stake), type);
  }
}

// --- roses ---

void UIPartyActorRing::setUpRoses() {
  control("btn_biaobai").setVisible(g_activityMgr->isActive(ActivityDef::QIXI));
  // The colour is set once, when the ring appears. The press asks for the pause again, so a button
  // that was greyed works as soon as the ten seconds are over.
  grey("btn_biaobai", rt::the<Confessions>().pause.active());
  press("btn_biaobai", [this] {
    if (!rt::the<Confessions>().pause.active()) open("group_qiubo");
  });
  // These run parallel to kBunches, and the buttons count from 1: index 0, nine roses, belongs to
  // btn_hua1.
  const std::string tips[] = {
      "消耗" + priceOf(kBunches[0]) + "可向对方表白",
      "消耗" + priceOf(kBunches[1]) + "可向对方表白,<br>派对内将播放表白喇叭,<br>对方还可获得七夕灯饰1件",
      "消耗" + priceOf(kBunches[2]) +
          "可向对方进行豪华表白,<br>全世界播放表白喇叭，现场播放浪漫表白特效<br>对方还可获得珍稀七夕吧台1件"};
  for (std::size_t i = 0; i < kBunches.size(); ++i) {
    const std::string name = "btn_hua" + std::to_string(i + 1);
    press(name, [this, i] { confess(kBunches[i]); });
    tip(name, [text = tips[i]] { return text; });
  }
}

// Checks first whether the bunch can be given, then asks before anything is spent. The question
// depends on the type: the big bunch has its own wording, the middle one adds a sentence about
// what comes with it, and the small one has neither.
void UIPartyActorRing::confess(const RoseRules& bunch) {
  if (const Obstacle obstacle = PartyTreats::mayGive(bunch)) return obstacle.tell();
  const std::string question =
      bunch.type == rtppkg::CS_FLOWER_BIG
          ? "花费" + priceOf(bunch) + "对" + name_ +
                "进行豪华浪漫表白？全世界表白喇叭，现场浪漫特效，对方获得珍稀七夕家具1件"
          : "是否消耗" + priceOf(bunch) + "对 " + name_ + " 表白？" +
                (bunch.type == rtppkg::CS_FLOWER_MIDDLE ? "派对内将播放表白喇叭,对方还可获得七夕灯饰1件"
                                                        : "");
  // The answer comes later, so the number and the bunch are copied into the callback. Yes sends
  // the roses, and either answer hides the ring.
  GameUtil::showUIYesNo(
      scope, question,
      [uin = uin_, bunch] {
        PartyTreats::sendRose(uin, bunch);
        hideRing();
      },
      hideRing);
}

// --- what the host can do, and votes ---

void UIPartyActorRing::setUpOwner() {
  const bool hasGuard = g_staff->hasWorker(cspkg::CS_HIRE_JOB_TYPE_SECURITY);
  // Only the host sees this button. Without a guard it is grey, but a press still explains what is
  // needed.
  control("btn_ganzou").setVisible(g_partyManager->isPartyOwner());
  grey("btn_ganzou", !hasGuard);
  press("btn_ganzou", [this, hasGuard] {
    if (!hasGuard) return GameUtil::showUIOK("需要雇佣保安才可以赶人");
    rt::the<PartySession>().sendKickBuddy(uin_, name_);
    hideRing();
  });
  if (!hasGuard) tip("btn_ganzou", [] { return std::string("需要雇佣保安才可以赶人哦！"); });

  const auto& players = g_partyManager->getPlayerInfo();
  const auto who =
      std::ranges::find_if(players, [this](const auto& player) { return player.uin.low() == uin_; });
  constexpr const char* kVote = "list_shishipaidui/btn_vote";
  // Three things must hold: somebody has claimed the vote button, the target is still among the
  // players, and the server's data allows a vote on them. The end check has to precede the access
  // through who.
  control("btn_vote").setVisible(HudButton::claimed(kVote) && who != players.end() && who->enableToVote == 1);
  // The press is passed on under the full name, so whoever claimed that button does the work.
  button("btn_vote", [] { HudButton::press(kVote); });
}

}  // namespace

}  // namespace velora
