/*
 * Serves looks by component name from one map, which getStyle() fills with defaults on its first
 * call unless setStyles() came before. The defaults are nested records whose skins are looked up
 * through Reflection at that moment, so the packs must be loaded by then for the skins to be
 * found. Both methods share the built_ flag, and whichever is called first decides whether there
 * are defaults at all.
 */
#include "ui/zk/StyleManager.h"

#include "ui/zk/Reflection.h"

namespace velora::zk {

namespace {

using Record = Value::Record;

// The two records have the names and keys that TextBase::configStyle() reads; the numbers go in as
// int and come out through number().
Record textStyle(int colour) {
  return {{"textFieldStyle", Record{{"textColor", colour}}}, {"textFormatStyle", Record{{"size", 12}}}};
}

Record defaultStyles() {
  // A name found nowhere still gives a Value that holds an empty SymbolClass: none() is false for
  // it, but so is present(), because Holder asks the class's bool operator.
  const auto symbol = [](const char* name) { return Value(Reflection::getClass(name)); };

  const Value scrollBar = Record{
      {"upArrowSkinClass", symbol("ArrowUpSkin")},
      {"downArrowSkinClass", symbol("ArrowDownSkin")},
      {"thumbSkinClass", symbol("ThumbSkin")},
      {"trackSkinClass", symbol("TrackSkin")},
      {"scrollBarWidth", 13},
      {"arrowHeight", 13},
  };
  const Value scrollPane = Record{{"bgClass", symbol("MenuBG")}, {"scrollBarStyle", scrollBar}};
  const Value cell = Record{{"fillColor", Record{
                                              {"upColor", 0xD6D3CE},
                                              {"overColor", 0xB4AEA5},
                                              {"downColor", 0xB4AEA5},
                                              {"disabledColor", 0xD6D3CE},
                                              {"selectedUpColor", 0x36D9CE},
                                              {"selectedOverColor", 0x66D3CE},
                                              {"selectedDownColor", 0x36D9CE},
                                              {"selectedDisabledColor", 0x36D9CE},
                                          }}};
  // Kept as a Record until the holder class is in, since Value's operator[] returns a copy and
  // cannot change what is inside.
  Record tabLabel = textStyle(0x274256);
  tabLabel["textFieldHolderClass"] = symbol("CNTextHolder");

  return {
      {"ToolTip", Record{{"skinClass", symbol("ToolTipSkin")}}},
      {"BaseButton", Record{{"skinClass", symbol("ButtonSkin")}}},
      {"Button", Record{{"skinClass", symbol("ButtonSkin")},
                        {"labelStyle", textStyle(0x274256)},
                        {"selectedLabelStyle", textStyle(0x00E1FB)}}},
      {"ScrollBar", scrollBar},
      {"TextInput", Record{{"skinClass", symbol("MenuBG")}}},
      {"Slider",
       Record{{"thumbSkinClass", symbol("SliderThumbSkin")}, {"trackSkinClass", symbol("TrackSkin")}}},
      {"Stepper", Record{{"skinClass", symbol("MenuBG")},
                         {"upSkinClass", symbol("ArrowUpSkin")},
                         {"downSkinClass", symbol("ArrowDownSkin")},
                         {"btnSize", 15}}},
      {"CheckBox", Record{{"labelStyle", Record{{"icon", symbol("CheckBoxIcon")}}}}},
      {"RadioButton", Record{{"labelStyle", Record{{"icon", symbol("RadioButtonIcon")}}}}},
      {"TabPages", Record{{"horSep", 0},
                          {"tabHeight", 24},
                          {"tabPaddingWidth", 10},
                          {"buttonStyle", Record{{"skinClass", symbol("ButtonSkin")},
                                                 {"labelStyle", tabLabel},
                                                 {"selectedLabelStyle", textStyle(0x00E1FB)}}}}},
      {"Dialog", Record{{"viewClass", symbol("MessageBoxView")}}},
      {"MessageBox", Record{{"viewClass", symbol("MessageBoxView")},
                            {"contentViewClass", symbol("MessageBoxContentView")}}},
      {"ScrollPane", scrollPane},
      {"DoScrollPane", scrollPane},
      {"BaseItem", cell},
      {"TileItem", cell},
      {"DataGridItem", cell},
      {"ComboBox", Record{{"buttonSkinClass", symbol("ArrowDownSkin")},
                          {"horScrollPolicy", "off"},
                          {"skinClass", symbol("ComboBoxSkin")},
                          {"bgClass", symbol("MenuBG")},
                          {"scrollBarStyle", scrollBar}}},
      {"DataGridHolder", Record{{"bgClass", symbol("DataGridBG")},
                                {"headerBGClass", symbol("DataGridHeaderBG")},
                                {"headerClass", symbol("DataGridHeaderItemView")},
                                {"resizeCursorClass", symbol("ResizeCursor")}}},
  };
}

}  // namespace

Value StyleManager::getStyle(const std::string& name) {
  // exchange() hands back the old flag, so the defaults are built on the first call and not again.
  if (!std::exchange(built_, true)) styles_ = defaultStyles();
  const auto found = styles_.find(name);
  return found == styles_.end() ? Value() : found->second;
}

void StyleManager::setStyles(const Value::Record& styles) {
  built_ = true;
  // Replaces whole styles and merges nothing: a new Button record with only a skinClass has no
  // label styles any more. Copies nested elsewhere stay too, so a new ScrollBar leaves the
  // scrollBarStyle of ScrollPane as it was.
  for (const auto& [name, style] : styles) styles_.insert_or_assign(name, style);
}

}  // namespace velora::zk
