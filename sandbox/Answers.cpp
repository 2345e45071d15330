/*
 * Finds the first handler that fits a request, in order of registration, and brings party-room
 * requests to their room and member.
 */
#include "sandbox/Answers.h"

#include "sandbox/OpenRooms.h"

namespace velora::sandbox {

const Answers::Answer* Answers::answerTo(const cspkg::CSPkg& asked) const {
  for (const Request& request : requests_) {
    if (request.isMeant(asked)) return &request.answer;
  }
  return nullptr;
}

void Answers::claim(Claims& requests) const {
  const auto all = [&](const auto& list) {
    for (const auto& each : list) requests.claim(each.name, typeid(*this));
  };
  all(requests_);
  std::apply([&](const auto&... asked) { (all(asked), ...); }, asked_);
}

bool Answers::inRoom(std::uint32_t uin, const std::function<bool(Room&, rtppkg::CSPlayer&)>& call) const {
  Room* room = world_.the<OpenRooms>().roomOf(uin);
  rtppkg::CSPlayer* who = room ? room->member(uin) : nullptr;
  return who && call(*room, *who);
}

std::vector<MakeAnswers>& allAnswers() {
  // A local static is made at its first use, so Joins objects of other source files can register
  // before main(), in whatever order they are constructed.
  static std::vector<MakeAnswers> all;
  return all;
}

}  // namespace velora::sandbox
