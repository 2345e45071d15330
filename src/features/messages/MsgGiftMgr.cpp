/*
 * Keeps the player's messages in lists, sends the answers to them and gives or asks for gifts. A
 * full read replaces the lists; between reads, confirmed answers change them locally, credit the
 * player and end in changed(), which makes the screens redraw. Such changes also count up
 * changes_, by which a read that set out earlier is recognised as outdated and repeated. Gifts
 * given and asked for are noted per day, and mayGive consults those notes before another one is
 * offered or sent.
 */
#include "features/messages/MsgGiftMgr.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/Prizes.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "features/friends/IFriendList.h"
#include "features/messages/GiftRecvTip.h"
#include "features/messages/MessageTexts.h"

#include "features/messages/UIMsgGift.h"
#include "features/messages/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/legacy/GiftTip.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

using cspkg::CSMessage;
using cspkg::CSPkgBody;

namespace {

constexpr std::int64_t kReadAgain = 10'000;  // ms

/// Gold for each friend that gets it.
std::uint32_t priceOf(const cspkg::CSResPackage& gift) {
  // 0 means free, and callers then send without asking the player to confirm a price.
  return gift.isTreasure && gift.canBuyInGold ? gift.priceInGold : 0;
}

bool contains(const std::vector<std::uint32_t>& uins, std::uint32_t uin) {
  return std::ranges::find(uins, uin) != uins.end();
}

/// As the prizes number it; 0 for what is none.
std::uint32_t prizeOf(std::uint32_t type) {
  switch (type) {
    case cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXP:
      return Prize::Experience;
    case cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_VIDEO_GOLD:
    case cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXCHANGED_GOLD:
      return Prize::Gold;
    default:
      // Types up to FASION keep their number, so these codes and the numbers in Prize have to
      // agree. What lies above and isn't listed becomes 0 and is not credited.
      return type <= cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_FASION ? type : 0;
  }
}

/// Credits what was in a package. Of a few things it makes a box, from which the money flies.
void showPackage(const std::vector<cspkg::CSMessageGiftPackageItem>& items) {
  constexpr std::size_t kRoom = 6;
  const bool fits = items.size() <= kRoom;
  std::vector<Prize> prizes;
  std::vector<GiftEntry> gifts;
  for (const auto& item : items) {
    const std::uint32_t kind = prizeOf(item.type);
    gifts.push_back(
        {kind == Prize::Experience ? GiftEntry::EXPERIENCE : static_cast<int>(kind), item.id, item.count});
    // Money for the box goes through holdMoney and is left out of the prizes, so that it isn't
    // handed to both. With more than six items there is no box, and money is granted like the
    // rest.
    if (fits && kind == Prize::Money) {
      InterfaceMgr::g_user->holdMoney(item.count);
    } else if (kind != 0) {
      prizes.push_back({kind, item.id, item.count, item.endUseTime});
    }
  }
  // Needed in both cases, since it grants the prizes; only the plain text uses the names it
  // returns.
  const std::string names = grantPrizes(prizes);
  if (!fits) return GameUtil::showUIOK("您获得了：" + names);
  InterfaceMgr::g_nuiDialog->showNUI<GiftTip>()->setContext(gifts);
}

/// Close friends and weddings have no screens here.
bool isShown(const CSMessage& message) {
  // Both ends of the range are left out too.
  return message.msgType < cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY ||
         message.msgType > cspkg::CS_MSGTYPE_MARRY_INVITE;
}

/// For deeds whose outcome can't be seen in passing.
bool sayIf(bool done) {
  if (done) MsgBox::ShowMsgBox("处理成功");
  return done;
}

}  // namespace

// --- the lists ---

void MsgGiftMgr::onGetMsg(const cspkg::CSMessageInfo& info) {
  // The history of the day comes with the messages, so until a first read it is unknown who has
  // already been given something.
  day_ = {info.messageOut.sendHis.Uins, info.messageOut.wantHis.Uins};
  // One time for two uses: today() compares dayTime_ to notice a new day, and showGiftUI takes
  // readAt_ to judge how fresh the lists are.
  dayTime_ = readAt_ = TimeUtil::getServerTime();

  const auto newestFirst = [](const cspkg::CSMessageList& list) {
    // Copied from the back, because the server's lists run from old to new.
    Messages messages;
    std::copy_if(list.msgs.rbegin(), list.msgs.rend(), std::back_inserter(messages), isShown);
    return messages;
  };
  friends_ = newestFirst(info.messageIn.frdMsg);
  gifts_.clear();
  packages_.clear();
  // Presents that contain a package are shown among the packages, though they arrive in the list
  // of gifts.
  for (CSMessage& gift : newestFirst(info.messageIn.sendMsg)) {
    (gift.itemType == cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE ? packages_ : gifts_).push_back(std::move(gift));
  }
  // Gifts and wishes become one list, newest first. merge needs both inputs in that order already:
  // gifts of times 9 and 5 and a wish of 7 give 9, 7, 5. The exchange empties gifts_ so that it
  // can take the result.
  const Messages wishes = newestFirst(info.messageIn.wantMsg), given = std::exchange(gifts_, {});
  std::ranges::merge(
      given, wishes, std::back_inserter(gifts_), std::ranges::greater(),
      [](const CSMessage& each) { return each.time.low(); },
      [](const CSMessage& each) { return each.time.low(); });
  std::ranges::move(newestFirst(info.messageIn.giftPackageMsg), std::back_inserter(packages_));

  notices_.clear();
  for (const auto& notice : info.messageIn.frdmsgInfo.message) {
    // A notice has no id of its own. Its place in the list goes into itemId, and delMsg sends such
    // a place to the server.
    notices_.push_back({.opUin = wire::UInt64(0, notice.uin),
                        .msgType = cspkg::CS_MSGTYPE_FRDMSG_INFO,
                        .status = cspkg::CS_MSGSTATUS_NEW,
                        .itemId = static_cast<std::uint32_t>(notices_.size())});
  }
  known_ = true;
  lookForSenders();
  changed();
  // The flag is cleared before the window opens, so one request opens it once.
  if (std::exchange(showGiftUI_, false)) openGiftUI();
}

void MsgGiftMgr::lookForSenders() {
  if (g_friendList->getBuddiesInfo().empty()) return;  // the list that comes will have them
  const auto isNew = [this](const CSMessage& each) {
    // For packages opUin may be a quantity, so they have no sender to look for.
    const std::uint32_t uin = MessageTexts::isPackage(each) ? 0 : each.opUin.low();
    // insert comes last, so only numbers missing from the friend list are remembered. A sender who
    // stays unknown is therefore sought once and doesn't cause a refresh with every read.
    return uin != 0 && !g_friendList->getBuddyInfo(uin) && sought_.insert(uin).second;
  };
  const bool anyNew =
      std::ranges::any_of(std::array{&friends_, &gifts_, &notices_},
                          [&](const Messages* list) { return std::ranges::any_of(*list, isNew); });
  if (anyNew) fire(EventDef::UI_REFRESH_FRIENDS);
}

void MsgGiftMgr::sendGetAllMsg() {
  if (reading_) {
    // The running read will then find a different count when it arrives, and starts again instead
    // of filling the lists.
    ++changes_;  // what is on its way may be too old
    return;
  }
  reading_ = true;
  ask(scope_, &CSPkgBody::message, &Cmd::msgInfoReq, 1, &Cmd::msgInfoRsp,
      [this, before = changes_](const cspkg::CSMessageInfo* info) {
        reading_ = false;
        // If the read set out at count 4 and a gift was answered meanwhile, changes_ is 5, and the
        // old lists would bring that message back. The return leaves showGiftUI_ set, so the
        // window opens after the repeated read.
        if (info && before != changes_) return sendGetAllMsg();
        if (info) {
          onGetMsg(*info);
        } else {  // without them the player misses what has come
          rt::Runtime::current().timers().after(scope_, kReadAgain, [this] { sendGetAllMsg(); });
        }
        // Only matters after a failure: the window shouldn't pop up when a later attempt succeeds.
        showGiftUI_ = false;
      });
}

int MsgGiftMgr::getMsgNum() const {
  return static_cast<int>(friends_.size() + gifts_.size() + packages_.size());
}

MsgGiftMgr::Messages MsgGiftMgr::giftsMsg() const {
  Messages gifts = gifts_;
  // Wishes and accepted gifts that can't be answered now move to the end. Within both parts the
  // order by time stays, and only the copy is sorted.
  std::ranges::stable_partition(gifts, [this](const CSMessage& each) {
    const bool isWish = each.msgType == cspkg::CS_MSGTYPE_WANTPRESENT;
    const bool canReturn = !isWish && each.status == cspkg::CS_MSGSTATUS_DONE;
    return !(isWish || canReturn) || !mayGive(each.opUin.low(), each.itemId);
  });
  return gifts;
}

void MsgGiftMgr::changed() {
  fire(EventDef::MOBILE_UPDATE_MSGCOUNT);
}

void MsgGiftMgr::end(const CSMessage& message, Outcome outcome) {
  // With Open the message keeps its place; the caller has already changed its status.
  if (outcome != Open) {
    for (Messages* list : {&friends_, &gifts_, &packages_}) {
      std::erase_if(*list, [&](const CSMessage& each) { return keyOf(each) == keyOf(message); });
    }
  }
  ++changes_;
  // Listeners hear the outcome before the redraw is announced, so a row can begin to fade while it
  // still exists.
  answered.send(message, outcome);
  changed();
}

// --- answering ---

template <class Request, class Answer>
void MsgGiftMgr::answer(const CSMessage& message, Request Cmd::*request,
                        std::type_identity_t<typename Request::Value> value, Answer Cmd::*member,
                        std::type_identity_t<std::function<void(const typename Answer::Value&)>> take) {
  // Each message has its own entry in waiting_, so several can be answered side by side but none
  // twice at a time. The entry is erased when the deed is over, whichever way it went. Where
  // isDone is asked, the lists decide: the deed has worked if the message is gone or its status
  // has changed.
  const bool sent = act(scope_, &CSPkgBody::message, request, std::move(value), member,
                        {.busy = &waiting_[keyOf(message)],
                         .take = std::move(take),
                         .isDone = [this, message] { return sayIf(!isThere(message)); },
                         .refused = [](wire::Said) { return Obstacle{.text = "处理失败", .isNews = true}; },
                         .over =
                             [this, message](bool) {
                               waiting_.erase(keyOf(message));
                               changed();
                             }});
  // Redraws so that the row's buttons turn grey while the request is out.
  if (sent) changed();
}

bool MsgGiftMgr::isThere(const CSMessage& message) const {
  const auto isIt = [&message](const CSMessage& each) {
    // The status counts too: an accepted gift keeps its key but goes from NEW to DONE, and has to
    // pass as answered.
    return keyOf(each) == keyOf(message) && each.status == message.status;
  };
  return std::ranges::any_of(std::array{&friends_, &gifts_, &packages_},
                             [&](const Messages* list) { return std::ranges::any_of(*list, isIt); });
}

void MsgGiftMgr::sendFetchMsg(const CSMessage& message) {
  const bool isPackage = message.msgType == cspkg::CS_MSGTYPE_GIFT_PACKAGE;
  // Only these packages are asked for by msgId and answered with their contents. The others, such
  // as a present that holds a package, take the general request below, whose answer is a bare
  // number.
  if (isPackage && message.itemType >= cspkg::CS_MSGITEMTYPE_ITEM &&
      message.itemType <= cspkg::CS_MSGITEMTYPE_VIDEO_GOLD) {
    return answer(
        message, &Cmd::getGiftPackageReq, message.msgId, &Cmd::getGiftPackageRsp,
        [this, message](const cspkg::CSMessageGiftPackage& package) { onGetPackage(message, package); });
  }
  answer(message, &Cmd::getPriseReq, idOf(message), &Cmd::getPriseRsp,
         [this, message](std::int32_t) { onFetched(message); });
}

void MsgGiftMgr::onFetched(const CSMessage& message) {
  GameUser& user = *InterfaceMgr::g_user;
  const std::uint32_t type = message.msgType;
  if (type == cspkg::CS_MSGTYPE_GIFT_PACKAGE || message.itemType == cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE) {
    end(message, Done);
    return InterfaceMgr::g_client->askOwned(scope_);  // the answer doesn't say what was in it
  }
  // What itemId means depends on the type: an amount of money for wages, experience for a served
  // guest, an item's id for presents. The comparison with HELPPRESENT relies on the present types
  // having the lowest codes; a type that fits no branch credits nothing.
  if (MessageTexts::isWage(type)) {
    user.addMoney(message.itemId);
  } else if (type == cspkg::CS_MSGTYPE_SERVE_GUEST) {
    user.addExp(message.itemId);
  } else if (type <= cspkg::CS_MSGTYPE_HELPPRESENT) {
    user.addToBag(message.itemId, 1);
    fire(EventDef::UI_UPDATE_BAG);
  }
  if (type != cspkg::CS_MSGTYPE_SENDPRESENT && type != cspkg::CS_MSGTYPE_HELPPRESENT) {
    return end(message, Done);
  }
  // The copy with the new status is what the listeners get, so the row changes from accepting to
  // returning. The entry in gifts_ is changed as well, or the next redraw would offer the gift for
  // fetching again.
  CSMessage accepted = message;  // stays, to be returned
  accepted.status = cspkg::CS_MSGSTATUS_DONE;
  for (CSMessage& each : gifts_) {
    if (keyOf(each) == keyOf(message)) each.status = accepted.status;
  }
  end(accepted, Open);
}

void MsgGiftMgr::onGetPackage(const CSMessage& message, const cspkg::CSMessageGiftPackage& package) {
  if (package.items.empty()) return InterfaceMgr::g_client->askOwned(scope_);
  showPackage(package.items);
  end(message, Done);
}

void MsgGiftMgr::sendReturnMsg(const CSMessage& gift) {
  if (leftToGive() <= 0) return GameUtil::showUIOK("今日送礼数量已达上限，无法回赠哦！");
  giveBack(gift, false);
}

void MsgGiftMgr::sendHelpMsg(const CSMessage& wish) {
  if (leftToGive() <= 0) return GameUtil::showUIOK("今日送礼数量已达上限，无法帮助哦！");
  giveBack(wish, true);
}

void MsgGiftMgr::giveBack(const CSMessage& message, bool help) {
  // Asked again at the tap, since gold, the day's history or the day itself may have changed since
  // the button was drawn.
  if (const Obstacle obstacle = mayGive(message.opUin.low(), message.itemId)) return obstacle.tell();
  const auto send = [this, message, help] { give(message, help); };
  const auto* gift = ResManager::row<cspkg::CSResPackage>(message.itemId);
  if (!gift || priceOf(*gift) == 0) return send();
  // The gift's name is escaped because the dialog's text is read as markup. The price is passed as
  // a negative amount, being a cost.
  GameUtil::showMoneyUIYesNo(scope_, "送出" + rt::escapeMarkup(gift->name) + "需要花费金币",
                             -std::int64_t{priceOf(*gift)}, send, false);
}

void MsgGiftMgr::give(const CSMessage& message, bool help) {
  const std::uint32_t uin = message.opUin.low();
  // Runs when the server has confirmed, so a refused gift costs no gold and doesn't use up the
  // friend for today.
  const auto done = [this, message, uin](std::int32_t) {
    if (const auto* gift = ResManager::row<cspkg::CSResPackage>(message.itemId)) {
      InterfaceMgr::g_user->addGold(-std::int64_t{priceOf(*gift)});
    }
    // Called for its effect: if the day has turned, it empties the history first. Without it the
    // friend would be noted under yesterday and lost at the next call.
    today();
    day_.given.insert(day_.given.begin(), uin);
    end(message, Done);
  };
  if (help) {
    answer(message, &Cmd::helpReq, {.uin = uin, .msgId = idOf(message)}, &Cmd::helpRsp, done);
  } else {
    answer(message, &Cmd::returnReq, {.uin = uin, .msgId = idOf(message)}, &Cmd::returnRsp, done);
  }
}

void MsgGiftMgr::sendDelMsg(const CSMessage& message) {
  answer(message, &Cmd::delMsgReq, idOf(message), &Cmd::delMsgRsp,
         [this, message](std::int32_t) { end(message, Ignored); });
}

void MsgGiftMgr::sendFetchAll() {
  act(scope_, &CSPkgBody::message, &Cmd::getAllReq, 0, &Cmd::getAllRsp,
      {.busy = &fetchingAll_,
       .take = [this](const cspkg::CSGetAllRsp& got) { onAllFetched(got); },
       .isDone = [this, before = getMsgNum()] { return sayIf(getMsgNum() < before); },
       .refused = "处理失败",
       .over = [this](bool) { changed(); }});
}

void MsgGiftMgr::onAllFetched(const cspkg::CSGetAllRsp& got) {
  GameUser& user = *InterfaceMgr::g_user;
  user.addMoney(got.money);
  if (got.exp != 0) user.addExp(got.exp);
  for (const auto& item : got.goods) user.addToBag(item.id, static_cast<int>(item.num));
  fire(EventDef::UI_UPDATE_BAG);
  // The notices stay, as they aren't part of what is fetched here.
  friends_.clear();
  gifts_.clear();
  packages_.clear();
  // A read already under way would bring back what has just been fetched, so it has to count as
  // outdated.
  ++changes_;
  changed();
  InterfaceMgr::g_nuiDialog->getNUI<GiftRecvTip>()->showInfo(got);
  sendGetAllMsg();  // some have to be answered one by one
}

void MsgGiftMgr::delMsg(std::uint32_t index) {
  act(scope_, &CSPkgBody::message, &Cmd::delInfoMsgReq, index, &Cmd::delInfoMsgRsp,
      {.busy = &dismissing_,  // places move
       .take =
           [this, index](std::uint32_t) {
             if (index == kAllNotices) {
               notices_.clear();
             } else if (index < notices_.size()) {
               notices_.erase(notices_.begin() + index);
             }
             // The server goes by places, so those behind a deleted notice move up: after deleting
             // 1 of 0, 1, 2 the old 2 becomes 1.
             for (std::uint32_t i = 0; i < notices_.size(); ++i) notices_[i].itemId = i;
             ++changes_;
             changed();
           },
       .isDone = [this, before = notices_.size()] { return notices_.size() < before; },
       .refused = [](wire::Said said) { return said.code != 0 ? "找不到该消息" : "处理留言失败"; }});
}

// --- giving ---

const MsgGiftMgr::Day& MsgGiftMgr::today() const {
  const std::int64_t now = TimeUtil::getServerTime();
  // The history holds for one day of server time. The first call after midnight empties it, which
  // makes friends available again without a new read.
  if (!TimeUtil::isSameDaye(dayTime_, now)) {
    day_ = {};
    dayTime_ = now;
  }
  return day_;
}

Obstacle MsgGiftMgr::mayChoose(const cspkg::CSResPackage& gift) {
  if (const Obstacle obstacle = needsLevel(static_cast<int>(gift.unLockLevel))) return obstacle;
  if (g_friendList->getBuddiesNum() >= static_cast<int>(gift.unLockFriendCount)) return Obstacle::none();
  return {.text = "需要好友数量" + std::to_string(gift.unLockFriendCount)};
}

// Obstacles are checked in a fixed order and the first one is returned: the gift itself, gold,
// level and number of friends, then the day's history.
Obstacle MsgGiftMgr::mayGive(std::uint32_t uin, std::uint32_t item) const {
  const GameUser& user = *InterfaceMgr::g_user;
  const auto* gift = ResManager::row<cspkg::CSResPackage>(item);
  if (!gift || !gift->canFetchByFriend) return {.text = "这个礼物不能给好友发送！"};
  if (const Obstacle poor = needsGold(priceOf(*gift))) return poor;
  if (const Obstacle locked = mayChoose(*gift)) return locked;
  // Before the first read the history is unknown, so nothing may be given yet. The player's own
  // number is turned down in the same way.
  if (!known_ || uin == user.userid || contains(today().given, uin)) {
    return {.text = "您今天已经给该好友送过礼物，无法再送！"};
  }
  return Obstacle::none();
}

std::vector<GiftFriendInfo> MsgGiftMgr::friendsWithout(const std::vector<std::uint32_t>& done) const {
  std::vector<GiftFriendInfo> left;
  if (!known_) return left;
  bool isKing = !g_friendList->isKingFriend();  // who stands first, but can't be given anything then
  for (const auto& each : g_friendList->getBuddiesInfo()) {
    // exchange makes this true for the first entry at most, and it stands on the left so that the
    // first entry uses it up in any case.
    if (std::exchange(isKing, false) || each->uinKX == InterfaceMgr::g_user->userid) continue;
    if (contains(done, each->uinKX)) continue;
    left.push_back({.uinKX = each->uinKX,
                    .level = static_cast<int>(each->level),
                    .name = each->name(),
                    .urlPortrait = each->urlPortrait});
  }
  return left;
}

bool MsgGiftMgr::sendNewSendMsg(const std::vector<std::uint32_t>& friends, const cspkg::CSResPackage& gift) {
  // Each friend costs the full price: 3 friends at 20 gold make 60. Both factors are 64 bits wide,
  // so a long list can't overflow.
  const std::int64_t price = std::int64_t{priceOf(gift)} * static_cast<std::int64_t>(friends.size());
  if (const Obstacle poor = needsGold(price)) return poor.tell(), false;
  // The friends are copied but the gift is held by reference, and the player may confirm much
  // later. Callers must pass a gift that lives on, such as a row of the tables.
  const auto send = [this, friends, &gift] { return sendNew(cspkg::CS_MSGTYPE_SENDPRESENT, friends, gift); };
  if (price == 0) return send();
  GameUtil::showMoneyUIYesNo(
      scope_,
      "给" + std::to_string(friends.size()) + "位好友送出" + rt::escapeMarkup(gift.name) + "需要花费金币",
      -price, send, false);
  // Nothing has been sent yet at this point; how it ends is told through `sent`.
  return false;
}

bool MsgGiftMgr::sendNewWantMsg(const std::vector<std::uint32_t>& friends, const cspkg::CSResPackage& gift) {
  return sendNew(cspkg::CS_MSGTYPE_WANTPRESENT, friends, gift);
}

bool MsgGiftMgr::sendNew(std::uint32_t type, const std::vector<std::uint32_t>& friends,
                         const cspkg::CSResPackage& gift) {
  const bool gives = type == cspkg::CS_MSGTYPE_SENDPRESENT;
  // Asking for a gift costs nothing, so addGold below gets 0 for a wish.
  const std::int64_t price =
      gives ? std::int64_t{priceOf(gift)} * static_cast<std::int64_t>(friends.size()) : 0;
  // The list of friends must not be empty, because isDone looks for the first of them in the day's
  // history. Giving and asking have separate busy flags and don't block each other.
  return act(
      scope_, &CSPkgBody::message, &Cmd::newMsgReq,
      {.targetUin = friends, .msgType = type, .itemType = cspkg::CS_MSGITEMTYPE_ITEM, .itemId = gift.id},
      &Cmd::newMsgRsp,
      {.busy = gives ? &giving_ : &wanting_,
       .take =
           [this, gives, friends, price](std::int32_t) {
             // As in give, a new day has to empty the history before anything is added to it.
             today();
             auto& history = gives ? day_.given : day_.asked;
             for (const std::uint32_t uin : friends) history.insert(history.begin(), uin);
             InterfaceMgr::g_user->addGold(-price);
             ++changes_;
             changed();
           },
       .isDone = [this, gives,
                  friends] { return contains(gives ? today().given : today().asked, friends.front()); },
       .refused = [](wire::Said) { return Obstacle{.text = "发送失败", .isNews = true}; },
       .over =
           [this](bool done) {
             if (done) MsgBox::ShowMsgBox("发送信息成功！");
             sent.send(done);
           }});
}

// --- the older window ---

void MsgGiftMgr::showGiftUI(const cspkg::CSResPackage* gift) {
  // Without a first read mayGive would refuse every friend, so the window stays shut; one that is
  // already open isn't opened again.
  if (!known_ || InterfaceMgr::g_ui->getUI(UIDefines::UIID_MSG_GIFT)) return;
  wantedGift_ = gift ? gift->id : 0;
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_MSG_GIFT, [this] {
    constexpr int kFresh = 1000;  // ms
    // Lists read 800 ms ago will do, and the window opens at once. Older ones are read anew, and
    // onGetMsg opens the window when they arrive.
    if (TimeUtil::getServerTime() - readAt_ <= kFresh) return openGiftUI();
    showGiftUI_ = true;
    sendGetAllMsg();
  });
}

void MsgGiftMgr::openGiftUI() {
  const auto window = InterfaceMgr::g_ui->showUINoTween(UIDefines::UIID_MSG_GIFT);
  auto* gifts = dynamic_cast<UIMsgGift*>(window.get());
  // The cast also gives null when no window came back.
  if (!gifts) return;
  gifts->setUIState(UIMsgGift::UI_STATE_GIFT);
  if (const auto* gift = ResManager::row<cspkg::CSResPackage>(wantedGift_)) gifts->setWantGift(*gift);
}

namespace {
const JoinsGame<MsgGiftMgr> joins(g_msgGift);
// Messages that come with a club reply go straight into onGetMsg, so the lists can fill without
// sendGetAllMsg having been called.
const Hears told(&cspkg::CSClubRsp::message, &MsgGiftMgr::onGetMsg);
}  // namespace

}  // namespace velora
