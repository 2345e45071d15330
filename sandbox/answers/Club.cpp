// The player's numbers and belongings, which no single feature owns: they open the club, and every minute
// tells how they stand.

#include "app/codes.schema.h"
#include "sandbox/Answers.h"

namespace velora::sandbox {

namespace {

// Answers the opening of the club and the regular timer by handing one response to each of the
// world's Answers in turn, so that every feature fills in its own part. This class's part are the
// player's numbers, which signIn and poll copy from the same Player fields. Words for testers set
// those numbers directly, and comfort adds the furniture's share and the testers' share to the
// parts it is given.
class Club : public Answers {
 public:
  explicit Club(World& world) : Answers(world) {
    on(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, &cspkg::CSClubUnion::clubRes,
       [this](Player& player, const cspkg::CSClubReq&, cspkg::CSClubRsp& club) {
         // The constructor's parameter hides the member function world(), hence this-> in these
         // handlers. Each feature writes into the same club, so none may clear what another has
         // added.
         for (const auto& each : this->world().answers()) each->signIn(player, club);
         return true;
       });
    on(&cspkg::CSPkgBody::onTimerEvent, &cspkg::CSOmTimerCmd::padOnTimerReq, &cspkg::CSOmTimerCmd::OnTimerRsp,
       [this](Player& player, std::uint32_t, cspkg::CSOnTimerRsp& state) {
         for (const auto& each : this->world().answers()) each->poll(player, state);
         return true;
       });
    onWord({"exp", 0, [](Player& player, std::uint32_t value) { return player.exp = value; }});
    onWord({"level", 3, [](Player& player, std::uint32_t value) { return player.level = value; }});
    onWord({"gold", 4, [](Player& player, std::uint32_t value) { return player.gold = value; }});
    onWord({"money", 5, [](Player& player, std::uint32_t value) { return player.money = value; }});
    onWord({"sp", 6, [](Player& player, std::uint32_t value) { return player.stamina = value; }});
    onWord({"score", 13, [](Player& player, std::uint32_t value) { return player.score = value; }});
    // Unlike the words above, this one replaces no total: the value is kept in Extra and added to
    // what the decoration gives.
    onWord({"comfort", 1,
            [](Player& player, std::uint32_t value) { return player.of<Extra>().comfort = value; }});
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    // Adds an entry and hands back its value to be filled. The reference has to be used at once,
    // because the next call adds to the same list and may move its entries.
    const auto status = [&](std::uint32_t type) -> cspkg::CSClubStatusValue& {
      auto& entry = club.status.Status.emplace_back();
      entry.type = type;
      return entry.value;
    };
    status(cspkg::CS_ID_CLUB_NAME).clubName = std::string("Velora夜店");
    status(cspkg::CS_ID_PLAYER_MONEY).money = player.money;
    // The wire's names differ from the player's: gold travels as ZB here and as TotalInGold in
    // poll.
    status(cspkg::CS_ID_PLAYER_ZB).ZB = player.gold;
    status(cspkg::CS_ID_CLUB_LEVEL).clubLevel = player.level;
    status(cspkg::CS_ID_CLUB_EXP).clubExp = player.exp;
    status(cspkg::CS_ID_CLUB_COMFORT).comfort = world().comfort(player);
    status(cspkg::CS_ID_PLAYER_SP).sp = player.stamina;
    status(cspkg::CS_ID_PLAYER_MAX_SP).maxsp = world().level(player.level).maxSP;
    status(cspkg::CS_ID_PLAYER_LEVEL).playerLevel = player.level;
    status(cspkg::CS_ID_EXPANSION_ID).expansionId = player.expansion;
    status(cspkg::CS_ID_CLUB_SCORE).clubScore = player.score;
    club.ServerTime = time();
    club.clubPackage = player.bag;
    club.partyData.credit = player.credit;
    club.sceneId = player.scene;
  }

  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    state.TotalInPaperMoeny = wire::UInt64(std::uint64_t{player.money});
    state.TotalInGold = wire::UInt64(std::uint64_t{player.gold});
    state.ServerTime = time();
    state.ClubExp = player.exp;
    state.ClubLevel = player.level;
    state.HP = player.stamina;
    state.score = player.score;
    state.comfort = world().comfort(player);
  }

  void newDay(Player& player) override { player.score = 0; }

  void comfort(Player& player, GameUser::ComfortParts& parts) override {
    for (const auto& piece : player.decoration.items) {
      // A piece without a row in the table adds nothing, rather than failing the whole sum.
      if (const auto* row = world().row<cspkg::CSResDecoration>(piece.id))
        parts.furniture += static_cast<int>(row->ComfortAddition);
    }
    parts.sylex += static_cast<int>(player.of<Extra>().comfort);
  }

 private:
  // The two halves are separate numbers, not one 64-bit count: the high half holds the
  // milliseconds within the second, the low half the seconds. At 1700000000123 ms this gives 123
  // and 1700000000.
  wire::UInt64 time() const {
    return {static_cast<std::uint32_t>(world().nowInMilliseconds() % 1000), world().now()};
  }

  /// What testers add.
  struct Extra {
    static constexpr const char* kName = "extra";
    std::uint32_t comfort = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Extra, comfort)
  };
};

const Joins<Club> joins;

}  // namespace

}  // namespace velora::sandbox
