// Gold for Z币. The world gives one Z币 for each level of the club, so gold never costs real money; there are
// no Z点, and no payment service.

#include "features/membership/GiftRules.h"
#include "features/membership/charge.schema.h"
#include "features/membership/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Coins.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using cspkg::CSChargeUnion;
using cspkg::CSPkgBody;

// Only what was spent is kept; what was given follows from the level, so a new level raises the
// balance by itself.
struct Purse {
  static constexpr const char* kName = "purse";
  std::uint64_t spent = 0;  // hundredths of Z币
  bool hasFirstGift = false;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Purse, spent, hasFirstGift)
};

// Being Coins as well lets spending elsewhere draw on the same balance as buying gold.
class Recharge : public Answers, public Coins {
 public:
  explicit Recharge(World& world) : Answers(world) {
    on(&CSPkgBody::chargePkg, &CSChargeUnion::balanceReq, &CSChargeUnion::balanceRsp,
       [](Player& player, const cspkg::CSBalanceReq&, cspkg::CSBalanceRsp& balance) {
         balance.Zb = static_cast<std::int32_t>(balanceOf(player));
         return true;
       });
    on(&CSPkgBody::chargePkg, &CSChargeUnion::chargeReq, &CSChargeUnion::chargeRsp,
       [this](Player& player, const cspkg::CSChargeReq& asked, cspkg::CSChargeRsp& reply) {
         return charge(player, asked, reply);
       });
  }

  // Takes the whole sum or nothing.
  bool spend(Player& player, std::uint64_t hundredths) override {
    if (hundredths > balanceOf(player)) return false;
    player.of<Purse>().spent += hundredths;
    return true;
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.hasSendFirstChargeGift = player.of<Purse>().hasFirstGift;
  }

 private:
  static std::uint64_t balanceOf(Player& player) {
    const std::uint64_t present = roleOf(player.uin) == Role::Rich ? 2000 : 0;
    // Level 5 gives 5 * kOne; with 2 * kOne spent, 3 * kOne are left.
    const std::uint64_t given = (player.level + present) * kOne, spent = player.of<Purse>().spent;
    // The values are unsigned, so a plain difference would wrap if more was spent than is now
    // given.
    return given > spent ? given - spent : 0;
  }

  bool charge(Player& player, const cspkg::CSChargeReq& asked, cspkg::CSChargeRsp& reply) {
    // Multiplying first keeps the parts of a coin that dividing first would lose.
    const std::uint64_t price = asked.gold * kOne / GoldSale::kForCoin;
    reply.PayChannel = asked.PayChannel;
    // Filled in before the checks, so a refusal tells the gold as well.
    reply.Balance = player.gold;
    const auto refuse = [&](int code, const char* message) {
      reply.Result = 2;
      reply.ErrCode = code;
      reply.ErrMsg = std::string(message);
      return false;
    };
    if (asked.gold == 0 || asked.gold > GoldSale::kMost) return refuse(3, "充值数量不对");
    if (asked.PayChannel != 1) return refuse(2, "这里不能用Paxo，请用Z币");
    // Comes last, as it takes the coins: a wrong amount or channel must cost nothing.
    if (!spend(player, price)) return refuse(1, kTooFew);

    Purse& purse = player.of<Purse>();
    player.earn(0, asked.gold);
    reply.PayAmt = static_cast<std::int32_t>(price);
    // Read again, now with the gold just bought.
    reply.Balance = player.gold;
    // A single purchase must reach kFrom; smaller ones neither add up nor use up the gift.
    if (asked.gold >= FirstCharge::kFrom && !purse.hasFirstGift) {
      purse.hasFirstGift = true;
      reply.Gift = 1;
      player.earn(FirstCharge::kMoney);
      player.addToStorage(FirstCharge::kFurniture, 1);
    }
    return true;
  }
};

const Joins<Recharge> joins;

}  // namespace

}  // namespace velora::sandbox
