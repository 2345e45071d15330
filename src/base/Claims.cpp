/*
 * Keeps a map from each name to its first owner and ends the program when a name is claimed again.
 * The overloads turn a source position or a type into the owner's text.
 */
#include "base/Claims.h"

#include <cxxabi.h>

#include <cstdio>
#include <cstdlib>
#include <memory>

namespace velora {

void Claims::claim(const std::string& name, const std::string& owner) {
  // emplace() leaves an existing entry alone, so `first` still names the earlier owner for the
  // message.
  const auto [first, isFree] = owners_.emplace(name, owner);
  if (isFree) return;
  std::fprintf(stderr, "The %s \"%s\" belongs to two: %s and %s. One of them needs another name.\n",
               kind_.c_str(), name.c_str(), first->second.c_str(), owner.c_str());
  std::_Exit(EXIT_FAILURE);  // most things have not begun yet, and cannot end
}

void Claims::claim(const std::string& name, const std::source_location& owner) {
  claim(name, std::string(owner.file_name()) + ":" + std::to_string(owner.line()));
}

std::string Claims::typeName(const std::type_info& type) {
  // The demangled text comes from malloc, hence free. It is null on failure, and the raw name
  // serves instead.
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
  return name ? name.get() : type.name();
}

}  // namespace velora
