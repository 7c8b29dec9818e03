#include "server/States.h"

#include <nlohmann/json.hpp>

#include "server/storage/Storage.h"

namespace {

constexpr size_t manyStates = 10000;
constexpr size_t manyChangedBytes = 64 * 1024;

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

}  // namespace

Player& States::open(int64_t owner) {
  const auto known = places_.find(owner);
  if (known == places_.end()) {
    if (const auto other = elsewhere_.find(owner); other != elsewhere_.end()) {
      return other->second.sections;
    }
    if (belongsElsewhere(owner))
      return elsewhere_.emplace(owner, load(owner)).first->second.sections;
    // Loaded before it is put there: one that can't be read must not pass for an empty one later.
    states_.emplace_front(owner, load(owner));
    places_[owner] = states_.begin();
    open_[owner] = &states_.front().second;
    return states_.front().second.sections;
  }
  State& state = known->second->second;
  if (open_.emplace(owner, &state).second) {
    states_.splice(states_.begin(), states_, known->second);
  }
  return state.sections;
}

bool States::belongsElsewhere(int64_t owner) const {
  if (!storage_.isShared()) return false;
  if (owner <= 0 && owner > -firstGroup) return owner < 0 && !serves_(static_cast<int>(-owner));
  const auto district =
      owner > 0 ? storage_.find("SELECT district FROM player WHERE id = ?", {owner})
                : storage_.find("SELECT district FROM legion WHERE id = ?", {-firstGroup - owner});
  return district && !serves_(static_cast<int>(*district));
}

// Only sections with changes are parsed.
States::State States::load(int64_t owner) const {
  State state;
  std::map<std::string, std::string, std::less<>> sections;
  std::map<std::string, nlohmann::json, std::less<>> changed;
  const auto parse = [](std::string_view text) {
    auto json = nlohmann::json::parse(text, nullptr, false);
    if (json.is_discarded()) throw JsonError("a stored state is no JSON");
    return json;
  };
  const auto merge = [&](std::string_view section, std::string_view patch) {
    const auto known = changed.find(section);
    if (known != changed.end()) return known->second.merge_patch(parse(patch));
    const auto whole = sections.find(section);
    nlohmann::json& json = changed[std::string(section)];
    json = parse(whole == sections.end() ? patch : whole->second);
    if (whole != sections.end()) json.merge_patch(parse(patch));
  };
  // In one statement, or another process might write between two.
  storage_.read(
      "SELECT 0 AS number, json FROM state WHERE owner = ?1 UNION ALL "
      "SELECT number, json FROM change WHERE owner = ?1 ORDER BY number",
      {owner}, [&](auto& row) {
        const std::string text = row.text(1);
        state.lastChange = row.integer(0);
        if (state.lastChange) {
          state.changedBytes += text.size();
          eachField(text, merge);
        } else {
          eachField(text, [&](std::string_view section, std::string_view json) {
            sections.emplace(section, json);
          });
        }
      });
  for (const auto& [section, json] : changed) sections[section] = json.dump();
  for (auto& [section, json] : sections) state.sections.load(section, std::move(json));
  return state;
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
    if (state->changedBytes < manyChangedBytes) {
      std::string change = all.end();
      state->changedBytes += change.size();
      storage_.writeLater("INSERT INTO change VALUES (?, ?, ?)",
                          {owner, ++state->lastChange, change});
    } else {
      Text whole;
      state->sections.eachWhole([&](auto& section, auto& json) { whole.add(section, json); });
      storage_.writeLater(
          "INSERT INTO state VALUES (?, ?) ON CONFLICT (owner) DO UPDATE SET json = excluded.json",
          {owner, whole.end()});
      storage_.writeLater("DELETE FROM change WHERE owner = ?", {owner});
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
  while (states_.size() > manyStates) {
    places_.erase(states_.back().first);
    states_.pop_back();
  }
}

std::string States::whole(PlayerId id) {
  Text visible;
  player(id).eachWhole([&](const std::string& section, const std::string& json) {
    if (!isHidden(section)) visible.add(section, json);
  });
  return visible.end();
}
