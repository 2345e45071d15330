/*
 * Parses label documents into a map of modules, each a map from id to text, and fills the numbered
 * places when a label is asked for.
 */
#include "ui/zk/StringManager.h"

#include <pugixml.hpp>

#include "base/Log.h"

namespace velora::zk {

void StringManager::addMoudler(const std::string& document) {
  pugi::xml_document parsed;
  if (const auto result = parsed.load_string(document.c_str()); !result) {
    trace("labels: ", result.description(), " at ", result.offset);
    return;
  }
  const auto take = [this](const pugi::xml_node& module) {
    std::map<std::string, std::string> labels;
    for (const auto& label : module.children("label")) {
      // Of two labels with the same id in one module, the first stays.
      labels.emplace(label.attribute("id").value(), label.attribute("value").value());
    }
    modules_.emplace(module.attribute("name").value(), std::move(labels));
  };
  const pugi::xml_node root = parsed.document_element();
  // A root without such children is itself read as the one module, whatever its tag.
  if (!root.child("moduler")) return take(root);
  for (const auto& module : root.children("moduler")) take(module);
}

std::string StringManager::getLabel(const std::string& module, const std::string& id,
                                    const std::vector<std::string>& arguments) const {
  const auto labels = modules_.find(module);
  if (labels == modules_.end()) return "";
  const auto label = labels->second.find(id);
  if (label == labels->second.end()) return "";

  const std::string& text = label->second;
  std::string filled;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const std::size_t digit = at + word_.size();
    // Just one digit belongs to a place: "param12" is place 1 followed by the text "2". The word
    // without a digit from 1 to 9 is copied as it stands.
    if (text.compare(at, word_.size(), word_) == 0 && digit < text.size() && text[digit] >= '1' &&
        text[digit] <= '9') {
      const std::size_t place = text[digit] - '1';
      // The argument is not scanned again, so a place written inside it stays as text.
      if (place < arguments.size()) filled += arguments[place];
      at = digit;
    } else {
      filled += text[at];
    }
  }
  return filled;
}

}  // namespace velora::zk
