#include "features/friends/close/CloseFriendsMgr.h"

#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "base/Log.h"
#include "core/EventCenter.h"
#include "features/friends/close/MarryMgr.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {

using cspkg::CSDearFriendCmd;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<CloseFriendsMgr> joins(closeFriends);

constexpr std::uint32_t kAskedLevel = 3;  // from here on the friend has a say

void say(const std::string& text) {
  InterfaceMgr::g_boxes->showUIOK(text);
}

void changed() {
  EventCenter::instance().fireAction({}, EventDef::UI_UPDATE_CLOSEFRIEND);
}

bool isPlayersSex(std::uint32_t outfit) {
  const auto* theirs = ResManager::findResAvatar(static_cast<std::int32_t>(outfit));
  const auto* own = ResManager::findResAvatar(static_cast<std::int32_t>(InterfaceMgr::dressup->avatarId()));
  return theirs && own && theirs->sex == own->sex;
}

void describe(CloseFriend& one, const BuddyInfo& buddy) {
  one.hasDetail = buddy.hasDetail();
  one.name = buddy.name();
  one.urlPortrait = buddy.urlPortrait;
  one.gender = buddy.gender;
  one.isSameSex = isPlayersSex(buddy.avatarID);
}

}  // namespace

void CloseFriendsMgr::initCloseFriends(const cspkg::CSDearFriendGetDearFriendRsp& state) {
  thresholds_.clear();
  if (const auto* rows = ResManager::getResCloseFriend()) {
    for (const auto& row : *rows) thresholds_.push_back(row.experience);
  }
  std::ranges::sort(thresholds_);
  if (state.friendUin.empty()) return;
  for (const auto& each : state.friendUin) {
    friends_.push_back({.kx = each.friendUin, .degree = each.value, .upgradeCount = each.upgradeLevel});
  }
  rt::the<MarryMgr>().takeState(state);
}

void CloseFriendsMgr::addDetails() {
  for (CloseFriend& one : friends_) {
    const auto buddy = friendList->getBuddyInfo(one.kx);
    if (!buddy) continue;
    describe(one, *buddy);
    one.level = std::min(getDegreeLv(one.degree), one.upgradeCount);
  }
}

// --- who ---

CloseFriend* CloseFriendsMgr::find(std::uint32_t uin) {
  const auto found = std::ranges::find(friends_, uin, &CloseFriend::kx);
  return found == friends_.end() ? nullptr : &*found;
}

const CloseFriend* CloseFriendsMgr::getCloseFriend(std::uint32_t uin) const {
  return const_cast<CloseFriendsMgr*>(this)->find(uin);
}

std::uint32_t CloseFriendsMgr::getMaxFriendsNum() const {
  const int level = InterfaceMgr::g_user->clubLevel;
  const std::uint32_t tier = InterfaceMgr::g_user->vipRights.level;
  return (level < 20 ? 1 : level < 30 ? 2 : 3) + (tier == 0 ? 0 : tier < 3 ? 1 : 2);
}

void CloseFriendsMgr::addNewFrd(std::uint32_t uin) {
  const auto buddy = friendList->getBuddyInfo(uin);
  if (!buddy || find(uin)) return;
  describe(friends_.emplace_back(CloseFriend{.kx = uin, .level = 1}), *buddy);
}

void CloseFriendsMgr::resetCloseness(std::uint32_t uin) {
  if (CloseFriend* one = find(uin)) {
    one->degree = 0;
    one->level = 1;
  }
}

void CloseFriendsMgr::remove(std::uint32_t uin) {
  std::erase_if(friends_, [uin](const CloseFriend& one) { return one.kx == uin; });
  changed();
}

// --- intimacy ---

int CloseFriendsMgr::getMaxCloseFriendLevel() const {
  std::uint32_t highest = 0;
  for (const CloseFriend& one : friends_) highest = std::max(highest, one.level);
  return static_cast<int>(highest);
}

std::uint32_t CloseFriendsMgr::getDegreeLv(std::uint32_t degree) const {
  return static_cast<std::uint32_t>(std::ranges::upper_bound(thresholds_, degree) - thresholds_.begin());
}

std::string CloseFriendsMgr::getRelationName(std::uint32_t uin) const {
  const CloseFriend* one = getCloseFriend(uin);
  const auto* row = one ? ResManager::findResCloseFriend(static_cast<std::int32_t>(one->level)) : nullptr;
  if (!row) return "";
  return one->isSameSex ? row->titile : row->titile2;
}

std::int64_t CloseFriendsMgr::getMaxExp(std::uint32_t uin) const {
  const CloseFriend* one = getCloseFriend(uin);
  if (!one || one->level == 0 || thresholds_.empty()) return -1;
  return thresholds_[std::min<std::size_t>(one->level, thresholds_.size() - 1)];
}

void CloseFriendsMgr::levelUp(std::uint32_t uin) {
  CloseFriend* one = find(uin);
  if (one && one->level < thresholds_.size() && one->degree >= getMaxExp(uin)) ++one->level;
}

void CloseFriendsMgr::addExp(std::uint32_t uin, std::uint32_t amount) {
  CloseFriend* one = find(uin);
  if (!one) return;
  const std::int64_t next = getMaxExp(uin);
  one->degree += amount;
  const bool reached = next >= 0 && one->degree >= next;
  const std::string name = rt::escapeMarkup(one->name);
  if (reached && one->level == kAskedLevel) {
    if (std::exchange(asked_, true)) return;
    InterfaceMgr::g_boxes->showUIYesNo(
        scope_,
        name + "与您完满了友好关系：\n等级" + std::to_string(one->level) + " " + getRelationName(uin) +
            "\n与TA进一步成为<font color = \"#00ff00\">等级" + std::to_string(one->level + 1) +
            "</font>的好友？",
        [this, uin] { opReq(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_APPLY, {uin}); }, {});
  } else if (reached && one->level < kAskedLevel) {
    ++one->level;
    say("【" + name + "】与您亲密等级达到：" + std::to_string(one->level) + "\n 获得亲密称号 " +
        getRelationName(uin));
  }
  changed();
}

// --- applying ---

bool CloseFriendsMgr::addIntoApplyList(std::uint32_t uin) {
  if (applyList_.size() + 1 + friends_.size() > getMaxFriendsNum() || inApplyList(uin)) return false;
  applyList_.push_back(uin);
  return true;
}

void CloseFriendsMgr::reqBecomeCloseFriend() {
  if (applyList_.empty()) return say("请选择1~5名好友");
  opReq(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY, applyList_);
}

void CloseFriendsMgr::delCloseFriend(std::uint32_t uin) {
  opReq(cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS, {uin});
}

void CloseFriendsMgr::opReq(std::uint8_t type, std::vector<std::uint32_t> uins) {
  ask(
      scope_, &CSPkgBody::dearFriend, &CSDearFriendCmd::actionReq, {.type = type, .uin = std::move(uins)},
      &CSDearFriendCmd::actionRsp,
      [this](const cspkg::CSDearFriendActionRsp* answer) {
        if (answer) return onAction(*answer);
        trace("no answer about a close friend");
      },
      "CloseFriendsMgr:opReq");
}

void CloseFriendsMgr::onAction(const cspkg::CSDearFriendActionRsp& answer) {
  switch (answer.errorCode) {
    case cspkg::CS_DEAR_FRIEND_ERROR_OK:
      return onDone(answer);
    case cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_BEEN:
      return say("您要添加的好友已经是您的亲密好友");
    case cspkg::CS_DEAR_FRIEND_ERROR_NOT_FRIEND:
      return say("您添加的对象并非您的好友");
    case cspkg::CS_DEAR_FRIEND_ERROR_FULL:
      return say("您或TA的亲密好友已经达到上限");
    case cspkg::CS_DEAR_FRIEND_ERROR_GENERAL:
      return say("操作失败");
    case cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED:
      say("您要删除的对象已将您从亲密好友中删除");
      return remove(answer.id);
  }
}

void CloseFriendsMgr::onDone(const cspkg::CSDearFriendActionRsp& answer) {
  switch (answer.type) {
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY:
      applyList_.clear();
      return say("亲密好友申请发送成功");
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE:
      addNewFrd(answer.id);
      return changed();
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_AGREE:
      levelUp(answer.id);
      return changed();
    case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS:
      say("删除亲密好友成功");
      return remove(answer.id);
  }
}

}  // namespace velora
