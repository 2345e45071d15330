/*
 * Checks a host text, with or without a port, against a domain.
 */
#include "app/Servers.h"

#include <algorithm>
#include <cctype>

namespace velora {

bool Servers::belongs(const std::string& host, const std::string& domain) {
  const std::size_t colon = host.find(':');
  const std::string name = host.substr(0, colon), port = colon == host.npos ? "" : host.substr(colon + 1);
  const auto plain = [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '.' || c == '-';
  };
  const bool isHost = !name.empty() && std::ranges::all_of(name, plain) &&
                      std::ranges::all_of(port, [](char c) { return c >= '0' && c <= '9'; });
  // The dot keeps the match to whole labels: "a.example.com" belongs to "example.com",
  // "myexample.com" does not. Case counts.
  return isHost && !domain.empty() && (name == domain || name.ends_with("." + domain));
}

}  // namespace velora
