#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <optional>
#include <utility>
#include <vector>

// A queue that serves its clients round-robin: one with many jobs delays only itself. It goes in
// rounds, each with at most one job of a client.
template <class Work>
class FairQueue {
 public:
  // The last round with a job of this client, who keeps it from one job to the next.
  using Round = int64_t;

  void add(Round& last, Work work) {
    last = std::max(last + 1, current_);
    const auto round = static_cast<size_t>(last - current_);
    if (round >= rounds_.size()) rounds_.resize(round + 1);
    rounds_[round].push_back(std::move(work));
    ++size_;
  }

  std::optional<Work> next() {
    if (empty()) return std::nullopt;
    while (served_ == rounds_.front().size()) {
      rounds_.pop_front();
      served_ = 0;
      ++current_;
    }
    --size_;
    return std::move(rounds_.front()[served_++]);
  }

  bool empty() const { return size_ == 0; }

 private:
  std::deque<std::vector<Work>> rounds_;
  Round current_ = 1;  // the first of `rounds_`
  size_t served_ = 0;  // of that round
  size_t size_ = 0;
};
