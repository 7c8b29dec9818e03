/*
 * Gathers writes in added_, closes them into numbered batches and passes each batch on twice:
 * through unsaved() and save() to a file, and through take() to whoever puts it in its place. The
 * two ways share the batches by pointer, so neither has to wait for the other. left() finds at a
 * start what had been saved but not placed; it has to read the files before save() writes over
 * them from the beginning.
 */
#include "server/storage/WriteLog.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstring>
#include <fstream>
#include <iterator>
#include <utility>

namespace {

// Before each batch.
struct Head {
  // Copied to the file byte for byte, so the three fields and their order are the format that
  // left() expects.
  int64_t number = 0;
  uint64_t size = 0;
  uint64_t sum = 0;  // by which a batch is known that was written in part
};

// Starts from the number and the size, then mixes in eight bytes at a time and the remainder one
// by one: 19 bytes make two words and three single bytes.
uint64_t sumOf(int64_t number, std::string_view bytes) {
  uint64_t sum = static_cast<uint64_t>(number) ^ bytes.size();
  const auto add = [&sum](uint64_t word) {
    sum = (sum ^ word) * 0x9e3779b97f4a7c15;
    // A multiplication carries bits only upwards; this brings the high half back into the low one
    // before the next word.
    sum ^= sum >> 32;
  };
  for (; bytes.size() >= sizeof sum; bytes.remove_prefix(sizeof sum)) {
    uint64_t word;
    std::memcpy(&word, bytes.data(), sizeof word);
    add(word);
  }
  for (const char byte : bytes) add(static_cast<unsigned char>(byte));
  return sum;
}

// For the storage "game" and number 0 this is "game-late1". WriteAheadLog.cpp builds the same
// names.
std::filesystem::path fileOf(const std::filesystem::path& storage, int number) {
  return storage.string() + "-late" + std::to_string(number + 1);
}

}  // namespace

// Either file may hold the older batches, so the map puts them in the order of their numbers. A
// file that doesn't exist reads as empty.
std::map<int64_t, Writes> WriteLog::left(const std::filesystem::path& storage, int64_t placed) {
  std::map<int64_t, Writes> found;
  for (const int file : {0, 1}) {
    std::ifstream stream(fileOf(storage, file), std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
    std::string_view rest = bytes;
    for (Head head; rest.size() >= sizeof head;) {
      std::memcpy(&head, rest.data(), sizeof head);
      rest.remove_prefix(sizeof head);
      const std::string_view batch = rest.substr(0, head.size);
      // The size is compared first, as substr() cuts off at the end of the file. After a batch
      // that fails, the place of the next is unknown, so the rest of the file is left alone.
      if (batch.size() < head.size || sumOf(head.number, batch) != head.sum) break;
      rest.remove_prefix(head.size);
      if (head.number > placed) found.emplace(head.number, Writes(std::string(batch)));
    }
  }
  // Nobody was told of what comes after a gap.
  int64_t next = placed;
  for (auto batch = found.begin(); batch != found.end(); ++batch) {
    // With placed 4 and the batches 5 and 7, next is 6 at the second, so only 5 stays.
    if (batch->first == ++next) continue;
    found.erase(batch, found.end());
    break;
  }
  return found;
}

WriteLog::WriteLog(const std::filesystem::path& storage, int64_t placed) : last_(placed) {
  for (const int file : {0, 1}) {
    const auto path = fileOf(storage, file);
    files_[file] = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644);
    if (files_[file] < 0) throw StorageError("can't open " + path.string());
  }
  // A power cut might take a new file's name, and with it all that is saved there.
  const auto folder = std::filesystem::absolute(storage).parent_path();
  const int names = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (names < 0) return;
  fsync(names);
  close(names);
}

WriteLog::~WriteLog() {
  for (const int file : files_) close(file);
}

void WriteLog::add(const Writes& writes) {
  const std::lock_guard lock(mutex_);
  added_.add(writes);
}

// Called with mutex_ held, by unsaved() and take() alike: whichever comes first closes the batch,
// and the other still finds it in its own queue.
void WriteLog::closeBatch() {
  if (added_.empty()) return;
  const auto batch = std::make_shared<const Batch>(++last_, std::exchange(added_, {}));
  unsaved_.push_back(batch);
  untaken_.push_back(batch);
}

WriteLog::Unsaved WriteLog::unsaved() {
  Unsaved all;
  std::vector<std::shared_ptr<const Batch>> batches;
  {
    const std::lock_guard lock(mutex_);
    closeBatch();
    batches.swap(unsaved_);
    all.file = files_[current_];
    all.offset = end_;
    for (const auto& batch : batches) {
      // Reserves the room in the file now, so the next call continues behind these batches even if
      // they aren't written yet.
      end_ += static_cast<int64_t>(sizeof(Head) + batch->second.bytes().size());
    }
  }
  for (const auto& batch : batches) {
    const auto& [number, writes] = *batch;
    const Head head{number, writes.bytes().size(), sumOf(number, writes.bytes())};
    all.bytes.append(reinterpret_cast<const char*>(&head), sizeof head);
    all.bytes += writes.bytes();
  }
  return all;
}

void WriteLog::save(const Unsaved& unsaved) {
  if (unsaved.bytes.empty()) return;
  std::string_view rest = unsaved.bytes;
  for (int64_t offset = unsaved.offset; !rest.empty();) {
    const ssize_t written = pwrite(unsaved.file, rest.data(), rest.size(), offset);
    // A signal interrupted the call before it wrote anything, so the same bytes are tried again.
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) throw StorageError(std::string("can't store: ") + std::strerror(errno));
    rest.remove_prefix(static_cast<size_t>(written));
    offset += written;
  }
  // Until this succeeds the bytes may be only in the system's cache, so save() mustn't return
  // earlier.
  if (fdatasync(unsaved.file) != 0) {
    throw StorageError(std::string("can't store: ") + std::strerror(errno));
  }
}

WriteLog::Late WriteLog::take() {
  std::vector<std::shared_ptr<const Batch>> batches;
  Late late;
  {
    const std::lock_guard lock(mutex_);
    closeBatch();
    batches.swap(untaken_);
    // Belongs to the writes just swapped out; read after the lock it might count a batch that
    // isn't among them.
    late.last = last_;
  }
  for (const auto& batch : batches) late.writes.add(batch->second);
  return late;
}

void WriteLog::turn() {
  const std::lock_guard lock(mutex_);
  current_ = 1 - current_;
  // The other file is written over from its start, which is why all its batches must be in place
  // by then.
  end_ = 0;
}
