// Friends: everybody who plays in this world is a friend of everybody else.
//
// The public list begins with the king, who has the most comfort of all neighbours, and the official account.
// The private one, of those whom the player has a relation with, holds the king too, so that gifts can go
// there.

#include "features/friends/friends.schema.h"

#include "app/GDef.h"
#include "features/friends/codes.schema.h"
#include "features/party/own-party.schema.h"
#include "features/profile/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Charm.h"
#include "sandbox/Members.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Staff.h"
#include "sandbox/Treats.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using cspkg::CSFriendListCmd;
using cspkg::CSPkgBody;

// Builds the lists from the people of the world, the guests who have signed in and the friends the
// player has made. everybody() decides who is in the public list and in which order, and entryOf()
// gathers what is shown of each from the parts that know it. Details and parties are asked for
// separately, by uin.
class Friends : public Answers {
 public:
  explicit Friends(World& world) : Answers(world) {
    on(&CSPkgBody::friendList, &CSFriendListCmd::getPubBriefReq, &CSFriendListCmd::getPubBfiefRsp,
       [this](Player& player, std::uint32_t, cspkg::CSFriendListBriefInfo& list) {
         for (const std::uint32_t uin : everybody(player.uin)) list.friendInfo.push_back(entryOf(uin));
         return true;
       });
    on(&CSPkgBody::friendList, &CSFriendListCmd::getPrivBriefReq, &CSFriendListCmd::getPrivBfiefRsp,
       [this](Player&, std::uint32_t, cspkg::CSFriendListBriefInfo& list) {
         list.friendInfo.push_back(entryOf(king()));
         return true;
       });
    on(&CSPkgBody::friendList, &CSFriendListCmd::getMoreDetailReq, &CSFriendListCmd::getMoreDetailRsp,
       [this](Player&, const cspkg::CSFriendListFriends& asked, cspkg::CSFriendListMoreDetailInfo& details) {
         // Gives one entry for each uin asked for, in the same order. Somebody the world does not
         // know keeps the uin and a head made from it, with the name left empty; the check comes
         // before player() is asked for them.
         for (const std::uint32_t uin : asked.friendUin) {
           auto& detail = details.friendInfo.emplace_back();
           detail.friendUin = uin;
           detail.friendHeadImg = headOf(uin, 0);
           if (!this->world().knows(uin)) continue;
           detail.friendName = this->world().player(uin).name;
           detail.friendHeadImg = headOf(this->world().player(uin));
         }
         return true;
       });
    on(&CSPkgBody::friendList, &CSFriendListCmd::getPartyInfoReq, &CSFriendListCmd::getPartyInfoRsp,
       [this](Player&, const cspkg::CSFriendGetPartyInfoReq& asked, cspkg::CSFriendGetPartyInfoRsp& reply) {
         for (const std::uint32_t uin : asked.friendUin) {
           reply.friendPartyInfo.push_back(
               {.uin = uin, .ownerRoomId = this->world().the<OpenRooms>().partyOf(uin)});
         }
         return true;
       });
  }

  // Remembers each guest once, in the order of their first sign-in, which is also their order in
  // the public list. Neighbours are left out because everybody() takes them from people(), and
  // strangers get no place in it.
  void signIn(Player& player, cspkg::CSClubRsp&) override {
    auto& uins = world().of<Guests>().uins;
    const bool isNew = std::find(uins.begin(), uins.end(), player.uin) == uins.end();
    const Role role = roleOf(player.uin);
    if (isNew && role != Role::Neighbour && role != Role::Stranger) uins.push_back(player.uin);
  }

 private:
  /// Who has signed in and came later than the neighbours.
  struct Guests {
    static constexpr const char* kName = "guests";
    std::vector<std::uint32_t> uins;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Guests, uins)
  };

  // Worked out anew at each call, so the king changes along with the neighbours' comfort. Gives 0
  // when there is no neighbour.
  std::uint32_t king() {
    std::uint32_t king = 0, most = 0;
    for (const Person& person : people()) {
      if (!isNeighbour(person.uin)) continue;
      const std::uint32_t comfort = world().comfort(world().player(person.uin));
      // The test for 0 lets the first neighbour in even with no comfort at all. Of equals the
      // earlier one stays: 0, 40 and 40 make the second one king.
      if (king == 0 || comfort > most) king = person.uin, most = comfort;
    }
    return king;
  }

  /// In the order of the public list.
  std::vector<std::uint32_t> everybody(std::uint32_t player) {
    // These three have fixed places at the front. The king is a neighbour as well, and add() keeps
    // the loop below from listing the same uin again.
    std::vector<std::uint32_t> uins{king(), GDef::TECHER_MIREL, player};
    // Leaves out whoever is there already, and everybody once the list is full. The order of the
    // loops thus decides who gets a place: neighbours first, then guests, and last the friends the
    // player has made.
    const auto add = [&uins](std::uint32_t uin) {
      const bool isThere = std::find(uins.begin(), uins.end(), uin) != uins.end();
      if (!isThere && uins.size() < cspkg::CS_FRIEND_LIST_MAX_FRIEND_COUNT) uins.push_back(uin);
    };
    for (const Person& person : people()) {
      if (isNeighbour(person.uin)) add(person.uin);
    }
    for (const std::uint32_t uin : world().of<Guests>().uins) {
      if (world().player(uin).character.avatarId != 0) add(uin);  // who has none yet cannot be shown
    }
    for (const std::uint32_t uin : world().the<Friendship>().made(world().player(player))) add(uin);
    return uins;
  }

  // Reads only what the world holds of the player, so the same person looks alike in the public
  // and the private list.
  cspkg::CSFriendListSingleFriendBriefInfo entryOf(std::uint32_t uin) {
    Player& player = world().player(uin);
    cspkg::CSFriendListSingleFriendBriefInfo entry;
    entry.friendUin = uin;
    entry.friendClubLevel = player.level;
    entry.friendClubComfort = world().comfort(player);
    entry.friendAvatar = player.character.avatarId;
    entry.friendHot = world().the<Charm>().standing(player).popularity;
    const auto employment = world().the<Staff>().employmentOf(player);
    // The uin goes into the low half of the 64 bits, with the high half 0.
    entry.hiredByUin = wire::UInt64(0, employment.by);
    entry.startBeingHiredTime = employment.since;
    entry.friendName = player.name;
    entry.friendHeadImg = headOf(player);
    entry.vipLevel = world().the<Members>().levelOf(player);
    // Whoever is not female is told as male, a character without a sex chosen included.
    entry.gender = player.character.sex == cspkg::CS_CHARACTER_SEX_FEMALE
                       ? cspkg::CS_PERSONAL_INFO_GENDER_FEMALE
                       : cspkg::CS_PERSONAL_INFO_GENDER_MALE;
    return entry;
  }
};

const Joins<Friends> joins;

}  // namespace

}  // namespace velora::sandbox
