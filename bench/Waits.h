#pragma once

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iomanip>
#include <map>
#include <numeric>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

// How long each of these has kept the others waiting, in milliseconds.
class Waits {
 public:
  // From now on, what comes counts.
  void begin() { delayed_ = delay(); }
  void add(std::string_view what, std::chrono::nanoseconds time) {
    const double before = std::exchange(delayed_, delay());
    all_[std::string(what)].push_back(1e-6 * static_cast<double>(time.count()) -
                                      (delayed_ - before));
  }
  void clear() { all_.clear(); }
  bool knows(std::string_view what) const { return all_.find(what) != all_.end(); }

  double longest(double rank) const { return sorted(rank).front().first; }
  std::string show(double rank) const {
    std::ostringstream text;
    text << std::fixed << std::setprecision(1);
    size_t shown = 0;
    for (const auto& [wait, what] : sorted(rank)) {
      if (++shown > 20) break;
      const auto& waits = all_.at(what);
      text << "\n  " << std::setw(8) << wait << " ms  " << what;
      if (waits.size() > 50) {
        text << ", " << waits.size() << " times, "
             << std::accumulate(waits.begin(), waits.end(), 0.) / 1000 << " s in all";
      }
    }
    return text.str();
  }

 private:
  // What this thread has waited for a processor: the machine may have other things to do.
  static double delay() {
    double used = 0, waited = 0;
    std::ifstream("/proc/thread-self/schedstat") >> used >> waited;
    return 1e-6 * waited;
  }
  // By the time that so large a share of each have kept.
  std::vector<std::pair<double, std::string>> sorted(double rank) const {
    std::vector<std::pair<double, std::string>> sorted;
    for (auto [what, waits] : all_) {
      std::sort(waits.begin(), waits.end());
      const auto place = static_cast<size_t>(rank * static_cast<double>(waits.size()));
      sorted.emplace_back(waits[std::min(place, waits.size() - 1)], what);
    }
    std::sort(sorted.rbegin(), sorted.rend());
    return sorted;
  }
  std::map<std::string, std::vector<double>, std::less<>> all_;
  double delayed_ = 0;
};
