// Charm, as everybody sees it at parties. Its level is that of charm.table whose sum is not reached yet.

#include "sandbox/Charm.h"

#include "sandbox/Answers.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

struct Fame {
  static constexpr const char* kName = "fame";
  std::uint32_t charm = 0;  // earned at parties
  std::uint32_t popularity = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Fame, charm, popularity)
};

class CharmAnswers : public Answers, public Charm {
 public:
  using Answers::Answers;

  void begin(Player& player) override {
    const Role role = roleOf(player.uin);
    // Whoever lives here has been at parties before.
    if (role == Role::Neighbour || role == Role::Stranger) player.of<Fame>().charm = 60 + 20 * player.level;
  }

  rtppkg::CSPartyData standing(Player& player) override {
    std::uint32_t total = player.of<Fame>().charm;
    for (const auto& owned : player.character.list) {
      const auto* row = world().row<cspkg::CSResAvatar>(owned.avatarId);
      if (row) total = clampedSum(total, row->increaseCharm);
    }
    rtppkg::CSPartyData data{
        .popularity = player.of<Fame>().popularity, .credit = player.credit, .totalCharm = total};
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
    player.of<Fame>().popularity = std::max(player.of<Fame>().popularity, heat);
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const auto data = standing(player);
    club.partyData.curCharm = data.curCharm;
    club.partyData.charmLevel = data.charmLevel;
    club.partyData.maxCharm = data.maxCharm;
    club.partyData.totalCharm = data.totalCharm;
    club.partyData.popularity = data.popularity;
  }
};

const Joins<CharmAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
