/*
 * Ties the tag names of layouts to the classes behind them. Each entry carries the name, the
 * header, a function that makes the component and one that returns its property table, so a caller
 * can create and fill a component knowing nothing but its name. tags() lists what can stand inside
 * a layout, roots() what a layout's class can derive from, and findTag() searches the former.
 */
#include "ui/trelis/Tags.h"

#include "ui/trelis/Clip.h"
#include "ui/trelis/ComboBox.h"
#include "ui/trelis/FlingList.h"
#include "ui/trelis/FlingPanel.h"
#include "ui/trelis/Folder.h"
#include "ui/trelis/List.h"
#include "ui/trelis/MaskedImage.h"
#include "ui/trelis/PageIndicator.h"
#include "ui/trelis/Panel.h"
#include "ui/trelis/ProgressBar.h"
#include "ui/trelis/Screens.h"
#include "ui/trelis/Selection.h"
#include "ui/trelis/TextArea.h"
#include "ui/trelis/TweenContainer.h"

namespace velora::trelis {

namespace {
// T must be constructible without arguments, which rules out abstract bases such as
// ButtonSelection. The lambda captures nothing, so it converts to the plain function pointer in
// Tag. A class that declares no properties() of its own gives its base's: HSlider that of Slider,
// Tab that of ButtonSelection.
template <class T>
Tag tag(std::string_view name, std::string_view header) {
  return {name, header, [] { return Ref<Component>(velora::make<T>()); }, &T::properties};
}
}  // namespace

// Built on the first call and kept until the program ends, so the span and the pointers from
// findTag() stay valid.
std::span<const Tag> tags() {
  static const Tag all[] = {
      tag<AdaptBox>("AdaptBox", "Adapt.h"),
      tag<Background>("Background", "Panel.h"),
      tag<Box>("Box", "Component.h"),
      tag<Button>("Button", "Button.h"),
      tag<CheckBox>("CheckBox", "Button.h"),
      tag<Clip>("Clip", "Clip.h"),
      tag<ComboBox>("ComboBox", "ComboBox.h"),
      tag<Component>("Component", "Component.h"),
      tag<Container>("Container", "Adapt.h"),
      tag<DragFlingList>("DragFlingList", "FlingList.h"),
      tag<FlingList>("FlingList", "FlingList.h"),
      tag<FlingPanel>("FlingPanel", "FlingPanel.h"),
      tag<Folder>("Folder", "Folder.h"),
      tag<FrameClip>("FrameClip", "Clip.h"),
      tag<HScrollBar>("HScrollBar", "ScrollBar.h"),
      tag<HSlider>("HSlider", "ScrollBar.h"),
      tag<Image>("Image", "Image.h"),
      tag<Label>("Label", "Label.h"),
      tag<LinkButton>("LinkButton", "Button.h"),
      tag<List>("List", "List.h"),
      tag<MaskedImage>("MaskedImage", "MaskedImage.h"),
      tag<NoticeFlingList>("NoticeFlingList", "FlingList.h"),
      tag<PageIndicator>("PageIndicator", "PageIndicator.h"),
      tag<Panel>("Panel", "Panel.h"),
      tag<ProgressBar>("ProgressBar", "ProgressBar.h"),
      tag<RadioButton>("RadioButton", "Selection.h"),
      tag<RadioGroup>("RadioGroup", "Selection.h"),
      tag<ScrollBar>("ScrollBar", "ScrollBar.h"),
      tag<SelectableButtonGroup>("SelectableButtonGroup", "Selection.h"),
      tag<Slider>("Slider", "ScrollBar.h"),
      tag<Tab>("Tab", "Selection.h"),
      tag<TextArea>("TextArea", "TextArea.h"),
      tag<TextInput>("TextInput", "Label.h"),
      tag<TweenContainer>("TweenContainer", "TweenContainer.h"),
      tag<View>("View", "View.h"),
      tag<ViewStack>("ViewStack", "ViewStack.h"),
      tag<VScrollBar>("VScrollBar", "ScrollBar.h"),
      tag<VSlider>("VSlider", "ScrollBar.h"),
  };
  return all;
}

// View stands in both lists; the other roots are absent from tags(), so findTag() returns null for
// them.
std::span<const Tag> roots() {
  static const Tag all[] = {
      tag<AdaptView>("AdaptView", "Adapt.h"),         tag<Dialog>("Dialog", "Screens.h"),
      tag<GuideBase>("GuideBase", "Screens.h"),       tag<Hud>("Hud", "Screens.h"),
      tag<NitekoWindow>("NitekoWindow", "Screens.h"), tag<View>("View", "View.h"),
  };
  return all;
}

// The name must match exactly, case included; an unknown one gives null, which the caller has to
// check. The search goes entry by entry, so the table's order does not matter.
const Tag* findTag(std::string_view name) {
  for (const Tag& tag : tags()) {
    if (tag.name == name) return &tag;
  }
  return nullptr;
}

}  // namespace velora::trelis
