// What guests bring: their rating stars, the tips for all that they drank, and the takings of the pieces that
// they pay to use.
//
// Stars and repairs draw no lots: every tenth small star brings a material, and a piece breaks after every
// tenth time that it was emptied.

#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "app/PartyRules.h"
#include "app/StarRules.h"
#include "club/FurnitureRow.h"
#include "features/guests/GuestRules.h"
#include "features/guests/business.schema.h"
#include "features/guests/codes.schema.h"
#include "features/tasks/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Candies.h"
#include "sandbox/Materials.h"
#include "sandbox/Members.h"
#include "sandbox/Staff.h"
#include "sandbox/TaskBook.h"
#include "sandbox/Tips.h"
#include "sandbox/Vampires.h"
#include "sandbox/answers/IBusiness.h"

namespace velora::sandbox {

namespace {

using cspkg::CSCommercialFurnitureUnion;
using cspkg::CSPkgBody;

class Guests : public Answers, public IBusiness, public Tips, public Materials {
 public:
  // Each handler lets a method do the work and then copies the player's values into the reply, so
  // refusals report the current state as well.
  explicit Guests(World& world) : Answers(world) {
    on(&CSPkgBody::guestScore, &cspkg::CSGuestScoreUnion::CollectScoreReq,
       &cspkg::CSGuestScoreUnion::CollectScoreRsp,
       [this](Player& player, const cspkg::CSCollectScoreReq& star, cspkg::CSCollectScoreRsp& reply) {
         auto& score = reply.scoreList.score.emplace_back();
         score.result = collect(player, star, score);
         score.curSP = player.stamina;
         score.score = player.score;
         score.curClubLevel = player.level;
         score.curClubExp = player.exp;
         return score.result == cspkg::CS_COLLECT_SCORE_OK;
       });
    on(&CSPkgBody::comFurniturePkg, &CSCommercialFurnitureUnion::gatherMoneyReq,
       &CSCommercialFurnitureUnion::gatherMoneyRsp,
       [this](Player& player, const cspkg::CSCommercialFurnitureGatherMoneyReq& asked,
              cspkg::CSCommercialFurnitureGatherMoneyRsp& reply) {
         // Must be set before tellRun, which finds the piece by the uid in the reply.
         reply.uid = asked.uid;
         reply.result = gather(player, asked.uid, reply.addMoney);
         reply.curSP = player.stamina;
         reply.curMoney = player.money;
         // Comes after gather, so the client sees the new run or the breakdown, not the run that
         // has just been paid.
         tellRun(player, reply);
         return reply.result == cspkg::CS_COMMERCIAL_FURNITURE_ERROR_OK;
       });
    on(&CSPkgBody::comFurniturePkg, &CSCommercialFurnitureUnion::repairReq,
       &CSCommercialFurnitureUnion::repairRsp,
       [this](Player& player, const cspkg::CSCommercialFurnitureRepairReq& asked,
              cspkg::CSCommercialFurnitureRepairRsp& reply) {
         reply.uid = asked.uid;
         reply.result = repair(player, asked.uid);
         reply.curSP = player.stamina;
         tellRun(player, reply);
         return reply.result == cspkg::CS_COMMERCIAL_FURNITURE_ERROR_OK;
       });
  }

  // Called for its side effect: it numbers the pieces and starts their runs.
  void begin(Player& player) override { placed(player); }
  // A uid of zero marks a piece that has been put up but not yet numbered. Its run begins when
  // placed first sees it, so this keeps it from waiting for the next sign-in or poll. The check
  // first spares rebuilding the list at each step.
  void passTime(Player& player, std::uint32_t) override {
    const auto& items = player.decoration.items;
    const bool isNew = std::any_of(items.begin(), items.end(), [this](const auto& item) {
      return item.uid == 0 && isBusiness(rowOf(item.id));
    });
    if (isNew) placed(player);
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.commercialFurniture = placed(player);
    // Has to come before the partition below: it drops guests whose row is gone, and the partition
    // dereferences the row of each guest that is left.
    noteWon(player);
    // As many as the reply can name. Those for whom the club is good enough now the game knows by itself.
    auto& named = club.unlockedSpecialGuest = player.of<Won>().guests;
    // Moves the guests who can't come at present to the front, so the cut drops the others first.
    // With twelve won and three of them kept away, the reply names those three and seven more. The
    // list is the reply's own copy, so the player's record stays whole.
    std::ranges::stable_partition(named, [&](std::uint32_t id) {
      return whyNot(player, *world().row<cspkg::CSResSpecialGuest>(id)) != cspkg::CS_COLLECT_SCORE_OK;
    });
    if (named.size() > 10) named.resize(10);
  }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    noteWon(player);
    state.commercialFurniture = placed(player);
  }

  // Level and comfort are taken as they are now for all the sales, but the lead dancer counts by
  // the time of each sale. A tip is worked out for one portion and multiplied in 64 bits.
  std::uint64_t forSales(Player& player, const std::vector<Sale>& sales) override {
    const std::uint32_t base = world().level(player.level).baseOfFee, comfort = world().comfort(player);
    std::uint64_t all = 0;
    for (const Sale& sale : sales) {
      const bool led = world().the<Staff>().hadLeadDancer(player, sale.time);
      all += std::uint64_t{sale.portions} * tipOf(base, comfort, 1, led);
    }
    return all;
  }

  // Returns the id of the material put into the bag, or zero if none is unlocked or has room.
  // Callers must treat zero as no gift.
  std::uint32_t give(Player& player) override {
    constexpr std::uint32_t kMaterial = 2;
    std::vector<std::uint32_t> materials;
    for (const auto& item : world().rows<cspkg::CSResPackage>()) {
      const bool isMeant = item.type == kMaterial && item.unLockLevel <= player.level;
      if (isMeant && player.hasRoomFor(item.id, 1)) materials.push_back(item.id);
    }
    if (materials.empty()) return 0;
    // The count is stored, so the turn goes on after a restart of the session. With six materials
    // and uin 10001, the first gift has 7 + 10001 = 10008, remainder 0, and the second 10015,
    // remainder 1. The list may change between gifts as levels and room do.
    const std::uint32_t which = ++player.of<Stars>().materials * 7 + player.uin;  // in turn, but mixed
    const std::uint32_t item = materials[which % materials.size()];
    player.addToBag(item, 1);
    return item;
  }

 private:
  // --- stars ---

  struct Stars {
    static constexpr const char* kName = "stars";
    std::uint32_t small = 0, big = 0;  // collected since the beginning
    std::uint32_t materials = 0;       // given since the beginning
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Stars, small, big, materials)
  };

  /// Why a special guest doesn't come yet.
  std::uint32_t whyNot(Player& player, const cspkg::CSResSpecialGuest& guest) {
    if (guest.sceneId > player.scene) return cspkg::CS_COLLECT_SCORE_SCENE_NOT_EXIST;
    return guest.requireComfort > world().comfort(player) ? cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_COMFORT
                                                          : cspkg::CS_COLLECT_SCORE_OK;
  }

  /// The special guests who have come to know the club. They stay away while it is not good enough, as when the
  /// staff has left, but need not be won again.
  struct Won {
    static constexpr const char* kName = "special guests";
    std::vector<std::uint32_t> guests;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Won, guests)
  };
  // Adds guests but takes none away for lost comfort; only those without a row in the table go.
  // Calling it again without a change in the world does nothing.
  void noteWon(Player& player) {
    std::vector<std::uint32_t>& won = player.of<Won>().guests;
    std::erase_if(won, [this](std::uint32_t id) { return !world().row<cspkg::CSResSpecialGuest>(id); });
    for (const auto& guest : world().rows<cspkg::CSResSpecialGuest>()) {
      const bool isNew = std::ranges::find(won, guest.id) == won.end();
      if (isNew && whyNot(player, guest) == cspkg::CS_COLLECT_SCORE_OK) won.push_back(guest.id);
    }
  }

  // Every check precedes the first change. Spending stamina is the last check because it already
  // takes the points, and a later refusal would lose them.
  std::uint32_t collect(Player& player, const cspkg::CSCollectScoreReq& star, cspkg::CSScore& score) {
    constexpr std::uint32_t kExp = 1, kMoney = 100;  // of an ordinary guest
    std::uint32_t exp = kExp, money = kMoney;
    if (star.NpcId != 0) {
      const auto* guest = world().row<cspkg::CSResSpecialGuest>(star.NpcId);
      if (!guest) return cspkg::CS_COLLECT_SCORE_INVALID_SPECIAL_GUEST;
      // Relies on CS_COLLECT_SCORE_OK being zero: any other code ends the collecting here.
      if (const std::uint32_t no = whyNot(player, *guest)) return no;
      exp = guest->dropExp;
      money = guest->dropMoney;
    }
    const bool big = star.type == cspkg::CS_SCORE_LARGE;
    const StarRules rules{.rights = world().the<Members>().rightsOf(player)};
    const int rating = static_cast<int>(player.score), size = big ? StarRules::kBig : 1;
    // Reaching the limit exactly is allowed. With a limit of 800, a big star of 10 is taken at 790
    // and refused at 791.
    if (rating + size > rules.most()) return cspkg::CS_COLLECT_SCORE_MAX_SCORE_REACHED;
    if (big && rating < rules.bigFrom()) return cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SCORE;
    if (!player.spendStamina(size)) return cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SP;

    player.score += size;
    world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_CLICK_SCORE);
    // A big star pays as much as the small ones it stands for: an ordinary guest's gives 1 * 10
    // experience and 100 * 10 money.
    score.addExp = exp * size;
    score.addPaperMoney = money * size;
    player.earn(score.addPaperMoney);
    world().addExp(player, score.addExp);
    dropMaterial(player, big, score);
    world().the<Vampires>().starCollected(player, score);
    return cspkg::CS_COLLECT_SCORE_OK;
  }

  void dropMaterial(Player& player, bool big, cspkg::CSScore& score) {
    Stars& stars = player.of<Stars>();
    constexpr std::uint32_t kSmallStars = 10;
    // The increment runs for both sizes, each on its own counter, so big stars don't bring the
    // next small gift closer. A small star goes on only when its count reaches 10, 20 and so on; a
    // big one always does.
    if (++(big ? stars.big : stars.small) % kSmallStars != 0 && !big) return;
    auto& dropped = score.materialList.material;
    if (const std::uint32_t item = give(player)) dropped.push_back({.id = item, .quantity = 1});
    // Independent of the material: a candy can drop even when the bag has no room for any
    // material.
    if (world().the<Candies>().give(player)) dropped.push_back({.id = PartyRules::kCandy, .quantity = 1});
  }

  // --- pieces that earn money ---

  struct Business {
    // The game's record of the pieces, kept apart from the decoration and tied to it by uid.
    static constexpr const char* kName = "business";
    struct Piece {
      std::uint32_t uid = 0, since = 0;  // when its run began
      std::uint32_t gathered = 0;        // times
      bool broken = false;
      NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Piece, uid, since, gathered, broken)
    };
    std::vector<Piece> pieces;
    // Only ever counts up, so the uid of a removed piece is not given to a new one.
    std::uint32_t lastUid = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Business, pieces, lastUid)
  };

  const cspkg::CSResDecoration* rowOf(std::uint32_t id) const {
    return world().row<cspkg::CSResDecoration>(id);
  }
  static bool isBusiness(const cspkg::CSResDecoration* row) {
    return row && row->TypeID == FurnitureRow::FRN_TYPE_BUSINESS;
  }
  // Finds the row through the player's decoration, so it gives null for a piece that no longer
  // stands there. Zero is ruled out because all pieces not yet numbered share it.
  const cspkg::CSResDecoration* rowOf(const Player& player, std::uint32_t uid) const {
    for (const auto& item : player.decoration.items) {
      if (uid != 0 && item.uid == uid) return rowOf(item.id);
    }
    return nullptr;
  }

  /// Seconds until a piece can be emptied.
  std::uint32_t left(const cspkg::CSResDecoration& row, const Business::Piece& piece) const {
    const std::uint32_t whole = row.gatherPeriod * 60, gone = world().now() - piece.since;
    return piece.broken || gone >= whole ? 0 : whole - gone;
  }

  /// What a piece has earned since its run began.
  std::uint32_t income(const Player& player, const cspkg::CSResDecoration& row,
                       const Business::Piece& piece) const {
    if (piece.broken) return 0;
    const std::uint64_t flow = world().flow(player);
    // Rounding the rest up counts finished minutes only: of 30 minutes with 901 seconds left, 16
    // are still open and 14 count. As the rest stops at zero, a piece that waits longer earns no
    // more than one period.
    const std::uint64_t minutes = row.gatherPeriod - (left(row, piece) + 59) / 60;
    // The occurrence is in ten thousandths. A flow of 20 over 15 minutes at price 12 and
    // occurrence 500 gives 20 * 15 * 12 * 500 / 10000 = 180. Dividing last keeps the fractions
    // until the end, and 64 bits hold the product.
    return static_cast<std::uint32_t>(flow * minutes * row.consumePrice * row.consumeOccurrence / 10'000);
  }

  // Brings the record in line with the decoration and describes it for the client. Known pieces
  // keep their run, new ones get a uid and start now, and those no longer in the decoration drop
  // out of the record.
  cspkg::CSCommericalFurnitureList placed(Player& player) override {
    Business& business = player.of<Business>();
    cspkg::CSCommericalFurnitureList list;
    std::vector<Business::Piece> standing;
    for (auto& item : player.decoration.items) {
      const auto* row = rowOf(item.id);
      if (!isBusiness(row)) continue;
      if (item.uid == 0) item.uid = ++business.lastUid;
      const auto known = std::find_if(business.pieces.begin(), business.pieces.end(),
                                      [&](const auto& piece) { return piece.uid == item.uid; });
      standing.push_back(
          known != business.pieces.end() ? *known : Business::Piece{.uid = item.uid, .since = world().now()});
      // Refers into the growing vector, so it is good only until the next push_back, that is,
      // within this round.
      const Business::Piece& piece = standing.back();
      list.items.push_back({.uid = item.uid,
                            .id = item.id,
                            .leftRunTime = left(*row, piece),
                            .status = statusOf(piece),
                            .addMoney = income(player, *row, piece)});
    }
    // Replaced only after the loop, which still looks up known pieces in the old list. Pointers
    // from pieceOf don't survive this.
    business.pieces = std::move(standing);
    return list;
  }

  static std::uint32_t statusOf(const Business::Piece& piece) {
    return piece.broken ? cspkg::CS_COMMERCIAL_FURNITURE_STATUS_MAINTAINANCE
                        : cspkg::CS_COMMERCIAL_FURNITURE_STATUS_OK;
  }

  // Also demands that the piece still stands in the decoration and has a row, so after a non-null
  // result callers may dereference rowOf for the same uid.
  Business::Piece* pieceOf(Player& player, std::uint32_t uid) {
    for (auto& piece : player.of<Business>().pieces) {
      if (piece.uid == uid && rowOf(player, uid)) return &piece;
    }
    return nullptr;
  }

  // Serves the replies to gathering and repairing alike. For an unknown uid it leaves the run time
  // and status untouched.
  template <class Reply>
  void tellRun(Player& player, Reply& reply) {
    const Business::Piece* piece = pieceOf(player, reply.uid);
    if (!piece) return;
    reply.leftRunTime = left(*rowOf(player, reply.uid), *piece);
    reply.status = statusOf(*piece);
  }

  std::uint32_t gather(Player& player, std::uint32_t uid, std::uint32_t& money) {
    Business::Piece* piece = pieceOf(player, uid);
    if (!piece) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_NOT_EXIST;
    const auto& row = *rowOf(player, uid);
    // Asked before the time, because left gives zero for a broken piece and would let it through.
    if (piece->broken) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_IS_REPAIRING;
    if (left(row, *piece) > 0) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_TIME_DOESNOT_ARRIVE;
    if (!player.spendStamina(1)) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_NOT_ENOUGH_SP;
    // Worked out before the run is reset and the piece can break, since either would make the
    // income zero.
    money = income(player, row, *piece);
    player.earn(money);
    constexpr std::uint32_t kHolds = 10;
    // The count goes on after a repair, so pieces break at 10, 20, 30 and so on.
    piece->broken = ++piece->gathered % kHolds == 0;
    piece->since = world().now();
    return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_OK;
  }

  // A repair costs one stamina, and a refused one costs nothing. The new run begins at the repair,
  // so the time spent broken earns nothing.
  std::uint32_t repair(Player& player, std::uint32_t uid) {
    Business::Piece* piece = pieceOf(player, uid);
    if (!piece) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_NOT_EXIST;
    if (!piece->broken) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_STATUS_OK;
    if (!player.spendStamina(1)) return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_NOT_ENOUGH_SP;
    piece->broken = false;
    piece->since = world().now();
    return cspkg::CS_COMMERCIAL_FURNITURE_ERROR_OK;
  }
};

const Joins<Guests> joins;

}  // namespace

}  // namespace velora::sandbox
