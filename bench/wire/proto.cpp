// Writes the records that wire_bench compares with as Protocol Buffers: message for message, field for field.
// Only the counts of lists are left out, which a repeated field knows itself.

#include <iostream>
#include <set>

#include "Compared.h"

namespace {

using namespace velora::wire;

void message(const Type& type, std::set<const Type*>& written) {
  if (!written.insert(&type).second) return;
  for (const Field& field : type.fields) {
    if (field.kind == Kind::Record || field.kind == Kind::Union) message(*field.type, written);
  }
  std::cout << "message " << type.name << " {\n" << (type.isUnion ? "  oneof arm {\n" : "");
  int number = 0;
  for (const Field& field : type.fields) {
    ++number;
    if (isCount(type, field)) continue;
    const bool list = field.form == Form::Counted || field.form == Form::Fixed;
    std::cout << "  " << (list ? "repeated " : "");
    switch (field.kind) {
      case Kind::Id64:
        std::cout << "uint64";
        break;
      case Kind::Text:
        std::cout << "string";
        break;
      case Kind::Record:
      case Kind::Union:
        std::cout << field.type->name;
        break;
      case Kind::I8:
      case Kind::I16:
      case Kind::I32:
        std::cout << "sint32";
        break;
      default:
        std::cout << "uint32";
    }
    std::cout << " f" << number << " = " << number << ";\n";
  }
  std::cout << (type.isUnion ? "  }\n" : "") << "}\n";
}

}  // namespace

int main() {
  std::cout << "syntax = \"proto3\";\npackage proto;\n";
  std::set<const Type*> written;
  for (const char* name : kCompared) message(*findType("cspkg", name), written);
}
