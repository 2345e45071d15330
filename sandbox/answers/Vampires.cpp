// The vampires who come as guests: the day's rating invites them, and each visit lets them grow.
//
// Whoever comes drinks at once what all guests buy in the time that stands in neutralVampire.table. Its heart
// can be tapped once for each visit; who taps it again hears the same answer, so that a lost one costs
// nothing.

#include <algorithm>
#include <array>

#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "features/tasks/codes.schema.h"
#include "features/vampires/guests.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/DrinkIncome.h"
#include "sandbox/Materials.h"
#include "sandbox/People.h"
#include "sandbox/TaskBook.h"
#include "sandbox/Vampires.h"

namespace velora::sandbox {

namespace {

using cspkg::CSGuestScoreUnion;
using cspkg::CSPkgBody;

class VampireGuests : public Answers, public Vampires {
 public:
  explicit VampireGuests(World& world) : Answers(world) {
    on(&CSPkgBody::guestScore, &CSGuestScoreUnion::VampireUpgradeReq, &CSGuestScoreUnion::VampireUpgradeRsp,
       [this](Player& player, const cspkg::CSVampireUpgradeReq& heart, cspkg::CSVampireUpgradeRsp& reply) {
         reply.result = tapHeart(player, heart.vampireId, reply);
         reply.curSP = player.stamina;
         return reply.result == cspkg::CS_COLLECT_SCORE_OK;
       });
  }

  void begin(Player& player) override {
    if (roleOf(player.uin) != Role::Everything) return;
    auto& kinds = player.of<Invited>().kinds;
    constexpr std::uint32_t kLevels[] = {5, 3, 2, 1};  // the fifth has never come
    for (std::size_t type = 0; type < std::size(kLevels); ++type) {
      kinds[type].id = rowOf(type, kLevels[type])->id;
      if (const Row* before = rowOf(type, kLevels[type] - 1)) kinds[type].exp = before->needExpByUpgrade;
    }
  }
  void newDay(Player& player) override {
    for (Kind& kind : player.of<Invited>().kinds) kind.today = false;
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    for (const Kind& kind : player.of<Invited>().kinds) {
      club.vampireList.items.push_back({.id = kind.id, .exp = kind.exp});
    }
  }

  bool owns(Player& player, std::uint32_t id) override {
    return std::ranges::count(player.of<Invited>().kinds, id, &Kind::id) > 0;
  }

  void starCollected(Player& player, cspkg::CSScore& score) override {
    auto& kinds = player.of<Invited>().kinds;
    for (std::size_t type = 0; type < kinds.size(); ++type) {
      Kind& kind = kinds[type];
      const Row* row = kind.id ? rowOf(kind.id) : rowOf(type, 1);
      if (kind.today || !row || row->needScore > player.score) continue;
      kind = {.id = row->id, .exp = kind.exp, .cameAs = row->id, .today = true};
      score.vampireId = row->id;
      score.addMoneyByConsumeWine =
          static_cast<std::uint32_t>(world().the<DrinkIncome>().sellNow(player, row->speedupWine));
      world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_INVITE_VAMPIRE,
                                       static_cast<std::uint32_t>(type));
      return;
    }
  }

 private:
  using Row = cspkg::CSResNeutralVampireAttr;

  /// One of the five kinds, as the player has it.
  struct Kind {
    std::uint32_t id = 0, exp = 0;  // its row, 0 before the first visit
    std::uint32_t cameAs = 0;       // its row when it came last
    bool today = false;             // it has come
    cspkg::CSVampireUpgradeRsp heart =
        {};  // of the last visit; without a row as long as nobody has tapped it
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Kind, id, exp, cameAs, today, heart)
  };
  struct Invited {
    static constexpr const char* kName = "vampires";
    std::array<Kind, 5> kinds;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Invited, kinds)
  };

  const Row* find(const std::function<bool(const Row&)>& is) const {
    const auto rows = world().rows<cspkg::CSResNeutralVampireAttr>();
    const auto row = std::ranges::find_if(rows, is);
    return row == rows.end() ? nullptr : &*row;
  }
  const Row* rowOf(std::uint32_t id) const {
    return find([id](const Row& row) { return row.id == id; });
  }
  const Row* rowOf(std::size_t type, std::uint32_t level) const {
    return find([=](const Row& row) { return row.type == type && row.level == level; });
  }

  std::uint32_t tapHeart(Player& player, std::uint32_t id, cspkg::CSVampireUpgradeRsp& reply) {
    constexpr std::uint32_t kExp = 10, kMoney = 1000, kFirstGrown = 2, kForFirstGrown = 1000;
    auto& kinds = player.of<Invited>().kinds;
    const auto kind =
        std::ranges::find_if(kinds, [id](const Kind& kind) { return id != 0 && kind.cameAs == id; });
    if (kind == kinds.end()) return cspkg::CS_COLLECT_SCORE_NOT_EXIST;
    if (kind->heart.vampireId != 0) {
      reply = kind->heart;
      return cspkg::CS_COLLECT_SCORE_OK;
    }
    if (!player.spendStamina(1)) return cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SP;
    const Row& row = *rowOf(kind->id);
    if (const Row* next = rowOf(row.type, row.level + 1); next && ++kind->exp >= row.needExpByUpgrade) {
      kind->id = next->id;
      if (next->id == kFirstGrown) player.earn(kForFirstGrown);  // the player gets it with the news
    }
    reply.vampireId = kind->id;
    reply.curVampireExp = kind->exp;
    reply.addExp = kExp;
    reply.addPaperMoney = kMoney;
    player.earn(kMoney);
    world().addExp(player, kExp);
    if (const std::uint32_t item = world().the<Materials>().give(player)) {
      reply.materialList.material.push_back({.id = item, .quantity = 1});
    }
    kind->heart = reply;
    return cspkg::CS_COLLECT_SCORE_OK;
  }
};

const Joins<VampireGuests> joins;

}  // namespace

}  // namespace velora::sandbox
