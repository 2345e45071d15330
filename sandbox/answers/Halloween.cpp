// The Halloween adventure and what members get then, at any date. The farm is another game: of its presents
// the world only remembers that they were fetched.

#include "features/activities/HalloweenRules.h"
#include "features/activities/codes.schema.h"
#include "features/activities/dated.schema.h"
#include "features/activities/joint.schema.h"
#include "features/membership/gifts.schema.h"
#include "features/shop/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTmpActUnion;
using cspkg::CSVIPGiftUnion;

// Numbering starts at 2, so no refusal can be taken for the 0 that give returns on success. The
// numbers go out in the reply as they are, so a new reason put in the middle would shift the ones
// after it.
enum Refused : std::uint32_t { Unknown = 2, HasAlready, LowLevel, NoPackage, Other, NotSent };

class Halloween : public Answers, private HalloweenRules {
 public:
  explicit Halloween(World& world) : Answers(world) {
    on(&CSPkgBody::tmpAct, &CSTmpActUnion::hitIconReq, &CSTmpActUnion::hitIconRsp,
       [](Player&, std::uint32_t, std::uint32_t&) { return true; });
    on(&CSPkgBody::tmpAct, &CSTmpActUnion::unionGameGetGiftReq, &CSTmpActUnion::unionGameGetGiftRsp,
       [this](Player& player, std::uint32_t gift, cspkg::CSUnionGameGetGiftRsp& reply) {
         reply.giftId = gift;
         reply.result = give(player, gift);
         // Read after give, so that the reply already has the bit of a gift fetched just now. The
         // order of these two lines matters.
         reply.unionGame = player.of<Fetched>().gifts;
         return reply.result == 0;
       });
    on(&CSPkgBody::vipGift, &CSVIPGiftUnion::getGetHallowmasVipGiftReq,
       &CSVIPGiftUnion::getGetHallowmasVipGiftRsp,
       [this](Player& player, std::uint32_t gift, cspkg::CSVIPGiftGetHallowmasVipGiftRsp& reply) {
         reply.endUseTime.resize(6);
         if (!giveToMember(player, gift)) return false;
         reply.result = gift;
         return true;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.unionGame = player.of<Fetched>().gifts;
    club.hasGetHallowmasVipGift = player.of<Fetched>().forMembers;
  }

 private:
  // The two masks are laid out differently: gifts has bit n for gift number n, while forMembers
  // holds the gift values themselves. A field that is missing from stored JSON reads as 0, that
  // is, as nothing fetched.
  struct Fetched {
    static constexpr const char* kName = "halloween";
    std::uint32_t gifts = 0, forMembers = 0;  // a bit for each, as the game knows them
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Fetched, gifts, forMembers)
  };

  /// Odd numbers are the club's, even ones the farm's. 0, or why not.
  std::uint32_t give(Player& player, std::uint32_t gift) const {
    // Gift 0 has to go before the subtraction below, which is unsigned and would wrap around.
    if (gift < 1 || gift > 2 * kStages.size()) return Unknown;
    // Two gifts share a stage: 1 and 2 are stage 0, 3 and 4 are stage 1. Gift 5 gives stage 2 and
    // the bit 1 << 5 = 32. Bit 0 stays unused.
    const std::uint32_t stage = (gift - 1) / 2, bit = 1u << gift;
    if (static_cast<int>(player.level) < kStages[stage]) return LowLevel;
    std::uint32_t& gifts = player.of<Fetched>().gifts;
    if (gifts & bit) return HasAlready;
    gifts |= bit;
    if (gift % 2 == 0) return 0;
    const auto* package = world().row<cspkg::CSResGiftPackage>(kFirstPackage + stage);
    if (!package) return NoPackage;
    for (const auto& line : package->giftPackage) {
      // Lines of type 0 are passed over as empty. The first thing that can't be won ends the whole
      // gift with NotSent.
      if (line.type != 0 && !player.win(line.type, line.ID, line.count)) return NotSent;
    }
    return 0;
  }

  static bool giveToMember(Player& player, std::uint32_t gift) {
    std::uint32_t& fetched = player.of<Fetched>().forMembers;
    const bool isMember = roleOf(player.uin) == Role::Everything;  // of the platform
    // Here the gift's value is itself the mask, without a shift as in give. Furniture and Outfit
    // must therefore be different single bits, or fetching one would block the other.
    if (!isMember || (gift != Furniture && gift != Outfit) || (fetched & gift)) return false;
    fetched |= gift;
    if (gift == Outfit) {
      const bool male = player.character.sex == cspkg::CS_CHARACTER_SEX_MALE;
      return player.addOutfit(male ? kMensOutfit : kWomensOutfit).has_value();
    }
    for (const std::uint32_t piece : kFurniture) player.addToStorage(piece, 1);
    return true;
  }
};

const Joins<Halloween> joins;

}  // namespace

}  // namespace velora::sandbox
