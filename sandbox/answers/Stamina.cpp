// Stamina grows back by itself, up to what the level allows.

#include "app/stamina.schema.h"
#include "sandbox/Answers.h"

namespace velora::sandbox {

namespace {

// Grows stamina from the time passed rather than by a running timer. passTime adds the whole
// points due, and the request and the sign-in both report the seconds since staminaSince.
class Stamina : public Answers {
 public:
  explicit Stamina(World& world) : Answers(world) {
    on(&cspkg::CSPkgBody::synchronizeSP, &cspkg::CSSynchronizeSPUnion::synchronizeSPReq,
       &cspkg::CSSynchronizeSPUnion::synchronizeSPRsp,
       [this](Player& player, const cspkg::CSSynchronizeSPReq&, cspkg::CSSynchronizeSPRsp& stamina) {
         stamina.curSP = player.stamina;
         stamina.leftSeconds = this->world().now() - player.staminaSince;
         return true;
       });
  }

  void passTime(Player& player, std::uint32_t now) override {
    constexpr std::uint32_t kTime = GameUser::kRecoverTime;  // seconds for one point
    const std::uint32_t most = world().level(player.level).maxSP;
    if (player.stamina >= most) {
      // A full player saves up no time, so the wait for a point starts only once stamina is spent.
      player.staminaSince = now;
      return;
    }
    const std::uint32_t grown = std::min((now - player.staminaSince) / kTime, most - player.stamina);
    player.stamina += grown;
    // Moves on by the points given, not to now: after two and a half periods the half still
    // counts.
    player.staminaSince += grown * kTime;
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.leftUpdateSPTime = world().now() - player.staminaSince;
  }
};

const Joins<Stamina> joins;

}  // namespace

}  // namespace velora::sandbox
