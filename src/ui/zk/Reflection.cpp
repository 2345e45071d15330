/*
 * Looks a name up in the given pack or the shared ones, and makes clips or text fields from what
 * it finds.
 */
#include "ui/zk/Reflection.h"

namespace velora::zk {

SymbolClass Reflection::getClass(const std::string& name, const Ref<rt::Pack>& domain) {
  const Ref<rt::Pack> pack = domain ? domain : Ref<rt::Pack>(rt::Symbols::shared().find(name));
  // A given pack that lacks the name gives none; the shared packs are not tried then.
  return pack && pack->clip(name) ? SymbolClass(name, pack) : SymbolClass();
}

Ref<rt::TextField> Reflection::getTextField(const std::string& holder) {
  const Ref<rt::Clip> made = getClassInstance(holder);
  const Ref<rt::TextField> field(made ? dynamic_cast<rt::TextField*>(made->childAt(0)) : nullptr);
  if (!field) return make<rt::TextField>();
  field->remove();
  return field;
}

}  // namespace velora::zk
