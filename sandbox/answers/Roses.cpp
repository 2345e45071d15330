// Roses for somebody in the same party room. Large bunches come with a piece of furniture, and are told to
// all; golden ones in every room.

#include "features/party/RoseRules.h"
#include "features/party/actions.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/OpenRooms.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSPlayer;
using rtppkg::CSPlayerUnion;
using rtppkg::CSTcpPkgBody;

using Request = wire::NumberArm<std::uint32_t> CSPlayerUnion::*;
// Answers the three requests for giving roses in a party room. The constructor registers one
// handler for each bunch, and each handler passes its bunch to give, which settles the gift and
// tells the receiver and the rooms. Only then does the giver hear the result. Requests and bunches
// are paired by index, so both lists need the same order and length.
constexpr Request kRequests[] = {&CSPlayerUnion::smallFlowerReq, &CSPlayerUnion::middleFlowerReq,
                                 &CSPlayerUnion::bigFlowerReq};  // of kBunches

class RoseAnswers : public Answers {
 public:
  explicit RoseAnswers(World& world) : Answers(world) {
    for (std::size_t i = 0; i < kBunches.size(); ++i) {
      on(&CSTcpPkgBody::player, kRequests[i],
         [this, bunch = kBunches[i]](Room& room, CSPlayer& who, const std::uint32_t& to) {
           const std::uint32_t result = give(room, who, to, bunch);
           rooms().tell(who.uin.low(), &CSTcpPkgBody::player, &CSPlayerUnion::flowerResultRsp,
                        {.type = bunch.type, .result = result});
           return true;
         });
    }
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }

  std::uint32_t give(Room& room, const CSPlayer& who, std::uint32_t to, const RoseRules& bunch) {
    // Roses to oneself end like roses to somebody who has left: both give a null receiver, and
    // nothing has been taken yet.
    const CSPlayer* receiver = to == who.uin.low() ? nullptr : room.member(to);
    if (!receiver) return rtppkg::CS_FLOWER_ERROR_USER_QUIT;
    Player& giver = world().player(who.uin.low());
    if (!giver.takeFromBag(RoseRules::kRose, bunch.fromBag())) return rtppkg::CS_FLOWER_ERROR_NO_ENOUGH;
    if (!giver.pay(0, bunch.gold)) return rtppkg::CS_FLOWER_ERROR_NO_GOLD;
    if (bunch.furniture != 0) world().player(to).addToStorage(bunch.furniture, 1);
    rooms().tell(to, &CSTcpPkgBody::player, &CSPlayerUnion::flowerGetRsp,
                 {.type = bunch.type, .name = who.name});
    if (bunch.type == rtppkg::CS_FLOWER_SAMLLL) return rtppkg::CS_FLOWER_DONE;
    // Small bunches never get here. With rooms 1, 2 and 3 and the giver in room 2, a middle bunch
    // is told in room 2 alone, a big one in all three.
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
