#pragma once

// The desktop's own dialog for choosing a file. A device whose Native lacks it has none.
//
//   if (auto* files = FileDialog::ofDevice())
//     files->choose(scope_, {"Images", {"png"}}, [](auto file) { … });

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "base/Scope.h"
#include "runtime/Runtime.h"

namespace velora::rt {

class FileDialog {
 public:
  struct Kind {
    std::string name;                  // for the player to read
    std::vector<std::string> endings;  // such as "png"; capitals count the same
  };
  using Chosen = std::function<void(const std::filesystem::path&)>;

  virtual ~FileDialog() = default;

  /// Lets the player choose. `chosen` is called in a later frame, unless they choose nothing. While one
  /// dialog is open, no other opens. False when the device has no such dialog after all.
  virtual bool choose(Scope& scope, const Kind& kind, Chosen chosen) = 0;

  /// None when there is none.
  static FileDialog* ofDevice() { return dynamic_cast<FileDialog*>(&Runtime::current().native()); }
};

}  // namespace velora::rt
