// The parties that neighbours and strangers give, so that there is always one to go to, and one of each kind
// that can't be entered just so. Two are in each of the cities where players live. The two hottest take
// everybody, whoever gives them: heat differs by half from host to host.

#include <algorithm>

#include "app/GDef.h"
#include "app/PartyRules.h"
#include "sandbox/Answers.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

namespace {

struct Plan {
  Role host;
  std::uint32_t province, city;
  const char* name;
  std::uint32_t places;
  std::uint32_t heat;  // to begin with
  const char* password = "";
  std::uint32_t clubLevel = 8, charmLevel = 0, theme = 0;
};
constexpr Plan kPlans[] = {
    {Role::Neighbour, 4, 1, "今晚不醉不归周末通宵狂欢派对欢迎大家一起喝酒跳舞", 30, 3400},
    {Role::Stranger, 4, 1, "小小店挤满人", 6, 1300},  // full
    {Role::Neighbour, 5, 1, "火锅之后来跳舞", 24, 3000},
    {Role::Stranger, 5, 1, "密码是8866", 12, 410, "8866"},
    {Role::Stranger, 17, 2, "海风吹一晚", 12, 150},
    {Role::Neighbour, 17, 2, "70级老板俱乐部", 40, 1600, "", 70},
    {Role::Neighbour, 21, 1, "谁也认不出谁", 20, 1200, "", 8, 0, 1},
    {Role::Neighbour, 21, 1, "万人迷才能进", 30, 1500, "", 8, 45},
};
constexpr std::uint32_t kBetween = 400;  // s

class HostAnswers : public Answers, public Hosts {
 public:
  using Answers::Answers;

  void giveParties() override {
    if (!world().the<Company>().comes) return;
    OpenRooms& rooms = world().the<OpenRooms>();
    rooms.all();  // opens those that there were before a start, with nobody in them
    auto& given = world().of<Given>().rooms;
    given.resize(std::size(kPlans));
    for (std::uint32_t i = 0; i < given.size(); ++i) {
      if (!rooms.see(given[i])) given[i] = open(rooms, kPlans[i], i);
      const Room* room = rooms.see(given[i]);
      if (room && room->members().empty()) world().the<Company>().gather(*rooms.room(given[i]));
    }
  }

 private:
  struct Given {
    static constexpr const char* kName = "parties of the world's people";
    std::vector<std::uint32_t> rooms;  // in the order of the plans
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Given, rooms)
  };

  /// The room's number; 0 when everybody who could give it is out.
  std::uint32_t open(OpenRooms& rooms, const Plan& plan, std::uint32_t number) {
    std::vector<std::uint32_t> free;
    for (const Person& person : people()) {
      if (roleOf(person.uin) == plan.host && person.level >= PartyRules::kHostLevel &&
          rooms.whereIs(person.uin) == 0 && rooms.partyOf(person.uin) == 0) {
        free.push_back(person.uin);
      }
    }
    if (free.empty()) return 0;
    // They began one after the other, so that they don't all end at once.
    const std::uint32_t now = world().now(), since = now - now % PartyRules::kLasts + number * kBetween;
    Player& host = world().player(free[(now / PartyRules::kLasts + number) % free.size()]);
    // Not everybody draws as many people: else all of them would end up equally famous.
    const std::uint32_t heat = plan.heat / 20 * (20 - host.uin % 10);
    Room* room = rooms.openParty({.name = plan.name,
                                  .hotDegree = heat,
                                  .createTime = since > now ? since - PartyRules::kLasts : since,
                                  .password = plan.password,
                                  .requireClubLv = plan.clubLevel,
                                  .requireCharmLv = plan.charmLevel,
                                  .maxMemberCount = plan.places,
                                  .totalHotDegree = heat,
                                  .city = plan.province << 16 | plan.city,
                                  .themePartyID = plan.theme},
                                 host);
    return room ? room->id() : 0;
  }
};

const Joins<HostAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
