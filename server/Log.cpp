#include "server/Log.h"

#include <algorithm>
#include <iostream>

namespace {

constexpr std::time_t period = 600;
constexpr int mostLines = 100;
constexpr size_t longestLine = 500;

}  // namespace

void Log::write(const std::string& text, std::time_t now) {
  const std::lock_guard lock(mutex_);
  out_.clear();  // a disk that was full may have room again
  char time[20];
  std::strftime(time, sizeof time, "%F %T", std::localtime(&now));
  if (now < began_ || now >= began_ + period) {
    if (lines_ > mostLines) out_ << time << ' ' << lines_ - mostLines << " lines were left out\n";
    began_ = now;
    lines_ = 0;
  }
  if (++lines_ > mostLines) return;
  std::string line = text.substr(0, longestLine);
  std::replace_if(
      line.begin(), line.end(), [](unsigned char c) { return c < ' '; }, ' ');
  out_ << time << ' ' << line << std::endl;
}

Log& serverLog() {
  static Log log(std::cerr);
  return log;
}
