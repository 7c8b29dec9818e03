#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <utility>

// Work that waits, by who wants it done. They take turns, so that whoever wants much waits for
// themselves.
template <class Work>
class FairQueue {
 public:
  void add(const std::string& who, Work work) {
    auto& own = waiting_[who];
    if (own.empty()) turns_.push_back(who);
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
