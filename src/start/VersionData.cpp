/*
 * Makes, writes, reads and checks the announcement of a new version. A publisher's UpdateKey signs
 * the version, size and digest of a package in of(), and write() packs the result for the file
 * server. On the other side read() only unpacks it: signedBy() must be asked before its fields
 * count, and fits() before a downloaded package does.
 */
#include "start/VersionData.h"

#include <sodium.h>

#include <stdexcept>

#include "features/login/kit/LoginCipher.h"
#include "runtime/files/Value.h"
#include "runtime/files/Zlib.h"

namespace velora {

namespace {

std::string hexOf(std::span<const unsigned char> bytes) {
  // One character more than the digits, for the zero that sodium writes at the end; it is taken
  // off again below. The bytes 0x0A 0xFF give "0aff".
  std::string text(bytes.size() * 2 + 1, '\0');
  sodium_bin2hex(text.data(), text.size(), bytes.data(), bytes.size());
  text.pop_back();
  return text;
}

/// Whether the text is exactly these bytes in hexadecimal, with blanks around them at most.
bool readHex(const std::string& text, std::span<unsigned char> bytes) {
  std::size_t size = 0;
  // A text that is too short decodes without an error, so the length is compared as well: 62
  // digits are 31 bytes and no public key of 32.
  return sodium_hex2bin(bytes.data(), bytes.size(), text.data(), text.size(), " \r\n", &size, nullptr) == 0 &&
         size == bytes.size();
}

rt::Bytes digestOf(const rt::Bytes& package) {
  rt::Bytes digest(crypto_generichash_BYTES);
  crypto_generichash(digest.data(), digest.size(), package.data(), package.size(), nullptr, 0);
  return digest;
}

}  // namespace

UpdateKey::UpdateKey() {
  static_assert(sizeof bytes_ == crypto_sign_SECRETKEYBYTES);
  if (sodium_init() < 0) throw std::runtime_error("sodium doesn't start");
  unsigned char publicHalf[crypto_sign_PUBLICKEYBYTES];
  // The public half is dropped here because the 64 bytes of the secret key contain it;
  // publicHalf() takes it from there.
  crypto_sign_keypair(publicHalf, bytes_.data());
}

std::optional<UpdateKey> UpdateKey::read(const std::string& text) {
  // Starts as a fresh random pair, which also gets sodium going, and is then overwritten. If the
  // text can't be read, the pair is thrown away.
  UpdateKey key;
  return readHex(text, key.bytes_) ? std::optional(key) : std::nullopt;
}

std::string UpdateKey::write() const {
  return hexOf(bytes_);
}

std::string UpdateKey::publicHalf() const {
  unsigned char half[crypto_sign_PUBLICKEYBYTES];
  crypto_sign_ed25519_sk_to_pk(half, bytes_.data());
  return hexOf(half);
}

VersionData VersionData::of(const std::string& version, const rt::Bytes& package, const UpdateKey& key) {
  VersionData data{version, hexOf(login::md5(package)), static_cast<std::uint32_t>(package.size()),
                   digestOf(package), rt::Bytes(crypto_sign_BYTES)};
  // The signature is not part of what is signed, so its place can still be filled with zeros here.
  const rt::Bytes part = data.signedPart();
  crypto_sign_detached(data.signature.data(), nullptr, part.data(), part.size(), key.bytes_.data());
  return data;
}

rt::Bytes VersionData::signedPart() const {
  // Signer and checker must build exactly these bytes. Another order, type or field makes every
  // signature given before invalid.
  return rt::encode(rt::List{"Velora update", newestProgramVersion, size, digest});
}

bool VersionData::signedBy(const std::string& publicHalf) const {
  unsigned char key[crypto_sign_PUBLICKEYBYTES];
  const rt::Bytes part = signedPart();
  // The length is checked before verifying, which reads crypto_sign_BYTES from the signature
  // however short it is.
  return sodium_init() >= 0 && signature.size() == crypto_sign_BYTES && readHex(publicHalf, key) &&
         crypto_sign_verify_detached(signature.data(), part.data(), part.size(), key) == 0;
}

bool VersionData::fits(const rt::Bytes& package) const {
  // The size is compared first, so a package of the wrong length is not hashed at all.
  return package.size() == size && digestOf(package) == digest;
}

rt::Bytes VersionData::write() const {
  return rt::deflated(rt::encode(rt::Object{"VersionData",
                                            {{"newestProgramVersion", newestProgramVersion},
                                             {"md5", md5},
                                             {"size", size},
                                             {"digest", digest},
                                             {"signature", signature}}}));
}

std::optional<VersionData> VersionData::read(const rt::Bytes& file) {
  // The limit of 65,536 bytes keeps a small file from unpacking into a huge one.
  const auto plain = rt::inflated(file, 1 << 16);
  const auto value = plain ? rt::decode(*plain) : std::nullopt;
  if (!value || value->object().className != "VersionData") return std::nullopt;
  return VersionData{value->field("newestProgramVersion").text(), value->field("md5").text(),
                     static_cast<std::uint32_t>(value->field("size").integer()),
                     value->field("digest").bytes(), value->field("signature").bytes()};
}

}  // namespace velora
