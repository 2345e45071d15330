/*
 * Works out from a message's type, item type and status what its row says and what its button
 * does. MessageTexts::of tries the cases in order: packages, then gifts already accepted, then
 * whatever is still new; a message that fits none gets a portrait at most. Names and icons come
 * from the resource tables and the friend list, and a missing table row leaves its fields unset.
 * openFrom is shared with the row, so that the greyed button and the refusal on a tap follow the
 * same time.
 */
#include "features/messages/MessageTexts.h"

#include <ctime>

#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "base/Day.h"
#include "features/friends/IFriendList.h"
#include "features/messages/MsgGiftMgr.h"
#include "runtime/Runtime.h"
#include "shell/ShortName.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/gifts.schema.h"
#include "tables/items.schema.h"

namespace velora {

using cspkg::CSMessage;

namespace {

constexpr const char* kMirelle = "res/actor/mirelle.png";
constexpr std::uint32_t kPackageIcon = 10001, kWageIcon = 10002, kRoomIcon = 10006;

/// The friend who sent it, or their number.
struct Sender {
  std::string name, colon;
};
// A friend gives a short name and ":", anyone else a number such as "[12345]" and no colon. The
// empty colon also tells callers that the sender isn't in the friend list.
Sender senderOf(const CSMessage& message) {
  const auto friendly = g_friendList->getBuddyInfo(message.opUin.low());
  if (!friendly) return {"[" + std::to_string(message.opUin.low()) + "]", ""};
  return {shortName(friendly->name()), ":"};
}

std::string jobOf(std::uint32_t type) {
  switch (type) {
    case cspkg::CS_MSGTYPE_HIRE_DJ:
      return "DJ";
    case cspkg::CS_MSGTYPE_HIRE_BARTENDER:
      return "调酒师";
    case cspkg::CS_MSGTYPE_HIRE_WAITER:
      return "服务员";
    case cspkg::CS_MSGTYPE_HIRE_SECURITY:
      return "保安";
    // Callers check isWage first, so what is left here is the leading dancer, the last type of
    // that range.
    default:
      return "领舞";
  }
}

void showGift(MessageTexts& texts, std::uint32_t item) {
  const auto* gift = ResManager::row<cspkg::CSResPackage>(item);
  if (!gift) return;
  texts.body = gift->name;
  texts.icon = gift->iconId;
}

/// What the game tells of itself; "" for what comes from others.
std::string newsOf(std::uint32_t type) {
  switch (type) {
    case cspkg::CS_MSGTYPE_MARRY_OVERTIME:
      return "订婚派对的期限已经过了";
    case cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_7:
      return "您的VIP还有7天到期";
    case cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_3:
      return "您的VIP还有3天到期";
    case cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_1:
      return "您的VIP还有1天到期";
    case cspkg::CS_MSGTYPE_VIP_EXPIRE:
      return "您的VIP已经到期";
    default:
      return "";
  }
}

// Takes milliseconds and uses the device's time zone. tm_mon counts from 0, so March is 2 there
// and prints as 3.
std::string monthAndDay(std::int64_t time) {
  const std::time_t seconds = time / 1000;
  std::tm local{};
  localtime_r(&seconds, &local);
  return std::to_string(local.tm_mon + 1) + "." + std::to_string(local.tm_mday);
}

void showPackage(MessageTexts& texts, const CSMessage& message) {
  texts.icon = kPackageIcon;
  // Set before the item is looked up: a package whose item has no table row can still be fetched,
  // only without a text.
  texts.does(MessageTexts::Fetch, "接受");
  // A package has no friend as its sender; the field opUin holds how many things it contains.
  const std::string quantity = std::to_string(message.opUin.low());
  const auto holds = [&texts](const std::string& what) {
    texts.title = "礼包：";
    texts.body = what;
  };
  switch (message.itemType) {
    case cspkg::CS_MSGITEMTYPE_ITEM:
      if (const auto* item = ResManager::row<cspkg::CSResPackage>(message.itemId))
        holds(item->name + "*" + quantity);
      break;
    case cspkg::CS_MSGITEMTYPE_DECO:
      if (const auto* piece = ResManager::row<cspkg::CSResDecoration>(message.itemId))
        holds(piece->Name + "*" + quantity);
      break;
    case cspkg::CS_MSGITEMTYPE_MONEY:
      holds(quantity + "钞票");
      break;
    case cspkg::CS_MSGITEMTYPE_EXP:
      holds(quantity + "经验");
      break;
    case cspkg::CS_MSGITEMTYPE_FASION:
      if (const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(message.itemId))) {
        holds(outfit->name);
      }
      break;
    case cspkg::CS_MSGITEMTYPE_EXCHANGED_GOLD:
      holds(quantity + "金币");
      break;
    case cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE:
      if (const auto* package = ResManager::row<cspkg::CSResGiftPackage>(message.itemId)) {
        texts.title = "夜店姐给您送来：";
        texts.body = package->desc;
      }
      break;
    case cspkg::CS_MSGITEMTYPE_VIDEO_GOLD: {
      const std::int64_t open = MessageTexts::openFrom(message);
      // The last eight characters are used below as the time of day, so formatDate has to end with
      // it and return at least that many.
      const std::string clock = TimeUtil::formatDate(open);
      texts.title = "视频秀盈利：";
      // openFrom lies one kDay after the message's time, so taking kDay off again gives the day on
      // which the party ended.
      texts.body = monthAndDay(open - kDay * 1000) + "结束的视频秀派对获得" + quantity + "金币\n" +
                   monthAndDay(open) + "(" + clock.substr(clock.size() - 8) + ")才能通过此邮件领取";
      texts.possible = TimeUtil::getServerTime() >= open;
      texts.canIgnore = false;
      break;
    }
    default:
      break;
  }
}

}  // namespace

std::int64_t MessageTexts::openFrom(const CSMessage& message) {
  const bool waits = message.itemType == cspkg::CS_MSGITEMTYPE_VIDEO_GOLD;
  // The seconds are widened to 64 bits before the multiplication, since a present-day time in
  // milliseconds doesn't fit into 32.
  return waits ? std::int64_t{message.time.low()} * 1000 + kDay * 1000 : 0;
}

MessageTexts MessageTexts::of(const CSMessage& message) {
  MessageTexts texts;
  const std::uint32_t uin = message.opUin.low(), type = message.msgType;
  const bool isOpen = message.status == cspkg::CS_MSGSTATUS_NEW;
  // The type is tested before the friend list is asked, because opUin is a quantity in such a
  // package and could match a friend's number.
  if (type == cspkg::CS_MSGTYPE_GIFT_PACKAGE || uin == 0) {
    texts.portrait = kMirelle;
  } else if (const auto friendly = g_friendList->getBuddyInfo(uin)) {
    texts.portrait = friendly->urlPortrait;
  }
  if (isPackage(message)) {
    if (isOpen) showPackage(texts, message);
    return texts;
  }
  const Sender sender = senderOf(message);
  // mayGive returns what stands in the way, so an empty obstacle means that the player can answer.
  const auto canAnswer = [&] { return !rt::the<MsgGiftMgr>().mayGive(uin, message.itemId); };
  const bool isGift = type == cspkg::CS_MSGTYPE_SENDPRESENT || type == cspkg::CS_MSGTYPE_HELPPRESENT;
  if (isGift && message.status == cspkg::CS_MSGSTATUS_DONE) {
    showGift(texts, message.itemId);
    texts.title = "您获得了礼物！";
    // showGift was called for the icon; the name it put into the body is dropped again.
    texts.body.clear();
    texts.does(Return, "回赠");
    texts.possible = canAnswer();
    return texts;
  }
  if (!isOpen) return texts;
  if (isGift || type == cspkg::CS_MSGTYPE_RETURNPRESENT) {
    showGift(texts, message.itemId);
    texts.title = sender.name + sender.colon + "给你送礼物了!";
    // The label differs because a gift stays after it is accepted, to be returned, while a
    // returned present is finished once fetched.
    texts.does(Fetch, isGift ? "接受" : "领取");
  } else if (type == cspkg::CS_MSGTYPE_WANTPRESENT) {
    showGift(texts, message.itemId);
    texts.title = sender.name + sender.colon + "向您索要礼物!";
    texts.does(Help, "帮助");
    texts.possible = canAnswer();
  } else if (isWage(type)) {
    texts.title = "你被" + sender.name + "雇佣为" + jobOf(type) + "!";
    texts.icon = kWageIcon;
    texts.does(Fetch, "领取");
  } else if (type == cspkg::CS_MSGTYPE_SERVE_GUEST) {
    texts.title = "你在" + sender.name + "的包房中玩得很尽兴";
    texts.body = "经验 +" + std::to_string(message.itemId);
    texts.icon = kRoomIcon;
    texts.does(Fetch, "领取");
  } else if (type == cspkg::CS_MSGTYPE_FRDMSG_INFO) {
    // For a stranger the number is taken afresh, without the brackets that senderOf puts around
    // it.
    texts.title = (sender.colon.empty() ? std::to_string(uin) : sender.name) + "家的留言板有给您的回复";
    texts.does(Visit, "处理");
    texts.canIgnore = false;
  } else {
    // A type that newsOf doesn't know gets an empty title and no action, but the row can still be
    // ignored.
    texts.title = newsOf(type);
  }
  return texts;
}

std::string MessageTexts::answered(const CSMessage& message) {
  // For wages itemId is no item but the amount of money.
  if (isWage(message.msgType)) return "您获得了工资：钞票 " + std::to_string(message.itemId) + "！";
  if (message.msgType == cspkg::CS_MSGTYPE_RETURNPRESENT) return "您获得了礼物！";
  return isPackage(message) ? "您获得了Mirelle老师的礼包" : "";
}

}  // namespace velora
