#pragma once

// The screenshot mode: the screen stands still, and the player draws a rectangle over what is to be shared. A
// tap takes the whole screen.

#include "runtime/display/Clip.h"
#include "runtime/display/Picture.h"
#include "runtime/display/Shape.h"
#include "ui/trelis/Screens.h"

namespace velora {

class PrintMode : public trelis::Dialog {
 public:
  static Ref<PrintMode> start(const Ref<rt::PictureData>& snapshot);

  /// Gets the part that was chosen. The mode has ended by then.
  std::function<void(const rt::Rect&)> onShare;

  /// The whole units from one corner to the other, both included, whichever came first.
  static rt::Rect chosen(rt::Point start, rt::Point end, rt::Point stage);

 protected:
  void createChildren() override;

 private:
  void waitForPress();
  void beginDrag(rt::Point at);
  void onPointer(const rt::PointerEvent& event);
  void endDrag();
  void drawSelectRect();
  void onRePrint();
  void share();

  // Panels, by their symbols.
  Ref<rt::Clip> createUI(const std::string& uiName, int posx = 0, int posy = 0);
  void hideUI(const std::string& uiName);
  void moveUI(const std::string& uiName, int posx, int posy);
  rt::Point besideSelection(const rt::Rect& panel) const;
  void button(const Ref<rt::Clip>& panel, const char* name, std::function<void()> tapped);

  rt::Point start_, end_;
  Ref<rt::Picture> m_bmp_;
  Ref<rt::Shape> m_rect_;
  std::map<std::string, Ref<rt::Clip>> m_uiDict_;
  Scope press_, pointer_;
};

}  // namespace velora
