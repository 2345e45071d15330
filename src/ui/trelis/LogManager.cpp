/*
 * Sends each log line to the trace and keeps it as markup in lines_, from which the window is
 * filled. The window is built at the first Ctrl+L, and until then panel_ and messages_ are null.
 * While it is up, log() appends lines that pass the filter; refresh() rebuilds the whole text
 * whenever the window is toggled or the filter or the lines change under it.
 */
#include "ui/trelis/LogManager.h"

#include <SDL_keycode.h>

#include "base/Log.h"
#include "runtime/display/Shape.h"
#include "runtime/text/Clipboard.h"
#include "ui/trelis/Layers.h"
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

LogManager& App::log() {
  return layer<LogManager>();
}

void LogManager::createChildren() {
  App::stage().on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
    if (event.key != SDLK_l || !event.control) return;
    if (!panel_) build();
    // Hiding only takes the panel off its parent. It keeps its filter and its pause for the next
    // time.
    panel_->parent() ? panel_->remove() : add(panel_);
    refresh();
  });
}

void LogManager::log(const std::string& level, std::uint32_t colour, const std::string& line) {
  trace("[", level, "] ", line);
  // The levels have at most five letters, which makes 47 characters with a colour of six digits,
  // so the tag fits.
  char tag[64];
  std::snprintf(tag, sizeof tag, "<p><font color='#%x'><b>[%s]</b></font> ", colour, level.c_str());
  // Bounds the memory: with 501 lines held, the next one empties the list and starts it again.
  if (lines_.size() > kMost) lines_.clear();
  // Only the line itself is escaped, so a "<b>" in a message shows as text while the tags around
  // it still work.
  lines_.push_back(tag + ("<font color='#EEEEEE'>" + rt::escapeMarkup(line)) + "</font></p>");
  if (!panel_ || !panel_->parent() || !passes(lines_.back())) return;
  messages_->appendMarkup(lines_.back());
  scroll();
}

// The text stands in a box that takes the click; the label is returned so that the caller can
// change it. panel_ must exist already.
Ref<rt::TextField> LogManager::button(const std::string& text, double x, std::function<void()> click) {
  auto field = make<rt::TextField>();
  field->setFormat({.size = 12, .colour = 0x0080C0});
  field->setOutline(rt::TextField::Outline{.colour = 0xFFFFFF, .alpha = 0.8});
  field->setAutoSize(rt::TextField::AutoSize::Left);
  field->setText(text);
  auto box = make<Box>();
  box->add(field);
  box->setClickHandler([click = std::move(click)] { click(); });
  panel_->addElement(box, x, 0);
  return field;
}

void LogManager::build() {
  panel_ = make<Box>();
  auto ground = make<rt::Shape>();
  ground->rect({0, 0, 400, 300}, {.fill = 0x333333, .fillAlpha = 0.9});
  panel_->add(ground);

  auto words = make<rt::InputField>();
  words->setFormat({.size = 12, .colour = 0xFFFFFF});
  words->setBorder(0xBFBFBF);
  words->setWidth(270);
  words->setHeight(20);
  // Holds the field by plain pointer, as a Ref in the field's own listener would keep it alive for
  // good.
  words->on(scope, rt::Event::FocusOut, [this, field = words.get()] {
    filter_ = StringUtils::split(field->text());
    refresh();
  });
  // Return only gives up the focus; the listener above then takes over the words.
  words->on(scope, rt::KeyEvent::Down, [](rt::KeyEvent& event) {
    if (event.key == SDLK_RETURN) App::stage().setFocus(nullptr);
  });
  panel_->add(words);

  messages_ = make<rt::TextField>();
  messages_->setFormat({.size = 12, .colour = 0xEEEEEE});
  messages_->setWordWrap(true);
  messages_->setSelectable(true);
  messages_->setWidth(400);
  messages_->setHeight(280);
  panel_->addElement(messages_, 0, 20);

  button("Clear", 280, [this] {
    lines_.clear();
    refresh();
  });
  // The handler needs the label that button() is yet to return, so it gets a shared slot that is
  // filled afterwards.
  auto pause = std::make_shared<Ref<rt::TextField>>();
  *pause = button("Pause", 315, [this, pause] {
    // A pause stops the scrolling only: new lines are still appended, and going on jumps to the
    // last one.
    autoScroll_ = !autoScroll_;
    (*pause)->setText(autoScroll_ ? "Pause" : "Start");
    if (autoScroll_) refresh();
  });
  scope.hold(Subscription::open([pause] { *pause = nullptr; }));  // the button's handler holds its own label
  button("Copy", 355, [this] { rt::setClipboardText(messages_->text()); });
}

// Searches the markup, so "error" also finds lines by their level. One word is enough, case
// counts, and an empty filter lets everything through.
bool LogManager::passes(const std::string& line) const {
  return filter_.empty() || std::any_of(filter_.begin(), filter_.end(), [&](const std::string& word) {
           return line.find(word) != std::string::npos;
         });
}

// Needs messages_, so it may run only after build().
void LogManager::refresh() {
  std::string all;
  for (const std::string& line : lines_) {
    if (passes(line)) all += line;
  }
  messages_->setMarkup(all);
  scroll();
}

void LogManager::scroll() {
  if (autoScroll_) messages_->setFirstLine(messages_->highestFirstLine());
}

}  // namespace velora::trelis
