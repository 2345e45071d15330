#pragma once

// The looks of the package's components, by the name of the component's class.
//
// A style is a record. Components read from it:
//   skinClass                             every component: what its skin is made of
//   fillColor                             plain list cells: a colour for each state
//   labelStyle, selectedLabelStyle        labelled buttons: styles of their label
//   textFieldStyle, textFormatStyle, icon labels
//
// The default styles are made when a style is first asked for. A skin that no pack holds by then stays none.

#include "ui/zk/Value.h"

namespace velora::zk {

class StyleManager {
 public:
  /// None when there is no style of this name.
  Value getStyle(const std::string& name);
  /// Adds styles, in place of those of the same names. When this comes first, there are no default styles.
  void setStyles(const Value::Record& styles);

 private:
  bool built_ = false;
  Value::Record styles_;
};

}  // namespace velora::zk
