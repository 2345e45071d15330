#include "features/login/kit/ZrLogin.h"

#include <gmock/gmock.h>

#include "runtime/TestRuntime.h"
#include "sandbox/login/LoginService.h"

namespace velora {
namespace {

using End = LoginOutcome::End;
using sandbox::LoginService;
using Manner = LoginService::Manner;

struct ZrLoginTest : testing::Test {
  rt::TestRuntime game;
  sandbox::Accounts accounts, otherAccounts;
  LoginService service{accounts}, other{otherAccounts};
  std::unique_ptr<ZrLogin> kit = start();
  Scope scope;
  std::vector<LoginOutcome> outcomes;
  const ZrLogin::Done done = [this](const LoginOutcome& outcome) { outcomes.push_back(outcome); };
  const std::string password{LoginService::kPassword};

  ZrLoginTest() { service.trySpecialAccounts(); }

  /// The game as it starts anew, with what the device remembers.
  std::unique_ptr<ZrLogin> start(LoginSettings settings = {}) const {
    if (settings.hosts.empty()) settings.hosts = {service.address()};
    return std::make_unique<ZrLogin>(std::move(settings));
  }
  /// Waits for the service. The game's clock hardly moves meanwhile, so that no step runs out of time.
  template <class Condition>
  bool settle(Condition condition) {
    for (int i = 0; i < 2000 && !condition(); ++i) {
      game.runtime.http().wait(5);
      game.clock.advance(1);
      game.runtime.frame();
    }
    return condition();
  }
  /// The one outcome of what was begun.
  LoginOutcome outcome() {
    settle([&] { return !outcomes.empty(); });
    EXPECT_EQ(outcomes.size(), 1u);
    const LoginOutcome first = outcomes.empty() ? LoginOutcome{} : outcomes.front();
    outcomes.clear();
    return first;
  }
  LoginOutcome signIn(const std::string& account) {
    kit->loginWithPasswd(scope, account, password, false, done);
    return outcome();
  }
};

TEST_F(ZrLoginTest, SignsInByPasswordThenByTicket) {
  EXPECT_TRUE(kit->isNeedLoginWithPasswd("12345"));
  kit->loginWithPasswd(scope, "12345", password, false, done);
  EXPECT_TRUE(outcomes.empty());
  const LoginOutcome first = outcome();
  ASSERT_EQ(first.end, End::SignedIn) << first.message;
  EXPECT_EQ(first.user.userUin, 12345u);
  EXPECT_EQ(first.user.nick, "玩家12345");
  EXPECT_TRUE(accounts.signedIn(12345, first.sessionKey));
  EXPECT_EQ(first.signatures.subAppList.size(), 3u);
  EXPECT_EQ(kit->getSigInfo("12345", 7359068, ZrLoginSigInfo::BitST).at(0).value,
            first.signatures.subAppList[0].st);

  ASSERT_FALSE(kit->isNeedLoginWithPasswd("12345"));
  kit->loginByExchangeSig(scope, "12345", done);
  const LoginOutcome second = outcome();
  ASSERT_EQ(second.end, End::SignedIn) << second.message;
  EXPECT_TRUE(accounts.signedIn(12345, second.sessionKey));
  EXPECT_EQ(second.signatures.subAppList.size(), 3u);

  service.forgetTickets();
  kit->loginByExchangeSig(scope, "12345", done);
  EXPECT_EQ(outcome().code, LoginService::Expired);
  EXPECT_TRUE(kit->isNeedLoginWithPasswd("12345"));  // or nobody would get in again
}

TEST_F(ZrLoginTest, FindsTheNumberOfAName) {
  const LoginOutcome named = signIn("some.one@example");
  ASSERT_EQ(named.end, End::SignedIn) << named.message;
  EXPECT_TRUE(accounts.signedIn(named.user.userUin, named.sessionKey));
  EXPECT_FALSE(kit->isNeedLoginWithPasswd("some.one@example"));
  EXPECT_FALSE(kit->isNeedLoginWithPasswd(std::to_string(named.user.userUin)));
  kit->clearUserLoginData("some.one@example");
  EXPECT_TRUE(kit->isNeedLoginWithPasswd("some.one@example"));
}

TEST_F(ZrLoginTest, SaysWhyItFailed) {
  const struct {
    const char *account, *password;
    int code;
  } cases[] = {
      {"12345", "mistyped", LoginService::WrongPassword},
      {"12345", "Velora", LoginService::WrongPassword},
      {"locked", "velora", LoginService::Locked},
      {"90002", "velora", LoginService::Locked},
      {"nobody", "velora", LoginService::Unknown},
      {"9999", "velora", LoginService::Unknown},
      {"", "velora", ZrLoginReplayCode::ZRLOGIN_ERROR_USERNAME},
      {"a b", "velora", ZrLoginReplayCode::ZRLOGIN_ERROR_USERNAME},
      {"酒吧", "velora", ZrLoginReplayCode::ZRLOGIN_ERROR_USERNAME},
  };
  for (const auto& c : cases) {
    kit->loginWithPasswd(scope, c.account, c.password, false, done);
    const LoginOutcome failed = outcome();
    EXPECT_EQ(failed.end, End::Failed) << c.account;
    EXPECT_EQ(failed.code, c.code) << c.account;
    EXPECT_NE(failed.message, "") << c.account;
    EXPECT_TRUE(kit->isNeedLoginWithPasswd(c.account));
  }
  kit->loginByExchangeSig(scope, "12345", done);
  EXPECT_EQ(outcome().code, ZrLoginReplayCode::ZRLOGIN_STATE_ERROR);
}

TEST_F(ZrLoginTest, CountsASuccessWithoutSessionKeyAsFailure) {
  kit = start({.bitmap = ZrLoginSigInfo::BitA2});
  const LoginOutcome keyless = signIn("12345");
  EXPECT_EQ(keyless.end, End::Failed);
  EXPECT_NE(keyless.message, "");
  EXPECT_TRUE(kit->isNeedLoginWithPasswd("12345"));
}

TEST_F(ZrLoginTest, LetsThroughWhoReadsThePicture) {
  const std::string png = "\x89PNG";
  LoginOutcome asked = signIn("picture");
  for (const char* step : {"name", "password"}) {
    ASSERT_EQ(asked.end, End::NeedsPicture) << step;
    EXPECT_EQ(rt::textOf(asked.picture).substr(0, 4), png);
    kit->refreshPictureData(scope, "picture", done);
    const LoginOutcome another = outcome();
    ASSERT_EQ(another.end, End::NeedsPicture) << step;
    EXPECT_NE(another.picture, asked.picture);
    kit->checkPictureAndLogin(scope, "picture", service.pictureCode(), done);
    asked = outcome();
  }
  ASSERT_EQ(asked.end, End::SignedIn) << asked.message;
  EXPECT_TRUE(accounts.signedIn(90004, asked.sessionKey));

  ASSERT_EQ(signIn("90004").end, End::NeedsPicture);
  kit->checkPictureAndLogin(scope, "90004", "酒", done);
  EXPECT_EQ(outcome().code, LoginService::WrongCode);
  kit->checkPictureAndLogin(scope, "90004", service.pictureCode(), done);
  EXPECT_EQ(outcome().code, ZrLoginReplayCode::ZRLOGIN_STATE_ERROR);  // that sign-in is over
}

TEST_F(ZrLoginTest, LetsEveryNumberInWhereNothingIsTried) {
  kit = start({.hosts = {other.address()}});
  for (const auto& special : sandbox::kSpecialAccounts) {
    EXPECT_EQ(signIn(std::to_string(special.number)).end, End::SignedIn) << special.name;
  }
}

TEST_F(ZrLoginTest, RemembersAPasswordSignatureOnlyForWhoWantsIt) {
  kit->loginWithPasswd(scope, "12345", password, true, done);
  ASSERT_EQ(outcome().end, End::SignedIn);
  for (int run = 0; run < 2; ++run) {
    kit = start();
    kit->loginWithPasswdSig(scope, "12345", done);
    const LoginOutcome again = outcome();
    ASSERT_EQ(again.end, End::SignedIn) << again.message;
    EXPECT_TRUE(accounts.signedIn(12345, again.sessionKey));
  }
  ASSERT_EQ(signIn("12345").end, End::SignedIn);  // without remembering
  kit = start();
  kit->loginWithPasswdSig(scope, "12345", done);
  EXPECT_EQ(outcome().code, ZrLoginReplayCode::ZRLOGIN_PWD_SIG_ERROR);
}

TEST_F(ZrLoginTest, GoesOnAtTheNextHost) {
  std::string gone;
  {
    sandbox::Accounts none;
    gone = LoginService(none).address();
  }
  const struct {
    std::string host;
    Manner ipSignatures, signIns;
  } cases[] = {
      {gone, Manner::Answering, Manner::Answering},
      {service.address(), Manner::Silent, Manner::Answering},
      {service.address(), Manner::Rubbish, Manner::Answering},
      {service.address(), Manner::Cut, Manner::Answering},
      {service.address(), Manner::Answering, Manner::Rubbish},
      {service.address(), Manner::Answering, Manner::Cut},
      {service.address(), Manner::Answering, Manner::Silent},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    service.behave(Manner::Answering, Manner::Answering);
    kit = start({.hosts = {service.address()}});
    ASSERT_EQ(signIn("12345").end, End::SignedIn);  // which makes it the first choice

    kit = start({.hosts = {other.address(), c.host}});
    service.behave(c.ipSignatures, c.signIns);
    const int unanswered = service.unanswered();
    kit->loginWithPasswd(scope, "some.one", password, false, done);
    if (c.ipSignatures == Manner::Silent || c.signIns == Manner::Silent) {
      ASSERT_TRUE(settle([&] { return service.unanswered() > unanswered; }));
      game.pass(10'000);
      EXPECT_TRUE(outcomes.empty());
      game.pass(5'000);
    }
    const LoginOutcome helped = outcome();
    ASSERT_EQ(helped.end, End::SignedIn) << helped.message;
    EXPECT_TRUE(otherAccounts.signedIn(helped.user.userUin, helped.sessionKey));

    // The host that helped comes first from now on, also in the next run.
    kit = start({.hosts = {service.address(), other.address()}});
    service.behave(Manner::Answering, Manner::Answering);
    const LoginOutcome next = signIn("23456");
    EXPECT_TRUE(otherAccounts.signedIn(23456, next.sessionKey));
  }
}

TEST_F(ZrLoginTest, GivesUpWhenNoHostAnswers) {
  service.behave(Manner::Silent, Manner::Silent);
  other.behave(Manner::Silent, Manner::Silent);
  kit = start({.hosts = {service.address(), other.address()}});
  kit->loginWithPasswd(scope, "12345", password, false, done);
  game.pass(29'000);
  EXPECT_TRUE(outcomes.empty());
  game.pass(1'500);
  EXPECT_EQ(outcome().code, ZrLoginReplayCode::ZRLOGIN_NETWORK_ERROR);
  game.pass(60'000);
  EXPECT_TRUE(outcomes.empty());
}

TEST_F(ZrLoginTest, GetsInBesideManyWhoGetNoAnswer) {
  service.letGoAfter(std::chrono::milliseconds(50));
  const int many = 2 * static_cast<int>(std::thread::hardware_concurrency()) + 9;
  Scope others;
  std::vector<std::unique_ptr<ZrLogin>> kits;
  for (int i = 0; i < many; ++i) {
    kits.push_back(start());
    kits.back()->loginWithPasswd(others, "90005", password, false, [](const LoginOutcome&) {});
  }
  ASSERT_TRUE(settle([&] { return service.unanswered() >= many; }));
  EXPECT_EQ(signIn("12345").end, End::SignedIn);
}

TEST_F(ZrLoginTest, SendsNothingToUnsafeAddresses) {
  for (const char* host :
       {"http://login.example", "login.example", "http://127.0.0.1.login.example",
        "http://localhost@login.example", "http://127.0.0.1:1@login.example", "ftp://127.0.0.1"}) {
    kit = start({.hosts = {host}});
    kit->loginWithPasswd(scope, "12345", password, false, done);
    ASSERT_EQ(outcomes.size(), 1u) << host;  // at once, so that nothing was asked
    const LoginOutcome told = outcome();
    EXPECT_EQ(told.code, ZrLoginReplayCode::ZRLOGIN_NETWORK_ERROR);
    EXPECT_THAT(told.message, testing::HasSubstr("loginServer")) << "the network is not to blame";
  }
}

TEST_F(ZrLoginTest, CallsOnlyWhoStillWaits) {
  std::vector<std::string> told;
  const auto tell = [&](const char* who) {
    return [&told, who](const LoginOutcome&) { told.push_back(who); };
  };
  {
    Scope brief;
    kit->loginWithPasswd(brief, "10001", password, false, tell("scope ended"));
  }
  kit->loginWithPasswd(scope, "10002", password, false, tell("cancelled")).end();
  kit->loginWithPasswd(scope, "10003", password, false, tell("replaced"));
  kit->loginWithPasswd(scope, "10003", password, false, tell("replacement"));
  auto doomed = start();
  doomed->loginWithPasswd(scope, "10004", password, false, tell("kit gone"));
  doomed.reset();
  auto suicidal = start();
  suicidal->loginWithPasswd(scope, "10005", password, false, [&](const LoginOutcome& outcome) {
    suicidal.reset();
    EXPECT_TRUE(accounts.signedIn(10005, outcome.sessionKey));
    told.push_back("suicidal");
  });
  ASSERT_TRUE(settle([&] { return told.size() >= 2; }));
  game.pass(60'000);
  EXPECT_THAT(told, testing::UnorderedElementsAre("replacement", "suicidal"));
  EXPECT_TRUE(scope.idle());
  EXPECT_EQ(game.runtime.http().underWay(), 0u);
}

TEST_F(ZrLoginTest, TakesAnyPasswordWhereAllAccountsHaveOne) {
  kit = start({.everybodysPassword = password});
  kit->loginWithPasswd(scope, "12345", "anything", false, done);
  EXPECT_EQ(outcome().end, End::SignedIn);
  kit->loginWithPasswd(scope, "wrong", "anything", false, done);
  EXPECT_EQ(outcome().code, LoginService::WrongPassword);
}

TEST_F(ZrLoginTest, LogsWhatHappenedAndNoSecrets) {
  const auto read = [&](const char* name) {
    return rt::textOf(game.runtime.files().read(rt::Place::Storage, name).value_or(rt::Bytes{}));
  };
  const LoginOutcome signedIn = signIn("12345");
  kit->loginWithPasswd(scope, "my secret!", "hunter2", false, done);
  outcome();
  const std::string log = read("log/ZrLoginSDK.log");
  EXPECT_THAT(
      log, testing::MatchesRegex("(\\[2023-11-1[45] [0-9]+:[0-9]+:[0-9]+:[0-9]+\\]\\[0.0.0.1\\][^\n]+\n)+"));
  EXPECT_THAT(log, testing::HasSubstr("A1Login success:uin=12345"));
  for (const std::string& secret :
       {password, signedIn.sessionKey, std::string("secret"), std::string("hunter2")})
    EXPECT_THAT(log, testing::Not(testing::HasSubstr(secret)));
  const auto file = game.runtime.files().path(rt::Place::Storage, "log/ZrLoginSDK.log");
  EXPECT_EQ(std::filesystem::status(file).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

  Scope writing;
  game.runtime.files().write(writing, rt::Place::Storage, "log/ZrLoginSDK.log", rt::Bytes(1 << 20, 'x'));
  game.runtime.files().finish();
  signIn("12345");
  EXPECT_EQ(read("log/ZrLoginSDK.old.log").size(), 1u << 20);
  EXPECT_LT(read("log/ZrLoginSDK.log").size(), 1000u);
}

}  // namespace
}  // namespace velora
