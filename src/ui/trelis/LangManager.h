#pragma once

// Texts by code, for an edition in another language. A text without an entry shows as it stands; this edition
// has none.

#include <map>
#include <string>
#include <vector>

#include "ui/trelis/Value.h"

namespace velora::trelis {

class LangManager {
 public:
  /// The text of a code, with {0}, {1} and so on filled in: getLang("{0} / {1}", {3, 5}) is "3 / 5". Each is
  /// filled once, where it stands first.
  std::string getLang(const std::string& code, const std::vector<Value>& parameters = {}) const {
    const auto found = texts_.find(code);
    std::string text = found == texts_.end() || found->second.empty() ? code : found->second;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
      const std::string place = "{" + std::to_string(i) + "}";
      if (const auto at = text.find(place); at != std::string::npos)
        text.replace(at, place.size(), parameters[i].text());
    }
    return text;
  }
  void setLang(std::map<std::string, std::string> texts) { texts_ = std::move(texts); }

 private:
  std::map<std::string, std::string> texts_;
};

}  // namespace velora::trelis
