#pragma once

// Texts by code, for an edition in another language. A text without an entry shows as it stands; this edition
// has none.

#include <map>
#include <string>

namespace velora::trelis {

class LangManager {
 public:
  const std::string& getLang(const std::string& code) const {
    const auto found = texts_.find(code);
    return found == texts_.end() ? code : found->second;
  }
  void setLang(std::map<std::string, std::string> texts) { texts_ = std::move(texts); }

 private:
  std::map<std::string, std::string> texts_;
};

}  // namespace velora::trelis
