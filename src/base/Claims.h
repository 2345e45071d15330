#pragma once

// Names of one kind that belong to one owner each, as those of screens. Features give them beside themselves,
// and nobody sees all of them:
//
//   static Claims screens("screen");
//   screens.claim("WineMain", std::source_location::current());
//
// A second owner would take the name from the first without a word. So the program ends there, which is when
// it starts, and names both.

#include <map>
#include <source_location>
#include <string>
#include <typeinfo>

namespace velora {

class Claims {
 public:
  explicit Claims(std::string kind) : kind_(std::move(kind)) {}

  void claim(const std::string& name, const std::string& owner);
  void claim(const std::string& name, const std::source_location& owner);
  void claim(const std::string& name, const std::type_info& owner) { claim(name, typeName(owner)); }

  /// As it stands in the source.
  static std::string typeName(const std::type_info& type);

 private:
  const std::string kind_;
  std::map<std::string, std::string> owners_;
};

}  // namespace velora
