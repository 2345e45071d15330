/*
 * Cuts what is said to the room there is, turns emoticon codes into pictures and draws a paper
 * bubble around the result. The text is laid out first, because the paper takes its size from it.
 */
#include "actors/Speech.h"

#include <algorithm>

#include "base/Text.h"
#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"

namespace velora {

namespace {

constexpr int kMostCharacters = 15;
constexpr int kEmoticon = 24;  // high

int charactersOf(std::string_view text) {
  int count = 0;
  for (std::size_t at = 0; at < text.size(); at = nextCharacter(text, at)) ++count;
  return count;
}

}  // namespace

std::string cutSpeech(const std::string& text, const std::vector<Emoticons::Icon>& emoticons) {
  std::size_t end = 0;
  // `end` moves on by whole characters or whole codes. After 1234567890123 there is room for 2
  // more; /wx needs 3, so the text ends before it.
  for (int room = kMostCharacters; end < text.size();) {
    const auto emoticon = std::ranges::find_if(emoticons, [&](const auto& each) {
      return std::string_view(text).substr(end).starts_with(each.code);
    });
    const bool isCode = emoticon != emoticons.end();
    room -= isCode ? charactersOf(emoticon->code) : 1;
    if (room < 0) break;
    end = isCode ? end + emoticon->code.size() : nextCharacter(text, end);
  }
  return text.substr(0, end);
}

Ref<rt::DisplayObject> speechBubble(const std::string& text) {
  constexpr double kTip = -118, kTail = 10, kMargin = 10;  // the tail's tip is above the head
  const auto words = make<rt::TextField>();
  words->setFormat({.size = 16, .colour = 0x2A1038});
  words->setAutoSize(rt::TextField::AutoSize::Left);
  words->setPictureSource(Emoticons::picture);
  // Cut before the markup is made, so that only what was said counts.
  words->setMarkup(Emoticons::markup(cutSpeech(text, Emoticons::all()), kEmoticon));
  const double width = words->width() + 2 * kMargin, height = words->height() + kMargin;
  // Heights above the feet are negative: words of 100 by 20 give a box of 120 by 30 from y -158 to
  // -128, with the words at (-50, -153).
  const double bottom = kTip - kTail;
  words->setPosition(-width / 2 + kMargin, bottom - height + kMargin / 2);

  constexpr rt::Shape::Paint kPaper{.fill = 0xFFF8EC, .line = 2, .lineColour = 0x2A1038};
  const auto paper = make<rt::Shape>();
  paper->polygon({{-7, bottom - 2}, {7, bottom - 2}, {0, kTip}}, kPaper);
  paper->roundRect({-width / 2, bottom - height, width, height}, 10, kPaper);
  // Has no line of its own, and so covers the box's edge where the tail joins.
  paper->polygon({{-5, bottom - 3}, {5, bottom - 3}, {0, bottom + 4}}, {.fill = 0xFFF8EC});

  const auto bubble = make<rt::Container>();
  bubble->add(paper);
  bubble->add(words);
  bubble->setTakesPointer(false);
  bubble->setChildrenTakePointer(false);
  return bubble;
}

}  // namespace velora
