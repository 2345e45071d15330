// Materials for prizes, by exchange.table, and the cups that doing it often wins.

#include <algorithm>

#include "actors/codes.schema.h"
#include "app/GDef.h"
#include "features/shop/Cups.h"
#include "features/shop/codes.schema.h"
#include "features/shop/exchange.schema.h"
#include "sandbox/Answers.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using cspkg::CSChangePrizeCmd;
using cspkg::CSPkgBody;

// Gives prizes for materials and keeps count of it per player. A request goes through exchange(),
// which checks the limits, takes the materials with take() and hands over the prize with give().
// The same counts are sent at sign-in, and comfort() turns them into comfort by way of the cups
// they have won.
class Exchange : public Answers {
 public:
  explicit Exchange(World& world) : Answers(world) {
    on(&CSPkgBody::exchangePrize, &CSChangePrizeCmd::exchangeReq,
       [this](Player& player, const cspkg::CSExchangePrizeReq& asked, cspkg::CSExchangePrizePkg& reply) {
         // Filled apart from the reply, so an error carries no prizes.
         cspkg::CSExchangePrizeRsp given{.exchangeId = asked.exchangeId};
         if (const std::uint32_t error = exchange(player, given)) {
           wire::choose(reply, &CSChangePrizeCmd::exchangeErrorRsp).emplace().result = error;
           return false;
         }
         wire::choose(reply, &CSChangePrizeCmd::exchangeRsp) = std::move(given);
         return true;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.exchangeInfo.Cups = player.of<Done>().exchanges;
  }

  void comfort(Player& player, GameUser::ComfortParts& parts) override {
    for (const auto& done : player.of<Done>().exchanges) {
      const auto* row = rowOf(done.id);
      // An exchange that the table no longer has adds nothing.
      if (row) parts.exchange += static_cast<int>(Cups::of(*row, done.currentCount).comfort);
    }
  }

 private:
  // One entry for each exchange the player has turned to, with how often it was done. exchange()
  // looks for the id before it adds one, so none is there twice.
  struct Done {
    static constexpr const char* kName = "exchanges";
    std::vector<cspkg::CSPropExchangeInfoItem> exchanges;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Done, exchanges)
  };

  const cspkg::CSResExchange* rowOf(std::uint32_t id) const { return world().row<cspkg::CSResExchange>(id); }

  /// 0, or why not.
  std::uint32_t exchange(Player& player, cspkg::CSExchangePrizeRsp& given) const {
    const auto* row = rowOf(given.exchangeId);
    if (!row) return cspkg::CS_EXCHANGE_PRIZE_ERROR_INVALID_ID;
    auto& all = player.of<Done>().exchanges;
    auto done = std::ranges::find(all, row->id, &cspkg::CSPropExchangeInfoItem::id);
    // The insertion may move the vector's contents, so done is taken anew from what it returns.
    if (done == all.end()) done = all.insert(all.end(), {.id = row->id});
    // A stock of 0 sets no limit. A stock of 3 lets the counts 0, 1 and 2 pass and refuses at 3.
    // The count is the player's own, so nobody uses up the stock of another.
    if (row->prizeStock != 0 && done->currentCount >= row->prizeStock) {
      return cspkg::CS_EXCHANGE_PRIZE_ERROR_MAX_STOCK_REACHED;
    }
    constexpr std::uint32_t kMost = 0xFFFF;  // as many as can be told
    // A new entry is already in the list here, so the comparison is with "greater": the list may
    // be exactly full, and one more is refused.
    if (done->currentCount == kMost || all.size() > cspkg::CS_PROP_EXCHANGE_MAX_COUNT) {
      return cspkg::CS_EXCHANGE_PRIZE_ERROR_MAX_COUNT_REACHED;
    }
    ++done->currentCount;
    for (const auto& material : row->exchangeMaterial) {
      // An id of 0 marks a place in the row without a material.
      if (material.id != 0 && !take(player, material)) return cspkg::CS_EXCHANGE_PRIZE_ERROR_NO_ENOUGH_PROP;
    }
    return give(player, *row, given.prizes.emplace_back());
  }

  // Material 5 is no thing in the bag but credit, and is paid from the player's account. The
  // amount is compared first, so that credit cannot fall below zero.
  static bool take(Player& player, const cspkg::CSResExchangeMaterial& material) {
    constexpr std::uint32_t kCredit = 5;
    if (material.id != kCredit) return player.takeFromBag(material.id, material.count);
    if (player.credit < material.count) return false;
    player.credit -= material.count;
    return true;
  }

  // Hands over the prize of the row and describes it in prize; 0, or why not. Experience, stamina
  // and money are told as a value, things as an id with quantity 1.
  std::uint32_t give(Player& player, const cspkg::CSResExchange& row, cspkg::CSExchangePrize& prize) const {
    prize.type = row.prizeType;
    const auto win = [&](std::uint32_t kind, std::uint32_t id) {
      prize.id = id;
      prize.quantity = 1;
      return player.win(kind, id, 1) ? 0 : cspkg::CS_EXCHANGE_PRIZE_ERROR_PACKAGE_FULL;
    };
    switch (row.prizeType) {
      case cspkg::CS_EXCHANGE_PRIZE_EXP:
        prize.value = row.prizeValue;
        world().addExp(player, row.prizeValue);
        return 0;
      case cspkg::CS_EXCHANGE_PRIZE_SP:
        prize.value = row.prizeValue;
        // Stops at the cap: with 10 missing, a prize of 30 adds 10.
        player.stamina = std::min<std::uint32_t>(player.stamina + row.prizeValue, GDef::MAX_HP);
        return 0;
      case cspkg::CS_EXCHANGE_PRIZE_MONEY:
        prize.value = row.prizeValue;
        player.earn(row.prizeValue);
        return 0;
      case cspkg::CS_EXCHANGE_PRIZE_DECORATION:
        return win(cspkg::CS_REWARDS_TYPE_FURNITURE, row.prizeValue);
      case cspkg::CS_EXCHANGE_PRIZE_PROP:
        return win(cspkg::CS_REWARDS_TYPE_PACKAGE, row.prizeValue);
      case cspkg::CS_EXCHANGE_PRIZE_AVATAR: {
        const bool male = player.character.sex == cspkg::CS_CHARACTER_SEX_MALE;
        // The row names two outfits, and the character's sex decides which one is meant.
        const std::uint32_t outfit = male ? row.prizeValue : row.prizeValue2;
        // An outfit is owned once, so a second one is refused instead of won again.
        if (player.ownsOutfit(outfit)) return cspkg::CS_EXCHANGE_PRIZE_ERROR_MAX_COUNT_REACHED;
        return win(cspkg::CS_REWARDS_TYPE_AVATAR, outfit);
      }
      default:
        return cspkg::CS_EXCHANGE_PRIZE_ERROR_INVALID_ID;
    }
  }
};

const Joins<Exchange> joins;

}  // namespace

}  // namespace velora::sandbox
