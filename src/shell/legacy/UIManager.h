#pragma once

// The older screens and the layer that shows them, above the HUDs and below windows and dialogs; and what
// flies over it to the HUD.
//
//   const OlderScreen<UIMessage> board(UIDefines::UIID_MESSAGE);     // once, by the feature: GameScreen.h
//   if (const auto board = InterfaceMgr::g_ui->showUI(UIDefines::UIID_MESSAGE)) ...
//
// A screen is a module (IUIModule) over a skin, both made anew for each showing. Screens of one id can stack;
// getUI() and hideUI() mean the newest. Nothing is shown, and the answer is none, while the skin's pack is
// not there or no module is registered for the id. Packs of features are loaded by ModuleLoader.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/EventCenter.h"
#include "runtime/display/Clip.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UIDefines.h"

namespace velora {

class ScreenCtrl;

class UIManager : public rt::Container, public IActionListener {
 public:
  UIManager();
  ~UIManager() override;

  // --- screens ---

  using ModuleClass = std::function<Ref<IUIModule>()>;
  using ModuleClasses = std::map<std::string, ModuleClass, std::less<>>;
  /// Those that are known from the start.
  static ModuleClasses& builtIn();
  /// Says which class shows an id. The last one counts.
  void addUIModule(std::string_view id, ModuleClass make);
  template <class Module>
  void addUIModule(std::string_view id) {
    addUIModule(id, [] { return make<Module>(); });
  }

  Ref<IUIModule> showUI(std::string_view id);
  /// Without popping up.
  Ref<IUIModule> showUINoTween(std::string_view id);
  /// A screen that the caller puts where it wants it, and ends by hideAlone(). It counts as none of the shown
  /// ones.
  Ref<IUIModule> createUI(std::string_view id, double x, double y);
  /// The screen is away in a moment; from now on it does not count.
  void hideUI(std::string_view id);
  /// The newest one, or none.
  Ref<IUIModule> getUI(std::string_view id) const;
  /// Oldest first.
  std::vector<Ref<IUIModule>> getAllUI(std::string_view id) const;
  std::vector<std::string> getAllUIName() const;
  /// Puts the newest one in front of the others.
  void bringUITop(std::string_view id);
  /// Plays a symbol in the middle of the dimmed stage, for some milliseconds.
  void showAnimation(std::string_view symbol, int milliseconds);

  /// Switches between the whole screen and a window.
  ScreenCtrl& screenCtrl() const { return *screenCtrl_; }

  // --- skins ---

  /// Whether the skin can be had now. Begins to load a pack that the id names.
  bool isUILoaded(std::string_view id);
  /// Calls once the pack that an id names is there. When it cannot be had the player is told, and the call
  /// does not come; the next one to ask begins anew.
  void listenUiLoad(Scope& scope, std::string_view id, std::function<void()> callback);
  /// A picture or clip of the loaded packs, or none.
  static Ref<rt::Clip> createClipRes(std::string_view symbol) { return rt::Clip::create(symbol); }
  static Ref<zk::BaseButton> createSimpleButtonRes(std::string_view symbol);

  // --- gains that fly to the HUD (UIFlights.cpp) ---

  enum FlyType {
    FLYTYPE_MONEY = 1,
    FLYTYPE_EXP,
    FLYTYPE_ITEM,
    FLYTYPE_TIP,  // rises from where it is
    FLYTYPE_EVALUATE,
    FLYTYPE_PARTY_SCORE,
    FLYTYPE_PARTY_CHARM,
    FLYTYPE_PARTY_SP,
    FLYTYPE_GOLD,
    FLYTYPE_DECRATION,
    FLYTYPE_AVATAR,
    FLYTYPE_SP,
    FLYTYPE_KXGAME,
  };
  using Landed = std::function<void()>;

  /// Flies a new picture of a symbol. False, and nothing is called, when no pack has it.
  bool addFlyObject(Scope& scope, std::string_view symbol, rt::Point start, int flyType, Landed landed = {});
  /// Flies an object that there is already, from a place of the stage. It is gone when it lands.
  void addFlyObjectExisted(Scope& scope, const Ref<rt::DisplayObject>& object, rt::Point start, int flyType,
                           Landed landed = {});
  void addFlyObjectExistedPos(Scope& scope, const Ref<rt::DisplayObject>& object, rt::Point start,
                              rt::Point end, int milliseconds, Landed landed = {});
  /// Money that has been held back for the player (GameUser::holdMoney) flies to its counter and is collected
  /// there, once, whoever is gone by then. Without a picture it comes at once.
  void flyMoney(std::uint32_t money, rt::Point start,
                const Ref<rt::DisplayObject>& picture = createClipRes("pic_money"));
  static int getFlyDestTime(int flyType) { return flyType == FLYTYPE_TIP ? 1200 : 600; }
  /// On the stage.
  rt::Point getFlyDestPos(int flyType, rt::Point start = {}) const;
  /// The HUD says where a kind of gain goes to: to the origin of this object, wherever that is then.
  void setFlyDest(FlyType flyType, const Ref<rt::DisplayObject>& counter) { counters_[flyType] = counter; }

  /// Lives as long as the layer: for what has to happen when something lands, whoever is gone by then.
  Scope scope;

  // --- arrows that point into a screen ---

  enum TaskGuide { TASK_GUIDE_LEFT = 1, TASK_GUIDE_DOWN, TASK_GUIDE_RIGHT };
  /// Now, or when the screen is shown. There is one arrow at a time.
  void addTaskGuide(std::string_view id, int type, double x, double y);
  void removeTaskGuide();

  void onAction(const IEvent& event) override;

 private:
  struct SkinPack {
    Ref<rt::Pack> pack;  // none while it loads
    std::vector<std::function<void()>> waiting;
  };
  struct Guide {
    std::string id;
    int type;
    double x, y;
  };

  zk::SymbolClass skinOf(std::string_view id);
  void loadPack(const std::string& path);
  /// Skin and module of an id, or neither.
  std::pair<Ref<rt::Clip>, Ref<IUIModule>> build(std::string_view id);

  ModuleClasses uiNameList_;
  std::vector<Ref<IUIModule>> uiList_;  // the shown ones, oldest first
  std::map<std::string, SkinPack, std::less<>> packs_;
  std::map<int, WeakRef<rt::DisplayObject>> counters_;
  Ref<rt::DisplayObject> currTaskGuide_;
  std::optional<Guide> nextTaskGuide_;
  std::unique_ptr<ScreenCtrl> screenCtrl_;
};

}  // namespace velora
