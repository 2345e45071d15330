/*
 * Makes, lists and hides the older screens and loads the packs their skins need. build() turns an
 * id into a skin and a fresh module; showUI() and showUINoTween() put these into the list and onto
 * the layer, while createUI() leaves both to the caller. Skins come through skinOf(), which starts
 * loading a named pack at the first question and has none to give until it is there. Callers that
 * want to wait use listenUiLoad().
 */
#include "shell/legacy/UIManager.h"

#include <algorithm>

#include "app/EventDef.h"
#include "base/Attempt.h"
#include "base/Log.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ScreenCtrl.h"
#include "shell/legacy/UIBlackBG.h"
#include "shell/legacy/UILoading.h"
#include "shell/legacy/UIMBTop.h"
#include "shell/legacy/UIMsgBoxOption.h"
#include "shell/legacy/mui_ToolTip.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

constexpr std::string_view kInPack = "::";

}  // namespace

// Made at the first call, so classes can be registered from other globals, whatever order those
// are set up in.
UIManager::ModuleClasses& UIManager::builtIn() {
  static ModuleClasses classes;
  return classes;
}

// Takes a copy of builtIn(): what is added there later does not reach this manager, which then
// needs addUIModule().
UIManager::UIManager() : uiNameList_(builtIn()), screenCtrl_(std::make_unique<ScreenCtrl>(*this)) {
  addUIModule<UIBlackBG>(UIDefines::UIID_MBTOP_BG);
  addUIModule<UILoading>(UIDefines::UIID_PENDING);
  addUIModule<mui_ToolTip>(UIDefines::UIID_TIPS);
  for (const auto id : {UIDefines::UIID_MBTOP_OK, UIDefines::UIID_MBTOP_YESNO, UIDefines::UIID_MONEY_YESNO,
                        UIDefines::UIID_MONEY_YESNO_VIP}) {
    addUIModule<UIMBTop>(id);
  }
  addUIModule<UIMsgBoxOption>(UIDefines::UIID_MSG_BOX_OPTION);

  setTakesPointer(false);  // screens do; what flies past them lets taps through
  EventCenter::instance().addActionListener(this, EventDef::MOUSE_DOWN_EVENT);
  on(scope, rt::PointerEvent::Press, [] { fire(EventDef::MOUSE_UP); });
}

UIManager::~UIManager() = default;

// --- screens ---

void UIManager::addUIModule(std::string_view id, ModuleClass make) {
  uiNameList_[std::string(id)] = std::move(make);
}

std::pair<Ref<rt::Clip>, Ref<IUIModule>> UIManager::build(std::string_view id) {
  const auto module = uiNameList_.find(id);
  // Asks for the skin before the module is checked, so even an id without a class starts the load
  // of its pack.
  const Ref<rt::Clip> skin = skinOf(id).create();
  if (!skin || module == uiNameList_.end()) {
    trace("cannot show ", id, skin ? ": no module" : ": no skin yet");
    return {};
  }
  const auto pack = id.find(kInPack);
  skin->setName(std::string(pack == id.npos ? id : id.substr(pack + kInPack.size())));
  const Ref<IUIModule> made = module->second();
  made->id_ = id;
  return {skin, made};
}

Ref<IUIModule> UIManager::showUI(std::string_view id) {
  const auto [skin, module] = build(id);
  if (!module) return nullptr;
  // The module is not in the list yet while show() runs, so getUI() does not find it there. By
  // UI_SHOW it is both listed and on the layer.
  module->show(skin);
  uiList_.push_back(module);
  add(skin);
  fire(EventDef::UI_SHOW, module->id());
  module->postShow();
  if (nextTaskGuide_ && nextTaskGuide_->id == id) {
    // A copy, because addTaskGuide() empties nextTaskGuide_ first and would be left with a view of
    // a text that is gone.
    const Guide guide = *nextTaskGuide_;
    addTaskGuide(guide.id, guide.type, guide.x, guide.y);
  }
  return module;
}

Ref<IUIModule> UIManager::showUINoTween(std::string_view id) {
  const auto [skin, module] = build(id);
  if (!module) return nullptr;
  module->showNoTween(skin);
  uiList_.push_back(module);
  add(skin);
  fire(EventDef::UI_SHOW, module->id());
  return module;
}

Ref<IUIModule> UIManager::createUI(std::string_view id, double x, double y) {
  const auto [skin, module] = build(id);
  if (!module) return nullptr;
  module->showAlone(skin);
  skin->setPosition(x, y);
  return module;
}

void UIManager::hideUI(std::string_view id) {
  const Ref<IUIModule> module = getUI(id);
  if (!module) return;
  // Off the list before hide(), so whatever that sets off no longer finds the screen; the local
  // reference keeps it alive meanwhile.
  std::erase(uiList_, module);
  module->hide();
}

Ref<IUIModule> UIManager::getUI(std::string_view id) const {
  const auto all = getAllUI(id);
  return all.empty() ? nullptr : all.back();
}

std::vector<Ref<IUIModule>> UIManager::getAllUI(std::string_view id) const {
  std::vector<Ref<IUIModule>> all;
  std::copy_if(uiList_.begin(), uiList_.end(), std::back_inserter(all),
               [&](const Ref<IUIModule>& module) { return module->id() == id; });
  return all;
}

std::vector<std::string> UIManager::getAllUIName() const {
  std::vector<std::string> names;
  for (const auto& module : uiList_) {
    if (std::find(names.begin(), names.end(), module->id()) == names.end()) names.push_back(module->id());
  }
  return names;
}

void UIManager::bringUITop(std::string_view id) {
  const Ref<IUIModule> module = getUI(id);
  if (module && module->getRes()->parent() == this) add(Ref<rt::DisplayObject>(module->getRes()));
}

void UIManager::showAnimation(std::string_view symbol, int milliseconds) {
  struct Animation : IUIModule {
    void show(Ref<rt::DisplayObject> skin) override {
      dim();
      IUIModule::show(std::move(skin));
    }
  };
  const Ref<rt::Clip> skin = createClipRes(symbol);
  if (!skin) return;
  const auto animation = make<Animation>();
  animation->show(skin);
  screenCtrl_->centre(*animation);
  add(skin);
  // This animation is in no list; the reference in the callback keeps the module until its time is
  // up.
  rt::Runtime::current().timers().after(scope, milliseconds, [animation] { animation->hide(); });
}

// --- skins ---

zk::SymbolClass UIManager::skinOf(std::string_view id) {
  const auto end = id.find(kInPack);
  if (end == id.npos) return zk::Reflection::getClass(std::string(id));
  const std::string path(id.substr(0, end));
  if (!packs_.contains(path)) loadPack(path);
  // Looks again, since the load may already have brought the pack, or failed and erased the entry.
  const auto known = packs_.find(path);
  if (known == packs_.end() || !known->second.pack) return {};
  return zk::Reflection::getClass(std::string(id.substr(end + kInPack.size())), known->second.pack);
}

void UIManager::loadPack(const std::string& path) {
  // The empty entry marks the pack as loading, so skinOf() does not start a second load.
  packs_[path];
  const std::string file = path + ".pack";
  MobileLoaderManager::getAppDomainLoader(scope, file, [this, path](const Ref<rt::Pack>& pack) {
    packs_[path].pack = pack;
    // Empties the list before the calls, so a callback can safely add to it or ask for other
    // screens.
    for (const auto& waiting : std::exchange(packs_[path].waiting, {})) attempt("a screen", waiting);
  });
  MobileLoaderManager::onFailed(scope, file, [this, path] {
    packs_.erase(path);
    GameUtil::showUIOK("资源加载失败，请检查网络后重试！");
  });
}

bool UIManager::isUILoaded(std::string_view id) {
  return static_cast<bool>(skinOf(id));
}

void UIManager::listenUiLoad(Scope& scope, std::string_view id, std::function<void()> callback) {
  if (isUILoaded(id)) {
    // Even when the skin is there the call comes 100 ms later, so callers can count on
    // listenUiLoad() returning first.
    rt::Runtime::current().timers().after(scope, 100, std::move(callback));
    return;
  }
  const auto pack = packs_.find(id.substr(0, id.find(kInPack)));
  // Waiting is of use only while a pack loads. An id without "::" is looked up whole and finds no
  // entry, and a pack that is there but lacks the symbol will not bring it later.
  if (pack == packs_.end() || pack->second.pack) {
    trace("no pack will bring ", id);
  } else {
    pack->second.waiting.push_back(scope.guard(std::move(callback)));
  }
}

Ref<zk::BaseButton> UIManager::createSimpleButtonRes(std::string_view symbol) {
  const Ref<rt::Clip> skin = createClipRes(symbol);
  return skin ? zk::ButtonUtil::toButton(skin.get()) : nullptr;
}

}  // namespace velora
