#pragma once

// "versionData.dat" on the file server: what the newest version of the game is, signed by those who publish
// it.
//
// The game checks the signature (Ed25519) with a key that is built in, so nobody else can have anything
// installed, whatever server, address or cache it comes from. The private half never lies in the repository:
// the tool `publish` makes it, keeps it in a file of its maker's, and signs with it. The servers that the
// game brings along make a key of their own at each start. It counts for them alone: no setting can name it.

#include <array>
#include <optional>
#include <string>

#include "runtime/files/Bytes.h"

namespace velora {

/// The public half of the key that releases are signed with, as `publish key` prints it. While it is empty,
/// none has been made, and only the built-in servers can offer updates.
inline constexpr const char* kReleaseKey = "";

/// A private key for signing updates.
class UpdateKey {
 public:
  /// A new one, at random.
  UpdateKey();
  /// One that was kept. None for a text that is no key.
  static std::optional<UpdateKey> read(const std::string& text);
  std::string write() const;
  /// What games check with.
  std::string publicHalf() const;

 private:
  friend struct VersionData;
  std::array<unsigned char, 64> bytes_;
};

struct VersionData {
  std::string newestProgramVersion;  // numbers with dots between them
  std::string md5;                   // of the package, in hexadecimal; the game goes by `digest`
  std::uint32_t size = 0;            // of the package, in bytes
  rt::Bytes digest;                  // of the package (BLAKE2b)
  rt::Bytes signature;               // of version, size and digest

  /// What to publish for a package.
  static VersionData of(const std::string& version, const rt::Bytes& package, const UpdateKey& key);
  rt::Bytes write() const;
  static std::optional<VersionData> read(const rt::Bytes& file);

  bool signedBy(const std::string& publicHalf) const;
  bool fits(const rt::Bytes& package) const;

 private:
  rt::Bytes signedPart() const;
};

}  // namespace velora
