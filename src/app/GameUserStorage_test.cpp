// The bag and the storage.

#include "app/AppTest.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr std::uint32_t kSofa = 20001;

class StorageTest : public AppTest {};

TEST_F(StorageTest, TheBagHoldsOneEntryOfAKind) {
  struct Tips : IExchangeManager {
    std::vector<int> asked;
    void checkExchangeTips(int item) override { asked.push_back(item); }
  } exchange;
  InterfaceMgr::g_exchangeManager = &exchange;
  user.addToBag(7, 3);
  // With false the exchange manager isn't asked, so 7 is heard once although it is added twice.
  user.addToBag(7, 2, false);
  user.addToBag(8, 1);
  InterfaceMgr::g_exchangeManager = nullptr;
  EXPECT_THAT(exchange.asked, ElementsAre(7, 8));
  EXPECT_EQ(user.getBagItem(7)->number, 5u);
  user.removeFromBag(7, 4);
  EXPECT_EQ(user.getBagItem(7)->number, 1u);
  // Takes 4 where 1 is left: the count stops at 0 and the entry goes. Removing 9, which was never
  // there, does nothing, so 8 alone remains.
  user.removeFromBag(7, 4);
  user.removeFromBag(9, 1);
  EXPECT_EQ(user.getBagItem(7), nullptr);
  EXPECT_EQ(user.bagItems.size(), 1u);
}

TEST_F(StorageTest, PiecesWithAnEndStandAlone) {
  Events events{EventDef::UI_UPDATE_STORAGE};
  // The piece with an end comes first, so the endless stack is at index 1 and grows to 3 + 2 = 5.
  // The second piece ending at 500 becomes a third entry.
  user.addToStorage(kSofa, 1, 500);
  user.addToStorage(kSofa, 3, 0);
  user.addToStorage(kSofa, 2, 0);
  EXPECT_THAT(events.heard(), IsEmpty());
  user.addToStorage(kSofa, 1, 500, true);
  EXPECT_EQ(events.heard().size(), 1u);
  ASSERT_EQ(user.buildItems.size(), 3u);
  EXPECT_EQ(user.buildItems[1].number, 5u);
  EXPECT_EQ(user.getFrnNum(kSofa), 1);  // of the first entry

  // No entry ends at 501, and 6 is more than the 5 in the stack. Refusals fire no event.
  EXPECT_FALSE(user.useStorageFrn(kSofa, 501));
  EXPECT_FALSE(user.useStorageFrn(kSofa, 0, 6));
  EXPECT_THAT(events.heard(), IsEmpty());
  EXPECT_TRUE(user.useStorageFrn(kSofa, 0, 5));
  // Takes one of the two pieces that end at 500; the other keeps the sofa in the storage until the
  // last call.
  EXPECT_TRUE(user.useStorageFrn(kSofa, 500));
  EXPECT_EQ(events.heard().size(), 2u);
  EXPECT_EQ(user.buildItems.size(), 1u);
  EXPECT_TRUE(user.isInStorage(kSofa));
  EXPECT_TRUE(user.useStorageFrn(kSofa, 500));
  EXPECT_FALSE(user.isInStorage(kSofa));
}

}  // namespace
}  // namespace velora
