#pragma once

// The framework's log. Every line goes to the trace and into a window over everything that Ctrl+L shows and
// hides, with buttons to clear, pause and copy it, and a field of words (separated by commas) of which a line
// must hold one.

#include <deque>
#include <string>
#include <vector>

#include "runtime/text/InputField.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

class LogManager : public Box {
 public:
  void info(const std::string& line) { log("info", 0x3EBDF4, line); }
  void echo(const std::string& line) { log("echo", 0x00C400, line); }
  void debug(const std::string& line) { log("debug", 0xDDDD00, line); }
  void error(const std::string& line) { log("error", 0xFF4646, line); }
  void warn(const std::string& line) { log("warn", 0xFFFF80, line); }

  const std::vector<std::string>& lines() const { return lines_; }

 protected:
  void createChildren() override;

 private:
  static constexpr std::size_t kMost = 500;

  void log(const std::string& level, std::uint32_t colour, const std::string& line);
  void build();
  Ref<rt::TextField> button(const std::string& text, double x, std::function<void()> click);
  bool passes(const std::string& line) const;
  void refresh();
  void scroll();

  std::vector<std::string> lines_, filter_;
  bool autoScroll_ = true;
  Ref<Box> panel_;  // made when it is first shown
  Ref<rt::TextField> messages_;
};

}  // namespace velora::trelis
