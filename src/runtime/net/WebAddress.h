#pragma once

// What the game takes for a web address: http or https, with a host.

#include <optional>
#include <string>
#include <string_view>

namespace velora::rt {

/// The address as it travels, with everything percent-encoded that must not stand in one, such as blanks and
/// Chinese letters. None when it is no web address.
std::optional<std::string> webAddress(std::string_view address);

/// Whether a request to `from` may be led on to `to`: never out of the web, never from https to http.
bool mayRedirect(std::string_view from, std::string_view to);

/// Whether the server at an address runs on this machine, going by the address alone.
bool isOnThisMachine(std::string_view address);

/// Whether nobody on the way can read or change what comes from an address: https, or a server on this
/// machine.
bool isProtected(std::string_view address);

}  // namespace velora::rt
