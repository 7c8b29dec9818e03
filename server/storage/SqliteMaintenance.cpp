#include "server/storage/SqliteMaintenance.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <chrono>
#include <memory>
#include <thread>

#include "server/storage/Storage.h"

namespace {

constexpr uintmax_t spareRoom = 64 * 1024 * 1024;
constexpr int pagesAtOnce = 256;  // 1 MB of a backup

struct File {
  explicit File(int number) : number(number) {}
  ~File() { close(number); }
  File(const File&) = delete;
  const int number;
};

using Database = std::unique_ptr<sqlite3, decltype(&sqlite3_close)>;

Database open(const std::filesystem::path& file) {
  sqlite3* database = nullptr;
  const int result = sqlite3_open(file.c_str(), &database);
  Database opened(database, sqlite3_close);
  if (result != SQLITE_OK) {
    throw StorageError("can't open " + file.string() + ": " + sqlite3_errmsg(database));
  }
  sqlite3_busy_timeout(database, 10'000);
  return opened;
}

int64_t sizeOf(sqlite3* database) {
  int64_t size = 1;
  for (const char* factor : {"PRAGMA page_count", "PRAGMA page_size"}) {
    const auto multiply = [](void* size, int, char** values, char**) {
      *static_cast<int64_t*>(size) *= std::atoll(values[0]);
      return 0;
    };
    sqlite3_exec(database, factor, multiply, &size, nullptr);
  }
  return size;
}

bool isSound(sqlite3* database) {
  bool sound = false;
  const auto note = [](void* sound, int, char** values, char**) {
    *static_cast<bool*>(sound) = std::string_view(values[0]) == "ok";
    return 0;
  };
  sqlite3_exec(database, "PRAGMA quick_check(1)", note, &sound, nullptr);
  return sound;
}

}  // namespace

SqliteMaintenance::SqliteMaintenance(const std::filesystem::path& file)
    : database_(open(file).release()) {}

SqliteMaintenance::~SqliteMaintenance() {
  sqlite3_close(database_);
}

void SqliteMaintenance::checkpoint() {
  // Passive: it never waits for a reader or writer. The next one copies what this one leaves.
  sqlite3_wal_checkpoint_v2(database_, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

void SqliteMaintenance::backUp(const std::filesystem::path& copy) {
  // The game may need room on the same disk meanwhile.
  const auto needed = static_cast<uintmax_t>(sizeOf(database_)) / 10 * 11 + spareRoom;
  const auto free = std::filesystem::space(std::filesystem::absolute(copy).parent_path()).available;
  if (free < needed) {
    throw StorageError("it needs " + std::to_string(needed >> 20) + " MB, and " +
                       std::to_string(free >> 20) + " MB are free");
  }
  const std::filesystem::path part = copy.string() + ".part";
  try {
    write(part);
  } catch (...) {
    std::filesystem::remove(part);
    throw;
  }
  std::filesystem::rename(part, copy);
}

// The game waits for the disk with each of its answers. If much of the copy had gathered in the
// machine's memory, it would wait for that as well: so it goes to the disk bit by bit, with pauses.
void SqliteMaintenance::copyTo(sqlite3* target, const std::filesystem::path& part) {
  const File file(::open(part.c_str(), O_RDWR | O_CLOEXEC));
  sqlite3_exec(target, "PRAGMA synchronous = OFF; PRAGMA journal_mode = OFF", nullptr, nullptr,
               nullptr);
  // All steps copy what the database holds now, whatever the game writes meanwhile.
  sqlite3_exec(database_, "BEGIN; SELECT 1 FROM sqlite_schema", nullptr, nullptr, nullptr);
  sqlite3_backup* backup = sqlite3_backup_init(target, "main", database_, "main");
  int step = SQLITE_OK;
  while (backup && step == SQLITE_OK) {
    const auto start = std::chrono::steady_clock::now();
    step = sqlite3_backup_step(backup, pagesAtOnce);
    if (fdatasync(file.number) != 0) step = SQLITE_IOERR;
    std::this_thread::sleep_for(std::chrono::steady_clock::now() - start);
  }
  const int result = sqlite3_backup_finish(backup);
  sqlite3_exec(database_, "COMMIT", nullptr, nullptr, nullptr);
  if (step != SQLITE_DONE || result != SQLITE_OK) {
    throw StorageError("can't write " + part.string() + ": " + sqlite3_errmsg(target));
  }
}

void SqliteMaintenance::write(const std::filesystem::path& part) {
  std::filesystem::remove(part);
  {
    const Database target = open(part);
    copyTo(target.get(), part);
    // A copy is a single file, without a log beside it.
    sqlite3_exec(target.get(), "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr);
    if (!isSound(target.get())) {
      throw StorageError(part.string() + " is damaged; the storage itself probably is too");
    }
  }
}
