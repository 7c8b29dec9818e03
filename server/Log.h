#pragma once

#include <ctime>
#include <mutex>
#include <ostream>
#include <string>

// Lines for the operators, each with the time. Players can cause some of them: only so many come in
// ten minutes, so that they can't fill the disk. What must not be left out has a log of its own.
class Log {
 public:
  explicit Log(std::ostream& out) : out_(out) {}
  void write(const std::string& text, std::time_t now = std::time(nullptr));  // from any thread

 private:
  std::mutex mutex_;
  std::ostream& out_;
  std::time_t began_ = 0;
  int lines_ = 0;
};

Log& serverLog();  // on the standard error stream
