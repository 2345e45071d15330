#pragma once

// The older package's access point: skins, styles and labels. One for the running game.
//
//   if (auto bubble = Global::instance().getClassInstance("pic_baofang")) map->add(bubble);

#include "runtime/Runtime.h"
#include "ui/zk/Reflection.h"
#include "ui/zk/StringManager.h"
#include "ui/zk/StyleManager.h"

namespace velora::zk {

class Global {
 public:
  static Global& instance() { return rt::the<Global>(); }

  // Skins, see Reflection.
  SymbolClass getClass(const std::string& name, const Ref<rt::Pack>& domain = nullptr) const {
    return Reflection::getClass(name, domain);
  }
  Ref<rt::Clip> getClassInstance(const std::string& name, const Ref<rt::Pack>& domain = nullptr) const {
    return Reflection::getClassInstance(name, domain);
  }
  Ref<rt::TextField> getTextField(const std::string& holder = "TextFieldHolder") const {
    return Reflection::getTextField(holder);
  }

  // Styles, see StyleManager.
  void addStyles(const Value::Record& styles) { styles_.setStyles(styles); }
  Value getStyle(const std::string& name) { return styles_.getStyle(name); }

  // Labels, see StringManager.
  void setParam(const std::string& word) { strings_.setParam(word); }
  void addLabels(const std::string& document) { strings_.addMoudler(document); }
  std::string getLabel(const std::string& module, const std::string& id,
                       const std::vector<std::string>& arguments = {}) const {
    return strings_.getLabel(module, id, arguments);
  }

  /// For the screens' own use.
  Ref<rt::Container> uiHolder;

 private:
  StyleManager styles_;
  StringManager strings_;
};

}  // namespace velora::zk
