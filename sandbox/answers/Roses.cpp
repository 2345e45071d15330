// Roses for somebody in the same party room. Large bunches come with a piece of furniture, and are told to
// all; golden ones in every room.

#include "features/party/actions.schema.h"
#include "features/party/roses.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/OpenRooms.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSPlayer;
using rtppkg::CSPlayerUnion;
using rtppkg::CSTcpPkgBody;

struct Bunch {
  wire::NumberArm<std::uint32_t> CSPlayerUnion::*request;
  std::uint32_t type, roses, gold, furniture;
};
constexpr std::uint32_t kRose = 12013;
const Bunch kBunches[] = {{&CSPlayerUnion::smallFlowerReq, rtppkg::CS_FLOWER_SAMLLL, 9, 0, 0},
                          {&CSPlayerUnion::middleFlowerReq, rtppkg::CS_FLOWER_MIDDLE, 99, 0, 28098},
                          {&CSPlayerUnion::bigFlowerReq, rtppkg::CS_FLOWER_BIG, 0, 5200, 22032}};

class RoseAnswers : public Answers {
 public:
  explicit RoseAnswers(World& world) : Answers(world) {
    for (const Bunch& bunch : kBunches) {
      on(&CSTcpPkgBody::player, bunch.request,
         [this, bunch](Room& room, CSPlayer& who, const std::uint32_t& to) {
           const std::uint32_t result = give(room, who, to, bunch);
           rooms().tell(who.uin.low(), &CSTcpPkgBody::player, &CSPlayerUnion::flowerResultRsp,
                        {.type = bunch.type, .result = result});
           return true;
         });
    }
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }

  std::uint32_t give(Room& room, const CSPlayer& who, std::uint32_t to, const Bunch& bunch) {
    const CSPlayer* receiver = to == who.uin.low() ? nullptr : room.member(to);
    if (!receiver) return rtppkg::CS_FLOWER_ERROR_USER_QUIT;
    Player& giver = world().player(who.uin.low());
    if (!giver.takeFromBag(kRose, bunch.roses)) return rtppkg::CS_FLOWER_ERROR_NO_ENOUGH;
    if (!giver.pay(0, bunch.gold)) return rtppkg::CS_FLOWER_ERROR_NO_GOLD;
    if (bunch.furniture != 0) world().player(to).addToStorage(bunch.furniture, 1);
    rooms().tell(to, &CSTcpPkgBody::player, &CSPlayerUnion::flowerGetRsp,
                 {.type = bunch.type, .name = who.name});
    if (bunch.type == rtppkg::CS_FLOWER_SAMLLL) return rtppkg::CS_FLOWER_DONE;
    for (const std::uint32_t id : rooms().all()) {
      if (id != room.id() && bunch.type != rtppkg::CS_FLOWER_BIG) continue;
      rooms().tellAll(*rooms().see(id), &CSTcpPkgBody::player, &CSPlayerUnion::flowerBrocastRsp,
                      {.type = bunch.type,
                       .fromName = who.name,
                       .toName = receiver->name,
                       .fromUin = who.uin.low(),
                       .toUin = to});
    }
    return rtppkg::CS_FLOWER_DONE;
  }
};

const Joins<RoseAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
