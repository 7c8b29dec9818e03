/*
 * Collects writes in open_ and turns them into a numbered record at the next take. A record then
 * waits in two queues at once: unflushed_ leads through takeUnflushed() and flush() into the
 * current file, unapplied_ through takeUnapplied() to the database. mutex_ is held for the short
 * steps in memory, while checksums and disk access happen outside it. recordsAfter() reads both
 * files back at a restart, and has to run before new records are written over them from offset 0.
 */
#include "server/storage/WriteAheadLog.h"

#include <fcntl.h>
#include <sodium.h>
#include <unistd.h>

#include <cstring>
#include <fstream>
#include <iterator>
#include <utility>

#include "server/upgrade/EarlierVersions.h"

namespace {

// In front of each record.
struct Header {
  // The fields go to the file as they lie in memory, 24 bytes without padding, so their order and
  // widths are the file format.
  int64_t number = 0;
  uint64_t size = 0;
  uint64_t checksum = 0;  // finds records that were only written in part
};

// The number goes into the key of the hash, so the checksum covers it as well as the record's
// bytes.
uint64_t checksumOf(int64_t number, std::string_view record) {
  static_assert(crypto_shorthash_BYTES == sizeof(uint64_t));
  unsigned char key[crypto_shorthash_KEYBYTES] = {};
  std::memcpy(key, &number, sizeof number);
  uint64_t checksum = 0;
  crypto_shorthash(reinterpret_cast<unsigned char*>(&checksum),
                   reinterpret_cast<const unsigned char*>(record.data()), record.size(), key);
  return checksum;
}

bool isIntact(const Header& header, std::string_view record) {
  return record.size() == header.size &&
         (header.checksum == checksumOf(header.number, record) ||
          header.checksum == earlierChecksum(header.number, record));
}

std::filesystem::path fileOf(const std::filesystem::path& database, int number) {
  return database.string() + "-late" + std::to_string(number + 1);
}

}  // namespace

std::map<int64_t, WriteBatch> WriteAheadLog::recordsAfter(int64_t lastApplied,
                                                          const std::filesystem::path& database) {
  std::map<int64_t, WriteBatch> records;
  for (const int file : {0, 1}) {
    std::ifstream stream(fileOf(database, file), std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
    std::string_view rest = bytes;
    for (Header header; rest.size() >= sizeof header;) {
      std::memcpy(&header, rest.data(), sizeof header);
      rest.remove_prefix(sizeof header);
      const std::string_view record = rest.substr(0, header.size);
      // substr() shortens a record that runs past the end of the file, and isIntact() then refuses
      // it by its size. Reading has to stop here, because the next record's start depends on a
      // size that may be wrong.
      if (!isIntact(header, record)) break;
      rest.remove_prefix(header.size);
      // In a file that was written over, older records can follow the new ones. The database
      // already holds them, so their numbers are at most lastApplied.
      if (header.number > lastApplied) {
        records.emplace(header.number, WriteBatch(std::string(record)));
      }
    }
  }
  // After a gap nothing was ever flushed: no client has an answer that relies on it.
  int64_t next = lastApplied;
  for (auto record = records.begin(); record != records.end(); ++record) {
    // With lastApplied 7 and the records 8, 9 and 11, next is 10 when 11 comes up, so 11 and all
    // after it are erased.
    if (record->first == ++next) continue;
    records.erase(record, records.end());
    break;
  }
  return records;
}

WriteAheadLog::WriteAheadLog(const std::filesystem::path& database, int64_t lastApplied)
    : lastRecord_(lastApplied) {
  for (const int file : {0, 1}) {
    const auto path = fileOf(database, file);
    // There is no O_TRUNC: old records stay in the file until flush() writes over them.
    files_[file] = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (files_[file] < 0) {
      throw StorageError("can't open " + path.string() + ": " + std::strerror(errno));
    }
  }
  // A new file is durable only once its directory entry is.
  const auto folder = std::filesystem::absolute(database).parent_path();
  const int directory = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (directory < 0) return;
  fsync(directory);
  close(directory);
}

WriteAheadLog::~WriteAheadLog() {
  for (const int file : files_) close(file);
}

void WriteAheadLog::append(const WriteBatch& writes) {
  const std::lock_guard lock(mutex_);
  open_.append(writes);
}

// The caller must hold mutex_. Without writes no number is used up, so the numbers stay free of
// gaps.
void WriteAheadLog::closeRecord() {
  if (open_.empty()) return;
  const auto record =
      std::make_shared<const Record>(Record{++lastRecord_, std::exchange(open_, {})});
  unflushed_.push_back(record);
  unapplied_.push_back(record);
}

WriteAheadLog::Unflushed WriteAheadLog::takeUnflushed() {
  Unflushed unflushed;
  std::vector<std::shared_ptr<const Record>> records;
  {
    const std::lock_guard lock(mutex_);
    closeRecord();
    records.swap(unflushed_);
    // File and offset are fixed under the lock, so a later switchFile() doesn't divert these
    // bytes. A record of 100 bytes moves end_ by 124, its header included.
    unflushed.file = files_[currentFile_];
    unflushed.offset = end_;
    for (const auto& record : records) {
      end_ += static_cast<int64_t>(sizeof(Header) + record->writes.bytes().size());
    }
  }
  for (const auto& record : records) {
    const std::string& bytes = record->writes.bytes();
    const Header header{record->number, bytes.size(), checksumOf(record->number, bytes)};
    unflushed.bytes.append(reinterpret_cast<const char*>(&header), sizeof header);
    unflushed.bytes += bytes;
  }
  return unflushed;
}

void WriteAheadLog::flush(const Unflushed& records) {
  if (records.bytes.empty()) return;
  std::string_view rest = records.bytes;
  for (int64_t offset = records.offset; !rest.empty();) {
    // pwrite() may take fewer bytes than offered, so the loop goes on with the rest at the
    // advanced offset.
    const ssize_t written = pwrite(records.file, rest.data(), rest.size(), offset);
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0)
      throw StorageError(std::string("can't write the storage's log: ") + std::strerror(errno));
    rest.remove_prefix(static_cast<size_t>(written));
    offset += written;
  }
  if (fdatasync(records.file) != 0) {
    throw StorageError(std::string("can't write the storage's log: ") + std::strerror(errno));
  }
}

WriteAheadLog::Unapplied WriteAheadLog::takeUnapplied() {
  std::vector<std::shared_ptr<const Record>> records;
  Unapplied unapplied;
  {
    const std::lock_guard lock(mutex_);
    closeRecord();
    records.swap(unapplied_);
    // Read under the same lock as the swap, so the number belongs to exactly the writes taken.
    unapplied.lastRecord = lastRecord_;
  }
  for (const auto& record : records) unapplied.writes.append(record->writes);
  return unapplied;
}

void WriteAheadLog::switchFile() {
  const std::lock_guard lock(mutex_);
  // Whatever was flushed to the old file is by now in unapplied_ or was taken before. So a
  // takeUnapplied() after the switch covers all of that file.
  currentFile_ = 1 - currentFile_;
  end_ = 0;
}
