// The evil vampire that is about every day until the club has beaten it.

#include "actors/codes.schema.h"
#include "features/tasks/codes.schema.h"
#include "features/vampires/WarRules.h"
#include "features/vampires/war.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Materials.h"
#include "sandbox/TaskBook.h"

namespace velora::sandbox {

namespace {

// Offers one vampire a day to each player and pays the prize for beating it. The flag in Beaten
// links the parts: poll reports the vampire while it is unset, the request is refused once it is
// set, and newDay clears it.
class VampireWar : public Answers {
 public:
  explicit VampireWar(World& world) : Answers(world) {
    on(&cspkg::CSPkgBody::killEvilVampire, &cspkg::CSKillEvilVampireCmd::killEvilVampireIDReq,
       [this](Player& player, std::uint32_t id, cspkg::CSKillEvilVampirePkg& reply) {
         if (id != kVampire || player.of<Beaten>().today) {
           // Refuses a wrong id as well as a second victory on the same day, so the prize can't be
           // fetched twice.
           wire::choose(reply, &cspkg::CSKillEvilVampireCmd::padKillEvilVampireErrorRsp) = 0;
           return false;
         }
         wire::choose(reply, &cspkg::CSKillEvilVampireCmd::killEvilVampireRsp) = prize(player);
         return true;
       });
  }

  void newDay(Player& player) override { player.of<Beaten>().today = false; }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    state.EvilVampireId = player.of<Beaten>().today ? 0 : kVampire;
  }

 private:
  static constexpr std::uint32_t kVampire = 1;
  struct Beaten {
    static constexpr const char* kName = "vampireWar";
    bool today = false;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Beaten, today)
  };

  cspkg::CSKillEvilVampireRsp prize(Player& player) {
    player.of<Beaten>().today = true;
    world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_VAMPIRE_BATTLE);
    // The money follows the level before the experience is added, so a level gained by this
    // victory doesn't raise it.
    player.earn(WarRules::money(player.level));
    world().addExp(player, WarRules::kExp);
    // Built after both payments, because it reports the new totals and not the gains.
    cspkg::CSKillEvilVampireRsp prize{
        .paperMoney = player.money, .clubExp = player.exp, .clubLevel = player.level};
    // An item of 0 means that none was given; the reward fields then keep their defaults.
    if (const std::uint32_t item = world().the<Materials>().give(player)) {
      prize.addRewardsType = cspkg::CS_REWARDS_TYPE_PACKAGE;
      prize.addRewardsValue = item;
      prize.addRewardsCount = 1;
    }
    return prize;
  }
};

const Joins<VampireWar> joins;

}  // namespace

}  // namespace velora::sandbox
