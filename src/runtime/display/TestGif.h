#pragma once

// For tests: makes GIF files. Pixels are written by colour: '.' clear, 'r' red, 'g' green, 'b' blue.

#include <string>
#include <string_view>
#include <vector>

namespace velora::rt {

struct TestGif {
  struct Frame {
    int left, top, width, height;
    std::string pixels;
    int hundredths = 0;
    int disposal = 0;  // 2 clears its place afterwards, 3 puts back what was there
    bool woven = false;
  };

  static std::string file(int width, int height, const std::vector<Frame>& frames) {
    std::string file = "GIF89a" + two(width) + two(height) + std::string("\x81\0\0", 3) +
                       std::string("\0\0\0\xff\0\0\0\xff\0\0\0\xff", 12);
    for (const Frame& frame : frames) {
      file += std::string("\x21\xf9\4") + static_cast<char>(frame.disposal << 2 | 1) + two(frame.hundredths) +
              std::string("\0\0", 2);
      file += ',' + two(frame.left) + two(frame.top) + two(frame.width) + two(frame.height);
      file += frame.woven ? '\x40' : '\0';
      file += data(frame.pixels);
    }
    return file + ';';
  }

 private:
  static std::string two(int number) {
    return {static_cast<char>(number & 255), static_cast<char>(number >> 8)};
  }

  /// Starts the table of codes anew before they grow longer than a byte.
  static std::string data(const std::string& pixels) {
    constexpr char kClear = '\x80', kEnd = '\x81';
    std::string data = "\7";
    for (std::size_t at = 0; at < pixels.size(); at += 100) {
      const std::string part = pixels.substr(at, 100);
      data += static_cast<char>(part.size() + 1);
      data += kClear;
      for (const char pixel : part) data += static_cast<char>(std::string_view(".rgb").find(pixel));
    }
    return data + '\1' + kEnd + '\0';
  }
};

}  // namespace velora::rt
