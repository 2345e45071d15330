// What the gift centre hands out: gold on six days of a new player, a share of the drinks' income once a day
// for those who have left the first scene, and the packages of phoneGiftPackage.table.

#include "app/Channel.h"
#include "app/TimeUtil.h"
#include "base/Bits.h"
#include "features/activities/codes.schema.h"
#include "features/activities/dated.schema.h"
#include "features/building/codes.schema.h"
#include "features/building/scene.schema.h"
#include "features/membership/GiftRules.h"
#include "features/membership/codes.schema.h"
#include "features/membership/newbie-gold.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/DrinkIncome.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSChangeSceneUion;
using cspkg::CSPkgBody;
using cspkg::CSTmpActUnion;

constexpr std::uint32_t kMostPackages = 256;  // as many as the answer has bits for

// Kept for each player. If the stored JSON lacks a field, the macro takes it from a default
// Fetched, so that player counts as having fetched nothing of that kind.
struct Fetched {
  static constexpr const char* kName = "giftCentre";
  std::uint32_t portions = 0;
  std::int64_t portionDay = 0, incomeDay = 0;  // when the last one was fetched
  std::uint64_t income = 0;                    // of drinks, as far as a bonus has been paid for it
  std::vector<std::uint32_t> packages;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Fetched, portions, portionDay, incomeDay, income, packages)

  bool has(std::uint32_t package) const { return std::ranges::find(packages, package) != packages.end(); }
};

class GiftCentre : public Answers {
 public:
  explicit GiftCentre(World& world) : Answers(world) {
    on(&CSPkgBody::dayFreeZBPkg, &cspkg::CSDayFreeZBUnion::dayFreeZBReq,
       &cspkg::CSDayFreeZBUnion::dayFreeZBRsp,
       [this](Player& player, const cspkg::CSDayFreeZBReq& asked, cspkg::CSDayFreeZBRsp& reply) {
         reply.result = fetchPortion(player, asked.type);
         // The amount depends on the result, so fetchPortion runs first; by the time the gold is
         // paid it has already noted the portion and the day.
         if (reply.result == cspkg::CS_DAY_FREE_ZB_ERROR_OK) reply.addZB = NewbieGold::of(asked.type);
         player.earn(0, reply.addZB);
         return reply.result == cspkg::CS_DAY_FREE_ZB_ERROR_OK;
       });
    on(&CSPkgBody::changeScene, &CSChangeSceneUion::getIncomeReq,
       [this](Player& player, const cspkg::CSChangeSceneGetSceneIncomeReq&, cspkg::CSChangeScenePkg& reply) {
         return fetchIncome(player, reply);
       });
    on(&CSPkgBody::tmpAct, &CSTmpActUnion::getPhoneGiftInfoReq, &CSTmpActUnion::getPhoneGiftInfoRsp,
       [](Player& player, std::uint32_t, cspkg::CSTmpActGetPhoneGiftPackageInfoRsp& fetched) {
         // The bytes must exist before a bit is set in them. Bits count from the top of a byte, so
         // package 1 alone makes the first byte 0x40.
         fetched.phoneGift.resize(cspkg::CS_MAX_PHONE_GIFT_NUM);
         for (const std::uint32_t id : player.of<Fetched>().packages) {
           setBit(fetched.phoneGift, id);
         }
         return true;
       });
    on(&CSPkgBody::tmpAct, &CSTmpActUnion::fetchPhoneGiftReq, &CSTmpActUnion::fetchPhoneGiftRsp,
       [this](Player& player, const cspkg::CSTmpActFetchPhoneGiftPackageReq& asked,
              cspkg::CSTmpActFetchPhoneGiftPackageRsp& reply) {
         reply.result = fetchPackage(player, asked.actId);
         return reply.result == cspkg::CS_PHONE_GIFTPACKAGE_RESULT_OK;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const Fetched& fetched = player.of<Fetched>();
    // Zero means that gold is waiting; one means that today's was fetched or that all portions are
    // gone.
    club.dayFreeZB.canGetZB = fetched.portions < NewbieGold::kDays && fetched.portionDay != today() ? 0 : 1;
    // Names the next portion, the one value that fetchPortion will take. After the last portion it
    // points past the end and is refused.
    club.dayFreeZB.type = fetched.portions + 1;
    club.hasGetSceneIncome = fetched.incomeDay == today();
  }

  // Moves the mark that fetchIncome subtracts up to the present total, so that after leaving scene
  // 1 a player gets a share of later income only.
  void accepted(Player& player, const cspkg::CSPkg&, const cspkg::CSPkg&) override {
    // The first scene has no bonus: what the drinks bring there never counts.
    if (player.scene == 1) player.of<Fetched>().income = world().the<DrinkIncome>().total(player);
  }

 private:
  std::int64_t today() const { return World::day(world().now()); }

  std::uint32_t fetchPortion(Player& player, std::uint32_t portion) const {
    Fetched& fetched = player.of<Fetched>();
    // Comes before the check of the portion, so a second request on the same day gets this answer
    // even if it names the right next portion.
    if (fetched.portionDay == today()) return cspkg::CS_DAY_FREE_ZB_ERROR_HAS_GOTTEN;
    // Portions go strictly in order, but days may be skipped: after portion 2 only 3 is taken,
    // however long the player was away.
    if (portion != fetched.portions + 1 || portion > NewbieGold::kDays) {
      return cspkg::CS_DAY_FREE_ZB_ERROR_NOT_QUALIFIED;
    }
    fetched.portions = portion;
    fetched.portionDay = today();
    return cspkg::CS_DAY_FREE_ZB_ERROR_OK;
  }

  // Success and refusal use different members of the reply's union, so each path chooses its own
  // before filling it in.
  bool fetchIncome(Player& player, cspkg::CSChangeScenePkg& reply) const {
    Fetched& fetched = player.of<Fetched>();
    if (player.scene == 1 || fetched.incomeDay == today()) {
      wire::choose(reply, &CSChangeSceneUion::getIncomeErrorRsp).emplace().result =
          cspkg::CS_CHANGE_SCENE_GET_INCOME_ERROR_ALREADY_GOT_FOR_TODAY;
      return false;
    }
    std::uint64_t share = 0;  // in hundredths of a percent
    // A scene without a row leaves the share at zero, and so the bonus too.
    for (const auto& scene : world().rows<cspkg::CSResScene>()) {
      if (scene.id == player.scene) share = scene.wineIncomeIncrease;
    }
    const std::uint64_t total = world().the<DrinkIncome>().total(player);
    // The min keeps the unsigned difference from wrapping if the total is below the mark. With a
    // total of 5000, a mark of 2000 and a share of 500, the bonus is 3000 * 500 / 10000 = 150.
    const std::uint64_t bonus = (total - std::min(total, fetched.income)) * share / 10000;
    // The mark stays too when the bonus rounds down to zero, so small takings add up until they
    // are worth something.
    if (bonus > 0) {  // else there may be one later in the day
      fetched.incomeDay = today();
      fetched.income = total;
    }
    // Paid before the reply is filled in, since totalMoney must include the bonus.
    player.earn(bonus);
    auto& income = wire::choose(reply, &CSChangeSceneUion::getIncomeRsp).emplace();
    income.income = clampedSum(0, static_cast<std::int64_t>(bonus));
    income.totalMoney = player.money;
    return true;
  }

  // All checks come before the first change, so a refused request leaves no trace and can be
  // repeated.
  std::uint32_t fetchPackage(Player& player, std::uint32_t id) const {
    const auto* row = world().row<cspkg::CSResPhoneGiftPackage>(id);
    // The bounds keep every noted id within the bits that getPhoneGiftInfo sets; a row in the
    // table alone is not enough.
    if (!row || id == 0 || id >= kMostPackages) {
      return cspkg::CS_PHONE_GIFTPACKAGE_RESULT_INVALID_ACT_ID;
    }
    Channel channel;
    if (static_cast<int>(row->getWay) != channel.getChannel(Channel::CHANNEL_PHONE_OWNER)) {
      return cspkg::CS_PHONE_GIFTPACKAGE_RESULT_INCORRECT_WAY;
    }
    // The world counts seconds and the table's times are compared in milliseconds. Widening before
    // multiplying keeps the product from overflowing 32 bits. Both ends of the period still count
    // as on time.
    const std::int64_t now = std::int64_t{world().now()} * 1000;
    if (now < TimeUtil::getTimeByDesc(row->startTime) || now > TimeUtil::getTimeByDesc(row->endTime)) {
      return cspkg::CS_PHONE_GIFTPACKAGE_RESULT_NOT_ON_TIME;
    }
    Fetched& fetched = player.of<Fetched>();
    if (fetched.has(id)) return cspkg::CS_PHONE_GIFTPACKAGE_RESULT_GOTTEN;
    // Noted in the same step as the posting, so the next request for this id is refused. The gift
    // itself goes out as a message, not straight into the bag.
    fetched.packages.push_back(id);
    world().the<Postbox>().post(player, {.msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE,
                                         .itemType = cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE,
                                         .itemId = row->giftId});
    return cspkg::CS_PHONE_GIFTPACKAGE_RESULT_OK;
  }
};

// Nothing else here refers to the class, so its answers depend on this object.
const Joins<GiftCentre> joins;

}  // namespace

}  // namespace velora::sandbox
