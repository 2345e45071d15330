/*
 * Turns addresses into cache names and finds, reads, writes and removes the copies that go by
 * them. The reading methods all go through find(), so that they agree on which of several copies
 * counts; writing and removing one copy touch the documents folder alone. No list of copies is
 * kept here: each call asks the file system anew.
 */
#include "core/NativeFileProxy.h"

#include <algorithm>

#include "runtime/Runtime.h"

namespace velora {

namespace {

constexpr const char* kSuffix = "_ravelle";
// The suffix is added after shortening, so a last part can reach 200 + 8 = 208 bytes.
constexpr std::size_t kLongestPart = 200;  // of a path, in bytes; file systems take 255

rt::Files& files() {
  return rt::Runtime::current().files();
}

/// Where the "://" of a whole address stands; npos for a relative one, which may hold a whole one in its
/// query.
std::size_t schemeEnd(const std::string& url) {
  const std::size_t at = url.find("://");
  return at != url.npos && url.find_first_of("/?") == at + 1 ? at : url.npos;
}

/// A part that is too long keeps its beginning and gets a number made from the whole.
std::string shortened(const std::string& part) {
  if (part.size() <= kLongestPart) return part;
  // FNV-1a over the whole part. It gives the same number in every run, without which a copy could
  // not be found again later.
  std::uint64_t hash = 14695981039346656037ull;
  for (unsigned char c : part) hash = (hash ^ c) * 1099511628211ull;
  char number[17];
  std::snprintf(number, sizeof number, "%016llx", static_cast<unsigned long long>(hash));
  // 184 bytes of the part and 16 hex digits make 200 again.
  return part.substr(0, kLongestPart - 16) + number;
}

}  // namespace

NativeFileProxy& NativeFileProxy::instance() {
  return rt::the<NativeFileProxy>();
}

std::string NativeFileProxy::cacheName(const std::string& url) {
  std::string name = url;
  // Replaces only ":/", so the second slash stays and parts the scheme from the host.
  if (const auto scheme = schemeEnd(name); scheme != name.npos) name.replace(scheme, 2, "_");
  std::replace(name.begin(), name.end(), '?', '_');
  std::string result;
  // With <= an address that ends in a slash still gets its empty last part: "a/" stays "a/".
  for (std::size_t begin = 0; begin <= name.size();) {
    const std::size_t end = std::min(name.find('/', begin), name.size());
    result += (begin == 0 ? "" : "/") + shortened(name.substr(begin, end - begin));
    begin = end + 1;
  }
  return result;
}

std::optional<NativeFileProxy::Copy> NativeFileProxy::find(const std::string& url) const {
  const std::string name = cacheName(url);
  for (const Copy& copy : {Copy{rt::Place::Application, name}, Copy{rt::Place::Documents, name + kSuffix},
                           Copy{rt::Place::Storage, name + kSuffix}}) {
    if (files().size(copy.place, copy.name)) return copy;
  }
  return std::nullopt;
}

std::string NativeFileProxy::selectFileLoadUrl(const std::string& url) const {
  if (const auto copy = find(url)) return files().address(copy->place, copy->name);
  return networkAddress(url);
}

std::string NativeFileProxy::networkAddress(const std::string& url) const {
  // Nothing is put between the two, so a slash that is needed must be in one of them.
  return schemeEnd(url) == url.npos ? currentDomain + url : url;
}

bool NativeFileProxy::getFileCached(const std::string& url) const {
  return find(url).has_value();
}

std::optional<std::filesystem::path> NativeFileProxy::path(const std::string& url) const {
  const auto copy = find(url);
  return copy ? std::optional(files().path(copy->place, copy->name)) : std::nullopt;
}

std::optional<rt::Bytes> NativeFileProxy::read(const std::string& url) const {
  const auto copy = find(url);
  return copy ? files().read(copy->place, copy->name) : std::nullopt;
}

bool NativeFileProxy::writeToStorage(Scope& scope, const std::string& url, rt::Bytes file,
                                     std::function<void(bool)> cachedHandler, bool overWrite) {
  const std::string name = cacheName(url) + kSuffix;
  // Only the documents folder is asked. A copy in the application folder doesn't stop the write,
  // but find() goes on preferring it.
  if (!overWrite && files().size(rt::Place::Documents, name)) return true;
  files().write(scope, rt::Place::Documents, name, std::move(file), std::move(cachedHandler));
  return false;
}

void NativeFileProxy::deleteOneCached(const std::string& url) {
  files().remove(rt::Place::Documents, cacheName(url) + kSuffix);
}

void NativeFileProxy::clearCache() {
  files().clear(rt::Place::Documents);
  files().clear(rt::Place::Storage);
}

}  // namespace velora
