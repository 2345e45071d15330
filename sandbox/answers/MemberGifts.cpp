// Gifts for members of the platform's own tiers, of which the phone knows only the KX membership, and for
// festivals. The world gives them at any date.

#include "actors/codes.schema.h"
#include "app/GDef.h"
#include "base/Bits.h"
#include "features/activities/codes.schema.h"
#include "features/building/FurnitureSale.h"
#include "features/membership/codes.schema.h"
#include "features/membership/gifts.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSVIPGiftUnion;

constexpr std::uint32_t kNewcomersPackage = 1, kDailyPackage = 2, kActivityPackage = 4;
constexpr std::uint32_t kPoet = GDef::POEM_FRN_TEMP_ID;  // comes at Mid-Autumn, for some days
// An index into the list of tiers in queryVipInfoRsp. It has nothing to do with the 3 that levelKX
// returns.
constexpr std::size_t kTierKX = 3;

// Gifts go three ways: give hands out a package at once and lists it in the reply, the activity
// package is posted to the player, and the poet goes straight to storage. What was fetched is kept
// in Given, which the queries and signIn read.
class MemberGifts : public Answers {
 public:
  explicit MemberGifts(World& world) : Answers(world) {
    on(&CSPkgBody::vipGift, &CSVIPGiftUnion::queryVipInfoReq, &CSVIPGiftUnion::queryVipInfoRsp,
       [](Player& player, const cspkg::CSVIPGiftQueryVipInfoReq& asked,
          cspkg::CSVIPGiftQueryVipInfoRsp& reply) {
         for (const std::uint32_t uin : asked.friendUin) {
           // The list starts with a 0 for each tier, and only the KX one is filled in. Each uin
           // asked for gets an entry of its own, in the order of the request, with level 0 for who
           // is no member.
           std::vector<std::uint32_t> tiers(cspkg::CS_MAX_VIP_PROP_NUM);
           tiers[kTierKX] = levelKX(uin);
           reply.vipData.push_back({.vip = std::move(tiers), .friendUin = uin});
         }
         // Membership is looked at first, so who has none is told to open it, whatever Given says.
         reply.KXVIPActGift = levelKX(player.uin) == 0         ? cspkg::CS_VIP_GIFT_KXVIP_CAN_OPEN
                              : player.of<Given>().forActivity ? cspkg::CS_VIP_GIFT_KXVIP_ALREADY_GET
                                                               : cspkg::CS_VIP_GIFT_KXVIP_CAN_GET;
         return true;
       });
    on(&CSPkgBody::vipGift, &CSVIPGiftUnion::getVipGiftReq, &CSVIPGiftUnion::getVipGiftRsp,
       [this](Player& player, const cspkg::CSVIPGiftGetVipGiftReq& asked,
              cspkg::CSVIPGiftGetVipGiftRsp& reply) {
         reply.type = asked.type;
         reply.giftId = asked.giftId;
         // give has to run before the two balances are read, since the package may change them.
         reply.result = give(player, asked, reply);
         reply.curMoney = player.money;
         reply.curSP = player.stamina;
         return reply.result == cspkg::CS_VIP_GIFT_GET_ERROR_OK;
       });
    on(&CSPkgBody::vipGift, &CSVIPGiftUnion::getKXVIPActReq, &CSVIPGiftUnion::getKXVIPActRsp,
       [this](Player& player, std::uint32_t, std::uint32_t& result) {
         if (levelKX(player.uin) == 0) {
           result = cspkg::CS_VIP_GIFT_KXVIP_ERROR_NOOPEN;
         } else if (std::exchange(player.of<Given>().forActivity, true)) {
           result = cspkg::CS_VIP_GIFT_KXVIP_ERROR_ALREADY;
         } else {
           this->world().the<Postbox>().post(player, {.msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE,
                                                      .itemType = cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE,
                                                      .itemId = kActivityPackage});
           return true;
         }
         return false;
       });
    on(&CSPkgBody::vipGift, &CSVIPGiftUnion::queryActReq, &CSVIPGiftUnion::queryActRsp,
       [](Player& player, std::uint32_t festival, cspkg::CSQueryActRsp& reply) {
         reply.type = festival;
         // Mid-Autumn is the one festival with something to fetch, and only until it is fetched.
         // National Day gets a proper answer with enable false; a number beyond it is turned down
         // by the return below.
         reply.enable = festival == cspkg::CS_AUTUMN_DAY_ACT && !player.of<Given>().atMidAutumn;
         return festival <= cspkg::CS_NATIONAL_DAY_ACT;
       });
    on(&CSPkgBody::vipGift, &CSVIPGiftUnion::getActReq, &CSVIPGiftUnion::getActRsp,
       [this](Player& player, std::uint32_t festival, cspkg::CSGetActRsp& reply) {
         reply.type = festival;
         // Comes before the exchange, so that asking for another festival doesn't use up the
         // Mid-Autumn gift.
         if (festival != cspkg::CS_AUTUMN_DAY_ACT) {
           reply.result = cspkg::CS_ERROR_NATIONAL_DAY_NO_IN_TIME;
         } else if (std::exchange(player.of<Given>().atMidAutumn, true)) {
           reply.result = cspkg::CS_ERROR_AUTUMN_DAY_ALREADY_GET;
         } else if (const auto* poet = this->world().row<cspkg::CSResDecoration>(kPoet)) {
           // The end is worked out once, so that the reply and the thing in storage agree on it.
           reply.endtime = sale::endUseTime(*poet, this->world().now());
           player.addToStorage(kPoet, 1, reply.endtime);
         }
         return reply.result == 0;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    auto& fetched = club.vipGift.fetched;
    fetched.resize(32);
    // The daily bit compares days instead of being cleared: a gift fetched yesterday no longer
    // matches today, and the bit is simply not set. The newcomer's bit stays for good.
    if (player.of<Given>().day == today()) setBit(fetched, cspkg::CS_VIP_TYPE_KXVIP);
    if (player.of<Given>().toNewcomer) setBit(fetched, cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT);
  }

 private:
  // Fields that are missing from stored JSON take their defaults, which mean that nothing was
  // fetched yet. A new gift can therefore be added as a field with such a default.
  struct Given {
    static constexpr const char* kName = "member gifts";
    std::int64_t day = 0;  // of the last daily gift
    bool toNewcomer = false, forActivity = false, atMidAutumn = false;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Given, day, toNewcomer, forActivity, atMidAutumn)
  };

  std::int64_t today() const { return World::day(world().now()); }
  // The one place that decides who is a member for this class; the queries and both ways of
  // fetching go through it.
  static std::uint32_t levelKX(std::uint32_t uin) { return roleOf(uin) == Role::Everything ? 3 : 0; }

  // The checks run from the form of the request to the state of the player. The mark is set in the
  // last of them, so a wrong type, a gift number other than 0 or a missing membership leaves Given
  // as it was.
  std::uint32_t give(Player& player, const cspkg::CSVIPGiftGetVipGiftReq& asked,
                     cspkg::CSVIPGiftGetVipGiftRsp& reply) const {
    const bool isDaily = asked.type == cspkg::CS_VIP_TYPE_KXVIP;
    if (asked.type == 0 || asked.type >= cspkg::CS_VIP_TYPE_MAX)
      return cspkg::CS_VIP_GIFT_GET_ERROR_INVALID_VIP_TYPE;
    if (!isDaily && asked.type != cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT) {
      return cspkg::CS_VIP_GIFT_GET_ERROR_INVALID_PLATFORM_TYPE;
    }
    if (asked.giftId != 0) return cspkg::CS_VIP_GIFT_GET_ERROR_INVALID_GIFT_ID;
    if (levelKX(player.uin) == 0) return cspkg::CS_VIP_GIFT_GET_ERROR_NOT_VIP_PLAYER;
    Given& given = player.of<Given>();
    // Sets the mark and judges by the old value. If the stored day is 100 and today is 101, the
    // exchange returns 100 and the gift is given; a second request gets 101 back and is refused.
    // Only the chosen branch runs, so a daily gift leaves the newcomer's mark alone.
    if (isDaily ? std::exchange(given.day, today()) == today() : std::exchange(given.toNewcomer, true)) {
      return cspkg::CS_VIP_GIFT_GET_ERROR_HAS_FETCHED;
    }
    const auto* package = world().row<cspkg::CSResGiftPackage>(isDaily ? kDailyPackage : kNewcomersPackage);
    if (!package) return cspkg::CS_VIP_GIFT_GET_ERROR_NO_PERMISSION;
    for (const auto& line : package->giftPackage) {
      if (line.type == 0) continue;
      if (!player.win(line.type, line.ID, line.count)) return cspkg::CS_VIP_GIFT_GET_ERROR_NO_PERMISSION;
      const cspkg::CSVIPGiftItem item{.id = line.ID, .quantity = line.count};
      // Money is added up into one sum, while the other kinds are listed piece by piece, each in
      // its own list, so that the reply tells what win has given.
      switch (line.type) {
        case cspkg::CS_REWARDS_TYPE_MONEY:
          reply.addMoney += line.count;
          break;
        case cspkg::CS_REWARDS_TYPE_PACKAGE:
          reply.vipGift.items.push_back(item);
          break;
        case cspkg::CS_REWARDS_TYPE_FURNITURE:
          reply.vipFuniture.items.push_back(item);
          break;
        case cspkg::CS_REWARDS_TYPE_AVATAR:
          reply.vipAvatar.items.push_back(item);
          break;
        default:  // has no place in the answer
          return cspkg::CS_VIP_GIFT_GET_ERROR_NO_PERMISSION;
      }
    }
    return cspkg::CS_VIP_GIFT_GET_ERROR_OK;
  }
};

const Joins<MemberGifts> joins;

}  // namespace

}  // namespace velora::sandbox
