/*
 * Keeps two things for the player: broadcast news that is shown one piece at a time, and the
 * notices of the day with a record of which were seen. News goes from onBoardMessage into
 * pending_, moves to showing_ once its time has come, and leaves through getNextShowingMessage.
 * Gift news also feeds the list of winners. Notices are picked from the resource table and kept.
 * The time of the last news and the seen notices are saved for each account, and recall() has to
 * load them before they are compared or changed.
 */
#include "features/messages/SysMessageMgr.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "app/poll.schema.h"
#include "features/friends/IFriendList.h"
#include "features/party/RoseRules.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "wire/codes.schema.h"

namespace velora {

namespace {

// Of each account.
std::string newsFile(std::uint32_t account) {
  return "sysMsgHistroy" + std::to_string(account);
}
std::string noticesFile(std::uint32_t account) {
  return "adsHistroy" + std::to_string(account);
}

// The types count on from 3, so furniture is 4 and an outfit 5. Another type, or an id without a
// row, gives an empty name.
std::string prizeOf(const cspkg::CSBroadcastMsg& news) {
  enum { Item = 3, Furniture, Outfit };
  if (news.rewardsType == Item) {
    const auto* row = ResManager::row<cspkg::CSResPackage>(news.rewardsID);
    return row ? row->name : "";
  }
  if (news.rewardsType == Furniture) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(news.rewardsID);
    return row ? row->Name : "";
  }
  const auto* row = news.rewardsType == Outfit
                        ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(news.rewardsID))
                        : nullptr;
  return row ? row->name : "";
}

bool isNumber(const std::string& name) {
  return !name.empty() && name.find_first_not_of("0123456789") == std::string::npos;
}

}  // namespace

SysMessageMgr::SysMessageMgr() : store_(rt::Runtime::current().files()) {}

// Reads the files only when the account differs from the one loaded last, so it is cheap to call
// first everywhere.
void SysMessageMgr::recall() {
  const std::uint32_t account = InterfaceMgr::g_user->userid;
  if (account == account_) return;
  account_ = account;
  lastTime_ = store_.load(newsFile(account)).value.field("lastTime").integer();
  seen_.clear();
  const rt::Value notices = store_.load(noticesFile(account)).value;
  for (const rt::Value& notice : notices.field("histroy").list()) {
    seen_.push_back(static_cast<std::uint32_t>(notice.integer()));
  }
}

// --- news ---

std::string SysMessageMgr::masked(const std::string& name) {
  constexpr std::size_t kShortest = 5;  // digits of an account
  // Leading zeros don't count as digits: 0012345 has five and becomes 0012***, while 00012 has two
  // and stays. A name of zeros only finds no first digit and stays too.
  const std::size_t first = isNumber(name) ? name.find_first_not_of('0') : std::string::npos;
  const bool isAccount =
      first != std::string::npos && name.size() - first >= kShortest && name.substr(first) != "10000";
  return isAccount ? name.substr(0, name.size() - 3) + "***" : name;
}

std::string SysMessageMgr::textOf(const cspkg::CSBroadcastMsg& news) {
  switch (news.msgType) {
    case cspkg::CS_BROCAST_TYPE_PICSHOW:
      return "【" + news.name + "】人气急升，已经获得" + std::to_string(news.rewardsNum) + "票了!";
    case cspkg::CS_BROCAST_TYPE_OYLMPIC:
      return "激情赛场，为健儿喝彩【" + news.name + "】通过点星星获得金牌一枚！";
    case cspkg::CS_BROCAST_TYPE_FLOWER:
      // The number of roses is that of the last entry in kBunches, not one from the news.
      return "【" + news.name + "】送【" + news.nameTo + "】 " + std::to_string(kBunches.back().roses) +
             "朵玫瑰，祝福他们有缘终成眷属";
    case cspkg::CS_BROCAST_TYPE_GIVEGIFT:
      return "【" + masked(news.name) + "】与酒保畅快豪饮获得了" + prizeOf(news);
    default:
      return "";
  }
}

// Needs the name as it was sent: a masked account number would no longer equal the player's.
bool SysMessageMgr::isOwn(const cspkg::CSBroadcastMsg& news) {
  const GameUser& user = *InterfaceMgr::g_user;
  const std::string& nickname = user.personInfo.partyNickName;
  return news.name == (nickname.empty() ? std::to_string(user.userid) : nickname);
}

void SysMessageMgr::onBoardMessage(const cspkg::CSBroadcastMsgList& news) {
  // Fires only when this call fills the empty list, so later broadcasts don't repeat the event.
  if (notices_.empty() && !getAdsList().empty()) fire(EventDef::UI_UPDATE_UNREAD_ADS);
  recall();
  // The whole batch is measured against the time before it. With 5000 stored, items at 7 and then
  // 6 seconds are both taken; against the moving lastTime_ the second would be lost.
  const std::int64_t before = lastTime_;
  for (const auto& each : news.items) {
    // Widened before multiplying, as seconds since 1970 in milliseconds don't fit in 32 bits.
    const std::int64_t time = std::int64_t{each.broadcastTime} * 1000;
    if (time <= before) continue;
    lastTime_ = std::max(lastTime_, time);
    const std::string text = textOf(each);
    if (!text.empty()) pending_.push_back({.content = text, .nTime = time});
    // The player's own prizes enter the list through addMixerLuckyMsg.
    if (each.msgType == cspkg::CS_BROCAST_TYPE_GIVEGIFT && !isOwn(each)) {
      addWinner({masked(each.name), static_cast<int>(each.rewardsType), each.rewardsID});
    }
  }
  if (lastTime_ == before) return;
  store_.save(scope_, newsFile(account_), rt::Object{"news", {{"lastTime", lastTime_}}});
  checkShowMessage();
}

void SysMessageMgr::checkShowMessage() {
  const bool inParty = InterfaceMgr::g_partyState->isInParty();
  // What is still to come moves to the front and stays; what is due gathers from `due` on. Both
  // keep their order.
  const auto due = std::stable_partition(
      pending_.begin(), pending_.end(),
      [now = TimeUtil::getServerTime()](const SysMessage& each) { return each.nTime >= now; });
  std::copy_if(due, pending_.end(), std::back_inserter(showing_),
               [inParty](const SysMessage& each) { return inParty ? each.tzone : each.hzone; });
  // Everything due goes, even what the zone test left out, so news for the other zone is dropped
  // and not held back.
  pending_.erase(due, pending_.end());
  std::ranges::stable_sort(showing_, {}, &SysMessage::nTime);
  // Sorted oldest first, so the cut takes the latest ones.
  if (showing_.size() > MaxShowingLength) showing_.resize(MaxShowingLength);
}

std::optional<SysMessage> SysMessageMgr::getNextShowingMessage() {
  checkShowMessage();
  // Spoken messages come first: news waits until spoken_ is empty.
  for (auto* messages : {&spoken_, &showing_}) {
    if (messages->empty()) continue;
    SysMessage next = std::move(messages->front());
    messages->pop_front();
    return next;
  }
  return std::nullopt;
}

void SysMessageMgr::onRcvPartyBoardMsg(const std::string& text) {
  spoken_.push_back({.content = text,
                     .nTime = TimeUtil::getServerTime(),
                     .hzone = false,
                     .type = SysMessage::MESSAGE_SPEAKOUT});
}

// A nickname is entered as it is; the friend list's name, or else the account number, passes
// through masked().
void SysMessageMgr::addMixerLuckyMsg(int prizeType, std::uint32_t prizeID) {
  const GameUser& user = *InterfaceMgr::g_user;
  std::string name = user.personInfo.partyNickName;
  if (name.empty()) {
    const auto self = g_friendList->getMyInfo();
    name = masked(self ? self->name() : std::to_string(user.userid));
  }
  addWinner({name, prizeType, prizeID});
}

void SysMessageMgr::addWinner(DrawWin winner) {
  // Newest first, so the one dropped at the limit is the oldest.
  winners_.push_front(std::move(winner));
  if (winners_.size() > kMostWinners) winners_.pop_back();
}

// --- notices ---

const std::vector<cspkg::CSResNotice>& SysMessageMgr::getAdsList() {
  recall();
  if (!notices_.empty()) return notices_;
  for (const auto& row : ResManager::rows<cspkg::CSResNotice>()) {
    const bool isHere = row.terminalType == 0 || row.terminalType == 2;
    if (!isHere || !TimeUtil::isTimeInDuration(row.startTime, row.endTime)) continue;
    notices_.push_back(row);
    // The limit counts matching rows in table order; the sort below only arranges those picked,
    // lowest priority value first.
    if (notices_.size() == kMostNotices) break;
  }
  std::ranges::stable_sort(notices_, {}, &cspkg::CSResNotice::priority);
  return notices_;
}

bool SysMessageMgr::isAdsClick(std::uint32_t notice) const {
  return std::ranges::find(seen_, notice) != seen_.end();
}

void SysMessageMgr::setAdsClicked(std::uint32_t notice) {
  recall();
  // Keeps each id in seen_ once and spares a save and an event when a notice is shown again.
  if (isAdsClick(notice)) return;
  seen_.push_back(notice);
  store_.save(scope_, noticesFile(account_),
              rt::Object{"notices", {{"histroy", rt::List(seen_.begin(), seen_.end())}}});
  fire(EventDef::UI_UPDATE_UNREAD_ADS);
}

// Counts in notices_ as it stands, so the result is 0 until getAdsList has filled it.
int SysMessageMgr::getUnClickedNum() const {
  return static_cast<int>(
      std::ranges::count_if(notices_, [this](const auto& each) { return !isAdsClick(each.id); }));
}

namespace {
const JoinsGame<SysMessageMgr> joins(g_sysMessageMgr);
const Hears minute(&cspkg::CSOnTimerRsp::broadcastMsgList, &SysMessageMgr::onBoardMessage);
}  // namespace

}  // namespace velora
