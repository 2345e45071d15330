/*
 * Builds the managers, hooks the stage's events and timers to them, and then leads through the
 * start step by step. Each step calls the next when it is done: the login pack, the screens'
 * layers, the logo, the other packs, the version check, the sign-in. The callbacks hang on scope_,
 * which the destructor ends first, before the managers that they use go. The rest answers the back
 * key and the closing of the window, and tells the player of damaged files or servers that did not
 * start.
 */
#include "start/VantorMobile.h"

#include <SDL_keycode.h>
#include <malloc.h>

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
#include "app/UnsavedFurniture.h"
#include "base/Attempt.h"
#include "base/Log.h"
#include "club/Controller.h"
#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "core/ExternalInterFaceProxy.h"
#include "core/MobileLoaderManager.h"
#include "core/NativeFileProxy.h"
#include "core/NetClient.h"
#include "runtime/display/Shape.h"
#include "runtime/input/Back.h"
#include "runtime/text/Markup.h"
#include "runtime/text/TextField.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/Hostess.h"
#include "shell/LoadWndProcessWindow.h"
#include "shell/MsgBoxYesNoUI.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/ScreenCtrl.h"
#include "shell/legacy/UIManager.h"
#include "start/DeveloperKeys.h"
#include "start/LeaveTips.h"
#include "start/ServerWatch.h"
#include "start/UpdateRunner.h"
#include "start/logoView.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/LoaderProxy.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {
constexpr std::int64_t kTidyMemory = 60'000, kTidyPixels = 12'000;  // ms

/// The servers that the game brings along have other ports each time. What the cache holds of former ones is
/// never asked for again.
void forgetFormerServers() {
  rt::Files& files = rt::Runtime::current().files();
  const std::string present = NativeFileProxy::cacheName(Servers::current().heads);
  const std::string folder = present.substr(0, present.rfind('/') + 1);
  for (const std::string& name : files.list(rt::Place::Documents, folder)) {
    if (name.starts_with("127.0.0.1:") && folder + name != present)
      files.remove(rt::Place::Documents, folder + name);
  }
}

/// The packs that all screens need. What has been loaded is at hand.
void loadPacks(std::function<void()> complete) {
  std::vector<trelis::LoaderProxy::Entry> packs;
  for (const std::string& name : rt::Runtime::current().files().list(rt::Place::Application, "resource")) {
    packs.push_back({"resource/" + name});
  }
  trelis::App::loader().loadAssets(packs, std::move(complete));
}
}  // namespace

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
  ServerWatch servers;

  // These need the screens' layers.
  Ref<UIManager> ui;
  std::unique_ptr<LoadWndProcessWindow> dlg;
  std::unique_ptr<UpdateRunner> update;

  // The registry gets plain addresses of these members, so the struct must stay where it is.
  // Members held by value are all constructed before the first entry is filled, so their
  // constructors can't rely on these entries.
  Managers() {
    registry.fill(InterfaceMgr::g_netWorkState, &netWorkState);
    registry.fill(InterfaceMgr::g_boxes, &boxes);
    registry.fill(InterfaceMgr::g_nuiDialog, &nuiDialog);
    registry.fill(InterfaceMgr::g_client, &client);
    registry.fill(InterfaceMgr::g_user, &user);
    registry.fill(InterfaceMgr::g_frnResManager, &frnResManager);
    registry.fill(InterfaceMgr::g_sharedActorResMgr, &sharedActorResMgr);
    // Made here and not as an initialiser, so that the entries above are already filled when the
    // map is constructed. The same goes for the controller, which also needs the map.
    map = make<GameMap>();
    registry.fill(InterfaceMgr::g_map, map.get());
    registry.fill(InterfaceMgr::g_scene, map.get());
    registry.fill(InterfaceMgr::g_channel, &channel);
    controller = std::make_unique<Controller>(*map);
    registry.fill(InterfaceMgr::g_controller, controller.get());
    registry.fill(InterfaceMgr::g_music_mobile, &music);
    registry.fill(InterfaceMgr::g_mdLoader, &mdLoader);
    Actor::serve(*map);
    // The features start last and find all the entries above. g_ui and g_dlg are still to come, in
    // showScreens(), so a feature must not use them while it starts.
    for (const auto& start : featureStarts()) start(registry);
  }
  void showScreens();
};

VantorMobile::VantorMobile(std::function<Servers()> builtInServers)
    : config_(std::make_unique<GameConfig>()), main_(make<rt::Container>()) {
  // Set before the managers are made and cleared after they are gone, so they can read the
  // settings for their whole life.
  InterfaceMgr::g_config = config_.get();
  const auto named = config_->servers();
  attempt("the start of the game's own servers", [&] {
    Servers::current() = named ? *named : builtInServers();
    // Reached only when the line above did not throw. Otherwise the flag stays true and
    // checkVersion() tells the player, once there are screens to do so.
    noServers_ = false;
  });
  if (Servers::current().builtIn) forgetFormerServers();
  managers_ = std::make_unique<Managers>();
  rt::Runtime& game = rt::Runtime::current();
  main_->add(managers_->map);
  main_->setLively(true);  // people walk about, money and stars fall
  // At the very bottom, so that all screens added later lie above the club.
  game.stage().addAt(main_, 0);
  NetClient::instance().setServerIP(Servers::current().game);
  config_->syncSetting();

  rt::Stage& stage = game.stage();
  const auto tell = [](EventDef::Id id) { fire(id); };
  stage.on(scope_, rt::PointerEvent::Press, [tell] { tell(EventDef::MOUSE_DOWN); });
  stage.on(scope_, rt::PointerEvent::Release, [tell] { tell(EventDef::MOUSE_UP); });
  stage.on(scope_, rt::KeyEvent::Down, [this](rt::KeyEvent& event) { onKeyDown(event); });
  game.closing.listen(scope_, [this] { onClosing(); });
  ExternalInterFaceProxy::addCallback("onbeforeLeave", [] { return leaveTips(); });
  game.activated.listen(scope_, [&stage] { stage.drawAgain(); });
  // The pictures of screens that have closed go, and what people who have left took in small pieces goes back to
  // the system, only when that is asked for.
  game.timers().every(scope_, kTidyMemory, [] {
    rt::Pack::tidy();
    ::malloc_trim(0);
  });

  game.timers().every(scope_, kTidyPixels, rt::PictureData::tidy);

  const std::string login = "res/mui/login.pack";
  MobileLoaderManager::getAppDomainLoader(
      scope_, login, [this](const Ref<rt::Pack>&) { onLoadLoginUI(); }, true);
  // Failure leads to the same step as success: a missing login pack must not stop the start.
  MobileLoaderManager::onFailed(scope_, login, [this] { onLoadLoginUI(); });
}

// The order matters. First no callback can come any more, then the map and the stage are emptied
// while the managers still exist, then the managers go, and the pointer to the settings is cleared
// last.
VantorMobile::~VantorMobile() {
  scope_.end();
  managers_->map->reset();
  managers_->map->removeAllActor();
  rt::Runtime::current().stage().removeChildren();  // what closes may still use the managers
  managers_.reset();
  InterfaceMgr::g_config = nullptr;
}

/// The older screens lie between the club's displays and the windows.
void VantorMobile::Managers::showScreens() {
  trelis::App::init();
  ui = make<UIManager>();
  registry.fill(InterfaceMgr::g_ui, ui.get());
  rt::Stage& stage = trelis::App::stage();
  // Taking the index of the window stack pushes the stack up by one: if it was at 2, the older
  // screens are now at 2 and the windows at 3.
  stage.addAt(ui, stage.indexOf(&trelis::App::windowStack()));
  dlg = std::make_unique<LoadWndProcessWindow>();
  registry.fill(InterfaceMgr::g_dlg, dlg.get());
}

void VantorMobile::onLoadLoginUI() {
  managers_->showScreens();
  // Listens before the logo and the other packs are asked for, so that what they lack is noticed
  // too.
  damage_ = trelis::App::asset().missed.listen(scope_, [this](const std::string&) { tellDamage(); });
  playZenviaLogo();
}

void VantorMobile::playZenviaLogo() {
  managers_->nuiDialog.showNUI<logoView>()->playZenviaLogo([this] { start(); });
  // A head start only; nobody waits for this call. start() asks for the same packs again and goes
  // on when they are there.
  loadPacks([] {});  // while it stands
}

void VantorMobile::start() {
  // The loader is given no scope, so the guard ties the callback to this object's life.
  loadPacks(scope_.guard([this] { checkVersion(); }));
}

void VantorMobile::checkVersion() {
  // Asked first: in this case no servers have been set, and what Servers::current() says of them
  // means nothing.
  if (noServers_) return tellNoServers();
  if (Servers::current().builtIn) return signIn();  // they came with this version
  // The runner is kept after the sign-in has begun. signIn() runs inside its callback, so
  // releasing it there would destroy the function being executed.
  managers_->update = std::make_unique<UpdateRunner>([this] { signIn(); });
  managers_->update->start();
}

void VantorMobile::signIn() {
  managers_->nuiDialog.hideNUI<logoView>();
  const auto show = [] { InterfaceMgr::g_entrance->backToLogin(); };
  std::string notice;
  // Adds nothing for an empty path, so the calls below need no conditions of their own. With two
  // messages, a blank line stands between them. The path is escaped because it may contain
  // characters that the markup would take for its own.
  const auto tell = [&notice](const char* text, const std::string& file) {
    if (!file.empty()) notice += (notice.empty() ? "" : "<br/><br/>") + (text + rt::escapeMarkup(file));
  };
  tell("设置文件无法读取，现在只能用游戏自带的服务器，那里没有您原来的夜店。修好或删除它，再重新启动：<br/>",
       config_->damagedFile());
  if (config_->lacksGameServer()) {
    tell(
        "设置里有其他服务器，但没有“gameServer”，现在只能用游戏自带的服务器，那里没有您原来的夜店。补上它，再"
        "重新启动：<br/>",
        rt::Runtime::current().files().path(rt::Place::Player, GameConfig::kFile).string());
  }
  const std::string& damaged = Servers::current().damagedWorld;
  std::error_code unknown;
  // When the size can't be had, file_size returns the largest number and not 0, so the text about
  // a damaged world is chosen. Without a damaged world the path is empty and neither text is used.
  tell(std::filesystem::file_size(damaged, unknown) == 0
           ? "游戏自带的世界已丢失，它的文件是空的，现在从新的世界开始。空的文件保存在：<br/>"
           : "游戏自带的世界已损坏，无法读取，现在从新的世界开始。原来的文件保存在：<br/>",
       damaged);
  // With something to tell, the sign-in dialog waits until the player has confirmed it.
  notice.empty() ? show() : GameUtil::showUIOK(scope_, notice, show);
}

void VantorMobile::tellNoServers() {
  rt::Runtime& game = rt::Runtime::current();
  GameUtil::showUIYesNo(
      scope_,
      "游戏自带的服务器无法启动。请检查磁盘是否已满，以及这个文件夹能否写入：<br/>" +
          rt::escapeMarkup(game.files().path(rt::Place::Player, "").string()) +
          "<br/>确定重试，取消则退出游戏。",
      [&game] { game.startAgain(); }, [&game] { game.quit(); });
}

/// In letters alone: what is missing may be the pictures of every box.
void VantorMobile::tellDamage() {
  // One missing file is enough. Without this, each further one would put another notice on the
  // stage.
  damage_.end();
  auto text = make<rt::TextField>();
  text->setFormat({.size = 18, .colour = 0xFFFFFF});
  text->setAutoSize(rt::TextField::AutoSize::Left);
  text->setText("游戏文件已损坏，部分画面无法显示，请重新安装Velora。");
  text->setPosition(12, 8);
  auto panel = make<rt::Shape>();
  // The text starts at (12, 8), and twice that is added to its size for equal margins. The text
  // must have its format and content before it is measured.
  panel->roundRect({0, 0, text->width() + 24, text->height() + 16}, 8, {.fill = 0x7A1030});
  auto notice = make<rt::Container>();
  notice->add(panel);
  notice->add(text);
  rt::Stage& stage = rt::Runtime::current().stage();
  notice->setPosition((stage.stageWidth() - notice->width()) / 2, 8);
  // A plain pointer, since the handler belongs to the notice: a Ref would let the notice keep
  // itself alive.
  notice->on(scope_, rt::PointerEvent::Click, [notice = notice.get()] { notice->remove(); });
  stage.add(notice);
}

void VantorMobile::onKeyDown(const rt::KeyEvent& event) {
  if (event.key == SDLK_ESCAPE || event.key == SDLK_AC_BACK) {
    // From the inside out: what is open gets the key first, then the older screens, and only when
    // neither has used it does the question come.
    if (!rt::goBack(rt::Runtime::current().stage()) && !ScreenCtrl::onScreenEsc()) askToLeave();
  } else if (config_->config.debugMode) {
    developerKey(event);
  }
}

/// Who closes the window once more while the question stands means it, whatever they can see of it.
void VantorMobile::onClosing() {
  // A question that was answered with no is still held here, but has no parent any more, so it
  // doesn't count as asked.
  const bool asked = leaving_ && leaving_->parent();
  asked ? rt::Runtime::current().quit() : askToLeave();
}

void VantorMobile::askToLeave() {
  if (leaving_ && leaving_->parent()) return;
  const auto leave = [] { rt::Runtime::current().quit(); };
  // Before the game's pictures are there, nothing can be lost, and no button could be seen.
  if (!rt::Symbols::shared().has("png.common.btn_blue")) return leave();
  const auto box = make<MsgBoxYesNoUI>();  // one of its own: it does not wait behind other questions
  const auto& isChanged = rt::the<UnsavedFurniture>().isChanged;
  // The check is a function that may not be set, so it is tested before it is called.
  const std::string lost = isChanged && isChanged() ? "装修还没有保存，\n现在退出，更改会全部丢失。\n" : "";
  say(*box->hostess, lost + "退出Velora？");
  box->button_ok->setClickHandler(leave);
  box->button_close->setClickHandler([box = box.get()] { box->close(); });
  box->show();
  leaving_ = box;
}

}  // namespace velora
