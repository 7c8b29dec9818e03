#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>

#include "server/Origin.h"
#include "server/network/FairQueue.h"

// Networks take turns, as large ones and within these: whoever has many small ones delays only
// their neighbours.
template <class Work>
class NetworkQueue {
 public:
  void add(const Origin& from, Work work) {
    Region& region = regions_[from.region];
    region.work.add(region.last[from.network()], std::move(work));
    turns_.add(region.lastTurn, &region);
  }

  std::optional<Work> next() {
    const auto region = turns_.next();
    if (!region) return std::nullopt;
    std::optional<Work> work = (*region)->work.next();
    if (turns_.empty()) regions_.clear();
    return work;
  }

 private:
  struct Region {
    FairQueue<Work> work;
    std::map<std::string, typename FairQueue<Work>::Round> last;  // of each network
    typename FairQueue<Region*>::Round lastTurn = 0;
  };
  std::map<std::string, Region> regions_;  // while any work waits
  FairQueue<Region*> turns_;
};
