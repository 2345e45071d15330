// What waits under a player's message button, and the gifts that friends give each other.
//
// The first sign-in of a day brings something from the neighbours and a package. They answer gifts and
// requests with the next day's messages.

#include "app/StaffRules.h"
#include "base/Day.h"
#include "features/building/FurnitureSale.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

namespace {

using cspkg::CSMessage;
using cspkg::CSMessageCmd;
using cspkg::CSPkgBody;

constexpr std::ptrdiff_t kMostOfAKind = 200;  // of messages that bring nothing

/// Of all messages, oldest first, as the lists go out.
struct Inbox {
  static constexpr const char* kName = "inbox";
  cspkg::CSMessageIn messages;
  std::uint32_t lastNumber = 0;
  // They differ on purpose: broughtDay keeps a second sign-in from bringing the day's messages
  // again, while seenDay tells how long the player was away.
  std::int64_t broughtDay = 0, seenDay = 0;  // of the last sign-in, of the last request
  // Kept apart from the lists, without numbers, until the next day's first sign-in posts them.
  std::vector<CSMessage> tomorrow;           // the neighbours' answers
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Inbox, messages, lastNumber, broughtDay, seenDay, tomorrow)
};

/// Whom the player has given a gift on one day, and whom they have asked for one. Newest first.
struct Given {
  static constexpr const char* kName = "given";
  // The lists hold for this day alone; givenToday empties both when it is another one.
  std::int64_t day = 0;
  std::vector<std::uint32_t> given, asked;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Given, day, given, asked)
};

bool isOneOf(std::uint32_t type, std::initializer_list<int> types) {
  return std::ranges::find(types, static_cast<int>(type)) != types.end();
}
// Relies on the wage types being numbered without a gap. bringTheDay counts on five of them when
// it adds turn % 5 to the first.
bool isWage(std::uint32_t type) {
  return type >= cspkg::CS_MSGTYPE_HIRE_DJ && type <= cspkg::CS_MSGTYPE_HIRE_LEADING_DANCER;
}
bool isGift(std::uint32_t type) {
  return isOneOf(
      type, {cspkg::CS_MSGTYPE_SENDPRESENT, cspkg::CS_MSGTYPE_RETURNPRESENT, cspkg::CS_MSGTYPE_HELPPRESENT});
}
/// Close friends and marriage: what waits for an answer of its own.
bool isAboutTies(std::uint32_t type) {
  return type >= cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY && type <= cspkg::CS_MSGTYPE_MARRY_INVITE;
}
/// A gift that holds several things.
bool isPackage(const CSMessage& message) {
  // Either mark is enough, so a message in the list of gifts can be a package as well. Claiming
  // has to ask this before it treats a message as a single gift.
  return message.msgType == cspkg::CS_MSGTYPE_GIFT_PACKAGE ||
         message.itemType == cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE;
}

/// Whether it holds something that the player would lose with it.
bool brings(const CSMessage& message) {
  // post limits the number of messages for which this is false; those for which it is true aren't
  // pushed out.
  return isWage(message.msgType) || isGift(message.msgType) || isPackage(message) ||
         message.msgType == cspkg::CS_MSGTYPE_SERVE_GUEST;
}

// The one rule for where a message is kept, used for posting, finding and removing. Several types
// share a list, and whatever has no list of its own goes to the friends' news.
std::vector<CSMessage>& listOf(cspkg::CSMessageIn& in, std::uint32_t type) {
  if (isGift(type)) return in.sendMsg.msgs;
  if (type == cspkg::CS_MSGTYPE_WANTPRESENT) return in.wantMsg.msgs;
  if (type == cspkg::CS_MSGTYPE_GIFT_PACKAGE) return in.giftPackageMsg.msgs;
  return in.frdMsg.msgs;
}

// Other answers reach the inboxes through Postbox, as the message board does for its notices, and
// need not know how the lists are kept.
class Messages : public Answers, public Postbox {
 public:
  explicit Messages(World& world) : Answers(world) {
    on(&CSPkgBody::message, &CSMessageCmd::msgInfoReq, &CSMessageCmd::msgInfoRsp,
       [this](Player& player, std::uint32_t, cspkg::CSMessageInfo& info) {
         tell(player, info);
         return true;
       });
    answerResult(&CSMessageCmd::newMsgReq, &CSMessageCmd::newMsgRsp,
                 [this](Player& player, const cspkg::CSNewMsgReq& asked) {
                   // Just giving and asking can be started freely. Returning a gift and granting a
                   // wish have requests of their own, since they need the message they answer.
                   return isOneOf(asked.msgType,
                                  {cspkg::CS_MSGTYPE_SENDPRESENT, cspkg::CS_MSGTYPE_WANTPRESENT}) &&
                          send(player, asked.targetUin, asked.msgType, asked.itemId);
                 });
    answerResult(
        &CSMessageCmd::delMsgReq, &CSMessageCmd::delMsgRsp,
        [](Player& player, const cspkg::CSMessageID& id) { return find(player, id) && remove(player, id); });
    answerResult(&CSMessageCmd::getPriseReq, &CSMessageCmd::getPriseRsp,
                 [this](Player& player, const cspkg::CSMessageID& id) { return claim(player, id); });
    answerResult(&CSMessageCmd::returnReq, &CSMessageCmd::returnRsp,
                 [this](Player& player, const cspkg::CSMsgReturnReq& asked) {
                   const CSMessage* gift = find(player, asked.msgId);
                   // A gift has to be claimed before it can be returned: claim marks it as done
                   // and leaves it in the list for this.
                   return gift && gift->status == cspkg::CS_MSGSTATUS_DONE &&
                          answerFriend(player, *gift, asked.uin, cspkg::CS_MSGTYPE_RETURNPRESENT);
                 });
    answerResult(&CSMessageCmd::helpReq, &CSMessageCmd::helpRsp,
                 [this](Player& player, const cspkg::CSMsgHelpReq& asked) {
                   const CSMessage* wish = find(player, asked.msgId);
                   return wish && wish->msgType == cspkg::CS_MSGTYPE_WANTPRESENT &&
                          answerFriend(player, *wish, asked.uin, cspkg::CS_MSGTYPE_HELPPRESENT);
                 });
    on(&CSPkgBody::message, &CSMessageCmd::getGiftPackageReq, &CSMessageCmd::getGiftPackageRsp,
       [this](Player& player, std::uint32_t number, cspkg::CSMessageGiftPackage& contents) {
         // The request brings a number and no type, so the type is filled in here and the search
         // stays within the list of packages.
         const cspkg::CSMessageID id{.msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE, .msgId = number};
         const CSMessage* message = find(player, id);
         // Removed once its contents were credited; a package that can't be opened stays where it
         // is.
         return message && open(player, *message, contents.items) && remove(player, id);
       });
    on(&CSPkgBody::message, &CSMessageCmd::getAllReq, &CSMessageCmd::getAllRsp,
       [this](Player& player, std::uint32_t, cspkg::CSGetAllRsp& got) {
         claimAll(player, got);
         return true;
       });
    answerResult(&CSMessageCmd::delInfoMsgReq, &CSMessageCmd::delInfoMsgRsp,
                 [](Player& player, std::uint32_t index) {
                   auto& notices = player.of<Inbox>().messages.frdmsgInfo.message;
                   // A place beyond the greatest possible one stands for all notices. One that is
                   // merely past the end of the present list is refused.
                   if (index > cspkg::CS_NEW_FRDMSG_MAX_INFO_COUNT) {
                     notices.clear();
                     return true;
                   }
                   if (index >= notices.size()) return false;
                   notices.erase(notices.begin() + index);
                   return true;
                 });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    Inbox& inbox = player.of<Inbox>();
    // Comes before tell, so that the answer to the sign-in already shows what the day has brought.
    if (inbox.broughtDay != today()) bringTheDay(player, inbox);
    tell(player, club.message);
  }
  void accepted(Player& player, const cspkg::CSPkg&, const cspkg::CSPkg&) override {
    // bringTheDay needs the day of the last visit, so this must not be set to today before the
    // first sign-in has been handled.
    if (player.of<Inbox>().seenDay != today()) player.of<Inbox>().seenDay = today();
  }

  void post(Player& player, CSMessage message) override {
    Inbox& inbox = player.of<Inbox>();
    const std::uint32_t number = nextNumber(inbox);
    // With every number taken the message is dropped, since it couldn't be named in a request.
    if (number == 0) return;
    message.msgId = inbox.lastNumber = number;
    message.time = wire::UInt64(std::uint64_t{world().now()});
    message.status = cspkg::CS_MSGSTATUS_NEW;
    auto& list = listOf(inbox.messages, message.msgType);
    // The type is copied out because message is moved into the list before the condition is used.
    const auto isSame = [type = message.msgType](const CSMessage& each) {
      return each.msgType == type && !brings(each);
    };
    list.push_back(std::move(message));
    // The 201st of a type that brings nothing pushes out the oldest of that type. One comes in at
    // a time, so one erasure is enough.
    if (std::ranges::count_if(list, isSame) > kMostOfAKind) list.erase(std::ranges::find_if(list, isSame));
  }
  void takeBack(Player& player, std::uint32_t type) override {
    std::erase_if(listOf(player.of<Inbox>().messages, type),
                  [type](const CSMessage& each) { return each.msgType == type; });
  }
  void postNotice(Player& player, std::uint32_t owner) override {
    auto& notices = player.of<Inbox>().messages.frdmsgInfo.message;
    const bool isThere = std::ranges::find(notices, owner, &cspkg::CSNewInfoContext::uin) != notices.end();
    // One notice for each board, however many replies it got, and it keeps the time of the first.
    // When the list is full, new ones are dropped.
    if (isThere || notices.size() >= cspkg::CS_NEW_FRDMSG_MAX_INFO_COUNT) return;
    notices.push_back({.uin = owner, .time = world().now()});
  }

 private:
  std::int64_t today() const { return World::day(world().now()); }

  /// A request whose answer is 0 when it was done.
  template <class Request, class Reply, class Call>
  void answerResult(Request request, Reply reply, Call call) {
    // Wraps a call that returns bool: the result is 0 for true and 1 for false, and the same bool
    // goes back to the server.
    on(&CSPkgBody::message, request, reply,
       [call = std::move(call)](Player& player, const auto& asked, auto& result) {
         const bool done = call(player, asked);
         result = done ? 0 : 1;
         return done;
       });
  }

  // --- the inbox ---

  static auto lists(cspkg::CSMessageIn& in) {
    // Everything that goes over all four lists uses this, so the search for a free number and the
    // trimming in tell can't leave one out.
    return std::array{&in.frdMsg.msgs, &in.sendMsg.msgs, &in.wantMsg.msgs, &in.giftPackageMsg.msgs};
  }
  /// That no message has, of any kind: a package is asked for by its number alone. 0 when all are taken.
  static std::uint32_t nextNumber(Inbox& inbox) {
    constexpr std::uint32_t kLast = 0xFFFF;
    // One place more than the highest number, so that 65535 is a valid index too; 0 is never given
    // out.
    std::vector<bool> taken(kLast + 1);
    for (const auto* list : lists(inbox.messages)) {
      for (const CSMessage& each : *list) taken[each.msgId] = true;
    }
    for (std::uint32_t i = 0; i < kLast; ++i) {
      // Starts after the last number and wraps around: after 5 comes 6, and after 65535 comes
      // 65535 % 65535 + 1 = 1. Going on from the last one puts off using a freed number again.
      const std::uint32_t number = (inbox.lastNumber + i) % kLast + 1;
      if (!taken[number]) return number;
    }
    return 0;
  }
  static CSMessage* find(Player& player, const cspkg::CSMessageID& id) {
    for (CSMessage& each : listOf(player.of<Inbox>().messages, id.msgType)) {
      // The type is compared too, because a list holds several. The pointer is good until that
      // list changes.
      if (each.msgId == id.msgId && each.msgType == id.msgType) return &each;
    }
    return nullptr;
  }
  static bool remove(Player& player, const cspkg::CSMessageID& id) {
    // The number is enough here, since no two messages share one. The return value is true in any
    // case, so that the call can end a chain of conditions.
    std::erase_if(listOf(player.of<Inbox>().messages, id.msgType),
                  [&](const CSMessage& each) { return each.msgId == id.msgId; });
    return true;
  }

  void tell(Player& player, cspkg::CSMessageInfo& info) {
    // A copy is trimmed, and the inbox itself keeps all its messages.
    info.messageIn = player.of<Inbox>().messages;
    for (auto* list : lists(info.messageIn)) {
      // Of more than there is room for, the newest; the others come up as these are answered.
      if (list->size() > cspkg::CS_MESSAGE_MAX_LIST)
        list->erase(list->begin(), list->end() - cspkg::CS_MESSAGE_MAX_LIST);
    }
    const Given& given = givenToday(player);
    info.messageOut.sendHis.Uins = given.given;
    info.messageOut.wantHis.Uins = given.asked;
  }

  void bringTheDay(Player& player, Inbox& inbox) {
    // Whole days since the last visit, and 0 for a player who was never here, so that a new one
    // gets no package for coming back. Last seen on day 100, back on day 107, gives 7, which is
    // just enough.
    const std::int64_t away = inbox.seenDay == 0 ? 0 : today() - inbox.seenDay;
    inbox.broughtDay = today();
    // The list is emptied before the posting begins, so the answers are delivered once.
    for (CSMessage& answer : std::exchange(inbox.tomorrow, {})) post(player, std::move(answer));

    std::vector<std::uint32_t> neighbours, gifts;
    for (const Person& person : people()) {
      // Whoever sends something is picked modulo the length of this list, so it must not be empty.
      if (isNeighbour(person.uin) && person.uin != player.uin) neighbours.push_back(person.uin);
    }
    for (const auto& item : world().rows<cspkg::CSResPackage>()) {
      // Limited to what the player could give at their level; the wish below is drawn from the
      // same items.
      if (mayGive(player, item)) gifts.push_back(item.id);
    }
    // Somebody else and something else every day.
    auto turn = static_cast<std::size_t>(today()) * 5 + player.uin;
    // Each call moves the turn on by one. A full day makes five calls, and the start moves by five
    // a day, so a day goes on in the circle of neighbours where the last one stopped: from 110001
    // to 110005, then from 110006.
    const auto bring = [&](std::uint32_t type, std::uint32_t itemId) {
      post(player, {.opUin = wire::UInt64(std::uint64_t{neighbours[turn++ % neighbours.size()]}),
                    .msgType = type,
                    .itemType = cspkg::CS_MSGITEMTYPE_ITEM,
                    .itemId = itemId});
    };
    const auto bringPackage = [&](std::uint32_t package) {
      post(player, {.msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE,
                    .itemType = cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE,
                    .itemId = package});
    };
    constexpr std::uint32_t kExp = 5, kDaily = 2, kComeback = 3;
    for (const auto type :
         {cspkg::CS_MSGTYPE_SENDPRESENT, cspkg::CS_MSGTYPE_SENDPRESENT, cspkg::CS_MSGTYPE_WANTPRESENT}) {
      // The gift is picked before bring moves the turn, so it goes by the same turn as its sender.
      if (!gifts.empty()) bring(type, gifts[turn % gifts.size()]);
    }
    // itemId isn't an item here: for a wage it is the money, and for a served guest the
    // experience, as take reads them.
    bring(cspkg::CS_MSGTYPE_HIRE_DJ + turn % 5, StaffRules::kWage);
    bring(cspkg::CS_MSGTYPE_SERVE_GUEST, kExp);
    bringPackage(kDaily);
    if (away >= 7) bringPackage(kComeback);
  }

  // --- claiming ---

  bool claim(Player& player, const cspkg::CSMessageID& id) {
    CSMessage* message = find(player, id);
    // A gift that is kept after claiming is marked as done, and this stops it from being credited
    // a second time.
    if (!message || message->status != cspkg::CS_MSGSTATUS_NEW) return false;
    if (isPackage(*message)) {
      std::vector<cspkg::CSMessageGiftPackageItem> contents;
      return open(player, *message, contents) && remove(player, id);
    }
    // A wish asks for something and brings nothing; it is granted through helpReq.
    if (message->msgType == cspkg::CS_MSGTYPE_WANTPRESENT) return false;
    // Needed by take, but not sent: this request answers with 0 or 1 alone.
    cspkg::CSGetAllRsp got;
    const bool stays =
        isOneOf(message->msgType, {cspkg::CS_MSGTYPE_SENDPRESENT, cspkg::CS_MSGTYPE_HELPPRESENT});
    take(player, *message, got);
    if (stays) message->status = cspkg::CS_MSGSTATUS_DONE;  // it can be returned now
    return stays || remove(player, id);
  }

  /// Credits what a message brings that is no package.
  void take(Player& player, const CSMessage& message, cspkg::CSGetAllRsp& got) const {
    // What itemId means depends on the type: money for a wage, experience for a guest, an item for
    // a gift. News of other types credits nothing.
    if (isWage(message.msgType)) {
      player.earn(message.itemId);
      got.money = clampedSum(got.money, message.itemId);
    } else if (message.msgType == cspkg::CS_MSGTYPE_SERVE_GUEST) {
      world().addExp(player, message.itemId);
      got.exp += message.itemId;
    } else if (isGift(message.msgType)) {
      player.addToBag(message.itemId, 1);
      addGoods(got, message.itemId, 1);
    }
  }
  static void addGoods(cspkg::CSGetAllRsp& got, std::uint32_t id, std::uint32_t count) {
    // The same item gets one line with a sum, so two gifts of a kind take one of the limited
    // places in the answer.
    const auto same = std::ranges::find(got.goods, id, &cspkg::CSGetAllItem::id);
    if (same == got.goods.end()) {
      got.goods.push_back({.id = id, .num = count});
    } else {
      same->num += count;
    }
  }

  /// Opens a package, if the answer can name all that is in it.
  bool takePackage(Player& player, const CSMessage& package, cspkg::CSGetAllRsp& got) const {
    std::vector<cspkg::CSMessageGiftPackageItem> contents;
    if (!isPackage(package) || !look(package, contents)) return false;
    // The answer has room for money, items and experience. A package with anything else stays in
    // the list and can be opened by itself.
    const bool isNamed = std::ranges::all_of(contents, [](const auto& item) {
      return isOneOf(item.type,
                     {cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_MONEY, cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_PROP,
                      cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXP});
    });
    // Counts every line of the package as a new kind, though some may be merged later. Nothing has
    // been credited yet, so a refusal here changes nothing.
    if (!isNamed || got.goods.size() + contents.size() > cspkg::CS_GET_ALL_MAX_LIST) return false;
    for (const auto& item : contents) {
      credit(player, item);
      if (item.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_PROP) addGoods(got, item.id, item.count);
      if (item.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_MONEY)
        got.money = clampedSum(got.money, item.count);
      if (item.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXP) got.exp += item.count;
    }
    return true;
  }

  void claimAll(Player& player, cspkg::CSGetAllRsp& got) {
    cspkg::CSMessageIn& in = player.of<Inbox>().messages;
    std::erase_if(in.frdMsg.msgs, [&](const CSMessage& news) {
      // Proposals and invitations wait for a decision and must outlast this; the rest of the news
      // is cleared, even when it brings nothing.
      if (isAboutTies(news.msgType)) return false;
      take(player, news, got);
      return true;
    });
    std::erase_if(in.giftPackageMsg.msgs,
                  [&](const CSMessage& package) { return takePackage(player, package, got); });
    std::erase_if(in.sendMsg.msgs, [&](const CSMessage& gift) {
      if (isPackage(gift)) return takePackage(player, gift, got);
      const bool room = got.goods.size() < cspkg::CS_GET_ALL_MAX_LIST;  // the answer names no more kinds
      // A gift claimed earlier is removed as well but not credited again. It can't be returned
      // after that.
      if (room && gift.status == cspkg::CS_MSGSTATUS_NEW) take(player, gift, got);
      return room;
    });
    std::erase_if(in.wantMsg.msgs, [&](const CSMessage& wish) {
      const auto* gift = rowOf(wish.itemId);
      // Just wishes that cost nothing are granted, so claiming everything spends no gold. The
      // others stay, as do those that send refuses.
      const bool helped = gift && priceOf(*gift) == 0 &&
                          send(player, {wish.opUin.low()}, cspkg::CS_MSGTYPE_HELPPRESENT, wish.itemId);
      if (helped) ++got.help;
      return helped;
    });
  }

  // --- packages ---

  /// What is in a package; false for one that can't be opened, or not yet.
  bool look(const CSMessage& message, std::vector<cspkg::CSMessageGiftPackageItem>& contents) const {
    // In these messages opUin holds no sender but how many there are of the thing.
    const std::uint32_t quantity = message.opUin.low();
    const auto holds = [&](std::uint32_t type, std::uint32_t id, std::uint32_t count) {
      // A lent piece gets its end counted from now, so its time starts with the opening and not
      // with the delivery.
      const bool isPiece = type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_DECORATION;
      const auto* piece = isPiece ? world().row<cspkg::CSResDecoration>(id) : nullptr;
      contents.push_back({.id = id,
                          .type = type,
                          .count = count,
                          .endUseTime = piece ? sale::endUseTime(*piece, world().now()) : 0});
    };
    switch (message.itemType) {
      case cspkg::CS_MSGITEMTYPE_ITEM:
        holds(cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_PROP, message.itemId, quantity);
        break;
      case cspkg::CS_MSGITEMTYPE_DECO:
        holds(cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_DECORATION, message.itemId, quantity);
        break;
      case cspkg::CS_MSGITEMTYPE_MONEY:
        holds(cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_MONEY, 0, quantity);
        break;
      case cspkg::CS_MSGITEMTYPE_EXP:
        holds(cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXP, 0, quantity);
        break;
      case cspkg::CS_MSGITEMTYPE_FASION:
        holds(cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_FASION, message.itemId, 1);
        break;
      case cspkg::CS_MSGITEMTYPE_VIDEO_GOLD:
        // Has to lie for a full day after post has stamped it; until then the package can't be
        // opened.
        if (world().now() < message.time.low() + kDay) return false;
        holds(cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_VIDEO_GOLD, 0, quantity);
        break;
      case cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE: {
        const auto* row = world().row<cspkg::CSResGiftPackage>(message.itemId);
        if (!row) return false;
        for (const auto& line : row->giftPackage) {
          // Lines of type 0 are empty and are left out.
          if (line.type != 0) holds(line.type, line.ID, line.count);
        }
        break;
      }
      default:
        return false;
    }
    return true;
  }

  bool open(Player& player, const CSMessage& message,
            std::vector<cspkg::CSMessageGiftPackageItem>& contents) const {
    // Callers remove the message when this returns true, so one whose contents can't be told stays
    // in the inbox.
    if (!look(message, contents)) return false;
    const bool fits = std::ranges::all_of(contents, [&](const auto& item) { return credit(player, item); });
    if (!fits) contents.clear();  // the package stays closed
    return fits;
  }

  bool credit(Player& player, const cspkg::CSMessageGiftPackageItem& item) const {
    // Types below experience are handed to the player's win, the one branch that can refuse. Of
    // the rest, experience goes through the world and anything above it is paid in gold.
    if (item.type < cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXP) {
      return player.win(item.type, item.id, item.count, item.endUseTime);  // both number these alike
    }
    if (item.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_EXP) {
      world().addExp(player, item.count);
    } else {
      player.earn(0, item.count);
    }
    return true;
  }

  // --- giving ---

  Given& givenToday(Player& player) {
    // There is no timer for the change of day: the first look on a new day starts with empty
    // lists. Both lists have to be read through here, or yesterday's would still count.
    if (player.of<Given>().day != today()) player.of<Given>() = {.day = today()};
    return player.of<Given>();
  }

  const cspkg::CSResPackage* rowOf(std::uint32_t item) const {
    return world().row<cspkg::CSResPackage>(item);
  }
  static bool mayGive(const Player& player, const cspkg::CSResPackage& item) {
    // Holds for giving, for asking and for what the neighbours bring: an item from level 10 is out
    // of reach for a player at level 9.
    return item.canFetchByFriend && item.unLockLevel <= player.level;
  }
  /// Gold for each friend that gets it.
  static std::uint32_t priceOf(const cspkg::CSResPackage& gift) {
    // Costs something only if it is both a treasure and for sale in gold; 0 means free, and
    // claimAll relies on that.
    return gift.isTreasure && gift.canBuyInGold ? gift.priceInGold : 0;
  }

  /// Gives or asks for something, of all these friends or of none.
  bool send(Player& player, const std::vector<std::uint32_t>& friends, std::uint32_t type,
            std::uint32_t item) {
    const auto* gift = rowOf(item);
    if (!gift || !mayGive(player, *gift) || friends.empty()) return false;
    const bool asks = type == cspkg::CS_MSGTYPE_WANTPRESENT;
    // Gifts and requests are counted apart, so a friend can get one and be asked for one on the
    // same day.
    auto& done = asks ? givenToday(player).asked : givenToday(player).given;
    for (const std::uint32_t uin : friends) {
      // Official accounts are left out, and so is the player. The friendship is asked for last,
      // when the uin is known to the world.
      const bool isFriend = uin != player.uin && roleOf(uin) != Role::Official && world().knows(uin) &&
                            world().the<Friendship>().areFriends(player, uin);
      // Once a day for each friend. The list grows within this loop, so a friend named twice in
      // one request is refused as well.
      if (!isFriend || std::ranges::find(done, uin) != done.end()) return false;
      if (done.size() >= cspkg::CS_MESSAGE_MAX_HIS) return false;
      done.insert(done.begin(), uin);
    }
    // Multiplied in 64 bits, so that a long list can't wrap the price around: 3 friends at 20 gold
    // cost 60. Asking is free, and nothing is delivered before the payment succeeds.
    if (!asks && !player.pay(0, std::uint64_t{priceOf(*gift)} * friends.size())) return false;
    for (const std::uint32_t uin : friends) deliver(player, uin, type, item);
    return true;
  }

  void deliver(Player& player, std::uint32_t uin, std::uint32_t type, std::uint32_t item) {
    CSMessage message{.opUin = wire::UInt64(std::uint64_t{player.uin}),
                      .msgType = type,
                      .itemType = cspkg::CS_MSGITEMTYPE_ITEM,
                      .itemId = item};
    // These have an inbox that somebody reads. For neighbours and strangers the answer is made up
    // here instead.
    if (!isNeighbour(uin) && roleOf(uin) != Role::Stranger) return post(world().player(uin), message);
    const bool gives = type == cspkg::CS_MSGTYPE_SENDPRESENT, asks = type == cspkg::CS_MSGTYPE_WANTPRESENT;
    // A returned gift or a granted wish gets no further answer; otherwise the two sides would go
    // on answering each other every day.
    if (!gives && !asks) return;  // that was the answer
    // Turned around: the friend becomes the sender, and the same item comes back, as a return for
    // a gift or as help for a request. The next day's first sign-in delivers it.
    message.opUin = wire::UInt64(std::uint64_t{uin});
    message.msgType = gives ? cspkg::CS_MSGTYPE_RETURNPRESENT : cspkg::CS_MSGTYPE_HELPPRESENT;
    player.of<Inbox>().tomorrow.push_back(message);
  }

  /// Gives whoever sent a message what it is about.
  bool answerFriend(Player& player, const CSMessage& message, std::uint32_t uin, std::uint32_t type) {
    // Copied before anything is sent, because message lies in the list from which remove erases.
    const cspkg::CSMessageID id{.msgType = message.msgType, .msgId = message.msgId};
    // The named friend must be the one who sent the message. It is removed once the answer has
    // gone out, so it can be answered once, and it stays if send refuses.
    return message.opUin.low() == uin && !isPackage(message) && send(player, {uin}, type, message.itemId) &&
           remove(player, id);
  }
};

const Joins<Messages> joins;

}  // namespace

}  // namespace velora::sandbox
