/*
 * Keeps the list of who works in the player's club, and sends the requests that change it. Each
 * full list from the server goes through take(), which replaces the workers, marks the friends,
 * has the comfort reckoned and tells the rest of the game. A hire or a dismissal holds busy_ while
 * it is under way, and the two skills have flags of their own. A second timer asks the server
 * again when a term has run out, when the start of the tips is unknown, and clears the skill
 * counts on a new day. The club being visited is kept apart from the player's own.
 */
#include "features/staff/HireManager.h"

#include <array>
#include <utility>

#include "app/ClubReplies.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "base/Text.h"
#include "club/GameMap.h"
#include "features/friends/IFriendList.h"
#include "features/staff/StaffScene.h"
#include "features/staff/codes.schema.h"
#include "features/wine/IClubWine.h"
#include "runtime/Runtime.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/WhenFree.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"
#include "tables/items.schema.h"

namespace velora {

using cspkg::CSHireCmd;
using cspkg::CSHireSkillUnion;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<HireManager> joins(InterfaceMgr::g_hire, g_staff);
const Hears told(&HireManager::onOwned);

constexpr std::int64_t kQueryPause = 10'000;  // ms
constexpr const char* kNobody = "这个职位没有人";

/// As much of a friend's name as the server keeps.
std::string keptName(const std::string& name) {
  // The test counts bytes and the cut counts UTF-16 units. Ten Chinese characters of three bytes
  // each are 30 and stay whole; eleven are 33 and come down to nine.
  constexpr std::size_t kLong = 30, kUnits = 9;
  return name.size() > kLong ? std::string(cutToUtf16(name, kUnits)) : name;
}

HireInfo infoOf(const cspkg::CSHireEmployment& item) {
  HireInfo info;
  info.position = item.position;
  info.jobType = static_cast<int>(item.jobType);
  info.playerType = item.playerType;
  info.employerId = item.Id;
  info.startHireTime = item.startHireTime;
  info.comfortAddition = item.comfortAddition;
  info.name = item.name;
  info.avatarID = item.characterId;
  info.fireMoney = item.fireMoney;
  info.skillUses = item.skill.useTime;
  return info;
}

Obstacle whyNotHired(std::uint32_t error, bool isAssistant) {
  switch (error) {
    case cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_HIRED:
      // The list of friends still showed this one as free, so it is fetched again along with the
      // message.
      g_friendList->sendGetAllInfo();
      return {.text = "手慢了，被别人抢走了哦！"};
    case cspkg::CS_HIRE_ERROR_INSUFFICIENT_GOLD:
      return {.text = "对不起，金币不足！", .lacks = Obstacle::Gold};
    case cspkg::CS_HIRE_ERROR_INSUFFICIENT_MONEY:
      return {.text = "对不起，金钱不足！", .lacks = Obstacle::Money};
    default:
      return {.text = isAssistant ? "对不起，雇佣NPC失败！" : "对不起，雇佣好友失败！"};
  }
}

std::string whySkillWasRefused(wire::Said said) {
  return said.code == cspkg::CS_HIRE_SKILL_ERROR_NO_MIXING_WINE        ? "当前没有在调酒"
         : said.code == cspkg::CS_HIRE_SKILL_ERROR_SKILL_HAS_BEEN_USED ? "今天已经使用过这个技能了"
         : said.code == cspkg::CS_HIRE_SKILL_ERROR_TIME_DOESNOT_ARRIVE ? "小费还没有收齐，请稍后再来"
         : said.code == cspkg::CS_HIRE_SKILL_ERROR_NO_SKILL            ? kNobody
                                                                       : kTryAgain;
}

}  // namespace

// --- a worker ---

std::uint32_t HireInfo::secondsLeft() const {
  // Signed 64 bits keep a term that is over from wrapping round. The result lies between 0 and the
  // whole term, and 0 is what onSecond() takes as the end.
  const std::int64_t term = StaffRules::termOf(uin());
  const std::int64_t left = std::int64_t{startHireTime} + term - TimeUtil::getServerSeconds();
  return static_cast<std::uint32_t>(
      std::clamp<std::int64_t>(left, 0, term));  // the clocks may differ a little
}

std::string HireInfo::knownName() const {
  if (isAssistant()) return StaffRules::nameOf(uin());
  // What is known of the friend now goes first, then the name that came with the hire, and last a
  // fixed one, so the result is not empty.
  const std::string known = g_friendList->detailOf(uin()).name;
  return !known.empty() ? known : name.empty() ? "无名大侠" : name;
}

std::string HireInfo::urlPortrait() const {
  if (isAssistant()) return "res/actor/npc" + std::to_string(StaffRules::grade(uin())) + ".png";
  const std::string known = g_friendList->detailOf(uin()).urlPortrait;
  return known.empty() ? "res/actor/portrait.png" : known;
}

// --- who works ---

HireManager::HireManager() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
  listen(scope_, EventDef::UI_UPDATE_SYLEX_VIP, [](const Ref<BuddyInfo>& friendOfTheirs) {
    // Only an event that names no friend has the comfort reckoned anew here.
    if (!friendOfTheirs) InterfaceMgr::g_user->setCalComfort();
  });
  // New entries of friends know nothing of a hire that the server had not told when it sent them.
  listen(scope_, EventDef::BUDDY_INFO_LOADED, [this] { markFriends({}); });
}

int HireManager::pointsOf(std::uint32_t comfortAddition) {
  // A worker's addition is in ten-thousandths of what the club has by itself: 500 in a club of
  // 2000 brings 500 * 2000 / 10000 = 100 points. The first term is widened so that neither the sum
  // nor the product overflows an int, and the division drops fractions.
  const std::int64_t club = std::int64_t{InterfaceMgr::g_scene->getAllFrnComfort()} +
                            InterfaceMgr::g_stateRoomMgr->getComfortAdd() +
                            InterfaceMgr::g_exchangeManager->getExchangeComfort();
  return static_cast<int>(comfortAddition * club / 10000);
}

void HireManager::take(const std::vector<cspkg::CSHireEmployment>& items) {
  // Counts each new list, so that sendGetHireInfo() can tell whether its answer has been
  // overtaken.
  ++changes_;
  // The old workers are moved out and not just cleared, because markFriends() needs them to free
  // those who have left.
  const std::vector<HireInfo> before = std::exchange(own_.workers, {});
  own_.owner = InterfaceMgr::g_user->userid;
  for (const auto& item : items) own_.workers.push_back(infoOf(item));
  // Without a waiter no tips are gathered. A zero also makes onSecond() ask for the time again
  // once a new waiter is there.
  if (!own_.at(StaffRules::Waiter)) feeStartTime_ = 0;
  // The friends are marked before the event goes out, since its listeners sort and draw them by
  // whether they are hired.
  markFriends(before);
  InterfaceMgr::g_user->setCalComfort();
  fire(EventDef::HIRE_CHANGE);
  fireTaskEvent(TaskFinishEvent::HIRE);
}

void HireManager::markFriends(const std::vector<HireInfo>& before) const {
  std::vector<std::uint32_t> friends;
  for (const HireInfo& worker : before) {
    const auto buddy = worker.isAssistant() ? nullptr : g_friendList->getBuddyInfo(worker.uin());
    // Only the player's own mark is removed; a friend whom somebody else has hired since keeps
    // theirs. Those who still work here get the mark back in the next loop.
    if (buddy && buddy->hireByKX.low() == own_.owner) buddy->hireByKX = {};
  }
  for (const HireInfo& worker : own_.workers) {
    if (worker.isAssistant()) continue;
    // Noted even when there is no entry for the friend, so the details are asked for everyone at
    // work.
    friends.push_back(worker.uin());
    if (const auto buddy = g_friendList->getBuddyInfo(worker.uin())) {
      buddy->hireByKX = wire::UInt64(0, own_.owner);
      buddy->startEmployTime = worker.startHireTime;
    }
  }
  g_friendList->askDetails(friends);
}

void HireManager::onGetFriendHireInfo(std::uint32_t owner, const cspkg::CSFriendEmploymentInfo& info) {
  // Starts from an empty record, so nobody from the last club stays in it. What this message does
  // not fill in, such as the comfort and the cost of a dismissal, keeps its default.
  visited_ = {.owner = owner};
  for (const auto& item : info.employment) {
    HireInfo& worker = visited_.workers.emplace_back();
    worker.position = item.position;
    worker.jobType = static_cast<int>(item.jobType);
    worker.playerType = item.playerType;
    worker.employerId = item.uin;
    worker.startHireTime = item.startHireTime;
    worker.name = item.name;
    worker.avatarID = item.characterId;
  }
}

int HireManager::hireComfort() const {
  std::uint32_t sum = 0;
  for (const HireInfo& worker : own_.workers) sum += worker.comfortAddition;
  return static_cast<int>(sum);
}

int HireManager::sylexAdd() const {
  int sum = 0;
  for (const HireInfo& worker : own_.workers) {
    const auto buddy = g_friendList->getBuddyInfo(worker.uin());
    if (buddy && buddy->nSylexVip > 0) sum += GDef::VIP_SYLEX_ADD;
  }
  return sum;
}

int HireManager::vacantPosts() const {
  int vacant = 0;
  for (int post = 0; post < kPosts; ++post) vacant += own_.at(post) == nullptr;
  return vacant;
}

// Answers in one of two ways. If a post is vacant, only its name is set, and it is the first in
// order; otherwise the post whose term ends soonest and its seconds are set. The caller's other
// values are left as they were.
void HireManager::tellNextEnd(std::string& vacant, std::string& staff, int& seconds) {
  constexpr std::array<const char*, kPosts> kNames{"DJ", "调酒师", "服务员", "保安", "领舞"};
  for (int post = 0; post < kPosts; ++post) {
    if (own_.at(post)) continue;
    vacant = kNames[post];
    return;
  }
  // The loop above has found somebody at each post, so there is a least element to look at.
  const auto next = std::ranges::min_element(own_.workers, {}, &HireInfo::secondsLeft);
  // A job number past the last name would read beyond the array.
  if (next->jobType >= kPosts) return;
  staff = kNames[next->jobType];
  seconds = static_cast<int>(next->secondsLeft());
}

void HireManager::removeAllHireActor() {
  rt::the<StaffScene>().removeAllHireActor();
}

bool HireManager::isOwnerAtWork() const {
  return InterfaceMgr::g_buddy->isAtHome() && InterfaceMgr::g_map->counterNum() > 0;
}

// --- hiring ---

HireManager::Contracts HireManager::contractsFor(std::uint32_t assistant) {
  Contracts contracts;
  contracts.item = StaffRules::contractOf(assistant);
  const int needed = static_cast<int>(StaffRules::contracts(assistant));
  const auto* inBag = InterfaceMgr::g_user->getBagItem(contracts.item);
  // Counts no more than are needed, as this is also the number that hire() takes from the bag. If
  // 4 are needed, 3 in the bag give 3 held and 1 missing, while 10 give 4 held and none missing.
  contracts.held = std::min(inBag ? static_cast<int>(inBag->number) : 0, needed);
  contracts.missing = needed - contracts.held;
  if (const auto* row = ResManager::row<cspkg::CSResPackage>(contracts.item)) {
    contracts.paperMoney = row->canBuyInPaperMoney != 0;
    const std::uint32_t price = contracts.paperMoney ? row->priceInPaperMoney : row->priceInGold;
    // Only the missing contracts are paid for, so a full bag makes the price 0. Without a table
    // row the price keeps its default.
    contracts.price = std::int64_t{contracts.missing} * price;
  }
  return contracts;
}

Obstacle HireManager::mayHire(std::uint32_t id) {
  if (!StaffRules::isAssistant(id)) {
    const auto buddy = g_friendList->getBuddyInfo(id);
    // A friend with no entry here is let through, and the server has the last word.
    return buddy && buddy->isHired() ? Obstacle{.text = "对不起，你的好友已被雇佣！"} : Obstacle::none();
  }
  const Contracts contracts = contractsFor(id);
  return contracts.paperMoney ? needsMoney(contracts.price) : needsGold(contracts.price);
}

Obstacle HireManager::mayDismiss(int post) const {
  const HireInfo* worker = own_.at(post);
  if (!worker) return {.text = kNobody};
  return needsMoney(worker->fireMoney);
}

bool HireManager::hire(int post, std::uint32_t id) {
  if (busy_) {
    // Waits for the request under way and then starts from the top, so all checks run against the
    // new list. The true returned here means that the wish was taken up, not that somebody was
    // hired.
    whenFree(scope_, busy_, [this, post, id] { hire(post, id); });
    return true;
  }
  if (const HireInfo* worker = own_.at(post)) {
    // If the same person is there already, the call ends without a word. This happens when a
    // second tap had to wait for the first to succeed.
    if (worker->uin() != id) MsgBox::ShowMsgBox("这个职位已经有人了");
    return false;
  }
  if (const Obstacle obstacle = mayHire(id)) return obstacle.tell(), false;
  cspkg::CSHireHireReq request{.jobType = static_cast<std::uint32_t>(post), .Id = wire::UInt64(0, id)};
  Contracts contracts;
  const bool isAssistant = StaffRules::isAssistant(id);
  if (isAssistant) {
    // Counted before the request is sent, so the answer removes from the bag just what was counted
    // as held then.
    contracts = contractsFor(id);
    request.name = std::string(StaffRules::nameOf(id));
    request.characterId = StaffRules::assistantLook(static_cast<std::uint32_t>(post));
  } else if (const auto buddy = g_friendList->getBuddyInfo(id)) {
    request.name = keptName(g_friendList->detailOf(id).name);
    request.characterId = buddy->avatarID;
    request.isSylexVIP = buddy->nSylexVip > 0;
  }
  return act(scope_, &CSPkgBody::hire, isAssistant ? &CSHireCmd::hireNPCReq : &CSHireCmd::hireFriendReq,
             std::move(request), isAssistant ? &CSHireCmd::hireNPCRsp : &CSHireCmd::hireFriendRsp,
             {.busy = &busy_,
              .take =
                  [this, contracts](const cspkg::CSHireHireRsp& done) {
                    GameUser& user = *InterfaceMgr::g_user;
                    user.removeFromBag(contracts.item, contracts.held);
                    user.setMoney(done.totalMoney);
                    user.setGold(std::int64_t{done.totalGold});
                    fire(EventDef::UI_UPDATE_BAG);
                    take(done.items);
                    // Comes after take(), which has the comfort reckoned here, so that the
                    // server's figure is the one that stands.
                    user.setComfort(static_cast<int>(done.comfort));
                  },
              .isDone =
                  [this, post, id] {
                    // The hire counts as done when this very person is at the post, whichever list
                    // brought the news.
                    const HireInfo* worker = own_.at(post);
                    return worker && worker->uin() == id;
                  },
              .refused = [isAssistant](wire::Said said) { return whyNotHired(said.code, isAssistant); },
              .over =
                  [this, post](bool done) {
                    // Cleared on failure as well. A refusal thus ends the filling of all posts,
                    // and a later single hire does not set it going again.
                    const bool all = std::exchange(hiringAll_, false);
                    if (!done) return;
                    // A new waiter's first period is known only to the server, so its start is
                    // asked for at once.
                    if (post == StaffRules::Waiter && feeStartTime_ == 0) sendSkillGetStartReq();
                    hired.send(post);
                    if (post == StaffRules::LeadDancer) MsgBox::ShowMsgBox("成功雇佣领舞\n提高小费收入25%！");
                    // One success leads to the next vacant post, until sendInnerAllHire() finds
                    // none.
                    if (all) sendInnerAllHire();
                  }});
}

bool HireManager::dismiss(int post) {
  if (const Obstacle obstacle = mayDismiss(post)) return obstacle.tell(), false;
  // Not null, since mayDismiss() has turned a vacant post away. The handlers below copy the post
  // and the id and do not keep this pointer, because take() replaces the list it points into.
  const HireInfo* worker = own_.at(post);
  const bool isAssistant = worker->isAssistant();
  return act(scope_, &CSPkgBody::hire, isAssistant ? &CSHireCmd::fireNPCReq : &CSHireCmd::fireFriendReq,
             {.position = worker->position,
              .jobType = static_cast<std::uint32_t>(worker->jobType),
              .playerType = worker->playerType,
              .Id = worker->employerId},
             isAssistant ? &CSHireCmd::fireNPCRsp : &CSHireCmd::fireFriendRsp,
             {.busy = &busy_,
              .take =
                  [this](const cspkg::CSHireFireRsp& done) {
                    take(done.items);
                    InterfaceMgr::g_user->setMoney(done.totalMoney);
                    InterfaceMgr::g_user->setComfort(static_cast<int>(done.comfort));
                  },
              .isDone =
                  [this, post, who = worker->employerId] {
                    const HireInfo* there = own_.at(post);
                    // A vacant post is enough, and so is somebody else standing there by now.
                    return !there || there->employerId != who;
                  },
              .refused = [this, isAssistant](wire::Said said) -> Obstacle {
                if (said.code == cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_FIRED) {
                  // The server has let this friend go already, so the list here is out of date.
                  // The player's data is fetched anew and no message is shown.
                  InterfaceMgr::g_client->askOwned(scope_);
                  return Obstacle::none();
                }
                if (said.code == cspkg::CS_HIRE_ERROR_NO_ENOUGH_MONEY_TO_FIRE) {
                  return {.text = "对不起，金钱不足！", .lacks = Obstacle::Money};
                }
                return {.text = isAssistant ? "对不起，解雇NPC失败！" : "对不起，解雇好友失败！"};
              }});
}

void HireManager::onOwned(const cspkg::CSClubRsp& club) {
  // The workers must be in place first, because setFeeStart() drops the time when there is no
  // waiter.
  take(club.hire.employmentItems);
  setFeeStart(club.hireSkill.startSkillTime);
}

// Starts a chain that hires for one post at a time. The first vacant post gets the free friend of
// the highest level, and when that hire has succeeded, hire() calls this again. Of friends at
// levels 9, 22 and 30 the last is chosen, and 9 is too low in any case. When no friend will do,
// assistant 1 is hired.
void HireManager::sendInnerAllHire() {
  int post = 0;
  while (post < kPosts && own_.at(post)) ++post;
  if (post == kPosts || busy_) return;
  constexpr std::uint32_t kLeastLevel = 10, kCheapest = 1;
  Ref<BuddyInfo> best;
  for (const auto& buddy : g_friendList->getBuddiesInfo()) {
    const bool may =
        !buddy->isHired() && buddy->uinKX != InterfaceMgr::g_user->userid && buddy->level >= kLeastLevel;
    // Only a higher level replaces the choice, so among equals the first in the list stays.
    if (may && (!best || buddy->level > best->level)) best = buddy;
  }
  // hire() returns false when nothing was sent, and then the chain must not be marked as running.
  hiringAll_ = hire(post, best ? best->uinKX : kCheapest);
}

// --- time ---

void HireManager::sendGetHireInfo() {
  // Set before the answer comes, or the second timer would ask again at each tick while a term is
  // over.
  nextQuery_ = rt::Runtime::current().clock().now() + kQueryPause;
  // Beside what the player does: the answer may not know yet who was hired or dismissed meanwhile.
  ask(scope_, &CSPkgBody::hire, &CSHireCmd::getHireInfoReq, {}, &CSHireCmd::getHireInfoRsp,
      [this, before = changes_](const cspkg::CSHireGetInformationRsp* info) {
        // Drops an answer that comes during a hire or dismissal, or after take() has run since the
        // question. Such a list could bring back somebody who has just been dismissed.
        if (info && !busy_ && changes_ == before) take(info->employmentItems);
      });
}

void HireManager::onSecond() {
  // Somebody whose time is up is not removed here. The server is asked, and again every ten
  // seconds, until its list no longer holds them.
  const bool due =
      std::ranges::any_of(own_.workers, [](const auto& each) { return each.secondsLeft() == 0; });
  const std::int64_t clock = rt::Runtime::current().clock().now();
  if (due && clock >= nextQuery_) sendGetHireInfo();
  // This covers a start time that was never told or whose request failed, with a pause of its own.
  if (own_.at(StaffRules::Waiter) && feeStartTime_ == 0 && clock >= nextFeeQuery_) sendSkillGetStartReq();

  const std::int64_t now = TimeUtil::getServerTime();
  // When the server's clock goes from one day into the next, the uses of the skills start from 0
  // without a new list. The first tick has nothing to compare with and only stores the time.
  if (lastSecond_ != 0 && !TimeUtil::isSameDaye(std::exchange(lastSecond_, now), now)) {
    for (HireInfo& worker : own_.workers) worker.skillUses = 0;
    skillsChanged.send();
  }
  lastSecond_ = now;
}

// --- skills ---

bool HireManager::canFinishMixing() const {
  const HireInfo* bartender = own_.at(StaffRules::Bartender);
  if (!bartender) return false;
  // One use a day is open to everybody and the member's right adds to it: with a right of 2 the
  // skill can be used while the count is 0, 1 or 2.
  return bartender->skillUses < 1 + memberRights().mixWineAtOnce;
}

void HireManager::finishMixing() {
  // Read once before the request and again later, so it must bear a bartender who has left in
  // between and counts that as 0.
  const auto uses = [this] {
    const HireInfo* bartender = own_.at(StaffRules::Bartender);
    return bartender ? bartender->skillUses : 0;
  };
  // Looked up only for the name, which is copied into the handler because the bartender may be
  // gone when the answer comes.
  const HireInfo* bartender = own_.at(StaffRules::Bartender);
  act(scope_, &CSPkgBody::hireSkill, &CSHireSkillUnion::finishMakingWineReq, {},
      &CSHireSkillUnion::finishMakingWineRsp,
      {.busy = &finishing_,
       .take =
           [this, name = bartender ? bartender->knownName()
                                   : ""](const cspkg::CSHireSkillFinishMakingWineRsp& done) {
             g_clubWine->onGetWineStoreInfo(done.wineCabinet);
             g_clubWine->onGetWineMixedInfo(done.wineQueue);
             fire(EventDef::UI_UPDATE_ALL);
             MsgBox::ShowMsgBox(name + "突然爆发小宇宙，瞬间完成了所有正在调制的酒水");
             for (HireInfo& worker : own_.workers) {
               // Counted here, since the answer brings the wines but no new list of workers. The
               // higher count is also what makes the request count as done.
               if (worker.jobType == StaffRules::Bartender) ++worker.skillUses;
             }
             skillsChanged.send();
           },
       .isDone = [uses, before = uses()] { return uses() > before; },
       .refused = whySkillWasRefused});
}

std::uint32_t HireManager::feeSecondsLeft() const {
  // The sum is made in signed 64 bits and cut at 0, so the result does not wrap once the period is
  // over. An unknown start also gives 0, so callers must look at feeStartTime() too.
  const std::int64_t left =
      std::int64_t{feeStartTime_} + StaffRules::kTipPeriod - TimeUtil::getServerSeconds();
  return static_cast<std::uint32_t>(std::max<std::int64_t>(left, 0));
}

void HireManager::setFeeStart(std::uint32_t time) {
  // An answer that comes after the waiter has left is stored as 0, so it cannot start a count for
  // nobody.
  feeStartTime_ = own_.at(StaffRules::Waiter) ? time : 0;
  skillsChanged.send();
}

void HireManager::sendSkillGetStartReq() {
  nextFeeQuery_ = rt::Runtime::current().clock().now() + kQueryPause;
  ask(scope_, &CSPkgBody::hireSkill, &CSHireSkillUnion::getStartingTimeReq, {},
      &CSHireSkillUnion::getStartingTimeRsp, [this](const cspkg::CSHireSkillGetStartingTimeRsp* start) {
        // A failed request changes nothing; if the time is still 0, onSecond() asks again after
        // the pause.
        if (start) setFeeStart(start->startSkillTime);
      });
}

void HireManager::collectFee(rt::Point from) {
  const HireInfo* waiter = own_.at(StaffRules::Waiter);
  // The waiter may have left while the button was still up, so the post is looked at again here.
  if (!waiter) return MsgBox::ShowMsgBox(kNobody);
  act(scope_, &CSPkgBody::hireSkill, &CSHireSkillUnion::getFeeReq, {}, &CSHireSkillUnion::getFeeRsp,
      {.busy = &collecting_,
       .take =
           [this, from, name = waiter->knownName()](const cspkg::CSHireSkillGetFeeRsp& fee) {
             // The answer begins the next period. Its later start hides the button through
             // skillsChanged and also meets the test for done below.
             setFeeStart(fee.startSkillTime);
             // The server's total holds it already; the player sees it land.
             InterfaceMgr::g_user->holdMoney(fee.addMoney);
             InterfaceMgr::g_user->setMoney(fee.totalMoney);
             MsgBox::ShowMsgBox(name + "努力工作为您赚到了额外小费！+" + std::to_string(fee.addMoney));
             InterfaceMgr::g_ui->flyMoney(fee.addMoney, from);
           },
       .isDone = [this, before = feeStartTime_] { return feeStartTime_ > before; },
       .refused = whySkillWasRefused,
       .over =
           [this](bool done) {
             // After a failure the start time held here may be wrong, so the button and the
             // countdown are set right by the server's own.
             if (!done) sendSkillGetStartReq();  // when they can be had
           }});
}

}  // namespace velora
