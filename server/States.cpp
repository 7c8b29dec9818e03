#include "server/States.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "server/storage/Storage.h"
#include "server/upgrade/EarlierVersions.h"

namespace {

constexpr size_t manyStates = 10000;
// Merging changes while loading takes far longer than reading a whole state. So the whole is stored
// anew once the changes since then have grown as long as it is, within these bounds.
constexpr size_t fewChangedBytes = 4 * 1024, manyChangedBytes = 64 * 1024;

// The last time that the clock was set back before the state was stored.
struct Mended {
  static constexpr const char* section = "_mended";
  int64_t setBack = 0;
  void fields(auto& f) { f("setBack", setBack); }
};

bool isHidden(const std::string& section) {
  return section.starts_with('_');
}

// An object that is put together from sections.
class Text {
 public:
  Text() { text_.reserve(500); }
  void add(const std::string& section, const std::string& json) {
    text_ += text_.empty() ? '{' : ',';
    appendQuoted(text_, section);
    text_ += ':';
    text_ += json;
  }
  bool empty() const { return text_.empty(); }
  std::string end() { return empty() ? "{}" : text_ + '}'; }

 private:
  std::string text_;
};

constexpr int64_t districtRow = -1, parcelRow = -2;

// In one statement, or another process might write between two.
constexpr const char* stateRows =
    "SELECT 0 AS number, json, ?1 AS owner FROM state WHERE owner = ?1 UNION ALL "
    "SELECT number, json, ?1 FROM change WHERE owner = ?1 UNION ALL "
    "SELECT -2, json, ?1 FROM parcel WHERE owner = ?1 ORDER BY number";
// Also tells whose it is. Legions are the owners from -1000000 down.
constexpr const char* sharedStateRows =
    "SELECT 0 AS number, json, ?1 AS owner FROM state WHERE owner = ?1 UNION ALL "
    "SELECT number, json, ?1 FROM change WHERE owner = ?1 UNION ALL "
    "SELECT -2, json, ?1 FROM parcel WHERE owner = ?1 UNION ALL "
    "SELECT -1, CAST(district AS TEXT), ?1 FROM player WHERE id = ?1 UNION ALL "
    "SELECT -1, CAST(district AS TEXT), ?1 FROM legion WHERE id = -1000000 - ?1 ORDER BY number";

}  // namespace

// Opened states take up to six times as much memory as stored: together half of what there is.
size_t States::room() {
  size_t memory = size_t(sysconf(_SC_PHYS_PAGES)) * size_t(sysconf(_SC_PAGESIZE));
  // A container or a service may have less than the machine, also by what is around it.
  std::ifstream groups("/proc/self/cgroup");
  std::string group;
  std::getline(groups, group);
  size_t most = 0;
  if (group.starts_with("0::/")) {
    const std::filesystem::path all = "/sys/fs/cgroup";
    for (auto own = all / group.substr(4); own != all.parent_path(); own = own.parent_path()) {
      if (std::ifstream(own / "memory.max") >> most) memory = std::min(memory, most);
    }
  }
  return memory / 12;
}

std::map<int64_t, States::Stored> States::read(const std::set<int64_t>& owners) const {
  std::map<int64_t, Stored> stored;
  for (const int64_t owner : owners) stored[owner];
  storage_.readEach(storage_.isShared() ? sharedStateRows : stateRows,
                    {owners.begin(), owners.end()}, [&](auto& row) {
                      Stored& state = stored.at(row.integer(2));
                      if (row.integer(0) == districtRow) {
                        state.district = std::stoi(row.text(1));
                      } else {
                        const bool isLegion = row.integer(2) <= -firstGroup;
                        state.rows.emplace_back(
                            row.integer(0), isLegion ? withLegionHall(row.text(1)) : row.text(1));
                      }
                    });
  return stored;
}

// Nothing is parsed yet: few of the sections will be asked for.
States::State States::load(const Stored& stored) {
  State state;
  std::map<std::string, std::string, std::less<>> sections;  // as Sections::open() reads them
  std::set<std::string, std::less<>> changed;
  for (const auto& [number, text] : stored.rows) {
    if (number != parcelRow) {
      state.lastChange = number;
      (number ? state.changedBytes : state.wholeBytes) += text.size();
    }
    eachField(text, [&](std::string_view section, std::string_view json) {
      const auto [known, isNew] = sections.try_emplace(std::string(section), json);
      if (isNew) return;
      if (changed.emplace(section).second) known->second.insert(0, 1, '[');
      (known->second += ',') += json;
    });
  }
  for (const std::string& section : changed) sections[section] += ']';
  for (auto& [section, json] : sections) state.sections.load(section, std::move(json));
  return state;
}

void States::mend(State& state, const SetBacks& setBacks) {
  const int64_t last = setBacks.rbegin()->first, mended = state.sections.get<Mended>().setBack;
  if (mended >= last) return;
  for (auto next = setBacks.upper_bound(mended); next != setBacks.end(); ++next) {
    state.sections.mendTimes(next->second);
  }
  state.sections.edit<Mended>().setBack = last;
  state.sections.keep();
  state.changedBytes = manyChangedBytes;  // the next change stores the whole
}

void States::put(int64_t owner, const Stored& stored) {
  // Loaded before it is put there: one that can't be read must not pass for an empty one later.
  State state = load(stored);
  const bool isDistrict = owner < 0 && owner > -firstGroup;
  const auto district = isDistrict ? std::optional(static_cast<int>(-owner)) : stored.district;
  if (storage_.isShared() && district && !serves_(*district)) {
    elsewhere_.emplace(owner, std::move(state));
  } else {
    const auto setBacks = setBacks_.find(setBacks_.contains(0) ? 0 : district.value_or(0));
    if (setBacks != setBacks_.end()) mend(state, setBacks->second);
    states_.emplace_front(owner, std::move(state));
    bytes_ += states_.front().second.wholeBytes;
    places_[owner] = states_.begin();
  }
}

void States::prepare(std::span<const PlayerId> players) {
  std::set<int64_t> missing;
  for (const PlayerId id : players) {
    if (!isKnown(static_cast<int64_t>(id))) missing.insert(static_cast<int64_t>(id));
  }
  if (missing.empty()) return;
  for (const auto& [owner, stored] : read(missing)) {
    try {
      put(owner, stored);
    } catch (const JsonError&) {  // reported once it is needed
    }
  }
}

Player& States::open(int64_t owner) {
  if (!isKnown(owner)) put(owner, read({owner}).at(owner));
  if (const auto other = elsewhere_.find(owner); other != elsewhere_.end()) {
    return other->second.sections;
  }
  const auto place = places_.at(owner);
  State& state = place->second;
  if (open_.emplace(owner, &state).second) states_.splice(states_.begin(), states_, place);
  return state.sections;
}

std::map<PlayerId, std::string> States::store() {
  std::map<PlayerId, std::string> changes;
  changedGroups_.clear();
  for (const auto& [owner, state] : elsewhere_) {
    state.sections.eachChange([](auto&, auto&) {
      throw std::logic_error("what belongs to another process was changed");
    });
  }
  for (const auto& [owner, state] : open_) {
    Text all, visible;
    state->sections.eachChange([&](const std::string& section, const std::string& patch) {
      all.add(section, patch);
      if (!isHidden(section)) visible.add(section, patch);
    });
    if (all.empty()) continue;
    if (owner <= -firstGroup) changedGroups_.push_back(-firstGroup - owner);
    if (state->changedBytes < std::clamp(state->wholeBytes, fewChangedBytes, manyChangedBytes)) {
      std::string change = all.end();
      state->changedBytes += change.size();
      storage_.writeLater("INSERT INTO change VALUES (?, ?, ?)",
                          {owner, ++state->lastChange, change});
    } else {
      Text whole;
      state->sections.eachWhole([&](auto& section, auto& json) { whole.add(section, json); });
      const std::string json = whole.end();
      storage_.writeLater(
          "INSERT INTO state VALUES (?, ?) ON CONFLICT (owner) DO UPDATE SET json = excluded.json",
          {owner, json});
      storage_.writeLater("DELETE FROM change WHERE owner = ?", {owner});
      bytes_ += json.size() - state->wholeBytes;
      state->wholeBytes = json.size();
      state->changedBytes = 0;
    }
    if (owner > 0 && !visible.empty()) changes[PlayerId{owner}] = visible.end();
  }
  return changes;
}

void States::keep() {
  for (const auto& [owner, state] : open_) state->sections.keep();
  close();
}

void States::revert() {
  for (const auto& [owner, state] : open_) state->sections.revert();
  close();
}

void States::close() {
  open_.clear();
  elsewhere_.clear();
  while (states_.size() > manyStates || bytes_ > manyBytes_) {
    bytes_ -= states_.back().second.wholeBytes;
    places_.erase(states_.back().first);
    states_.pop_back();
  }
}

void States::mendTimes(std::map<int, SetBacks> setBacks) {
  setBacks_ = std::move(setBacks);
  places_.clear();
  states_.clear();
  bytes_ = 0;
}

std::string States::whole(PlayerId id) {
  Text visible;
  player(id).eachWhole([&](const std::string& section, const std::string& json) {
    if (!isHidden(section)) visible.add(section, json);
  });
  return visible.end();
}
