// What is asked about friends beyond their list.

#include "features/friends/BuddyTiers.h"

#include "app/AppTest.h"
#include "features/friends/IFriendList.h"
#include "features/friends/friends.schema.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using cspkg::CSPkgBody;

constexpr std::uint32_t kOwn = 1, kFirst = 1000;

struct Crowd : IFriendList {
  // Friends 1000 to 1099, without the player. The own number is therefore added as the 101st,
  // which makes the third group.
  Crowd() {
    for (std::uint32_t uin = kFirst; uin < kFirst + 100; ++uin) {
      all.push_back(make<BuddyInfo>());
      all.back()->uinKX = uin;
    }
  }
  const std::vector<Ref<BuddyInfo>>& getBuddiesInfo() const override { return all; }
  Ref<BuddyInfo> getBuddyInfo(std::uint32_t uin) const override {
    // The subtraction is unsigned, so a number below kFirst wraps round to a huge one and fails
    // the same comparison: 7 gives nobody.
    return uin - kFirst < all.size() ? all[uin - kFirst] : nullptr;
  }
  std::vector<Ref<BuddyInfo>> all;
};

class Tiers : public AppTest {
 protected:
  Tiers() {
    g_friendList = &friends;
    user.userid = kOwn;
    reply = [this](const cspkg::CSPkg& package) -> std::optional<cspkg::CSPkg> {
      cspkg::CSPkg made;
      if (const auto* gifts = wire::chosen(package, &CSPkgBody::vipGift)) {
        const auto& uins = wire::chosen(*gifts, &cspkg::CSVIPGiftUnion::queryVipInfoReq)->friendUin;
        groups.push_back(uins.size());
        auto& answer = wire::choose(made, &CSPkgBody::vipGift).emplace();
        auto& tiers = wire::choose(answer, &cspkg::CSVIPGiftUnion::queryVipInfoRsp).emplace();
        for (const std::uint32_t uin : uins) {
          tiers.vipData.push_back({.vip = bytes, .friendUin = uin});
          // Zeros fill up the rest behind the four bytes that setTiers reads.
          tiers.vipData.back().vip.resize(cspkg::CS_MAX_VIP_PROP_NUM);
        }
      } else {
        const auto& uins =
            wire::chosen(*package.body.friendList, &cspkg::CSFriendListCmd::getPartyInfoReq)->friendUin;
        auto& answer = wire::choose(made, &CSPkgBody::friendList).emplace();
        auto& parties = wire::choose(answer, &cspkg::CSFriendListCmd::getPartyInfoRsp).emplace();
        // Only the first of each group holds a party, so friends 0 and 50 get room 77 and friend 1
        // is left out.
        parties.friendPartyInfo.push_back({.uin = uins.front(), .ownerRoomId = 77});
      }
      return wire::makeReady(made);
    };
  }
  // The crowd goes away with the fixture, so the slot must not keep pointing to it.
  ~Tiers() override { g_friendList = nullptr; }

  Crowd friends;
  // 5 is plain level 5, 195 (0xC3) is level 3 with luxury and year, and 129 (0x81) is level 1 with
  // year.
  std::vector<std::uint32_t> bytes{5, 195, 2, 129};
  std::vector<std::size_t> groups;
  BuddyTiers tiers;
};

TEST_F(Tiers, AreAskedForInGroupsAndOnce) {
  tiers.sendGetVipInfo();
  // The own number was put in last, so it travels in the third group.
  ASSERT_TRUE(settle([&] { return user.bLoadVIP; }));
  EXPECT_EQ(groups, (std::vector<std::size_t>{50, 50, 1})) << "the own ones with them";
  const BuddyInfo& last = *friends.all.back();
  EXPECT_EQ(last.nCalixVip, 3);
  EXPECT_TRUE(last.bCalixVipYear && last.bCalixLuxury && last.nVipKXYear);
  EXPECT_EQ(user.nVermoVip, 5);
  // All loaded flags are set by now, so the list of numbers is empty and nothing is sent.
  tiers.sendGetVipInfo();
  settle();
  EXPECT_EQ(groups.size(), 3u);
}

TEST_F(Tiers, ComeWithThePartiesThatFriendsHold) {
  friends.all[1]->partyRoomId = 5;
  tiers.sendGetFriendPartyInfo();
  // Friend 50 is the first of the second group, so both groups have to be asked for.
  ASSERT_TRUE(settle([&] { return friends.all[50]->partyRoomId != 0; }));
  EXPECT_EQ(friends.all[0]->partyRoomId, 77u);
  EXPECT_EQ(friends.all[1]->partyRoomId, 5u) << "who is not in the answer keeps what was known";
}

TEST_F(Tiers, OfTheBrowsersPageCountForThoseWhoHaveThem) {
  Events events{EventDef::UI_UPDATE_SYLEX_VIP};
  // One friend with the tier, one without it, and 7, who is not in the list and is passed over
  // without an event.
  BuddyTiers::onLoadSylexVip({{kFirst, 1, 4}, {kFirst + 1, 0, 4}, {7, 1, 4}});
  EXPECT_EQ(friends.all[0]->nSylexVip, 4);
  EXPECT_EQ(friends.all[1]->nSylexVip, 0);
  EXPECT_TRUE(friends.all[1]->bLoadSylexVip);
  EXPECT_EQ(events.heard().size(), 2u) << "one for the friend, one for the end";
}

}  // namespace
}  // namespace velora
