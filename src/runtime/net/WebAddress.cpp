/*
 * Checks and encodes web addresses as plain text, without asking the network and without keeping
 * any state. webAddress() turns a raw address into one that can be sent, while the others judge
 * addresses by scheme and host as they are written.
 */
#include "runtime/net/WebAddress.h"

#include <arpa/inet.h>

#include <algorithm>

namespace velora::rt {

namespace {

// Capitals are folded in the address alone, so the scheme has to be given in small letters. An
// address that is nothing but the scheme doesn't count.
bool begins(std::string_view address, std::string_view scheme) {
  return address.size() > scheme.size() &&
         std::equal(scheme.begin(), scheme.end(), address.begin(), [](char wanted, char found) {
           return wanted == (found >= 'A' && found <= 'Z' ? found + 32 : found);
         });
}

bool letterOrDigit(char c) {
  return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

}  // namespace

std::optional<std::string> webAddress(std::string_view address) {
  if (!begins(address, "http://") && !begins(address, "https://")) return {};
  const std::size_t host = address.find("//") + 2;
  const std::size_t path = std::min(address.find_first_of("/?#", host), address.size());
  if (path == host) return {};
  for (const char c : address.substr(host, path - host)) {
    const bool foreign =
        static_cast<unsigned char>(c) >= 0x80;  // names in other scripts are the resolver's task
    if (!foreign && !letterOrDigit(c) && std::string_view("-._~%:@[]").find(c) == std::string_view::npos)
      return {};
  }
  std::string out(address.substr(0, path));
  for (const char c : address.substr(path)) {
    // A % passes as it is, so what is encoded already isn't encoded twice. Other bytes go one by
    // one: a blank, 0x20, becomes %20.
    if (letterOrDigit(c) || std::string_view("-._~%:@/?#[]!$&'()*+,;=").find(c) != std::string_view::npos) {
      out += c;
      continue;
    }
    constexpr char kDigits[] = "0123456789ABCDEF";
    const auto byte = static_cast<unsigned char>(c);
    out += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
  }
  return out;
}

bool mayRedirect(std::string_view from, std::string_view to) {
  return begins(to, "https://") || (begins(to, "http://") && !begins(from, "https://"));
}

bool isOnThisMachine(std::string_view address) {
  if (!begins(address, "http://") && !begins(address, "https://")) return false;
  std::string_view name = address.substr(address.find("//") + 2);
  name = name.substr(0, name.find_first_of("/?#"));
  // Before an @ stands a user name, not the host, so a local name there proves nothing.
  if (name.find('@') != name.npos) return false;
  if (name == "[::1]" || name.starts_with("[::1]:")) return true;
  name = name.substr(0, name.find(':'));
  in_addr number;
  // A host name can begin with "127." too, so the whole has to parse as an IPv4 address.
  return name == "localhost" || name.ends_with(".localhost") ||
         (name.starts_with("127.") && inet_pton(AF_INET, std::string(name).c_str(), &number) == 1);
}

bool isProtected(std::string_view address) {
  return address.starts_with("https://") || (address.starts_with("http://") && isOnThisMachine(address));
}

}  // namespace velora::rt
