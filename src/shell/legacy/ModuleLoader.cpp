/*
 * Serves requests for packs through one queue. load() appends, next() looks at the front one and
 * either answers it or starts its download, and loaded() or failed() removes it and calls next()
 * again. The front request stays in the queue while it is served, which is how load() knows that
 * the loader is busy. Requests without a pack go past the queue, by a timer. Both ways end in
 * answer(), which makes the module and calls the handler.
 */
#include "shell/legacy/ModuleLoader.h"

#include <algorithm>

#include "app/InterfaceMgr.h"
#include "base/Attempt.h"
#include "base/Log.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

/// The packs with the skins that are not there from the start.
constexpr std::pair<std::string_view, const char*> kPacks[] = {
    {UIDefines::UIID_ADS, "res/ui/ui_news"},
    {UIDefines::UIID_ANTI_ADDICT, "res/ui/ui_newbie"},
    {UIDefines::UIID_BUILD, "res/ui/ui_build"},
    {UIDefines::UIID_CHAT_HISTORY, "res/ui/ui_shake"},
    {UIDefines::UIID_DICE, "res/ui/ui_party"},
    {UIDefines::UIID_DRESSUP, "res/ui/ui_avatar"},
    {UIDefines::UIID_EXCHANGE, "res/ui/ui_exchange"},
    {UIDefines::UIID_HALLOWEEN_ACT, "res/ui/ui_halloweenAct"},
    {UIDefines::UIID_HALLOWEEN_FARM_GIFT, "res/ui/ui_halloweenAct"},
    {UIDefines::UIID_HALLOWEEN_GAME, "res/ui/ui_halloween"},
    {UIDefines::UIID_HALLOWEEN_GIFT, "res/ui/ui_halloweenAct"},
    {UIDefines::UIID_HALLOWEEN_GIFT_M, "res/ui/ui_masquerade"},
    {UIDefines::UIID_LUCKY_LIGHT, "res/ui/ui_luckytable"},
    {UIDefines::UIID_MASKDRESS, "res/ui/ui_halloween"},
    {UIDefines::UIID_MASQUERADE, "res/ui/ui_masquerade"},
    {UIDefines::UIID_MESSAGE, "res/ui/ui_liuyan"},
    {UIDefines::UIID_MSG_GIFT, "res/ui/ui_message"},
    {UIDefines::UIID_PARTY, "res/ui/ui_createparty"},
    {UIDefines::UIID_PARTY_HOT, "res/ui/ui_party"},
    {UIDefines::UIID_PARTY_INVITE_FRIEND, "res/ui/ui_invite"},
    {UIDefines::UIID_PARTY_JOIN, "res/ui/ui_createparty"},
    {UIDefines::UIID_PARTY_PASSWORD, "res/ui/ui_createparty"},
    {UIDefines::UIID_PERSONAL_INFO, "res/ui/ui_createparty"},
    {UIDefines::UIID_POEM, "res/ui/ui_midautumn"},
    {UIDefines::UIID_QUICK_PARTY, "res/ui/ui_createparty"},
    {UIDefines::UIID_SALARY, "res/ui/ui_vipgift"},
    {UIDefines::UIID_SELECT_CITY, "res/ui/ui_createparty"},
    {UIDefines::UIID_SHAKE_ANIMATION, "res/ui/ui_shake"},
    {UIDefines::UIID_SHAKE_CHAT, "res/ui/ui_shake"},
    {UIDefines::UIID_SHAKE_RESULT, "res/ui/ui_shake"},
    {UIDefines::UIID_SROOM_CALLACTOR, "res/ui/ui_stateroom"},
    {UIDefines::UIID_SROOM_INFO, "res/ui/ui_stateroom"},
    {UIDefines::UIID_TASK_NEW, "res/mui/hud"},
    {UIDefines::UIID_VAMPIREEXP, "res/ui/ui_vampireinfo"},
    {UIDefines::UIID_VAMPIREINFO, "res/ui/ui_vampireinfo"},
    {UIDefines::UIID_VAMPIRE_NEWTASK, "res/ui/ui_vampiretips"},
    {UIDefines::UIID_VERSION_NEWS, "res/ui/ui_version"},
    {UIDefines::UIID_WINE_MIXED, "res/ui/ui_wine"},
};

}  // namespace

// The handler is guarded by the caller's scope, while the download listens on the loader's own
// scope_, so the queue doesn't depend on whoever asked. With neither a pack nor a module, nothing
// is queued and the handler isn't called.
void ModuleLoader::load(Scope& scope, const std::string& uiPack, Handler handler, const std::string& module) {
  Request request{uiPack, module, scope.guard(std::move(handler))};
  if (!uiPack.empty()) {
    requests_.push_back(std::move(request));
    // Only a request that finds the queue empty starts it. Any other waits until loaded() or
    // failed() gets to it.
    if (requests_.size() == 1) next();
  } else if (!module.empty()) {
    rt::Runtime::current().timers().after(scope, 100,
                                          [this, request = std::move(request)] { answer(request); });
  }
}

// There are three ways out: a skin that is there calls the handler directly, an id that kPacks
// doesn't list is only traced and the handler never runs, and the rest go through load().
void ModuleLoader::loadFor(Scope& scope, std::string_view id, std::function<void()> handler) {
  if (InterfaceMgr::g_ui->isUILoaded(id)) return handler();
  const auto* row =
      std::find_if(std::begin(kPacks), std::end(kPacks), [&](const auto& r) { return r.first == id; });
  if (row == std::end(kPacks)) return trace("no pack is known to hold ", id);
  load(scope, row->second, [handler = std::move(handler)](const Ref<Counted>&) { handler(); });
}

void ModuleLoader::next() {
  if (requests_.empty()) return;
  const std::string pack = requests_.front().uiPack;
  // loaded() calls next() in turn, so a row of requests for packs that are there is answered
  // within this one call.
  if (packs_.contains(pack)) return loaded();
  if (const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_PENDING)) box->setTips("模块加载中");
  const std::string file = pack + ".pack";
  const auto take = [this, pack](const Ref<rt::Pack>&) {
    // Noted before loaded() goes on, so that a following request for the same pack needs no
    // download. Failures are not noted, which is why asking again loads again.
    packs_.insert(pack);
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PENDING);
    loaded();
  };
  MobileLoaderManager::getAppDomainLoader(scope_, file, take, true);
  MobileLoaderManager::onFailed(scope_, file, [this] { failed(); });
}

void ModuleLoader::loaded() {
  // The request must stay in front while its handler runs: a load() from inside then finds the
  // queue busy and doesn't start a second round. Appending to a deque leaves the reference to the
  // front one valid.
  answer(requests_.front());  // what it asks for joins the end
  requests_.pop_front();
  next();
}

void ModuleLoader::failed() {
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PENDING);
  // Only this request is dropped. Another one waiting for the same pack makes its own attempt.
  requests_.pop_front();
  GameUtil::showUIOK("模块加载失败，请稍后再试！");
  next();
}

// A name without a maker ends here with a trace, and the handler is not called. Otherwise each
// request gets what a new call of the maker returns, or an empty reference if it named no module.
void ModuleLoader::answer(const Request& request) {
  Ref<Counted> module;
  if (!request.module.empty()) {
    const auto maker = modules_.find(request.module);
    if (maker == modules_.end()) return trace("no module is called ", request.module);
    module = maker->second();
  }
  attempt("what waited for a pack", request.handler, module);
}

}  // namespace velora
