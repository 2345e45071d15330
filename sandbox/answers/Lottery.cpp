// The daily draw: one a day, and more for members. Each row of dayGift.table is as likely as the others.

#include "features/membership/LotteryRules.h"
#include "features/membership/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/Members.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;

class Lottery : public Answers {
 public:
  explicit Lottery(World& world) : Answers(world) {
    on(&CSPkgBody::dayGift, &cspkg::CSDayGiftUnion::dayGiftReq, &cspkg::CSDayGiftUnion::dayGiftRsp,
       [this](Player& player, const cspkg::CSDayGiftReq&, cspkg::CSDayGiftRsp& reply) {
         reply.result = draw(player, reply);
         reply.totalMoney = player.money;
         reply.onlineDays = player.of<Draws>().daysHere;
         return reply.result == cspkg::CS_DAY_GIFT_ERROR_OK;
       });
  }

  // Others look at a player, too: only what the player's own game asks for shows that they are here.
  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const Draws& draws = here(player);
    club.daygift.onlineDays = draws.daysHere;
    club.daygift.lotteryTimes = draws.today;
  }
  void poll(Player& player, cspkg::CSOnTimerRsp&) override { here(player); }

 private:
  struct Draws {
    static constexpr const char* kName = "draws";
    std::int64_t day = 0;        // the last one that the player was here
    std::uint32_t daysHere = 0;  // without a gap
    std::uint32_t today = 0, ever = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Draws, day, daysHere, today, ever)
  };

  Draws& here(Player& player) const {
    const std::int64_t today = World::day(world().now());
    Draws& draws = player.of<Draws>();
    if (draws.day != today) {
      draws.daysHere = draws.day + 1 == today ? draws.daysHere + 1 : 1;
      draws.day = today;
      draws.today = 0;
    }
    return draws;
  }

  std::uint32_t draw(Player& player, cspkg::CSDayGiftRsp& reply) const {
    Draws& draws = here(player);
    const auto rows = world().rows<cspkg::CSResDayGift>();
    if (draws.today >= 1 + world().the<Members>().rightsOf(player).dayGift) {
      return cspkg::CS_DAY_GIFT_ERROR_HAS_GOTTEN_GIFT;
    }
    if (rows.empty()) return cspkg::CS_DAY_GIFT_ERROR_READ_RESTABLE;
    ++draws.today;
    // The lot hangs on the number of the draw, so that asking again after a refusal changes nothing.
    const auto& drawn = rows[chanceOf(world(), "lottery", {player.uin, ++draws.ever})() % rows.size()];
    reply.rewardId = drawn.id;
    reply.addMoney = LotteryRules::prize(drawn.money, draws.daysHere);
    player.earn(reply.addMoney);
    return cspkg::CS_DAY_GIFT_ERROR_OK;
  }
};

const Joins<Lottery> joins;

}  // namespace

}  // namespace velora::sandbox
