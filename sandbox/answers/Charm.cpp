// Charm, as everybody sees it at parties, and who is most famous for the parties they gave. The level of
// charm is that of charm.table whose sum is not reached yet.

#include "sandbox/Charm.h"

#include <algorithm>

#include "features/hall/ranks.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

// Holds just what a player earned or was raised to. The totals told to clients are built on top:
// standing() adds the charm of owned avatars, and fameOf() takes the larger of popularity and what
// the player's role brings.
struct Fame {
  static constexpr const char* kName = "fame";
  std::uint32_t charm = 0;  // earned at parties
  std::uint32_t popularity = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Fame, charm, popularity)
};

/// Who has become famous and was not here from the beginning.
struct Famous {
  // Kept for the whole world, not by player. Who is in people() stays out, because ranks() adds
  // those itself and would otherwise list them twice.
  static constexpr const char* kName = "famous";
  std::vector<std::uint32_t> uins;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Famous, uins)
};

// Every figure comes from standing() and fameOf(), worked out anew each time, so sign-in, the top
// list and one's own rank agree without anything being kept in step.
class CharmAnswers : public Answers, public Charm {
 public:
  explicit CharmAnswers(World& world) : Answers(world) {
    on(&cspkg::CSPkgBody::rankPkg, &cspkg::CSRankCmd::getTopListReq, &cspkg::CSRankCmd::getTopListRsp,
       [this](Player&, std::uint32_t, cspkg::CSRankTopList& top) {
         top.list = ranks();
         // The list is already sorted, so cutting its end drops the least famous.
         if (top.list.size() > cspkg::CS_RANK_MAX_LIST_ITEM_COUNT) {
           top.list.resize(cspkg::CS_RANK_MAX_LIST_ITEM_COUNT);
         }
         return true;
       });
    on(&cspkg::CSPkgBody::rankPkg, &cspkg::CSRankCmd::getMyRankReq, &cspkg::CSRankCmd::getMyRankRsp,
       [this](Player& player, std::uint32_t, cspkg::CSMyRank& mine) {
         const auto all = ranks();
         const auto place = std::ranges::find(all, player.uin, &cspkg::CSRankTopListItem::Uin);
         // The place is looked up in the whole list, not the shortened one, so a rank can lie
         // beyond the top list. Index 2 becomes rank 3, and 0 means not ranked.
         mine.rank = place == all.end() ? 0 : static_cast<std::uint32_t>(place - all.begin()) + 1;
         return true;
       });
  }

  void begin(Player& player) override {
    const Role role = roleOf(player.uin);
    // Whoever lives here has been at parties before.
    if (role == Role::Neighbour || role == Role::Stranger) player.of<Fame>().charm = 60 + 20 * player.level;
  }

  rtppkg::CSPartyData standing(Player& player) override {
    // Avatars without a row in the resources add nothing.
    std::uint32_t total = player.of<Fame>().charm;
    for (const auto& owned : player.character.list) {
      const auto* row = world().row<cspkg::CSResAvatar>(owned.avatarId);
      if (row) total = clampedSum(total, row->increaseCharm);
    }
    rtppkg::CSPartyData data{.popularity = fameOf(player), .credit = player.credit, .totalCharm = total};
    // Each row's exp is what that one level costs. With costs of 100 and 200, a total of 150
    // passes the first row and stops in the second: 50 of 200. Past the last row the loop just
    // ends, which leaves that row shown as full. The sum has 64 bits so that long tables cannot
    // wrap it.
    std::uint64_t reached = 0;
    for (const auto& row : world().tables().charm) {
      data.charmLevel = row.level > 0 ? row.level - 1 : 0;
      data.maxCharm = data.curCharm = row.exp;
      if (total < reached + row.exp) {
        data.curCharm = static_cast<std::uint32_t>(total - reached);
        break;
      }
      reached += row.exp;
    }
    return data;
  }
  void earn(Player& player, std::uint32_t charm) override {
    player.of<Fame>().charm = clampedSum(player.of<Fame>().charm, charm);
  }
  void gainFame(Player& player, std::uint32_t heat) override {
    // Heat is a new height, not an addition. A neighbour of level 4 whose number ends in 7 starts
    // from 35 * 4 + 7 = 147, so 147 or less changes nothing.
    if (heat <= fameOf(player)) return;
    player.of<Fame>().popularity = heat;
    auto& famous = world().of<Famous>().uins;
    if (!findPerson(player.uin) && std::ranges::find(famous, player.uin) == famous.end()) {
      famous.push_back(player.uin);
    }
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const auto data = standing(player);
    club.partyData.curCharm = data.curCharm;
    club.partyData.charmLevel = data.charmLevel;
    club.partyData.maxCharm = data.maxCharm;
    club.partyData.totalCharm = data.totalCharm;
    club.partyData.popularity = data.popularity;
  }

 private:
  /// Neighbours have given parties before, and so has who owns everything.
  static std::uint32_t fameOf(Player& player) {
    const Role role = roleOf(player.uin);
    const std::uint32_t before = role == Role::Neighbour    ? 35 * player.level + player.uin % 10
                                 : role == Role::Everything ? 1666
                                                            : 0;
    return std::max(player.of<Fame>().popularity, before);
  }

  /// The most famous first.
  std::vector<cspkg::CSRankTopListItem> ranks() const {
    // A copy, since people are appended to it for this list only.
    std::vector<std::uint32_t> uins = world().of<Famous>().uins;
    for (const Person& person : people()) {
      if (roleOf(person.uin) != Role::Official) uins.push_back(person.uin);
    }
    std::vector<cspkg::CSRankTopListItem> all;
    for (const std::uint32_t uin : uins) {
      Player& player = world().player(uin);
      // Who has no fame at all is left out, hence rank 0 for them.
      if (const std::uint32_t fame = fameOf(player)) {
        all.push_back({.Uin = uin, .Hot = fame, .Charm = world().the<Charm>().standing(player).totalCharm});
      }
    }
    // Stable, so that equals keep their order from one request to the next: the newly famous as
    // they came, then people().
    std::ranges::stable_sort(all, std::greater(), &cspkg::CSRankTopListItem::Hot);
    return all;
  }
};

const Joins<CharmAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
