#pragma once

#include <functional>
#include <list>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "rules/Player.h"

class Storage;

// How the clock was set back lately, by number.
using SetBacks = std::map<int64_t, SetBack>;

// The state of all players, and of what the players of a district share; loaded when first asked
// for. A change is stored by itself, so that it costs the same however much a player has, and now
// and then the whole.
class States {
 public:
  // `serves` tells whether a district is played here. What belongs to another one is read anew for
  // each request, and can't be changed. Once all are larger than `manyBytes`, as stored, those not
  // used for longest leave the memory.
  States(Storage& storage, std::function<bool(int district)> serves, size_t manyBytes = room())
      : storage_(storage), manyBytes_(manyBytes), serves_(std::move(serves)) {}

  Player& player(PlayerId id) { return open(static_cast<int64_t>(id)); }
  bool isLoaded(PlayerId id) const { return isKnown(static_cast<int64_t>(id)); }
  // Loads those that are missing, all at once. Needed only for speed.
  void prepare(std::span<const PlayerId> players);
  Sections& district(int number) { return open(-int64_t{number}); }
  Sections& group(int64_t number) { return open(-firstGroup - number); }

  // Writes what was edited. Gives the merge patches that the players' clients need.
  std::map<PlayerId, std::string> store();
  // The groups among what was stored last.
  const std::vector<int64_t>& changedGroups() const { return changedGroups_; }
  void keep();
  void revert();

  // Whether a player who was asked for belongs to another process.
  bool isElsewhere(PlayerId id) const { return elsewhere_.contains(static_cast<int64_t>(id)); }

  // Lets all be loaded anew, and mends the times of those that were stored before the clock was set
  // back: by district, or 0 for all. Nothing may be open.
  void mendTimes(std::map<int, SetBacks> setBacks);

  // All that a player's client may know.
  std::string whole(PlayerId id);

 private:
  static constexpr int64_t firstGroup = 1'000'000;  // beyond all districts

  static size_t room();

  struct State {
    Player sections;
    int64_t lastChange = 0;
    size_t wholeBytes = 0, changedBytes = 0;  // as stored last, and since then
  };
  struct Stored {
    std::optional<int> district;  // only of a player or a legion in a shared storage
    std::vector<std::pair<int64_t, std::string>> rows;
  };
  std::map<int64_t, Stored> read(const std::set<int64_t>& owners) const;
  static State load(const Stored& stored);
  static void mend(State& state, const SetBacks& setBacks);
  void put(int64_t owner, const Stored& stored);
  Player& open(int64_t owner);
  bool isKnown(int64_t owner) const {
    return places_.contains(owner) || elsewhere_.contains(owner);
  }
  void close();

  Storage& storage_;
  const size_t manyBytes_;
  using Kept = std::list<std::pair<int64_t, State>>;
  Kept states_;       // the one used last comes first
  size_t bytes_ = 0;  // of them all, without what has changed since
  std::unordered_map<int64_t, Kept::iterator> places_;
  const std::function<bool(int)> serves_;
  std::map<int, SetBacks> setBacks_;
  std::map<int64_t, State> elsewhere_;
  std::map<int64_t, State*> open_;  // since the last keep() or revert()
  std::vector<int64_t> changedGroups_;
};
