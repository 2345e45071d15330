#pragma once

// The tip that explains a part of the HUD or of a dialog when it is pressed.
//
//   mui_ToolTip::bindToolTip(scope, *group_money, [this] { return "…" + total(); });
//
// There is one for the whole game. It stays until the next press, wherever that is, or EventDef::MOUSE_DOWN.

#include "core/EventCenter.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class mui_ToolTip : public IUIModule, public IActionListener {
 public:
  /// What a tip says: a text, or a function that is asked each time. Nothing shows for an empty text.
  struct Tip {
    Tip(std::string text, bool isHtml = false) : text([text] { return text; }), isHtml(isHtml) {}
    Tip(const char* text, bool isHtml = false) : Tip(std::string(text), isHtml) {}
    template <class Text>
    requires std::is_invocable_r_v<std::string, Text> Tip(Text text, bool isHtml = false)
        : text(std::move(text)), isHtml(isHtml) {}
    std::function<std::string()> text;
    bool isHtml;  // marked up
  };

  /// From now on a press on the object shows the tip beside it.
  static Subscription bindToolTip(Scope& scope, rt::DisplayObject& object, Tip tip);
  static void showToolTipAtTarget(rt::DisplayObject& object, const Tip& tip);
  static void hideToolTip();

  /// Where a tip of this size stands beside `target`: below, above, to the right or to the left, as there is
  /// room. Neighbours mostly stand in a row.
  static rt::Point placeNear(const rt::Rect& target, rt::Point size, rt::Point stage);

  void showAlone(Ref<rt::DisplayObject> skin) override;
  void onAction(const IEvent& event) override;

 private:
  static Ref<mui_ToolTip> instance();
  void showNear(const rt::Rect& target, const Tip& tip);

  rt::TextField* content_ = nullptr;
  Subscription covering_;       // looks whether a box has opened
  bool pressing_ = false;       // the press that shows it is still being told
  Ref<rt::PictureData> sheet_;  // behind the text, as it was drawn
};

}  // namespace velora
