/*
 * Reads the network interfaces from the system and watches them for changes. poll() takes a new
 * look once the interval has passed, compares it with the last one and sends the signal only if
 * they differ.
 */
#include "runtime/net/NetworkState.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <filesystem>
#include <map>

namespace velora::rt {

std::vector<NetworkInterface> NetworkState::ofSystem() {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return {};
  // Several entries can share a name, so they are merged: one usable address makes the interface
  // active. The map also keeps the order by name, without which equal states could compare as
  // different in poll().
  std::map<std::string, bool> active;
  for (const ifaddrs* each = first; each; each = each->ifa_next) {  // one for each address
    const int family = each->ifa_addr ? each->ifa_addr->sa_family : AF_UNSPEC;
    const bool addressed =
        family == AF_INET ||
        (family == AF_INET6 &&
         !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(each->ifa_addr)->sin6_addr));
    const bool running = (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING);
    bool& known = active[each->ifa_name];
    known = known || (addressed && running);
  }
  freeifaddrs(first);

  std::vector<NetworkInterface> interfaces;
  for (const auto& [name, up] : active) {
    std::error_code failed;
    const bool wireless = std::filesystem::exists("/sys/class/net/" + name + "/wireless", failed);
    interfaces.push_back({wireless ? "wifi " + name : name, up});
  }
  return interfaces;
}

NetworkState::NetworkState(const Clock& clock, Look look)
    : clock_(clock), look_(std::move(look)), interfaces_(look_()), looked_(clock.now()) {}

void NetworkState::poll() {
  if (clock_.now() - looked_ < kInterval) return;
  looked_ = clock_.now();
  auto interfaces = look_();
  if (interfaces == interfaces_) return;
  // Stored before the signal, so that listeners already read the new state.
  interfaces_ = std::move(interfaces);
  changed.send();
}

}  // namespace velora::rt
