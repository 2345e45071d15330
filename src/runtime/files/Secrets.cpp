/*
 * Keeps one enciphered file for each account in a folder of the player's. get(), set() and
 * remove() begin with ready(), which reads the key file, or makes one, and keeps the key in
 * memory. derived() turns that key into others, one for the name of an account's file and one for
 * its content, so a lost key file makes all earlier secrets unreadable.
 */
#include "runtime/files/Secrets.h"

#include <fcntl.h>
#include <sodium.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>

#include "base/Log.h"

namespace velora::rt {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kFolder = "secrets/";

/// Reads the key, and takes it away from everybody else's eyes.
bool readKey(const fs::path& path, std::span<unsigned char> key) {
  // O_NOFOLLOW refuses a symbolic link, and O_NONBLOCK keeps a pipe of that name from blocking the
  // game. The checks below ask the open descriptor, so they concern the same file that is read.
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
  if (file < 0) return false;
  struct stat about {};
  const bool good = fstat(file, &about) == 0 && S_ISREG(about.st_mode) &&
                    about.st_size == static_cast<off_t>(key.size()) &&
                    ((about.st_mode & 077) == 0 || fchmod(file, 0600) == 0) &&
                    ::read(file, key.data(), key.size()) == static_cast<ssize_t>(key.size());
  close(file);
  return good;
}

/// Makes a key file, whole or not at all. One that another running game has just made is left in place.
void makeKey(const fs::path& path, std::span<unsigned char> key) {
  std::error_code failed;
  fs::create_directories(path.parent_path(), failed);
  randombytes_buf(key.data(), key.size());
  // Lies in the same folder as the key, since link() can't cross file systems.
  std::string unfinished = path.string() + "-XXXXXX";
  const int file = mkostemp(unfinished.data(), O_CLOEXEC);  // readable by this user only
  if (file < 0) return;
  const bool good =
      ::write(file, key.data(), key.size()) == static_cast<ssize_t>(key.size()) && fsync(file) == 0;
  close(file);
  // link() fails when the path exists, where a rename would replace it, so the first key made
  // stays.
  if (good && link(unfinished.c_str(), path.c_str()) != 0) trace("no new key for secrets");
  unlink(unfinished.c_str());
}

}  // namespace

Secrets::~Secrets() {
  if (key_) sodium_memzero(key_->data(), key_->size());
}

bool Secrets::ready() {
  if (key_) return true;
  // A result of 1 means that it was initialised before, so only a negative one is a failure.
  if (sodium_init() < 0) return false;
  const fs::path path = files_.path(Place::Player, std::string(kFolder) + "key");
  Key key;
  if (!readKey(path, key)) {
    // Without a key file the size can't be had and a new key is made. One of the wrong size is
    // removed first, as makeKey() would not replace it.
    std::error_code failed;
    const std::uintmax_t size = fs::file_size(path, failed);
    if (!failed && size == key.size())
      return false;  // whole but out of reach: perhaps the next run can read it
    if (!failed) {
      trace("damaged key; remembered secrets are lost");
      fs::remove(path, failed);
    }
    makeKey(path, key);
    // Read back from the disk, because another game's key may have come first and then holds for
    // both.
    if (!readKey(path, key)) return false;
  }
  key_ = key;
  sodium_memzero(key.data(), key.size());
  return true;
}

/// A key of its own for every use and account, so that one account's file is worth nothing under another's
/// name.
Secrets::Key Secrets::derived(std::string_view use, std::string_view account) const {
  const std::string text = std::string(use) + ':' + std::string(account);
  Key out;
  crypto_generichash(out.data(), out.size(), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                     key_->data(), key_->size());
  return out;
}

std::string Secrets::file(std::string_view account) const {
  const Key name = derived("name", account);
  // 16 bytes make 32 digits, and one more char holds the closing zero.
  char hex[33];
  return std::string(kFolder) + sodium_bin2hex(hex, sizeof hex, name.data(), 16);
}

std::optional<std::string> Secrets::get(std::string_view account) {
  if (!ready()) return {};
  const auto item = files_.read(Place::Player, file(account));
  // An item is nonce, check code and cipher text: 24 + 16 bytes come before the secret's own
  // length, so 45 bytes hold a secret of 5.
  constexpr std::size_t kHead = crypto_secretbox_NONCEBYTES, kExtra = kHead + crypto_secretbox_MACBYTES;
  if (!item || item->size() < kExtra) return {};
  std::string secret(item->size() - kExtra, '\0');
  if (crypto_secretbox_open_easy(reinterpret_cast<unsigned char*>(secret.data()), item->data() + kHead,
                                 item->size() - kHead, item->data(), derived("item", account).data()) != 0) {
    trace("a secret can't be deciphered");
    return {};
  }
  return secret;
}

bool Secrets::set(std::string_view account, std::string_view secret) {
  if (!ready()) return false;
  constexpr std::size_t kHead = crypto_secretbox_NONCEBYTES;
  Bytes item(kHead + crypto_secretbox_MACBYTES + secret.size());
  // Each set() draws a new nonce, as none may serve twice under one key. It is stored in front
  // because get() needs it.
  randombytes_buf(item.data(), kHead);
  crypto_secretbox_easy(item.data() + kHead, reinterpret_cast<const unsigned char*>(secret.data()),
                        secret.size(), item.data(), derived("item", account).data());
  files_.write(scope_, Place::Player, file(account), std::move(item));
  // True means handed over to Files; the outcome of the write isn't asked for.
  return true;
}

void Secrets::remove(std::string_view account) {
  // Without the key the file's name can't be worked out, so nothing is removed.
  if (ready()) files_.remove(Place::Player, file(account));
}

}  // namespace velora::rt
