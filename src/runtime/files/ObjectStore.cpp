/*
 * Keeps each value as one deflated file: save() encodes and then deflates, load() goes the other
 * way, and Files does the reading and writing.
 */
#include "runtime/files/ObjectStore.h"

#include "base/Log.h"
#include "runtime/files/Zlib.h"

namespace velora::rt {

std::string ObjectStore::file(std::string_view name) const {
  return folder_ + '/' + std::string(name);
}

Stored ObjectStore::load(std::string_view name) {
  const auto bytes = files_.read(place_, file(name));
  if (!bytes) return {};
  // Bytes that don't inflate and bytes that don't decode end alike, in the renaming below.
  if (const auto plain = inflated(*bytes)) {  // which also compares the check sum
    if (auto value = decode(*plain)) return {Stored::State::Found, std::move(*value)};
  }
  const std::filesystem::path path = files_.path(place_, file(name));
  trace("damaged file, kept as ", path.string(), ".damaged");
  // With an error code the rename doesn't throw; the caller hears Damaged even when it fails.
  std::error_code failed;
  std::filesystem::rename(path, path.string() + ".damaged", failed);
  return {Stored::State::Damaged, {}};
}

Subscription ObjectStore::save(Scope& scope, std::string_view name, const Value& value,
                               std::function<void(bool)> done) {
  return files_.write(scope, place_, file(name), deflated(encode(value)), std::move(done));
}

void ObjectStore::remove(std::string_view name) {
  files_.remove(place_, file(name));
}

}  // namespace velora::rt
