#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "server/storage/WriteBatch.h"

// A write-ahead log in two files beside the database. It consists of records: numbered batches of
// writes, each with a checksum.
//
// - A record is durable once flush() has returned, and only then may a client get its answer.
// - A file may be overwritten once all its records are durable in the database. That is why there
//   are two: while the records of one are applied, new ones go to the other (switchFile()).
// - Records are applied in the order of their numbers, without a gap. The database stores the
//   number of the last one it holds, so recovery applies none twice.
//
// Three threads share it: the game appends, the disk thread flushes, and whichever thread applies
// records to the database takes them from here.
class WriteAheadLog {
 public:
  // Recovery begins with the intact records after the last one that the database holds.
  static std::map<int64_t, WriteBatch> recordsAfter(int64_t lastApplied,
                                                    const std::filesystem::path& database);

  // Starts with empty files: recover first.
  WriteAheadLog(const std::filesystem::path& database, int64_t lastApplied);
  ~WriteAheadLog();
  WriteAheadLog(const WriteAheadLog&) = delete;

  void append(const WriteBatch& writes);

  // Taking what to flush and flushing it are two steps: in between the caller may write something
  // that must be durable earlier, without holding up append().
  class Unflushed {
    friend class WriteAheadLog;
    std::string bytes;
    int file = 0;
    int64_t offset = 0;
  };
  Unflushed takeUnflushed();
  void flush(const Unflushed& records);  // returns when they are durable

  // All writes that haven't been applied yet, and the number of their last record.
  struct Unapplied {
    WriteBatch writes;
    int64_t lastRecord = 0;
  };
  Unapplied takeUnapplied();

  // New records go to the other file, from its start. Call this before takeUnapplied(), and again
  // only when what that returned is durable in the database.
  void switchFile();

 private:
  struct Record {
    int64_t number;
    WriteBatch writes;
  };
  void closeRecord();

  std::array<int, 2> files_;
  std::mutex mutex_;  // for all that follows
  WriteBatch open_;   // becomes the next record
  int64_t lastRecord_;
  std::vector<std::shared_ptr<const Record>> unflushed_, unapplied_;
  int currentFile_ = 0;
  int64_t end_ = 0;  // of the current file
};
