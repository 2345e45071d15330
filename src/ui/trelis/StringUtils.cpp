/*
 * Cuts separated text into fields and assembles markup for fonts, links and images by joining the
 * pieces as they are given.
 */
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

// Empty fields are kept, so positions stay true: "a,,b" gives three fields. An empty text gives
// none.
std::vector<std::string> StringUtils::split(std::string_view text, char separator) {
  std::vector<std::string> fields;
  if (text.empty()) return fields;
  // The bound includes text.size() so that a closing separator yields a last empty field: "a,"
  // gives "a" at 0, then "" at 2. With no separator left, end is the size and begin passes it,
  // which ends the loop.
  for (std::size_t begin = 0; begin <= text.size();) {
    const std::size_t end = std::min(text.find(separator, begin), text.size());
    fields.emplace_back(text.substr(begin, end - begin));
    begin = end + 1;
  }
  return fields;
}

std::string StringUtils::htmlSimple(std::string_view text, std::string_view colour, int size, bool bold) {
  std::string font = "<font color=\"" + std::string(colour) + "\" size=\"" + std::to_string(size) + "\">" +
                     std::string(text) + "</font>";
  return bold ? "<b>" + font + "</b>" : font;
}

std::string StringUtils::getHref(std::string_view command, std::string_view content, std::string_view colour,
                                 int size) {
  return "<a href=\"event:" + std::string(command) + "\">" + htmlSimple(content, colour, size) + "</a>";
}

std::string StringUtils::getHtmlImg(std::string_view address) {
  return "<img hspace='0' vspace='0' src=\"" + std::string(address) + "\" />";
}

}  // namespace velora::trelis
