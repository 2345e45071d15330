#pragma once

// The key-value store of an edition that runs in a browser. On this one it keeps nothing: every read finds
// nothing, every save does nothing, so each start begins afresh. What must last is kept in files
// (runtime/files).

#include <any>
#include <string_view>

namespace velora {

class LocalStorage {
 public:
  static std::any getData(std::string_view /*key*/) { return {}; }
  static void saveData(std::string_view /*key*/, const std::any& /*value*/) {}
  static void deleteStorage(std::string_view /*key*/) {}
};

}  // namespace velora
