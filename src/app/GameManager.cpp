/*
 * Brings a signed-in player into the club and later reads anew what they own. Tables and pictures
 * arrive in either order, and whichever of onConfigRes() and onLoadMainUI() comes second asks for
 * the club. step_ tells how far the sign-in is, and what belongs to one attempt hangs on signIn_,
 * so ending that cuts off its timer and late replies; what must outlast an attempt hangs on
 * scope_. Afterwards askOwned() collects its callers in askers_ and serves them with one reading,
 * put off or repeated while something else is being changed.
 */
#include "app/GameManager.h"

#include "app/Channel.h"
#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "app/club.schema.h"
#include "app/codes.schema.h"
#include "app/stamina.schema.h"
#include "base/Attempt.h"
#include "core/NetClient.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/TableExchange.h"
#include "ui/trelis/App.h"
#include "ui/trelis/LogManager.h"
#include "wire/JVTUtil.h"

namespace velora {

namespace {

// kPeace is the pause while the club is being changed, kAgain the longer one after a reading that
// got no answer.
constexpr std::int64_t kPeace = 1000, kAgain = 10'000;  // ms

void log(const std::string& text) {
  trelis::App::log().info(text);
}

// getChannel() also makes its code the current one, so each club request, a rereading included,
// leaves the phone owner's channel as the current one.
cspkg::CSClubReq clubRequest() {
  return {.loginSource =
              static_cast<std::uint32_t>(InterfaceMgr::g_channel->getChannel(Channel::CHANNEL_PHONE_OWNER))};
}

}  // namespace

// --- the configuration tables and the pictures, side by side ---

void GameManager::sendGetTableInfo() {
  const GameUser& user = *InterfaceMgr::g_user;
  if (user.userid == 0 || user.skey.empty()) return;
  // Must come before the counters are reset, so that no timer or reply of an earlier attempt
  // counts in this one.
  signIn_.end();
  step_ = Step::Tables;
  bConfigLoaded_ = false;
  retryConfigRes_ = tableWaits_ = 0;
  JVTUtil::instance().setUserInfo(user.userid, user.skey);
  log("请求界面和表格资源");
  askTables();
  // The requests go out at 0, 10 and 20 seconds; the third call, at 30 seconds, gives up.
  rt::Runtime::current().timers().every(
      signIn_, kTableWait, [this] { onTablesLate(); }, kTableWaits);
  // Pictures once loaded stay loaded, so trying again after a failure with the tables does not
  // load them a second time.
  if (!bUILoaded_) {
    InterfaceMgr::g_entrance->loadMainUI(signIn_.guard([this](bool loaded) { onLoadMainUI(loaded); }));
  }
}

void GameManager::askTables() {
  askServer(signIn_, makeTableRequest(), [this](const ServerReply& reply) { onConfigRes(reply); });
}

void GameManager::onTablesLate() {
  if (bConfigLoaded_) return;
  // Each of the first two waits also raises retryConfigRes_. After both of them one refusal is
  // still followed by another request, and the next one fails.
  if (++tableWaits_ == kTableWaits) {
    log("多次超时尝试也没能拉取表格资源");
    fail("连接服务器失败，请检查网络。", [this] { sendGetTableInfo(); });
    return;
  }
  log("表格资源获取超时，尝试重新拉取，第" + std::to_string(retryConfigRes_) + "次");
  ++retryConfigRes_;
  askTables();
}

void GameManager::onConfigRes(const ServerReply& reply) {
  if (bConfigLoaded_ || step_ != Step::Tables) return;  // an earlier request was answered after all
  wire::ByteBuffer body(reply.body);
  const TableReply tables = reply.answered() ? readTableReply(body) : TableReply();
  if (tables.outcome == TableReply::Outcome::Tables) ResManager::onCSResource(tables.tables);
  // "Nothing new" brings no tables. Without any that are held, the game would be an empty one.
  if (tables.outcome == TableReply::Outcome::Tables && ResManager::isTableInfoRight()) {
    bConfigLoaded_ = true;
    log(std::string("收到表格资源") + (bUILoaded_ ? "true" : "false"));
    if (bUILoaded_) sendGetUserInfo();
    return;
  }
  // askServer() has already shown the player a message, so this attempt is only closed, without a
  // question.
  if (reply.end == ServerReply::End::Cheater) {
    step_ = Step::Idle;
    signIn_.end();
    InterfaceMgr::g_entrance->backToLogin();
    return;
  }
  if (reply.end == ServerReply::End::Lost) return;  // the time-out asks again
  // At 0, 1 and 2 the tables are asked for again, at 3 no more: four requests when none of them is
  // late.
  if (retryConfigRes_ == kRetries) {
    log("多次尝试也没能拉取表格资源");
    fail("服务器暂时无法提供游戏数据。", [this] { sendGetTableInfo(); });
    return;
  }
  log("表格资源获取失败，尝试重新拉取，第" + std::to_string(retryConfigRes_) + "次");
  ++retryConfigRes_;
  askTables();
}

void GameManager::onLoadMainUI(bool loaded) {
  if (!loaded) {
    fail("UI资源加载失败。", [this] { sendGetTableInfo(); });
    return;
  }
  bUILoaded_ = true;
  if (bConfigLoaded_) {
    sendGetUserInfo();
  } else {
    log("收到界面资源，等待表格资源，表格资源尝试次数" + std::to_string(retryConfigRes_));
  }
}

void GameManager::fail(const std::string& text, std::function<void()> again) {
  step_ = Step::Idle;
  signIn_.end();
  // The question hangs on scope_, since signIn_ has just been ended and would take the question
  // with it.
  InterfaceMgr::g_boxes->showUIYesNo(scope_, text + "<br/>确定重试，取消则退出游戏。", std::move(again),
                                     [] { rt::Runtime::current().quit(); });
}

// --- the club ---

void GameManager::sendGetUserInfo() {
  // Stops the table timer. The club needs none of its own: a request that is lost comes back
  // without a club, and the default branch of onGetUserInfo() asks the player.
  signIn_.end();
  step_ = Step::Club;
  ask(signIn_, &cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, clubRequest(),
      [this](const cspkg::CSClubPkg* club, ServerReply::End end) { onGetUserInfo(club, end); });
  log("请求玩家信息");
}

void GameManager::onGetUserInfo(const cspkg::CSClubPkg* club, ServerReply::End end) {
  const auto refused = [this] {
    step_ = Step::Idle;
    InterfaceMgr::g_entrance->backToLogin();
  };
  if (end == ServerReply::End::Cheater) return refused();
  const std::uint32_t type = club ? club->type : 0;
  switch (type) {
    case cspkg::CS_CLUB_RSP:
      enterClub(*club->value.clubRes);
      break;
    case cspkg::CS_CLUB_BAN_ACCOUNT_RSP:
      refused();
      InterfaceMgr::g_boxes->showUIOK("尊敬的玩家：您的账号处于封号状态，请与客服联系了解详情.");
      break;
    case cspkg::CS_CLUB_PHONE_RSP:
      refused();
      InterfaceMgr::g_boxes->showUIYesNo(scope_, "抱歉，您的号码不在测试名单内,暂时无法登录,敬请谅解!",
                                         [] { rt::Runtime::current().quit(); });
      break;
    default:
      fail("没能取得您的夜店数据。", [this] { sendGetUserInfo(); });
      break;
  }
}

void GameManager::enterClub(const cspkg::CSClubRsp& club) {
  step_ = Step::Playing;
  log("收到玩家信息1");
  GameUser& user = *InterfaceMgr::g_user;
  user.onGetRes(club);
  tellOwned(club);
  timerSvrReq_.startTimer();
  const bool isNewUser = club.charater.avatarId == 0;
  InterfaceMgr::g_entrance->startTimer(isNewUser, [this, &club, &user] {
    rt::the<ClubReplies>().entered.send(club);
    onGetWelcomeInfo(club.offlineIncome);
    fire(EventDef::GENERATOR_GUEST_START, user.clubExpandLevel);
    if (rt::Runtime::current().stage().fullScreen()) fireTaskEvent(TaskFinishEvent::FULLSCREEN);
  });
}

void GameManager::tellOwned(const cspkg::CSClubRsp& club) {
  rt::the<ClubReplies>().owned.send(club);
  InterfaceMgr::g_user->setCalComfort();  // a sum of what several of them know
}

void GameManager::onGetWelcomeInfo(const cspkg::CSOfflineIncome& income) {
  // Money decides: a player who gained only experience while away sees no welcome.
  if (InterfaceMgr::g_task->guiding() || income.paperMoneyAdded == 0) return;
  InterfaceMgr::g_showlist->welcomeBack(income.paperMoneyAdded, income.ExpAdded);
}

void GameManager::askOwned(Scope& scope, std::function<void(const cspkg::CSClubRsp*)> done) {
  // The guard drops the call if the asker's scope ends first. It is added before the check for a
  // running reading, as that one answers this asker too.
  if (done) askers_.push_back(scope.guard(std::move(done)));
  if (reading_) return;
  NetClient::instance().changing() > 0 ? readOwnedAfter(kPeace) : readOwned();
}

void GameManager::readOwned() {
  // The timer of readOwnedAfter() repeats until it is ended, and would otherwise send further
  // requests while this one is under way.
  peace_.end();
  reading_ = true;
  ask(scope_, &cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, clubRequest(),
      &cspkg::CSClubUnion::clubRes, [this](const cspkg::CSClubRsp* club) {
        reading_ = false;
        // Something was changed while the reading was under way, so the reply may already be out
        // of date. It is dropped, and the askers stay in the list for the next one.
        if (club && NetClient::instance().crossing()->happened) return readOwnedAfter(kPeace);
        if (club) {
          InterfaceMgr::g_user->onGetOwned(*club);
          tellOwned(*club);
        }
        // While the club is furnished, not all can be taken.
        if (!club || InterfaceMgr::g_controller->isBuilding()) readOwnedAfter(club ? kPeace : kAgain);
        // The list is emptied before the calls, so an asker that asks again from its call joins a
        // new list and not the one being walked.
        for (const auto& done : std::exchange(askers_, {})) attempt("who asked what is owned", done, club);
      });
}

void GameManager::readOwnedAfter(std::int64_t pause) {
  peace_.end();
  peace_ = rt::Runtime::current().timers().every(scope_, pause, [this] {
    // Furnishing puts the reading off only as long as nobody waits for it. A check that finds the
    // time wrong is repeated after the same pause.
    const bool furnishing = InterfaceMgr::g_controller->isBuilding() && askers_.empty();
    if (NetClient::instance().changing() == 0 && !furnishing) readOwned();
  });
}

// --- stamina ---

void GameManager::sendGetHPInfo() {
  ask(scope_, &cspkg::CSPkgBody::synchronizeSP, &cspkg::CSSynchronizeSPUnion::synchronizeSPReq, {},
      &cspkg::CSSynchronizeSPUnion::synchronizeSPRsp, [](const cspkg::CSSynchronizeSPRsp* stamina) {
        if (!stamina) return;
        GameUser& user = *InterfaceMgr::g_user;
        user.setHP(static_cast<int>(stamina->curSP));
        // What is passed on is the part of the recovery already over: with the full time left it
        // is 0. The signed 64 bits keep a larger leftSeconds from wrapping around.
        user.setLeftHPRecoverTime(GameUser::kRecoverTime - std::int64_t{stamina->leftSeconds});
      });
}

}  // namespace velora
