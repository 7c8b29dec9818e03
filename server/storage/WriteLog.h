#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "server/storage/Writes.h"

// Keeps writes that aren't in their place yet, in numbered batches beside the storage. While those
// of one file are put in place, further ones go to the other, which is then written over.
//
// Three threads share it: one adds, one saves, one takes.
class WriteLog {
 public:
  // What was saved and never put in place, after the batch with this number.
  static std::map<int64_t, Writes> left(const std::filesystem::path& storage, int64_t placed);

  WriteLog(const std::filesystem::path& storage, int64_t placed);
  ~WriteLog();
  WriteLog(const WriteLog&) = delete;

  void add(const Writes& writes);

  // All that was added and not saved yet, and its place in a file.
  class Unsaved {
    friend class WriteLog;
    std::string bytes;
    int file = 0;
    int64_t offset = 0;
  };
  Unsaved unsaved();
  // Comes back when it would outlive a power cut.
  void save(const Unsaved& unsaved);

  // All that was added and not taken yet, with the number of its last batch.
  struct Late {
    Writes writes;
    int64_t last = 0;
  };
  Late take();
  // Whoever has taken turns here first, and again only when all that was taken is in its place for
  // good.
  void turn();

 private:
  using Batch = std::pair<int64_t, Writes>;
  void closeBatch();

  std::array<int, 2> files_;
  std::mutex mutex_;
  Writes added_;
  int64_t last_;
  std::vector<std::shared_ptr<const Batch>> unsaved_, untaken_;
  int current_ = 0;
  int64_t end_ = 0;  // of the current file
};
