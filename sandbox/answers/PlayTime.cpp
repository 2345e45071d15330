// Everybody in the built-in world is an adult, who may play as long as they like. The word "limit" makes a
// player one who may not, and has played for so many seconds today.

#include "features/playtime/playtime.schema.h"
#include "sandbox/Answers.h"

namespace velora::sandbox {

namespace {

struct PlayTime {
  static constexpr const char* kName = "playTime";
  bool limited = false;
  std::uint32_t seconds = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(PlayTime, limited, seconds)
};

class PlayTimes : public Answers {
 public:
  explicit PlayTimes(World& world) : Answers(world) {
    on(&cspkg::CSPkgBody::antiAddict, &cspkg::CSAntiAddictUnion::queryReq,
       &cspkg::CSAntiAddictUnion::queryRsp,
       [](Player& player, const cspkg::CSAntiAddictQueryReq&, cspkg::CSAntiAddictQueryRsp& answer) {
         const auto& played = player.of<PlayTime>();
         answer.isAdult = !played.limited;
         answer.onlineTime = played.seconds;
         return true;
       });
    onWord({"online", 12, [](Player& player, std::uint32_t) { return player.of<PlayTime>().seconds; },
            /*needsNumber=*/false});
    onWord({"limit", 12, [](Player& player, std::uint32_t value) {
              player.of<PlayTime>() = {.limited = true, .seconds = value};
              return value;
            }});
  }
};

const Joins<PlayTimes> joins;

}  // namespace

}  // namespace velora::sandbox
