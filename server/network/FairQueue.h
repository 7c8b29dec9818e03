#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <utility>

// A queue that serves its clients round-robin: one with many jobs delays only itself.
template <class Work>
class FairQueue {
 public:
  void add(const std::string& client, Work work) {
    auto& own = waiting_[client];
    if (own.empty()) turns_.push_back(client);
    own.push_back(std::move(work));
  }

  std::optional<Work> next() {
    if (turns_.empty()) return std::nullopt;
    const auto own = waiting_.find(turns_.front());
    Work work = std::move(own->second.front());
    own->second.pop_front();
    if (own->second.empty())
      waiting_.erase(own);
    else
      turns_.push_back(turns_.front());
    turns_.pop_front();
    return work;
  }

 private:
  std::map<std::string, std::deque<Work>> waiting_;
  std::deque<std::string> turns_;
};
