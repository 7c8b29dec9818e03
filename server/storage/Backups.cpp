#include "server/storage/Backups.h"

#include <algorithm>
#include <ctime>
#include <iomanip>
#include <sstream>
#include <vector>

#include "server/storage/Storage.h"

namespace {

constexpr size_t mostCopies = 7;
constexpr const char* format = "%Y%m%d-%H%M%S";  // UTC: sorting by name sorts by time

std::vector<std::filesystem::path> copiesIn(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> copies;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() == ".sqlite") copies.push_back(entry.path());
  }
  std::sort(copies.begin(), copies.end());
  return copies;
}

}  // namespace

Backups::Backups(const Storage& storage, std::filesystem::path folder)
    : storage_(storage), folder_(std::move(folder)) {
  std::filesystem::create_directories(folder_);
}

Time Backups::last() const {
  const auto copies = copiesIn(folder_);
  if (copies.empty()) return 0;
  std::tm time{};
  std::istringstream(copies.back().stem().string()) >> std::get_time(&time, format);
  return timegm(&time);
}

void Backups::removeUnfinished(const std::filesystem::path& folder) {
  if (!std::filesystem::exists(folder)) return;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    // SQLite may have put a journal beside it.
    if (entry.path().filename().string().find(".sqlite.part") != std::string::npos) {
      std::filesystem::remove(entry.path());
    }
  }
}

void Backups::make(Time now) const {
  const std::time_t seconds = now;
  std::tm time{};
  gmtime_r(&seconds, &time);
  std::ostringstream name;
  name << std::put_time(&time, format) << ".sqlite";
  storage_.backUp(folder_ / name.str());
  const auto copies = copiesIn(folder_);
  for (size_t i = 0; i + mostCopies < copies.size(); ++i) std::filesystem::remove(copies[i]);
}
