#include "sandbox/Store.h"

#include <sqlite3.h>

#include <ctime>
#include <stdexcept>

#include "base/Log.h"

namespace velora::sandbox {

namespace {

[[noreturn]] void fail(sqlite3* base) {
  throw std::runtime_error(std::string("the world's file: ") + sqlite3_errmsg(base));
}

/// One question to the file; `?` in it take the values in their order.
class Query {
 public:
  Query(sqlite3* base, const char* sql) : base_(base) {
    if (sqlite3_prepare_v2(base, sql, -1, &statement_, nullptr) != SQLITE_OK) fail(base);
  }
  ~Query() { sqlite3_finalize(statement_); }
  Query(const Query&) = delete;
  Query& operator=(const Query&) = delete;

  Query& with(std::uint32_t number) {
    sqlite3_bind_int64(statement_, ++bound_, number);
    return *this;
  }
  /// The text has to last until the next row is asked for.
  Query& with(const std::string& text) {
    sqlite3_bind_text(statement_, ++bound_, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    return *this;
  }
  /// False after the last row.
  bool next() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) fail(base_);
    return result == SQLITE_ROW;
  }
  void again() {
    sqlite3_reset(statement_);
    bound_ = 0;
  }
  std::string text(int column) const {
    const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return {bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(statement_, column))};
  }

 private:
  sqlite3* base_;
  sqlite3_stmt* statement_ = nullptr;
  int bound_ = 0;
};

std::string timeNow() {
  const std::time_t now = std::time(nullptr);
  char text[32];
  std::strftime(text, sizeof text, "%Y-%m-%d-%H%M%S", std::localtime(&now));
  return text;
}

/// What was written last may still lie in a second file beside the first.
std::filesystem::path setFileAside(const std::filesystem::path& file) {
  std::filesystem::path aside = file;
  aside.replace_filename(file.stem().string() + "-damaged-" + timeNow());
  for (int more = 2; std::filesystem::exists(aside.string() + file.extension().string()); ++more) {
    aside.replace_filename(file.stem().string() + "-damaged-" + timeNow() + "-" + std::to_string(more));
  }
  aside += file.extension();
  std::filesystem::rename(file, aside);
  std::error_code none;
  std::filesystem::rename(file.string() + "-wal", aside.string() + "-wal", none);
  return aside;
}

}  // namespace

Store::Store(const std::filesystem::path& file) {
  namespace fs = std::filesystem;
  if (file.empty()) {
    open(":memory:");
    return;
  }
  fs::create_directories(file.parent_path());
  if (fs::exists(file)) {
    std::error_code none;
    if (fs::file_size(file, none) != 0 && open(file.string())) return;
    base_.reset();
    damaged_ = setFileAside(file);
    trace("sandbox: the world's file was damaged; it lies in ", damaged_.string(), " now");
  }
  create(file);
}

void Store::create(const std::filesystem::path& file) {
  const std::string unfinished = file.string() + ".new";
  // What a killed program had written last may lie beside a file that is gone. It would be read into this
  // one.
  for (const std::string& old : {unfinished, unfinished + "-wal", file.string() + "-wal"}) {
    std::filesystem::remove(old);
  }
  const bool made = open(unfinished);
  base_.reset();
  if (made) std::filesystem::rename(unfinished, file);
  if (!made || !open(file.string())) throw std::runtime_error("the world's file cannot be made");
}

void Store::Close::operator()(sqlite3* base) const {
  sqlite3_close(base);
}

/// False for a damaged file.
bool Store::open(const std::string& file) {
  sqlite3* base = nullptr;
  const int opened = sqlite3_open(file.c_str(), &base);
  base_.reset(base);
  if (opened != SQLITE_OK) fail(base);
  sqlite3_busy_timeout(base, 2000);  // another program may be about to close it
  try {
    // The last steps may be lost when the machine loses its power, but never half of one. What a program has
    // written outlives it in any case.
    run("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    run("CREATE TABLE IF NOT EXISTS kept (owner INTEGER, name TEXT, text TEXT, PRIMARY KEY (owner, name))"
        " WITHOUT ROWID");
    Query check(base, "PRAGMA quick_check(1)");
    return check.next() && check.text(0) == "ok";
  } catch (const std::runtime_error&) {
    const int why = sqlite3_errcode(base);
    if (why == SQLITE_CORRUPT || why == SQLITE_NOTADB) return false;
    throw;
  }
}

void Store::run(const char* sql) {
  if (sqlite3_exec(base_.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK) fail(base_.get());
}

bool Store::has(std::uint32_t owner) const {
  return Query(base_.get(), "SELECT 1 FROM kept WHERE owner = ? LIMIT 1").with(owner).next();
}

Store::Texts Store::read(std::uint32_t owner) const {
  Texts texts;
  Query rows(base_.get(), "SELECT name, text FROM kept WHERE owner = ?");
  rows.with(owner);
  while (rows.next()) texts.emplace(rows.text(0), rows.text(1));
  return texts;
}

void Store::write(const std::vector<Change>& changes) {
  run("BEGIN");
  try {
    Query row(base_.get(), "INSERT OR REPLACE INTO kept VALUES (?, ?, ?)");
    for (const Change& change : changes) {
      row.with(change.owner).with(change.name).with(change.text).next();
      row.again();
    }
    run("COMMIT");
  } catch (const std::runtime_error&) {
    sqlite3_exec(base_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

void Store::setAside(std::uint32_t owner, const std::string& name) {
  trace("sandbox: ", name, " of ", owner, " cannot be read any more");
  const std::string aside = name + " until " + timeNow();
  Query(base_.get(), "UPDATE OR REPLACE kept SET name = ? WHERE owner = ? AND name = ?")
      .with(aside)
      .with(owner)
      .with(name)
      .next();
}

}  // namespace velora::sandbox
