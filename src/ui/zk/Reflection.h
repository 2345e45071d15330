#pragma once

// Finds the skins of the older screens: symbols of the loaded packs, by name.

#include "runtime/display/Clip.h"
#include "runtime/text/TextField.h"

namespace velora::zk {

/// A symbol of which new display objects can be made, or none.
class SymbolClass {
 public:
  SymbolClass() = default;
  SymbolClass(std::string name, Ref<rt::Pack> pack) : name_(std::move(name)), pack_(std::move(pack)) {}

  explicit operator bool() const { return static_cast<bool>(pack_); }
  const std::string& name() const { return name_; }
  /// None when there is no symbol.
  Ref<rt::Clip> create() const { return rt::Clip::create(name_, pack_); }
  bool operator==(const SymbolClass&) const = default;

 private:
  std::string name_;
  Ref<rt::Pack> pack_;
};

class Reflection {
 public:
  /// The symbol of this name in one pack, or else in those that everybody can use. None when it is not there.
  static SymbolClass getClass(const std::string& name, const Ref<rt::Pack>& domain = nullptr);
  static Ref<rt::Clip> getClassInstance(const std::string& name, const Ref<rt::Pack>& domain = nullptr) {
    return getClass(name, domain).create();
  }
  /// A text field that looks as the first child of a symbol does; a plain one when there is no such symbol.
  static Ref<rt::TextField> getTextField(const std::string& holder = "TextFieldHolder");
};

}  // namespace velora::zk
