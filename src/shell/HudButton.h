#pragma once

// What the buttons of the main HUD do. A feature says in its own folder what opens with its button:
//
//   const HudButton drinks("button_jiushui", HudButton::window<WineMainDialog>());
//   const HudButton messages("group_message", [] { … }, HudButton::Rests);
//
// A button that no feature has claimed says that it is still to come. With two that claim one, the game
// doesn't start.
//
// What else stands at the edge of the own club is an older screen of its own, shown and hidden with the HUD:
//
//   const HudPanel events(UIDefines::UIID_ACT_ENTER);

#include <functional>
#include <source_location>
#include <string>
#include <utility>
#include <vector>

#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"
#include "shell/EzDialogController.h"
#include "shell/LoadWndProcessWindow.h"

namespace velora {

class HudButton {
 public:
  using Call = std::function<void()>;
  /// The one that other screens press too, where they offer gold.
  static constexpr const char* kRecharge = "grou_rec";

  /// While a new player is shown around.
  enum DuringGuide { Works, Rests };

  HudButton(const std::string& control, Call open, DuringGuide duringGuide = Works,
            const std::source_location& from = std::source_location::current());

  /// What a press on the control does.
  static void press(const std::string& control);
  static bool claimed(const std::string& control);
  static std::vector<std::string> allClaimed();

  /// Opens a window. In each game the first time takes a moment, so a loading bar comes before it.
  template <class Window>
  static Call window() {
    return [] {
      const auto show = [] { InterfaceMgr::g_nuiDialog->showNUI<Window>(); };
      if (std::exchange(rt::the<Opened<Window>>().before, true)) return show();
      InterfaceMgr::g_dlg->showDlg();
      later(show);
    };
  }
  /// Opens a small one without that.
  template <class Window>
  static Call windowAtOnce() {
    return [] { InterfaceMgr::g_nuiDialog->showNUI<Window>(); };
  }

 private:
  template <class Window>
  struct Opened {
    bool before = false;
  };
  static void later(Call call);
};

class HudPanel {
 public:
  explicit HudPanel(std::string_view id) { all().emplace_back(id); }
  static void showAll();
  static void hideAll();

 private:
  static std::vector<std::string>& all();
};

}  // namespace velora
