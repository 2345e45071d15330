/*
 * Keeps the player's close friends with their closeness and level. initCloseFriends fills friends_
 * and thresholds_ from the server's state and the tables; addDetails has to follow it, because
 * levels are worked out there, with the help of the friend list. Experience gained through addExp
 * raises levels below CloseRules::kFreely at once, while at that level the player is asked whether
 * to apply for the next. Applications and dismissals go out through opReq; onDone carries out what
 * the server accepted, and whyRefused turns its errors into text.
 */
#include "features/friends/close/CloseFriendsMgr.h"

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/club.schema.h"
#include "core/EventCenter.h"
#include "features/friends/close/CloseRules.h"
#include "features/friends/close/MarryMgr.h"
#include "features/friends/codes.schema.h"
#include "features/garden/IGardenHelp.h"
#include "features/messages/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"
#include "tables/tables.schema.h"

namespace velora {

using cspkg::CSDearFriendCmd;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<CloseFriendsMgr> joins(g_closeFriends);
const Hears told(&cspkg::CSClubRsp::dearFriendInfo, &CloseFriendsMgr::onOwned);

void say(const std::string& text) {
  InterfaceMgr::g_boxes->showUIOK(text);
}

void changed() {
  fire(EventDef::UI_UPDATE_CLOSEFRIEND);
}

// False also when either outfit has no row in the table; titleOf then picks the title for the
// other sex.
bool isPlayersSex(std::uint32_t outfit) {
  const auto* theirs = ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(outfit));
  const auto* own =
      ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(InterfaceMgr::dressup->avatarId()));
  return theirs && own && theirs->sex == own->sex;
}

void describe(CloseFriend& one, const BuddyInfo& buddy) {
  one.name = buddy.name();
  one.urlPortrait = buddy.urlPortrait;
  one.gender = buddy.gender;
  one.isSameSex = isPlayersSex(buddy.avatarID);
}

const cspkg::CSResCloseFriend* rowOf(std::uint32_t level) {
  return ResManager::row<cspkg::CSResCloseFriend>(static_cast<std::int32_t>(level));
}

std::string titleOf(std::uint32_t level, bool otherSex) {
  const auto* row = rowOf(level);
  return !row ? "" : otherSex ? row->titile2 : row->titile;
}

}  // namespace

void CloseFriendsMgr::initCloseFriends(const cspkg::CSDearFriendGetDearFriendRsp& state) {
  thresholds_.clear();
  for (const auto& row : ResManager::rows<cspkg::CSResCloseFriend>()) thresholds_.push_back(row.experience);
  // getDegreeLv searches this list by halves, which needs ascending order.
  std::ranges::sort(thresholds_);
  friends_.clear();
  if (state.friendUin.empty()) return;
  for (const auto& each : state.friendUin) {
    friends_.push_back({.kx = each.friendUin, .degree = each.value, .upgradeCount = each.upgradeLevel});
  }
  hasAddedCloseFrd_ = state.hasAddedDearFriend != 0;
  rt::the<MarryMgr>().takeState(state);
}

void CloseFriendsMgr::addDetails() {
  for (CloseFriend& one : friends_) {
    const auto buddy = g_friendList->getBuddyInfo(one.kx);
    if (!buddy) continue;
    describe(one, *buddy);
    one.hasDetail = true;
    // Closeness alone is not enough: upgradeCount caps the level. With closeness for level 6 but
    // an upgradeCount of 5, the level is 5.
    one.level = std::min(getDegreeLv(one.degree), one.upgradeCount);
  }
}

void CloseFriendsMgr::onOwned(const cspkg::CSDearFriendGetDearFriendRsp& state) {
  // Thresholds are first loaded by initCloseFriends, so a state that comes before the first call
  // of it is ignored.
  if (thresholds_.empty()) return;
  initCloseFriends(state);
  addDetails();
}

// --- who ---

CloseFriend* CloseFriendsMgr::find(std::uint32_t uin) {
  const auto found = std::ranges::find(friends_, uin, &CloseFriend::kx);
  return found == friends_.end() ? nullptr : &*found;
}

const CloseFriend* CloseFriendsMgr::getCloseFriend(std::uint32_t uin) const {
  return const_cast<CloseFriendsMgr*>(this)->find(uin);
}

std::uint32_t CloseFriendsMgr::getNormalMaxNum() const {
  return CloseRules::ofClub(InterfaceMgr::g_user->clubLevel);
}

std::uint32_t CloseFriendsMgr::getVipAddNum() const {
  return memberRights().closeFriend;
}

// Does nothing for somebody whom the friend list doesn't know yet, since name, picture and outfit
// come from there.
void CloseFriendsMgr::addNewFrd(std::uint32_t uin) {
  const auto buddy = g_friendList->getBuddyInfo(uin);
  if (!buddy) return;
  CloseFriend one{.kx = uin, .level = 1, .hasDetail = buddy->hasDetail()};
  describe(one, *buddy);
  addCloseFriend(std::move(one));
}

void CloseFriendsMgr::addCloseFriend(CloseFriend one) {
  if (find(one.kx)) return;
  // The exchange sets the flag and tells its old value, so the garden is set up for the first
  // close friend only. The check for duplicates stands before it, so that a repeated friend
  // doesn't set it off.
  if (!std::exchange(hasAddedCloseFrd_, true)) g_gardenHelp->initFirstGarden();
  friends_.push_back(std::move(one));
}

bool CloseFriendsMgr::rmvCloseFriend(std::uint32_t uin) {
  return std::erase_if(friends_, [uin](const CloseFriend& one) { return one.kx == uin; }) > 0;
}

void CloseFriendsMgr::resetCloseness(std::uint32_t uin) {
  if (CloseFriend* one = find(uin)) {
    one->degree = 0;
    one->level = 1;
  }
}

// --- intimacy ---

int CloseFriendsMgr::getMaxCloseFriendLevel() const {
  std::uint32_t highest = 0;
  for (const CloseFriend& one : friends_) highest = std::max(highest, one.level);
  return static_cast<int>(highest);
}

// Counts the thresholds that are not above the closeness. With 0, 100 and 300, a closeness of 99
// gives level 1, and 100 gives level 2.
std::uint32_t CloseFriendsMgr::getDegreeLv(std::uint32_t degree) const {
  return static_cast<std::uint32_t>(std::ranges::upper_bound(thresholds_, degree) - thresholds_.begin());
}

std::uint32_t CloseFriendsMgr::getCurLvDegree(std::uint32_t level, std::uint32_t degree) const {
  // What was gained within the level: 130 with a threshold of 100 gives 30. The min keeps the
  // unsigned difference from wrapping round when closeness is below the threshold, and gives 0.
  return level == 0 ? 0 : degree - std::min(degree, getMaxExpByLv(level));
}

std::string CloseFriendsMgr::getRelationName(std::uint32_t uin) const {
  const CloseFriend* one = getCloseFriend(uin);
  return one ? titleOf(one->level, !one->isSameSex) : "";
}

// The title for a closeness that need not belong to a friend in friends_; `most` caps the level as
// upgradeCount does in addDetails.
std::string CloseFriendsMgr::getRelationByDegree(bool otherSex, std::uint32_t most,
                                                 std::uint32_t degree) const {
  return titleOf(std::min(getDegreeLv(degree), most), otherSex);
}

std::uint32_t CloseFriendsMgr::getMaxExpByLv(std::uint32_t level) const {
  const auto* row = rowOf(std::min(level, getMaxLv()));
  return row ? row->experience : 0;
}

std::int64_t CloseFriendsMgr::getMaxExp(std::uint32_t uin) const {
  const CloseFriend* one = getCloseFriend(uin);
  // At the highest level the clamp yields that level's own row, not -1. -1 is left for somebody
  // who is no close friend, for level 0 and for a missing row.
  const auto* next = one && one->level > 0 ? rowOf(std::min(one->level + 1, getMaxLv())) : nullptr;
  return next ? std::int64_t{next->experience} : -1;
}

// Signed, because closeness can pass the threshold: 100 needed and 130 held gives -30. Zero or
// less means that the next level is reached; -1 also stands for no close friend or level 0.
std::int64_t CloseFriendsMgr::getNeedExpBy(std::uint32_t uin) const {
  const CloseFriend* one = getCloseFriend(uin);
  return one && one->level > 0 ? getMaxExp(uin) - one->degree : -1;
}

bool CloseFriendsMgr::canLvUp(std::uint32_t uin) const {
  const CloseFriend* one = getCloseFriend(uin);
  return (!one || one->level < getMaxLv()) && getNeedExpBy(uin) <= 0;
}

void CloseFriendsMgr::levelUp(std::uint32_t uin) {
  CloseFriend* one = find(uin);
  if (one && canLvUp(uin)) ++one->level;
}

void CloseFriendsMgr::addExp(std::uint32_t uin, std::uint32_t amount) {
  CloseFriend* one = find(uin);
  if (!one) return;
  // Taken before the level can rise below, as it depends on the level. One call raises it by one
  // at most, however large the amount.
  const std::int64_t next = getMaxExp(uin);
  one->degree += amount;
  const bool reached = next >= 0 && one->degree >= next;
  // The name is another player's text and the boxes read markup, so tags in it must show as plain
  // characters.
  const std::string name = rt::escapeMarkup(one->name);
  // Worked out only when called: the question names the present level's title, the message after
  // the rise names the new one.
  const auto title = [&] { return rt::escapeMarkup(getRelationName(uin)); };
  if (reached && one->level == CloseRules::kFreely) {
    // Experience keeps coming while the threshold stays passed, so without this flag each gain
    // would open the question again. opReq resets it when the application fails.
    if (!std::exchange(asked_, true))
      InterfaceMgr::g_boxes->showUIYesNo(
          scope_,
          name + "与您完满了友好关系：\n等级" + std::to_string(one->level) + " " + title() +
              "\n与TA进一步成为<font color = \"#00ff00\">等级" + std::to_string(one->level + 1) +
              "</font>的好友？",
          [this, uin] { opReq(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_APPLY, {uin}); }, {});
  } else if (reached && one->level < CloseRules::kFreely) {
    ++one->level;
    say("【" + name + "】与您亲密等级达到：" + std::to_string(one->level) + "\n 获得亲密称号 " + title());
  }
  changed();
}

// --- applying ---

bool CloseFriendsMgr::addIntoApplyList(std::uint32_t uin) {
  // Those picked count as if all of them had accepted. With room for 5, 3 friends and 1 picked,
  // one more fits (1 + 1 + 3) and the next is refused.
  if (applyList_.size() + 1 + friends_.size() > getMaxFriendsNum() || inApplyList(uin)) return false;
  applyList_.push_back(uin);
  return true;
}

void CloseFriendsMgr::reqBecomeCloseFriend() {
  if (applyList_.empty()) return say("请选择1~5名好友");
  // The picked ones stay in applyList_ until onDone takes out those that were sent.
  initApplyList(applyList_);
  opReq(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY, applyList_);
}

void CloseFriendsMgr::delCloseFriend(std::uint32_t uin) {
  opReq(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS, {uin});
}

void CloseFriendsMgr::opReq(std::uint8_t type, const std::vector<std::uint32_t>& uins) {
  // A dismissal can be recognised by the friend being gone from friends_, so only that type gets a
  // check. It reads uins.front(), so a dismissal needs at least one number.
  std::function<bool()> isDone;  // of an application nothing tells
  if (type == cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS) {
    isDone = [this, uins] { return !isCloseFriend(uins.front()); };
  }
  act(scope_, &CSPkgBody::dearFriend, &CSDearFriendCmd::actionReq, {.type = type, .uin = uins},
      &CSDearFriendCmd::actionRsp,
      {.busy = &acting_,
       .take = [this, uins](const cspkg::CSDearFriendActionRsp& answer) { onDone(answer, uins); },
       .isDone = std::move(isDone),
       .refused = [this, uins](wire::Said said) { return whyRefused(said.code, uins); },
       .over =
           [this, type](bool done) {
             // Lets addExp put the question again after an application for the next level that
             // didn't succeed.
             if (!done && type == cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_APPLY) asked_ = false;
           },
       .fine = cspkg::CS_DEAR_FRIEND_ERROR_OK});
}

Obstacle CloseFriendsMgr::whyRefused(std::uint32_t error, const std::vector<std::uint32_t>& uins) {
  switch (error) {
    case cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_BEEN:
      return {.text = "您要添加的好友已经是您的亲密好友"};
    case cspkg::CS_DEAR_FRIEND_ERROR_NOT_FRIEND:
      return {.text = "您添加的对象并非您的好友"};
    case cspkg::CS_DEAR_FRIEND_ERROR_FULL:
      return {.text = "您或TA的亲密好友已经达到上限"};
    case cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED:
      // The other side has ended it already, so the refusal still removes the friend here, just as
      // a successful dismissal would.
      rmvCloseFriend(uins.front());
      changed();
      return {.text = "您要删除的对象已将您从亲密好友中删除"};
    default:
      return {.text = "操作失败"};
  }
}

void CloseFriendsMgr::onDone(const cspkg::CSDearFriendActionRsp& answer,
                             const std::vector<std::uint32_t>& uins) {
  // Types without a case change nothing here. An accepted UPGRADE_APPLY is one: the level rises
  // only with UPGRADE_AGREE.
  switch (answer.type) {
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY:
      for (const std::uint32_t uin : uins) rmvFromApplyList(uin);  // others may have been picked meanwhile
      return MsgBox::ShowMsgBox("亲密好友申请发送成功");
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE:
      addNewFrd(answer.id);
      return changed();
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_AGREE:
      levelUp(answer.id);
      return changed();
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS:
      MsgBox::ShowMsgBox("删除亲密好友成功");
      rmvCloseFriend(answer.id);
      return changed();
  }
}

}  // namespace velora
