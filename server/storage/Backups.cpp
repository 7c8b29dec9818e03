#include "server/storage/Backups.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <ctime>
#include <iomanip>
#include <sstream>
#include <vector>

#include "server/storage/Storage.h"

namespace {

constexpr size_t mostCopies = 7;
constexpr const char* format = "%Y%m%d-%H%M%S";  // UTC: sorting by name sorts by time

std::string nameAt(Time now) {
  const std::time_t seconds = now;
  std::tm time{};
  gmtime_r(&seconds, &time);
  std::ostringstream name;
  name << std::put_time(&time, format) << ".sqlite";
  return name.str();
}

// The time that a file's name begins with.
Time timeOf(const std::filesystem::path& file) {
  std::tm time{};
  std::istringstream(file.filename().string()) >> std::get_time(&time, format);
  return timegm(&time);
}

bool isCopy(const std::filesystem::path& file) {
  return file.filename() == nameAt(timeOf(file));
}

std::vector<std::filesystem::path> copiesIn(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> copies;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (isCopy(entry.path())) copies.push_back(entry.path());
  }
  std::sort(copies.begin(), copies.end());
  return copies;
}

}  // namespace

Backups::Backups(std::filesystem::path folder, const std::filesystem::path& storage)
    : folder_(std::move(folder)) {
  std::filesystem::create_directories(folder_);
  const auto file = std::filesystem::weakly_canonical(std::filesystem::absolute(storage));
  if (isCopy(file) && file.parent_path() == std::filesystem::canonical(folder_)) {
    throw StorageError(file.string() + " would pass for a backup: give it another name");
  }
  lock_ = open(folder_.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (flock(lock_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
    close(lock_);
    throw StorageError("another server has its backups in " + folder_.string());
  }
  for (const auto& entry : std::filesystem::directory_iterator(folder_)) {
    // SQLite may have put a journal beside it.
    if (entry.path().filename().string().starts_with(nameAt(timeOf(entry.path())) + ".part")) {
      std::filesystem::remove(entry.path());
    }
  }
}

Backups::~Backups() {
  close(lock_);
}

Time Backups::last() const {
  const auto copies = copiesIn(folder_);
  return copies.empty() ? 0 : timeOf(copies.back());
}

void Backups::make(const Storage& storage, Time now) const {
  const auto fresh = folder_ / nameAt(now);
  storage.backUp(fresh);
  const auto copies = copiesIn(folder_);
  for (size_t i = 0; i + mostCopies < copies.size(); ++i) {
    if (copies[i] != fresh) std::filesystem::remove(copies[i]);  // others may be of a wrong clock
  }
}
