/*
 * Maps places and names to paths below the game's folders, and reads, writes and deletes files
 * there. write() queues the bytes, one background thread puts them on the disk through
 * replaceFile(), and poll() hands the outcomes to the callbacks on its caller's thread. The lists
 * of waiting and ended writes are shared under one mutex. Reads look into the waiting list before
 * the disk, while list(), remove() and clear() first wait until it is empty.
 */
#include "runtime/files/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "base/Attempt.h"
#include "base/Log.h"

namespace velora::rt {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kUnfinished = ".unfinished-";  // begins the name of a file that is being written
constexpr std::string_view kScheme = "file://";

fs::path tidy(const fs::path& folder) {
  // One spelling for each folder, "/data/x/../game/" becoming "/data/game", since write() and
  // readAddress() compare paths as text or part by part.
  std::string path = fs::absolute(folder).lexically_normal().string();
  while (path.size() > 1 && path.ends_with('/')) path.pop_back();
  return path;
}

/// The name without any step that could lead out of its folder.
std::string tame(std::string_view name) {
  std::string out;
  while (!name.empty()) {
    const std::size_t end = std::min(name.find('/'), name.size());
    const std::string_view part = name.substr(0, end);
    name.remove_prefix(std::min(end + 1, name.size()));
    // Such steps are dropped, not followed: "a/../b//c" becomes "a/b/c", and ".." alone becomes an
    // empty name.
    if (part.empty() || part == "." || part == "..") continue;
    if (!out.empty()) out += '/';
    out += part;
  }
  // A zero byte would cut the name short where it is passed on as a C string.
  std::replace(out.begin(), out.end(), '\0', '_');
  return out;
}

bool writeAll(int file, ByteView bytes) {
  while (!bytes.empty()) {
    // The system may take fewer bytes than it is given, so the loop goes on with the rest. An
    // interrupted call is simply repeated.
    const ssize_t count = ::write(file, bytes.data(), bytes.size());
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return false;
    bytes = bytes.subspan(static_cast<std::size_t>(count));
  }
  return true;
}

/// Deletes what killed games have left behind in a folder. Whoever still writes holds a lock.
void clearUnfinished(const fs::path& folder) {
  std::error_code failed;
  for (fs::directory_iterator entry(folder, failed), end; !failed && entry != end; entry.increment(failed)) {
    if (!entry->path().filename().string().starts_with(kUnfinished)) continue;
    // Links aren't followed, and a pipe of that name can't make the opening wait.
    const int file = open(entry->path().c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK);
    if (file < 0) continue;
    if (flock(file, LOCK_EX | LOCK_NB) == 0) unlink(entry->path().c_str());
    close(file);
  }
}

/// A new file beside the one that it will replace, locked while it is open. -1 when none can be made.
int beginFile(const fs::path& folder, std::string& name) {
  while (true) {
    // mkostemp() writes the real name over the X's, and the caller gets it through `name`. Being
    // in the same folder, the file can later be renamed onto the old one.
    name = (folder / kUnfinished).string() + "XXXXXX";
    const int file = mkostemp(name.data(), O_CLOEXEC);
    if (file < 0) return file;
    flock(file, LOCK_EX);
    struct stat about {};
    if (fstat(file, &about) != 0 || about.st_nlink > 0) return file;
    close(file);  // another game has cleared it away before it was locked
  }
}

/// Writes beside the old file, then takes its place.
bool replaceFile(const fs::path& path, ByteView bytes) {
  std::error_code failed;
  // A failure here isn't looked at, because beginFile() then fails for want of a folder.
  fs::create_directories(path.parent_path(), failed);
  clearUnfinished(path.parent_path());
  std::string unfinished;
  const int file = beginFile(path.parent_path(), unfinished);
  if (file < 0) return false;
  // The order matters: the bytes must be on the disk before the rename, or a power failure could
  // leave the final name on an incomplete file. The first step that fails stops the rest, and the
  // old file stays.
  const bool good =
      writeAll(file, bytes) && fsync(file) == 0 && rename(unfinished.c_str(), path.c_str()) == 0;
  close(file);  // not before it has its name: the lock ends with this
  if (!good) {
    unlink(unfinished.c_str());
    return false;
  }
  if (const int folder = open(path.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); folder >= 0) {
    fsync(folder);  // the new name lasts, too
    close(folder);
  }
  return true;
}

fs::path userFolder(const char* variable, const char* usual) {
  // Only an absolute path counts. After the variable comes HOME, then the user's entry in the
  // system's list, then /tmp.
  if (const char* set = std::getenv(variable); set && *set == '/') return set;
  const char* home = std::getenv("HOME");
  if (!home || *home != '/') {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return fs::path(home) / usual;
}

}  // namespace

Folders Folders::ofUser(fs::path application) {
  const fs::path cache = userFolder("XDG_CACHE_HOME", ".cache") / "velora";
  return {std::move(application), cache / "documents", cache / "storage",
          userFolder("XDG_DATA_HOME", ".local/share") / "velora"};
}

Folders Folders::below(const fs::path& root) {
  return {root / "application", root / "documents", root / "storage", root / "player"};
}

Files::Files(Folders folders)
    : folders_{tidy(folders.application), tidy(folders.documents), tidy(folders.storage),
               tidy(folders.player)} {}

Files::~Files() {
  finish();
  {
    // Set under the lock, so that the writer can't miss it between testing its condition and
    // falling asleep. Outcomes that no poll() has fetched by now are dropped without a callback.
    const std::lock_guard lock(mutex_);
    closing_ = true;
  }
  changed_.notify_all();
  if (writer_.joinable()) writer_.join();
}

const fs::path& Files::folder(Place place) const {
  switch (place) {
    case Place::Application:
      return folders_.application;
    case Place::Documents:
      return folders_.documents;
    case Place::Storage:
      return folders_.storage;
    case Place::Player:
      break;
  }
  return folders_.player;
}

fs::path Files::path(Place place, std::string_view name) const {
  return folder(place) / tame(name);
}

std::string Files::address(Place place, std::string_view name) const {
  return std::string(kScheme) + path(place, name).string();
}

std::shared_ptr<const Bytes> Files::underWay(const fs::path& path) const {
  const std::lock_guard lock(mutex_);
  // From the newest back: with two writes to one file under way, the later one is what a reader
  // must see. The shared bytes outlive the lock and the write.
  for (auto write = waiting_.rbegin(); write != waiting_.rend(); ++write) {
    if ((*write)->path == path) return (*write)->bytes;
  }
  return nullptr;
}

bool Files::exists(Place place, std::string_view name) const {
  const fs::path file = path(place, name);
  std::error_code failed;
  return underWay(file) || fs::is_regular_file(file, failed);
}

std::optional<std::uintmax_t> Files::size(Place place, std::string_view name) const {
  const fs::path file = path(place, name);
  if (const auto bytes = underWay(file)) return bytes->size();
  std::error_code failed;
  if (!fs::is_regular_file(file, failed)) return {};
  const std::uintmax_t size = fs::file_size(file, failed);
  if (failed) return {};
  return size;
}

std::optional<Bytes> Files::read(Place place, std::string_view name) const {
  return readPath(path(place, name));
}

std::optional<Bytes> Files::readPath(const fs::path& path) const {
  if (const auto bytes = underWay(path)) return *bytes;
  std::error_code failed;
  if (!fs::is_regular_file(path, failed)) return {};
  const std::uintmax_t size = fs::file_size(path, failed);
  std::ifstream in(path, std::ios::binary);
  if (failed || !in) return {};
  Bytes bytes(size);
  in.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size));
  // A file that got shorter since its size was taken counts as unreadable. An empty one gives
  // empty bytes, not none.
  if (in.gcount() != static_cast<std::streamsize>(size)) return {};
  return bytes;
}

std::optional<Bytes> Files::readAddress(std::string_view address) const {
  if (!address.starts_with(kScheme)) return {};
  // Steps such as ".." are resolved before the comparison, or an address could begin with a folder
  // and still lead out of it.
  const fs::path path = fs::path(address.substr(kScheme.size())).lexically_normal();
  for (const fs::path* folder :
       {&folders_.application, &folders_.documents, &folders_.storage, &folders_.player}) {
    // The added slash keeps "/data/game2/x" from passing as something in "/data/game".
    if (path.string().starts_with(folder->string() + '/')) return readPath(path);
  }
  return {};
}

std::vector<std::string> Files::list(Place place, std::string_view folder) {
  // The listing comes from the disk alone, so waiting files must get there first. This blocks the
  // caller.
  finish();
  std::vector<std::string> names;
  std::error_code failed;
  for (fs::directory_iterator entry(path(place, folder), failed), end; !failed && entry != end;
       entry.increment(failed)) {
    std::string name = entry->path().filename().string();
    if (!name.starts_with(kUnfinished)) names.push_back(std::move(name));
  }
  std::sort(names.begin(), names.end());
  return names;
}

Subscription Files::write(Scope& scope, Place place, std::string_view name, Bytes bytes,
                          std::function<void(bool)> done) {
  auto write = std::make_shared<Write>();
  write->path = path(place, name);
  write->bytes = std::make_shared<const Bytes>(std::move(bytes));
  write->subscription = scope.hold(Subscription::open());
  write->done = std::move(done);
  Subscription subscription = write->subscription;
  const std::lock_guard lock(mutex_);
  // A name that tame() leaves empty gives the folder itself with a slash at its end. Such writes,
  // and those to the shipped files, skip the writer with `written` still false, so the refusal
  // reaches `done` through poll() like other failures.
  if (place == Place::Application || write->path == folder(place) / "") {
    ended_.push_back(std::move(write));
    return subscription;
  }
  waiting_.push_back(std::move(write));
  // The new thread waits for the mutex until this call returns, and then finds the write in the
  // list.
  if (!writer_.joinable()) writer_ = std::thread([this] { work(); });
  changed_.notify_all();
  return subscription;
}

void Files::work() {
  std::unique_lock lock(mutex_);
  while (true) {
    changed_.wait(lock, [this] { return closing_ || !waiting_.empty(); });
    // Nothing waiting means that closing_ woke it, so the thread ends only once the list is empty.
    if (waiting_.empty()) return;
    Write& write = *waiting_.front();  // stays in the list, which holds it, until it has ended
    // The disk can be slow; without the lock, others can read and queue more writes meanwhile.
    lock.unlock();
    const bool written = replaceFile(write.path, *write.bytes);
    lock.lock();
    write.written = written;
    ended_.push_back(std::move(waiting_.front()));
    // Only now, after the rename, does underWay() stop finding the bytes, so a reader sees no gap
    // between them and the new file.
    waiting_.pop_front();
    changed_.notify_all();
  }
}

void Files::finish() {
  std::unique_lock lock(mutex_);
  changed_.wait(lock, [this] { return waiting_.empty(); });
}

void Files::poll() {
  std::vector<std::shared_ptr<Write>> ended;
  {
    const std::lock_guard lock(mutex_);
    // Taken out under the lock but called without it, because a callback may call write(), which
    // locks the same mutex.
    ended.swap(ended_);
  }
  for (const auto& write : ended) {
    if (!write->written) trace("file not written: ", write->path.string());
    // The caller has lost interest: the file was still written, but `done` isn't called.
    if (!write->subscription.active()) continue;
    write->subscription.end();
    if (write->done) attempt("a written file", write->done, write->written);
  }
}

bool Files::remove(Place place, std::string_view name) {
  const std::string tamed = tame(name);
  // An empty name would mean the whole place; that is left to clear().
  if (place == Place::Application || tamed.empty()) return false;
  // A write still waiting would otherwise bring the file back after it was deleted.
  finish();
  std::error_code failed;
  fs::remove_all(folder(place) / tamed, failed);
  return !failed;
}

bool Files::clear(Place place) {
  if (place == Place::Application) return false;
  finish();
  bool cleared = true;
  std::error_code failed;
  // Collected first, so that the folder doesn't change while it is being walked through.
  std::vector<fs::path> entries;
  for (fs::directory_iterator entry(folder(place), failed), end; !failed && entry != end;
       entry.increment(failed)) {
    entries.push_back(entry->path());
  }
  for (const fs::path& entry : entries) {
    fs::remove_all(entry, failed);
    // One failure makes the answer false, but the remaining entries are still tried.
    cleared = cleared && !failed;
  }
  return cleared;
}

}  // namespace velora::rt
