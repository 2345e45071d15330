#pragma once

// The framework's access point: the stage and the shared managers, each made on first use and gone with the
// running game. Every manager's own header says what it does.

#include "runtime/Runtime.h"

namespace velora::trelis {

class AssetManager;
class ClassCast;
class DialogManageProxy;
class DragManager;
class HudManager;
class LangManager;
class LoaderProxy;
class LogManager;
class TimerManager;
class TipManager;
class TweenProxy;
class WeakCacheForUi;
class windowStackProxy;

class App {
 public:
  static rt::Stage& stage() { return rt::Runtime::current().stage(); }

  static AssetManager& asset();
  static ClassCast& classCast();
  static DialogManageProxy& dialog();
  static DragManager& drag();
  static HudManager& hud();
  static LangManager& lang();
  static LoaderProxy& loader();
  static LogManager& log();
  static TimerManager& timer();
  static TipManager& tip();
  static TweenProxy& tween();
  static WeakCacheForUi& weakRefCache();
  static windowStackProxy& windowStack();

  /// Puts the layers on the stage, from back to front: HUDs, windows, dialogs, tips, log.
  static void init();
};

/// The framework's settings.
struct Config {
  int GAME_FPS = 12;
  int MOVIE_INTERVAL = 80;  // ms for each frame of a clip, unless it says otherwise
  std::string resPath;      // put in front of relative addresses
  int tipDelay = 200;       // ms before a tip shows
  bool tipFollowMove = true;

  static Config& current() { return rt::the<Config>(); }
};

/// What components look like unless their layouts say otherwise.
struct Styles {
  static constexpr const char* fontName = "Noto Sans CJK SC";
  static constexpr double fontSize = 28;
  static constexpr std::uint32_t labelColor = 0xFFFFFF;
  static constexpr int buttonStateCount = 2;  // frames of a button's skin: normal and pressed
  static constexpr std::uint32_t buttonLabelColors[4] = {0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xC0C0C0};
  static constexpr std::uint32_t linkLabelColors[4] = {0x0080C0, 0xFF8000, 0x800000, 0xC0C0C0};
  /// Of a text's outline: colour, alpha, blur across and down, strength, quality.
  static constexpr double labelStroke[6] = {0x170702, 0.8, 2, 2, 10, 1};
  /// Hovered row, its text, text, border, background of a drop-down list.
  static constexpr std::uint32_t comboBoxItemColors[5] = {0x5E95B6, 0xFFFFFF, 0x000000, 0x8FA4B1, 0xFFFFFF};
};

}  // namespace velora::trelis
