#include "start/VantorMobile.h"

#include <SDL_keycode.h>

#include "actors/Actor.h"
#include "actors/OwnAvatar.h"
#include "actors/SharedActorDataMgr.h"
#include "app/Channel.h"
#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MusicLogic.h"
#include "app/NetworkChecker.h"
#include "app/OrvaneAne.h"
#include "base/Log.h"
#include "club/Controller.h"
#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "core/ExternalInterFaceProxy.h"
#include "core/MobileLoaderManager.h"
#include "core/NetClient.h"
#include "shell/Balance.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/LoadWndProcessWindow.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "start/DeveloperKeys.h"
#include "start/LeaveTips.h"
#include "start/UpdateRunner.h"
#include "start/logoView.h"
#include "ui/trelis/LoaderProxy.h"
#include "ui/trelis/View.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

/// In the order in which they are made; each may use those above it, and goes before them.
struct VantorMobile::Managers {
  Registration registry;
  NetworkChecker netWorkState;
  MessageBoxes boxes;
  EzDialogController nuiDialog;
  GameManager client;
  GameUser user;
  FrnResManager frnResManager;
  SharedActorDataMgr sharedActorResMgr;
  Ref<GameMap> map;
  Channel channel;
  std::unique_ptr<Controller> controller;
  MusicLogic music;
  OwnAvatar avatar;
  ModuleLoader mdLoader;

  // These need the screens' layers.
  Ref<UIManager> ui;
  std::unique_ptr<LoadWndProcessWindow> dlg;
  std::unique_ptr<UpdateRunner> update;

  Managers() {
    registry.fill(InterfaceMgr::g_netWorkState, &netWorkState);
    registry.fill(InterfaceMgr::g_boxes, &boxes);
    registry.fill(InterfaceMgr::g_nuiDialog, &nuiDialog);
    registry.fill(InterfaceMgr::g_client, &client);
    registry.fill(InterfaceMgr::g_user, &user);
    registry.fill(InterfaceMgr::g_frnResManager, &frnResManager);
    registry.fill(InterfaceMgr::g_sharedActorResMgr, &sharedActorResMgr);
    map = make<GameMap>();
    registry.fill(InterfaceMgr::g_map, map.get());
    registry.fill(InterfaceMgr::g_scene, map.get());
    registry.fill(InterfaceMgr::g_channel, &channel);
    controller = std::make_unique<Controller>(*map);
    registry.fill(InterfaceMgr::g_controller, controller.get());
    registry.fill(InterfaceMgr::g_music_mobile, &music);
    registry.fill(InterfaceMgr::g_mdLoader, &mdLoader);
    Actor::serve(*map);
    for (const auto& start : featureStarts()) start(registry);
  }
  void showScreens();
};

VantorMobile::VantorMobile(std::function<Servers()> builtInServers)
    : config_(std::make_unique<GameConfig>()), main_(make<rt::Container>()) {
  InterfaceMgr::g_config = config_.get();
  const auto named = config_->servers();
  Servers::current() = named ? *named : builtInServers();
  managers_ = std::make_unique<Managers>();
  rt::Runtime& game = rt::Runtime::current();
  main_->add(managers_->map);
  game.stage().addAt(main_, 0);
  NetClient::instance().setServerIP(Servers::current().game);
  config_->syncSetting();

  rt::Stage& stage = game.stage();
  const auto tell = [](EventDef::Id id) { EventCenter::instance().fireAction({}, id); };
  stage.on(scope_, rt::PointerEvent::Press, [tell] { tell(EventDef::MOUSE_DOWN); });
  stage.on(scope_, rt::PointerEvent::Release, [tell] { tell(EventDef::MOUSE_UP); });
  stage.on(scope_, rt::KeyEvent::Down, [this](rt::KeyEvent& event) { onKeyDown(event); });
  game.closing.listen(scope_, [this] { askToLeave(); });
  ExternalInterFaceProxy::addCallback("onbeforeLeave", [] { return leaveTips(); });
  game.activated.listen(scope_, [&stage] { stage.drawAgain(); });

  const std::string login = "res/mui/login.pack";
  MobileLoaderManager::getAppDomainLoader(
      scope_, login, [this](const Ref<rt::Pack>&) { onLoadLoginUI(); }, true);
  MobileLoaderManager::onFailed(scope_, login, [this] { onLoadLoginUI(); });
}

VantorMobile::~VantorMobile() {
  scope_.end();
  managers_->map->reset();
  managers_->map->removeAllActor();
  main_->remove();
  managers_.reset();
  InterfaceMgr::g_config = nullptr;
}

/// The older screens lie between the club's displays and the windows.
void VantorMobile::Managers::showScreens() {
  trelis::App::init();
  trelis::App::classCast().addClassCast<BalanceUI, Balance>();
  ui = make<UIManager>();
  registry.fill(InterfaceMgr::g_ui, ui.get());
  rt::Stage& stage = trelis::App::stage();
  stage.addAt(ui, stage.indexOf(&trelis::App::windowStack()));
  dlg = std::make_unique<LoadWndProcessWindow>();
  registry.fill(InterfaceMgr::g_dlg, dlg.get());
}

void VantorMobile::onLoadLoginUI() {
  managers_->showScreens();
  playZenviaLogo();
}

void VantorMobile::playZenviaLogo() {
  managers_->nuiDialog.showNUI<logoView>()->playZenviaLogo([this] { start(); });
}

void VantorMobile::start() {
  std::vector<trelis::LoaderProxy::Entry> packs;
  for (const std::string& name : rt::Runtime::current().files().list(rt::Place::Application, "resource")) {
    packs.push_back({"resource/" + name});
  }
  trelis::App::loader().loadAssets(packs, scope_.guard([this] { checkVersion(); }));
}

void VantorMobile::checkVersion() {
  managers_->update = std::make_unique<UpdateRunner>([this] { signIn(); });
  managers_->update->start();
}

void VantorMobile::signIn() {
  managers_->nuiDialog.hideNUI<logoView>();
  InterfaceMgr::g_entrance->backToLogin();
}

void VantorMobile::onKeyDown(const rt::KeyEvent& event) {
  if (event.key == SDLK_ESCAPE || event.key == SDLK_AC_BACK) {
    askToLeave();
  } else if (config_->config.debugMode) {
    developerKey(event);
  }
}

void VantorMobile::askToLeave() {
  OrvaneAne::showWndYesNo(scope_);
}

}  // namespace velora
