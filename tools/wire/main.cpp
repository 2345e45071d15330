// Shows and makes the bytes of any wire record. Without arguments it says how.

#include <cctype>
#include <charconv>
#include <iostream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <optional>

#include "wire/AnyRecord.h"
#include "wire/ErrorMap.h"
#include "wire/Json.h"

namespace {

using namespace velora::wire;
using Json = nlohmann::ordered_json;

constexpr const char* kUsage =
    "Usage: wire list [PROTOCOL] | wire decode|encode PROTOCOL RECORD [--at VERSION] [--select N], text on "
    "standard input";

struct WrongUse : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Request {
  const Type* type = nullptr;
  std::uint32_t version = 0;
  std::int32_t select = 0;
};

template <class Number>
Number numberOf(const std::string& text) {
  Number number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw WrongUse("`" + text + "` is no number that fits here");
  return number;
}

void checkProtocol(const std::string& protocol) {
  for (const Type* type : types()) {
    if (type->protocol == protocol) return;
  }
  throw WrongUse("There is no protocol " + protocol + "; it is cspkg, rtppkg, chatsvrpkg or rmpkg");
}

Request parse(const std::vector<std::string>& arguments) {
  if (arguments.size() < 3) throw WrongUse(kUsage);
  Request request;
  checkProtocol(arguments[1]);
  request.type = findType(arguments[1], arguments[2]);
  if (!request.type) throw WrongUse("There is no record " + arguments[2] + " in " + arguments[1]);
  bool selected = false;
  for (std::size_t i = 3; i < arguments.size(); i += 2) {
    if (i + 1 == arguments.size()) throw WrongUse(kUsage);
    if (arguments[i] == "--at") {
      request.version = numberOf<std::uint32_t>(arguments[i + 1]);
    } else if (arguments[i] == "--select" && request.type->isUnion) {
      request.select = numberOf<std::int32_t>(arguments[i + 1]);
      selected = true;
    } else {
      throw WrongUse(kUsage);
    }
  }
  if (request.type->isUnion && !selected)
    throw WrongUse(arguments[2] + " is a union; choose its arm with --select N");
  return request;
}

std::string readAll() {
  return {std::istreambuf_iterator<char>(std::cin), {}};
}

std::vector<std::uint8_t> bytesOf(const std::string& text) {
  std::vector<std::uint8_t> bytes;
  int high = -1;
  for (unsigned char c : text) {
    if (std::isspace(c)) continue;
    if (!std::isxdigit(c)) throw WrongUse("Standard input is no hexadecimal text");
    const int digit = std::isdigit(c) ? c - '0' : std::tolower(c) - 'a' + 10;
    if (high >= 0) bytes.push_back(static_cast<std::uint8_t>(high << 4 | digit));
    high = high < 0 ? digit : -1;
  }
  if (high >= 0) throw WrongUse("Standard input ends in the middle of a byte");
  return bytes;
}

int report(int code) {
  if (code) std::cerr << code << ' ' << ErrorMap::getErrorString(code) << '\n';
  return code ? 1 : 0;
}

int list(const std::vector<std::string>& arguments) {
  if (arguments.size() > 2) throw WrongUse(kUsage);
  if (arguments.size() == 2) checkProtocol(arguments[1]);
  for (const Type* type : types()) {
    if (arguments.size() == 2 && type->protocol != arguments[1]) continue;
    std::cout << type->protocol << ' ' << type->name << ' ' << type->base << ' ' << type->current << '\n';
  }
  return 0;
}

int decode(const Request& request) {
  AnyRecord record(*request.type);
  ByteBuffer buffer(bytesOf(readAll()));
  if (int code = record.decode(buffer, request.version, request.select)) return report(code);
  std::cout << toJson(*request.type, record.get()).dump(-1, ' ', false, Json::error_handler_t::replace)
            << '\n';
  if (buffer.available()) std::cerr << "left " << buffer.available() << '\n';
  return 0;
}

int encode(const Request& request) {
  AnyRecord record(*request.type);
  try {
    fromJson(*request.type, record.get(), Json::parse(readAll()));
  } catch (const Json::exception&) {
    throw WrongUse("Standard input is no JSON text");
  }
  ByteBuffer buffer;
  if (int code = record.encode(buffer, request.version, request.select)) return report(code);
  std::string hex;
  for (std::uint8_t byte : buffer.bytes()) {
    hex += "0123456789abcdef"[byte >> 4];
    hex += "0123456789abcdef"[byte & 15];
  }
  std::cout << hex << '\n';
  return 0;
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  try {
    const std::string command = arguments.empty() ? "" : arguments[0];
    if (command == "list") return list(arguments);
    if (command == "decode") return decode(parse(arguments));
    if (command == "encode") return encode(parse(arguments));
    throw WrongUse(kUsage);
  } catch (const std::runtime_error& error) {  // WrongUse, JsonError
    std::cerr << error.what() << '\n';
    return 2;
  }
}
