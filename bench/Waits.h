#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>
#include <fstream>
#include <iomanip>
#include <map>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

// How long each of these has kept the others waiting, in milliseconds.
class Waits {
 public:
  // From now on, what comes counts.
  void begin() { begun_ = spent(); }
  void add(std::string_view what, std::chrono::nanoseconds time) {
    const Spent before = std::exchange(begun_, spent());
    all_[std::string(what)].emplace_back(
        1e-6 * static_cast<double>(time.count()) - (begun_.waiting - before.waiting),
        begun_.working - before.working);
  }
  // Another process for whose answers this thread waits.
  void waitFor(int64_t process) {
    waiting_.push_back("/proc/" + std::to_string(process) + "/schedstat");
  }
  void clear() { all_.clear(); }
  bool knows(std::string_view what) const { return all_.find(what) != all_.end(); }

  double longest(double rank) const { return sorted(rank).front().first.first; }
  std::string show(double rank) const {
    std::ostringstream text;
    text << std::fixed << std::setprecision(1);
    size_t shown = 0;
    for (const auto& [wait, what] : sorted(rank)) {
      if (++shown > 20) break;
      text << "\n  " << std::setw(8) << wait.first << " ms (" << wait.second << " of work)  "
           << what;
      if (const size_t times = all_.at(what).size(); times > 50) text << ", " << times << " times";
    }
    return text.str();
  }

 private:
  // The rest of the time goes to the disk or to the database.
  using Wait = std::pair<double, double>;  // in all, and on the processor

  // What this thread has worked, and how long it or the others have waited for a processor: the
  // machine may have other things to do.
  struct Spent {
    double working = 0, waiting = 0;
  };
  Spent spent() const {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    Spent spent{1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec)};
    for (const std::string& file : waiting_) {
      double used = 0, waited = 0;
      std::ifstream(file) >> used >> waited;
      spent.waiting += 1e-6 * waited;
    }
    return spent;
  }

  // By the time that so large a share of each have kept.
  std::vector<std::pair<Wait, std::string>> sorted(double rank) const {
    std::vector<std::pair<Wait, std::string>> sorted;
    for (auto [what, waits] : all_) {
      std::sort(waits.begin(), waits.end());
      const auto place = static_cast<size_t>(rank * static_cast<double>(waits.size()));
      sorted.emplace_back(waits[std::min(place, waits.size() - 1)], what);
    }
    std::sort(sorted.rbegin(), sorted.rend());
    return sorted;
  }
  std::map<std::string, std::vector<Wait>, std::less<>> all_;
  std::vector<std::string> waiting_ = {"/proc/thread-self/schedstat"};
  Spent begun_;
};
