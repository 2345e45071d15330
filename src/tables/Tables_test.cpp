/*
 * Tests how configuration tables are looked up, requested, decoded and kept in a local cache. A
 * set goes in through ResManager::onCSResource and is then asked for by key, type or table name;
 * the cache tests write a set into a map with one ResLocalStates and read it back with another.
 * ResManager and the trace hook are shared by the whole process, so the fixture resets both around
 * each test.
 */
#include <gmock/gmock.h>

#include "base/Log.h"
#include "tables/ResManager.h"
#include "tables/ResStatesMachine.h"
#include "tables/TableExchange.h"
#include "tables/codes.schema.h"
#include "tables/tables.schema.h"
#include "wire/Fill.h"
#include "wire/JVTUtil.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Begins each test without a reply, and keeps the trace.
class Tables : public testing::Test {
 protected:
  Tables() {
    traceTo() = [this](const std::string& line) { traced_ += line + "\n"; };
    ResManager::onUserLocalSave();
  }
  ~Tables() override { traceTo() = before_; }
  // Empties the trace as it hands it out, so the next check sees only lines written since.
  std::string traced() { return std::exchange(traced_, ""); }

  // A set with something in each table; the tests below count on two rows apiece.
  static ResSet someSet() {
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    wire::fill(cspkg::CSResourceRsp_wire, set.get());
    return set;
  }

 private:
  // Member initialisers run before the constructor's body, so this keeps the earlier hook before
  // the body replaces it.
  std::function<void(const std::string&)> before_ = traceTo();
  std::string traced_;
};

// The three functions hold the map by reference, so it must outlive the store and whatever takes
// the store over. A missing key gives an empty std::any.
ResCacheMgr::Store storeIn(std::map<std::string, std::any, std::less<>>& map) {
  return {.getData =
              [&](std::string_view key) {
                const auto found = map.find(key);
                return found == map.end() ? std::any() : found->second;
              },
          .saveData = [&](std::string_view key, const std::any& value) { map[std::string(key)] = value; },
          .deleteStorage = [&](std::string_view key) { map.erase(std::string(key)); }};
}

using Bytes = std::vector<std::uint8_t>;

TEST_F(Tables, NothingIsFoundBeforeTheFirstReply) {
  EXPECT_FALSE(ResManager::isTableInfoRight());
  EXPECT_EQ(ResManager::row<cspkg::CSResPackage>(1), nullptr);
  EXPECT_THAT(ResManager::rows<cspkg::CSResTask>(), IsEmpty());
  // Without a set the type is 0; with one, an unknown id gives -1, as the next test shows.
  EXPECT_EQ(ResManager::getResDecorationTypeById(1), 0);
  EXPECT_EQ(ResManager::getResVersion(), 0u);
  const cspkg::CSPkg request = makeTableRequest();
  EXPECT_EQ(request.body.resouce->content.resourceReq->version, 0u);
}

TEST_F(Tables, RowsAreFoundByTheirKeys) {
  auto set = std::make_shared<cspkg::CSResourceRsp>();
  // One id in three rows, ordered by level: such a table needs both numbers to name a row.
  set->wine = {{.id = 5, .level = 1}, {.id = 5, .level = 2}, {.id = 5, .level = 3}};
  set->wineCount = 3;
  set->avatar = {{.id = 1}, {.id = 4}};
  set->avatarCount = 2;
  set->neutralVampire = {{.id = 1, .type = 1, .level = 1},
                         {.id = 2, .type = 2, .level = 1},
                         {.id = 3, .type = 2, .level = 2},
                         {.id = 4, .type = 2, .level = 3}};
  set->neutralVampireCount = 4;
  set->decoration = {{.ID = 7, .TypeID = 3}, {.ID = 9, .TypeID = 4}, {.ID = 11, .TypeID = 3}};
  set->decorationCount = 3;
  // With seven rows the halving looks at index 3 first. Key 5 is below the 6 there, so indexes 0
  // to 2 remain, and their middle, 1, already matches.
  set->resPackage = {{.id = 5}, {.id = 5}, {.id = 5}, {.id = 6}, {.id = 7}, {.id = 8}, {.id = 9}};
  set->packageCount = 7;
  set->loadTime = 77;
  ResManager::onCSResource(set);

  EXPECT_EQ(ResManager::row<cspkg::CSResPackage>(9), &set->resPackage[6]);
  EXPECT_EQ(ResManager::row<cspkg::CSResPackage>(5),
            &set->resPackage[1]);  // where the halving meets it first
  EXPECT_EQ(ResManager::row<cspkg::CSResWine>(5, 2), &set->wine[1]);
  // Level 0 less level 2 wraps round as unsigned, but reads as -2 once it is signed, so the search
  // goes to the front and runs out of rows.
  EXPECT_EQ(ResManager::row<cspkg::CSResWine>(5, 0), nullptr);
  // Key 0 gets the first avatar although no row has that id, while 2, between 1 and 4, gets
  // nothing.
  EXPECT_EQ(ResManager::row<cspkg::CSResAvatar>(0), &set->avatar[0]);
  EXPECT_EQ(ResManager::row<cspkg::CSResAvatar>(2), nullptr);
  // Type 2 stands at levels 1 to 3: true gives the row of the lowest level, false that of the
  // highest.
  EXPECT_EQ(ResManager::findResNeturalVampireType(2, true), &set->neutralVampire[1]);
  EXPECT_EQ(ResManager::findResNeturalVampireType(2, false), &set->neutralVampire[3]);
  EXPECT_EQ(ResManager::findResNeturalVampireTypeLv(2, 2), &set->neutralVampire[2]);
  EXPECT_THAT(ResManager::getResDecorationByType(3), ElementsAre(&set->decoration[0], &set->decoration[2]));
  EXPECT_EQ(ResManager::getResDecorationTypeById(9), 4);
  EXPECT_EQ(ResManager::getResDecorationTypeById(8), -1);

  const cspkg::CSPkg request = makeTableRequest();
  EXPECT_EQ(request.body.resouce->content.resourceReq->version, 211u);
  EXPECT_EQ(request.body.resouce->content.resourceReq->loadTime, 77u);

  ResManager::onCSResource(std::make_shared<cspkg::CSResourceRsp>());  // a later reply replaces all of it
  EXPECT_EQ(ResManager::row<cspkg::CSResAvatar>(1), nullptr);
}

// Walks through the replies in order, each step resting on the set that the one before has left:
// nothing held, task 1 held, still held, then replaced by task 2.
TEST_F(Tables, NothingNewLeavesTheHeldSet) {
  const auto reply = [](std::uint32_t isUpdate, std::vector<cspkg::CSResTask> tasks) {
    cspkg::CSResourceRsp set{.loadTime = 78, .isUpdate = isUpdate};
    set.taskCount = static_cast<std::uint32_t>(tasks.size());
    set.task = std::move(tasks);
    return std::make_shared<cspkg::CSResourceRsp>(std::move(set));
  };
  ResManager::onCSResource(reply(cspkg::CS_UPDATE_RES_NO, {}));
  EXPECT_FALSE(ResManager::isTableInfoRight());  // so that the next request asks for all of it
  ResManager::onCSResource(reply(cspkg::CS_UPDATE_RES_YES, {{.id = 1}}));
  ResManager::onCSResource(reply(cspkg::CS_UPDATE_RES_NO, {}));
  EXPECT_NE(ResManager::row<cspkg::CSResTask>(1), nullptr);
  ResManager::onCSResource(reply(cspkg::CS_UPDATE_RES_NO, {{.id = 2}}));  // rows are taken whatever it says
  EXPECT_EQ(ResManager::row<cspkg::CSResTask>(1), nullptr);
  EXPECT_NE(ResManager::row<cspkg::CSResTask>(2), nullptr);
}

TEST_F(Tables, EveryNameServesItsOwnTable) {
  const ResSet set = someSet();
  ResManager::onCSResource(set);
  EXPECT_EQ(ResTable::all().size(), 40u);
  for (const ResTable& table : ResTable::all()) {
    // An assertion rather than an expectation, so that a table without a field ends the test
    // before its name is used further.
    ASSERT_NE(table.field, nullptr) << table.name;
    EXPECT_EQ(ResManager::getResNum(table.name), 2u) << table.name;
  }
  // Equal addresses show two things at once: the type leads to its own table, and the rows are
  // those of the set, not copies.
  EXPECT_EQ(ResManager::rows<cspkg::CSResCharm>().data(), set->charm.data());
  EXPECT_EQ(ResManager::rows<cspkg::CSResPhoneGiftPackage>().data(), set->phoneGiftPackage.data());
  EXPECT_EQ(ResManager::getResNum("ResVer"), 211u);
  EXPECT_EQ(ResManager::getResNum("NoSuchTable"), 0u);
}

TEST_F(Tables, ACountAboveTheRowsIsNoReasonToReadBeyondThem) {
  auto set = std::make_shared<cspkg::CSResourceRsp>();
  set->npcAction = {{.NPCID = 1}, {.NPCID = 2}};
  set->npcActionCount = 12;
  ResManager::onCSResource(set);
  // Drops what taking the set over may have traced, so that the exact comparison below sees the
  // search alone.
  traced();
  EXPECT_THAT(ResManager::getResNPCByType(0), ElementsAre(&set->npcAction[0], &set->npcAction[1]));
  EXPECT_EQ(traced(), "getResNPCByType num > vecResDec.length\n");
  EXPECT_EQ(ResManager::row<cspkg::CSResNPCAction>(2), &set->npcAction[1]);
}

TEST_F(Tables, TheSetFollowsTheReplyPackage) {
  const ResSet set = someSet();
  cspkg::CSPkg package;
  package.head.cmd = cspkg::CS_CMD_RESOURCE;
  package.body.resouce.emplace().cmd = cspkg::CS_RESOURCE_RSP;
  // Encoding leaves the position behind the package, so the set is appended to the same buffer.
  // The position must go back to 0 before reading.
  wire::ByteBuffer body = *JVTUtil().encode(&package);
  ASSERT_EQ(set->encode(body), 0);
  body.setPosition(0);
  TableReply reply = readTableReply(body);
  ASSERT_EQ(reply.outcome, TableReply::Outcome::Tables);
  EXPECT_TRUE(*reply.tables == *set);

  for (const std::size_t missing : {std::size_t{1}, body.size() / 2}) {  // a set is whole or none
    // The cut buffer starts at the same first byte, so what is missing is missing from the end:
    // once a single byte, once half of all.
    wire::ByteBuffer part(body.bytes().first(body.size() - missing));
    reply = readTableReply(part);
    EXPECT_EQ(reply.outcome, TableReply::Outcome::Unreadable) << missing;
    EXPECT_EQ(reply.tables, nullptr) << missing;
  }

  package = {};
  package.head.cmd = cspkg::CS_CMD_ERROR_RESULT;
  package.body.errorResult.emplace();
  // Only the package is written. A refusal is recognised by its command before any table is read,
  // so there need be none behind it.
  wire::ByteBuffer refusal = *JVTUtil().encode(&package);
  refusal.setPosition(0);
  EXPECT_EQ(readTableReply(refusal).outcome, TableReply::Outcome::Refused);
  wire::ByteBuffer nothing;
  EXPECT_EQ(readTableReply(nothing).outcome, TableReply::Outcome::Unreadable);
}

TEST_F(Tables, ACountTakesNoMoreMemoryThanTheBytesCanFill) {
  for (const std::size_t rest : {0, 1, 40, 4000}) {
    wire::ByteBuffer bytes;
    bytes.writeUint32(0);    // loadTime
    bytes.writeUint16(200);  // upgradeCount
    // Moving the position past the end and writing one byte there makes the buffer rest + 1 bytes
    // longer. The count still promises 200 rows.
    bytes.setPosition(bytes.size() + rest);
    bytes.writeUint8(0);
    bytes.setPosition(0);
    cspkg::CSResourceRsp set;
    EXPECT_EQ(set.decode(bytes), wire::ErrorMap::ERR_PARTIAL_MSG);
    wire::ByteBuffer row;
    cspkg::CSResUpgrade least;
    least.rewards.resize(cspkg::CSRES_UPGRADE_REWARDS_COUNT);
    least.unlock.resize(cspkg::CSRES_UNLOCK_COUNT);
    ASSERT_EQ(least.encode(row), 0);
    // The limit is the number of encoded rows that fit into the remaining bytes, plus one. With a
    // rest of 0 there may be room for one row, not for 200.
    EXPECT_LE(set.upgrade.capacity(), rest / row.size() + 1) << rest;
  }
}

// Holds the encoded sizes fixed: a field added to the schema, or one made wider, shows up here.
// The request is made without a held set, the reply without any rows.
TEST_F(Tables, TheRequestIsThirteenBytes) {
  cspkg::CSPkg request = makeTableRequest();
  wire::ByteBuffer bytes;
  ASSERT_EQ(request.encode(bytes), 0);
  EXPECT_EQ(bytes.size(), 13u);
  wire::ByteBuffer empty;
  ASSERT_EQ(cspkg::CSResourceRsp().encode(empty), 0);
  EXPECT_EQ(empty.size(), 125u);
}

TEST_F(Tables, TheCacheKeepsAllNamedTables) {
  std::map<std::string, std::any, std::less<>> stored;
  const ResSet set = someSet();
  ResLocalStates(storeIn(stored)).start(set);
  // The forty tables and two further entries, ResVer among them.
  EXPECT_EQ(stored.size(), 42u);
  EXPECT_EQ(std::any_cast<Bytes>(stored["ResVer"]), (Bytes{0, 0, 0, 0xD1}));

  // A second object over the same map knows only what the first one stored, like a later run of
  // the game.
  ResLocalStates later(storeIn(stored));
  const ResSet rebuilt = later.getCsRes();
  ASSERT_TRUE(rebuilt);
  for (const ResTable& table : ResTable::all()) {
    EXPECT_EQ(later.getResNum(table.name), 2u);
    // The row types differ from table to table and are not known here, so both sides are encoded
    // through the table's own description and compared as bytes.
    wire::ByteBuffer kept, sent;  // row for row
    for (auto [from, to] : {std::pair(rebuilt, &kept), std::pair(set, &sent)}) {
      std::size_t count = 0;
      const char* rows = static_cast<const char*>(table.row().view(table.rows(*from), count));
      for (std::size_t i = 0; i < count; ++i) wire::encode(table.row(), rows + i * table.row().size, *to, 0);
    }
    EXPECT_TRUE(std::ranges::equal(kept.bytes(), sent.bytes())) << table.name;
  }

  auto next = someSet();  // an empty table leaves the entry of an earlier run
  // Only the count becomes 0, the two rows stay in the vector: it is the count that makes a table
  // empty here.
  next->hotListCount = 0;
  later.start(next);
  EXPECT_EQ(later.getResNum("ResHotList"), 2u);
  // One entry gone is enough for the whole set to be refused, and the trace names it.
  stored.erase("ResPhoneAct");
  EXPECT_EQ(later.getCsRes(), nullptr);
  EXPECT_THAT(traced(), HasSubstr("Res cache mgr getRes == null, resName = ResPhoneAct"));
  EXPECT_TRUE(later.clearLocalCache());
  EXPECT_THAT(stored, IsEmpty());
}

TEST_F(Tables, StoredEntriesHoldAndGiveWholeRowsOnly) {
  std::map<std::string, std::any, std::less<>> stored;
  auto set = std::make_shared<cspkg::CSResourceRsp>();
  set->charm.resize(3);
  // The count claims two rows more than there are. The entry must carry the real number, 3, in the
  // last of its four leading count bytes.
  set->charmCount = 5;
  ResLocalStates(storeIn(stored)).start(set);
  Bytes entry = std::any_cast<Bytes>(stored["ResCharm"]);
  EXPECT_EQ(entry[3], 3);
  EXPECT_THAT(traced(), HasSubstr("srlzResObject error : RES_CHARM resCount > resObjVec.length"));

  set->charm[1].nickName.assign(1000, 'x');  // does not fit
  ResLocalStates(storeIn(stored)).start(set);
  // Behind the four count bytes stand three rows of equal length, so a third of the rest is one
  // row. The entry expected now is the count 1 and that row: storing ends at the row that does not
  // fit, and the third is left out too.
  Bytes one(entry.begin(), entry.begin() + 4 + static_cast<std::ptrdiff_t>((entry.size() - 4) / 3));
  one[3] = 1;
  EXPECT_EQ(std::any_cast<Bytes>(stored["ResCharm"]), one);

  // The count now says 10 and the last row lacks a byte. getResNum repeats the stored count, while
  // getResObj gives the two rows that are whole.
  entry[3] = 10;
  entry.pop_back();
  stored["ResCharm"] = entry;
  ResLocalStates cut(storeIn(stored));
  EXPECT_EQ(cut.getResNum("ResCharm"), 10u);
  EXPECT_EQ(cut.getResObj("ResCharm").rowsAs<cspkg::CSResCharm>()->size(), 2u);

  // Three bytes are too few for the count itself, which then reads as 0.
  entry = {0xFF, 0xFF, 0xFF};
  stored["ResCharm"] = entry;
  ResLocalStates none(storeIn(stored));
  EXPECT_EQ(none.getResNum("ResCharm"), 0u);
}

}  // namespace
}  // namespace velora
