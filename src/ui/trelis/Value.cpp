/*
 * Converts whatever a Value holds into what a component asks for, trying the possible types in
 * turn. What does not fit gives false, NaN, 0 or an empty text.
 */
#include "ui/trelis/Value.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace velora::trelis {

bool Value::truth() const {
  if (const auto* yes = as<bool>()) return *yes;
  if (const auto* number = as<double>()) return *number != 0 && !std::isnan(*number);
  // The text "0" is therefore true, though the number 0 is not.
  if (const auto* text = as<std::string>()) return !text->empty() && *text != "false";
  return !none();
}

double Value::number() const {
  if (const auto* number = as<double>()) return *number;
  if (const auto* yes = as<bool>()) return *yes;
  const auto* text = as<std::string>();
  constexpr double kNone = std::numeric_limits<double>::quiet_NaN();
  if (!text) return kNone;
  // std::from_chars takes neither leading spaces nor a plus sign, so they are stepped over first.
  const char* begin = text->data();
  const char* const end = begin + text->size();
  while (begin != end && (*begin == ' ' || *begin == '+')) ++begin;
  // "0x1F" gives 31. A bare "0x" fails the length test and ends as NaN below.
  if (end - begin > 2 && begin[0] == '0' && (begin[1] == 'x' || begin[1] == 'X')) {
    std::uint64_t whole = 0;
    const auto read = std::from_chars(begin + 2, end, whole, 16);
    return read.ec == std::errc() && read.ptr == end ? static_cast<double>(whole) : kNone;
  }
  double number = 0;
  const auto read = std::from_chars(begin, end, number);
  // The whole text must be used up: "12px", "5 " and "" are all NaN.
  return read.ec == std::errc() && read.ptr == end ? number : kNone;
}

// "0xFFFF0000" is 4294901760 and becomes -65536, the same 32 bits; -1.7 becomes -1.
int Value::integer() const {
  const double value = number();
  if (std::isnan(value)) return 0;
  // Colours with alpha reach beyond the signed range; they keep their bits.
  return static_cast<int>(static_cast<std::int64_t>(std::fmod(value, 4294967296.0)));
}

std::string Value::text() const {
  if (const auto* text = as<std::string>()) return *text;
  if (const auto* yes = as<bool>()) return *yes ? "true" : "false";
  if (const auto* number = as<double>()) {
    char buffer[400];  // for the longest number there is: it is written out, never as 1e+05
    const auto written = std::to_chars(buffer, buffer + sizeof buffer, *number, std::chars_format::fixed);
    return {buffer, written.ptr};
  }
  return {};
}

}  // namespace velora::trelis
