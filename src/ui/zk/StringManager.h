#pragma once

// Texts by module and id, with places to fill in.
//
//   <moduler name="bar"><label id="sold" value="param1 bought param2"/></moduler>
//
//   getLabel("bar", "sold", {"Anna", "a drink"})      // "Anna bought a drink"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velora::zk {

class StringManager {
 public:
  /// The word that marks a place, before the place's digit from 1 to 9. "param" unless set.
  void setParam(std::string word) { word_ = std::move(word); }
  /// Adds one module, or all modules that stand in the document's root. A name that is there already stays
  /// as it is.
  void addMoudler(const std::string& document);
  /// Places without an argument are left empty; an unknown module or id gives "".
  std::string getLabel(const std::string& module, const std::string& id,
                       const std::vector<std::string>& arguments = {}) const;

 private:
  std::string word_ = "param";
  std::map<std::string, std::map<std::string, std::string>> modules_;
};

}  // namespace velora::zk
