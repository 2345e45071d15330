/*
 * Works out by how much the words exceed their room and applies that one difference to the bubble,
 * the panel and whatever stands beside the hostess.
 */
#include "shell/Hostess.h"

#include <algorithm>

namespace velora {

void say(HostessUI& hostess, const std::string& markup) {
  constexpr double kLeast = 286, kMost = 440;  // the bubble's height
  constexpr double kAir = 18;                  // between the words and what is below them
  trelis::Label& words = *hostess.label_text;
  trelis::FlingPanel& panel = *hostess.panel;
  trelis::Image& bubble = *hostess.bubble;
  words.setText(markup);
  const double length = words.height();

  std::vector<Ref<rt::DisplayObject>> below = hostess.parent()->children();
  std::erase(below, &hostess);
  const auto first = std::ranges::min_element(below, {}, [](const auto& each) { return each->y(); });
  const double room =
      (first == below.end() ? bubble.y() + bubble.height() : (*first)->y()) - kAir - panel.y();
  // A bubble of 286 with room for 100 and words of 150 gives 336, so `more` is 50. Shorter words
  // later make it negative and shrink everything back.
  const double more = std::clamp(bubble.height() + length - room, kLeast, kMost) - bubble.height();
  bubble.setHeight(bubble.height() + more);
  for (const auto& each : below) each->setY(each->y() + more);
  panel.setHeight(room + more);
  panel.setDirection(length > panel.height() ? "竖" : "");
  panel.scrollReset();
  // Centres short words; longer ones start at the top.
  words.setY(std::max(0.0, (panel.height() - length) / 2));
}

}  // namespace velora
