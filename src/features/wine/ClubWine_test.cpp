// The cellar as the game keeps and shows it: the same as the world's, whatever becomes of the answers.

#include "features/wine/ClubWine.h"
#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/tasks/ITaskList.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/DrinkIncome.h"
#include "sandbox/WebServer.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using sandbox::GameServer;
using Cmd = cspkg::CSWineMakingCmd;

// Plays the cellar against a built-in game server and compares two accounts of it: shown() reads
// what the client holds, real() asks the server and looks into its world. Several tests spoil the
// server's answers with behave(), act, put it back to answering and expect both accounts to agree
// again. The outcome of a deed shows after settle(), pass() or until(), so one of them stands
// before what is expected. The last two tests cover a cabinet that lacks the very drink being
// unlocked or upgraded.
class Cellar : public testing::Test {
 protected:
  ClubWine& wine() { return rt::the<ClubWine>(); }
  GameServer& server() { return game.servers->game; }
  /// "level 80" and the like.
  void have(const std::string& what) {
    InterfaceMgr::g_config->config.debugMode = true;
    InterfaceMgr::g_client->GMCall(what);
    game.settle();
  }
  /// The states of the ten places.
  std::string queue() {
    std::string queue;
    for (const auto& slot : wine().getWinesMixingInfo()) queue += std::to_string(slot.mixState);
    return queue;
  }

  struct Owned {
    std::uint32_t money = 0, gold = 0, materials = 0;
    std::string drinks, queue;  // "level/units" of each drink, "+" for one that grows; ids
    std::uint32_t glass = 0;
    bool operator==(const Owned&) const = default;
    // Found by the test framework, which would otherwise print a failed comparison as raw bytes.
    friend void PrintTo(const Owned& owned, std::ostream* out) {
      *out << owned.money << " and " << owned.gold << " gold, " << owned.materials << " materials, drinks "
           << owned.drinks << ", mixing " << owned.queue << ", glass " << owned.glass;
    }
  };
  // Both accounts are written here, so that they can be compared as text. Level 2 with 3 units,
  // still growing, gives "2/3+ ".
  static void add(Owned& owned, std::uint32_t level, std::uint32_t units, bool grows) {
    owned.drinks += std::to_string(level) + "/" + std::to_string(units) + (grows ? "+ " : " ");
  }
  static constexpr std::uint32_t kMaterials = 10601, kLastMaterial = 10612;
  Owned shown() {
    const GameUser& user = *InterfaceMgr::g_user;
    Owned owned{.money = user.clubMoney, .gold = static_cast<std::uint32_t>(user.clubGold)};
    for (std::uint32_t id = kMaterials; id <= kLastMaterial; ++id) {
      const auto* item = user.getBagItem(id);
      owned.materials += item ? item->number : 0;
    }
    for (const auto& drink : wine().getWineStoreInfo()) {
      if (!drink.isLocked) add(owned, drink.level, drink.stockCount, drink.isStockUp);
    }
    for (const auto& slot : wine().getWinesMixingInfo()) {
      // Free places have the id 0. The space after each id is also what a test below counts to
      // learn the number of batches.
      if (slot.id != 0) owned.queue += std::to_string(slot.id) + " ";
    }
    owned.glass = wine().getMixGlassNum();
    return owned;
  }
  // Goes past ClubWine: cabinet and queue come from a request of its own, money, gold and bag
  // straight from the world. The server must be answering properly, as an unreadable answer leaves
  // `cellar` empty. It also notes in sold_ what drinks have brought up to the same moment.
  Owned real() {
    Owned owned;
    std::optional<cspkg::CSWineMakingQueryWineRsp> cellar;
    ask(scope, &cspkg::CSPkgBody::wineMaking, &Cmd::queryWineReq, {}, &Cmd::queryWineRsp,
        [&](const cspkg::CSWineMakingQueryWineRsp* state) { cellar = state ? *state : decltype(cellar)(); });
    EXPECT_TRUE(game.until([&] { return cellar.has_value(); }));
    server().change([&](sandbox::World& world) {
      sandbox::Player& player = world.player(InterfaceMgr::g_user->userid);
      owned.money = player.money;
      sold_ = world.the<sandbox::DrinkIncome>().total(player);
      owned.gold = player.gold;
      for (std::uint32_t id = kMaterials; id <= kLastMaterial; ++id) owned.materials += player.inBag(id);
    });
    for (const auto& wine : cellar->wineCabinet.wineList) {
      add(owned, wine.level, wine.stockCount, wine.addStockStartTime > 0);
    }
    for (const auto id : cellar->wineQueue.wineQueue) owned.queue += std::to_string(id) + " ";
    // The server tells the id of the glass, the client the number of places, so the table turns
    // one into the other.
    owned.glass = ResManager::row<cspkg::CSResMixingGlass>(cellar->wineQueue.mixingGlassId)->count;
    return owned;
  }

  void expectAgreement() {
    Owned owned = real();
    for (int polls = 0; polls < 5 && !(shown() == owned); ++polls) {  // sales, which the next one tells
      InterfaceMgr::g_client->sendTimerReq();
      game.settle();
      owned = real();
    }
    EXPECT_EQ(shown(), owned);
  }

  Playing game;
  Scope scope;
  std::uint64_t sold_ = 0;  // what drinks have brought so far
};

TEST_F(Cellar, MixesWhatIsPicked) {
  ASSERT_TRUE(game.enterClub("10001"));
  EXPECT_EQ(queue(), "4445666666");
  wine().mixWine(1);
  wine().mixWine(2);
  EXPECT_EQ(queue(), "3345666666") << "a pick takes its place at once";
  game.settle();
  EXPECT_EQ(queue(), "1245666666");
  EXPECT_EQ(shown(), real());
  EXPECT_EQ(shown().money, 2950u);
  game.pass(21'000);
  game.settle();
  // After 21 seconds the first batch is done, and the second has moved up to the first place.
  EXPECT_EQ(queue(), "1445666666");
  EXPECT_EQ(wine().getWineStoreInfoByID(1)->curStoreNum, 350u);
}

TEST_F(Cellar, CountsADrinkOnceForTasksThatIsHeardOfWithAllElse) {
  constexpr std::uint32_t kTwoMelons = 2001;
  const auto mixed = [] {
    // Walks the list until there is no further task. As a missing task gives -1, the 0 expected
    // below also proves that this one is on the list.
    for (int n = 1; const auto task = g_taskList->getFireDairyTask(n); ++n) {
      if (task->id == kTwoMelons) return task->done;
    }
    return -1;
  };
  ASSERT_TRUE(game.enterClub("10001"));
  ASSERT_EQ(mixed(), 0);
  wine().mixWine(1);
  game.settle();
  game.sleep(21'000);
  // The finished batch is to be heard of with all that the player owns. It must fill the store and
  // still count once, neither 0 times nor twice.
  InterfaceMgr::g_client->askOwned(scope);
  game.settle();
  EXPECT_EQ(wine().getWineStoreInfoByID(1)->curStoreNum, 350u);
  EXPECT_EQ(mixed(), 1);
}

// Each step once with an answer that nobody can read, one that comes late, rubbish, and a refusal. The first
// two have been taken all the same.
TEST_F(Cellar, AgreesWithTheWorldWhateverBecomesOfAnAnswer) {
  server().change([](sandbox::World& world) {  // rich, but with the cellar of a beginner
    sandbox::Player& player = world.player(10001);
    player.level = 80;
    player.gold = 8888;
    constexpr std::uint32_t kCar = 30106, kUid = 900;  // brings much comfort
    for (const std::uint32_t x : {0u, 1u}) {
      player.decoration.items.push_back({.id = kCar, .xpos = 5 + 2 * x, .ypos = 8, .uid = kUid + x});
    }
    player.decoration.count = static_cast<std::uint32_t>(player.decoration.items.size());
  });
  ASSERT_TRUE(game.enterClub("10001"));
  // What guests pay on the screen is not what the world reckons.
  fire(EventDef::GENERATOR_GUEST_STOP);
  InterfaceMgr::g_map->removeAllActor();
  have("money 500000000");
  const auto grow = [&] { wine().upWineStock(1); };
  const auto growNow = [&] { wine().finishUpStock(1, wine().getStockGold(1)); };
  const auto materials = [&](const std::vector<WineMixGlassInfo>& needed) {
    wine().buyMissing(needed);
    game.settle();
  };
  for (int i = 0; i < 2; ++i) {  // more room takes its time from now on
    grow();
    game.settle();
    growNow();
    game.settle();
  }
  const auto drinks = [&] { return static_cast<int>(wine().drinks().size()); };
  const auto mixing = [&] { return static_cast<int>(std::ranges::count(shown().queue, ' ')); };
  const auto growing = [&] { return wine().getStockID() == 1 ? 1 : 0; };
  const auto mix = [&] {  // what takes some minutes
    // Tries 6, then 5, then 4, and stops as soon as a batch is in the queue. One batch matters:
    // the step "all at once" empties the queue and expects the count to fall by exactly 1.
    for (int id = 6; id > 3 && mixing() == 0; --id) wine().mixWine(id);
  };
  // `count` is compared before and after the deed, and `more` is the change expected. State
  // carries over from round to round: the four rounds of "a level" raise drink 2 by four.
  const struct {
    const char* what;
    std::function<void()> before, act;
    std::function<int()> count;
    int more;
  } steps[] = {
      {"a new drink", {}, [&] { wine().unlockWine(drinks() + 1); }, drinks, 1},
      {"a level", [&] { materials(ClubWine::materialsOf(wine().getWineStoreInfoByID(2)->row())); },
       [&] { wine().upLvlWine(2); }, [&] { return wine().getWineStoreInfoByID(2)->level; }, 1},
      {"a place", [&] { materials(ClubWine::materialsOf(*wine().nextGlass())); },
       [&] { wine().upLvlWineMixGlass(); }, [&] { return wine().getMixGlassNum(); }, 1},
      {"more room", [&] { wine().cancelUpStock(1); }, grow, growing, 1},
      {"no more room", grow, [&] { wine().cancelUpStock(1); }, growing, -1},
      {"room at once", grow, growNow, [&] { return wine().getWineStoreInfoByID(1)->stockCount; }, 1},
      {"a batch less", mix, [&] { wine().cancelMixing(0); }, mixing, -1},
      {"all at once", mix, [&] { wine().finishAllWineMixing(wine().getAllWineMixFshGold()); }, mixing, -1},
  };
  for (const auto& step : steps) {
    using Manner = GameServer::Manner;
    for (const Manner manner : {Manner::Unheard, Manner::Late, Manner::Rubbish, Manner::Failing}) {
      SCOPED_TRACE(testing::Message() << step.what << " in manner " << int(manner));
      if (step.before) step.before();
      game.settle();
      expectAgreement();
      const int before = step.count();
      server().behave(cspkg::CS_CMD_WINE_MAKING, manner);
      const int asked = server().asked(cspkg::CS_CMD_WINE_MAKING);
      step.act();
      step.act();  // a second "yes" on a slow net
      // Waits until the request has reached the server; put back to answering sooner, the server
      // might answer this one properly.
      ASSERT_TRUE(game.until([&] { return server().asked(cspkg::CS_CMD_WINE_MAKING) > asked; }));
      game.pass(3000);
      server().behave(cspkg::CS_CMD_WINE_MAKING, Manner::Answering);
      game.settle(60);
      game.pass(1000);  // the result of more room is asked for each second
      game.settle();
      const bool taken = manner == Manner::Unheard || manner == Manner::Late;
      // A deed that the server took must show although its answer was spoiled: 3 drinks become 4
      // without another tap. After rubbish or a refusal there are still 3.
      EXPECT_EQ(step.count(), before + (taken ? step.more : 0));
      expectAgreement();
      if (!taken) step.act();
      game.settle();
      EXPECT_EQ(step.count(), before + step.more);
      expectAgreement();
    }
  }
}

TEST_F(Cellar, MixesEachPickOnce) {
  ASSERT_TRUE(game.enterClub("10001"));
  using Manner = GameServer::Manner;
  // The queue after the first pick, and after the second. An unheard, late or missing answer ends
  // with one batch, not two, and the second pick stands behind it. After a refusal the first place
  // shows 3 until the second pick takes it over.
  for (const auto& [manner, after, again] : {std::tuple(Manner::Unheard, "1445666666", "1245666666"),
                                             {Manner::Late, "1445666666", "1245666666"},
                                             {Manner::Silent, "1445666666", "1245666666"},
                                             {Manner::Failing, "3445666666", "1445666666"}}) {
    SCOPED_TRACE(int(manner));
    ASSERT_EQ(queue(), "4445666666");
    const int asked = server().asked(cspkg::CS_CMD_WINE_MAKING);
    server().behave(cspkg::CS_CMD_WINE_MAKING, manner);
    wine().mixWine(1);
    ASSERT_TRUE(game.until([&] { return server().asked(cspkg::CS_CMD_WINE_MAKING) > asked; }));
    server().behave(cspkg::CS_CMD_WINE_MAKING, Manner::Answering);
    game.settle(60);
    EXPECT_EQ(queue(), after) << "a refused one is seen until the next pick takes its place";
    EXPECT_EQ(wine().getWinesMixingInfo()[0].refused, manner == Manner::Failing);
    EXPECT_EQ(shown().money, real().money);
    wine().mixWine(1);
    game.settle();
    EXPECT_EQ(queue(), again);
    EXPECT_EQ(shown(), real());
    // Two batches at most are left, in places 0 and 1. The next round expects the queue to be as
    // at the start.
    for (int i = 0; i < 2; ++i) wine().cancelMixing(i);
    game.settle();
  }
}

TEST_F(Cellar, MixesAPickOnceWhenNothingCanBeReadForAWhile) {
  ASSERT_TRUE(game.enterClub("10001"));
  using Manner = GameServer::Manner;
  fire(EventDef::GENERATOR_GUEST_STOP);
  InterfaceMgr::g_map->removeAllActor();
  const auto batches = [&] {  // by what they cost; tips are the small change
    // real() overwrites sold_, so the former total is kept and put back by exchange(), which hands
    // out the new one. After one batch at 1000, with 350 from sales and 20 in tips, the money is
    // 4370, and (5000 + 350 - 4370 + 500) / 1000 gives 1. The added 500 lets tips of up to 500
    // round away.
    const std::uint64_t agreed = sold_;
    const std::int64_t money = real().money;
    return (5000 + static_cast<std::int64_t>(std::exchange(sold_, agreed)) - money + 500) / 1000;
  };
  int mixed = 0;
  for (const Manner manner : {Manner::Unheard, Manner::Silent}) {
    SCOPED_TRACE(int(manner));
    server().behave(cspkg::CS_CMD_WINE_MAKING, manner);
    // With the club's answers unreadable too, the client cannot learn from them whether the batch
    // arrived, and must not ask for it twice.
    server().behave(cspkg::CS_CMD_CLUB, Manner::Rubbish);
    wine().mixWine(1);
    game.pass(60'000);
    for (const int command : {cspkg::CS_CMD_WINE_MAKING, cspkg::CS_CMD_CLUB}) {
      server().behave(command, Manner::Answering);
    }
    ++mixed;
    // Leaves time to read all anew and to ask again for a batch that never arrived. Drink 1 may be
    // done by then and gone from the queue, so batches are counted by cost.
    game.pass(90'000);
    EXPECT_EQ(batches(), mixed);
    expectAgreement();
  }
}

/// Hands everything on, but its answers know no drink besides the first.
class ForgetfulServer {
 public:
  explicit ForgetfulServer(std::string address) : address_(std::move(address)) {
    web_.server.Post("/data/webpkg", [this](const httplib::Request& asked, httplib::Response& response) {
      // The search starts at 7, behind the two slashes of the scheme, and so finds where the path
      // begins. What comes before goes to the client, the rest is posted to.
      const std::size_t path = address_.find('/', 7);
      auto answer = httplib::Client(address_.substr(0, path))
                        .Post(address_.substr(path), asked.body, "application/octet-stream");
      response.set_content(answer ? forget(answer->body) : "", "application/octet-stream");
    });
    web_.start();
  }
  std::string address() const { return web_.address() + "/data/webpkg"; }

 private:
  static std::string forget(const std::string& answer) {
    wire::ByteBuffer buffer(std::vector<std::uint8_t>(answer.begin(), answer.end()));
    cspkg::TWebPkg frame;
    if (frame.decode(buffer) != 0) return answer;
    auto* wine = frame.Body.body.wineMaking.get();
    // Other answers pass unchanged. The check must come before the access below, which reads the
    // unlock member of `content`.
    if (!wine || !wire::chosen(*wine, &Cmd::unlockWineRsp)) return answer;
    wine->content.unlockWineRsp->wineCabinet.wineList.resize(1);
    wire::makeReady(frame);
    wire::ByteBuffer changed;
    EXPECT_EQ(frame.encode(changed), 0);
    return {changed.bytes().begin(), changed.bytes().end()};
  }

  // Declared before web_, so it still exists while the server, whose handler reads it, is taken
  // down.
  const std::string address_;
  sandbox::WebServer web_;
};

TEST(ForeignCellar, MayLackTheDrinkThatWasUnlocked) {
  // Declared before the game, so it outlives it. It is filled when the game asks for its servers,
  // and then stands between the client and the game server.
  std::optional<ForgetfulServer> server;
  Playing game([&](Playing& playing) {
    playing.builtInServers = [&] {
      Servers servers = playing.servers->servers();
      servers.game = server.emplace(servers.game).address();
      return servers;
    };
  });
  game.servers->game.change([](sandbox::World& world) {
    world.player(10001).level = 80;
    world.player(10001).money = 100'000'000;
  });
  ASSERT_TRUE(game.enterClub("10001"));
  ClubWine& wine = rt::the<ClubWine>();
  const std::size_t before = wine.drinks().size();
  wine.unlockWine(static_cast<int>(before) + 1);
  game.settle();
  // The store follows the cabinet in the answer, so just the first drink is left, and unlockWine()
  // must manage without a new one to announce.
  EXPECT_EQ(wine.drinks().size(), 1u);
}

TEST_F(Cellar, MayLoseTheDrinkThatIsBeingUpgraded) {
  ASSERT_TRUE(game.enterClub("66666"));
  // A copy, so `drink` stays valid after the store is emptied below.
  const auto drinks = wine().getWineStoreInfo();
  const auto drink = std::ranges::find_if(
      drinks, [this](const auto& each) { return each.id > 1 && !wine().mayLevelUp(each.id); });
  ASSERT_NE(drink, drinks.end());
  game.servers->game.behave(cspkg::CS_CMD_WINE_MAKING, sandbox::GameServer::Manner::Late);
  wine().upLvlWine(drink->id);
  game.pass(500);
  // Takes all drinks away while the answer is under way. When it comes, upLvlWine() looks the
  // drink up again, finds none and must leave the store empty.
  wine().onGetWineStoreInfo({});
  game.servers->game.behave(cspkg::CS_CMD_WINE_MAKING, sandbox::GameServer::Manner::Answering);
  game.settle();
  EXPECT_TRUE(wine().drinks().empty());
}

}  // namespace
}  // namespace velora
