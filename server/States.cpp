#include "server/States.h"

#include "server/Storage.h"

namespace {

constexpr size_t loadedPlayers = 10000;

bool isHidden(const std::string& section) { return section.starts_with('_'); }

void appendField(std::string& object, const std::string& name, const std::string& json) {
  object += object.empty() ? '{' : ',';
  appendQuoted(object, name);
  object += ':';
  object += json;
}

std::string closed(std::string object) { return object.empty() ? "{}" : std::move(object) + '}'; }

}  // namespace

template <class State>
State& States::open(std::map<int64_t, State>& states, int64_t owner) {
  const auto [place, isNew] = states.try_emplace(owner);
  if (isNew) {
    std::string sections;
    storage_.read("SELECT name, json FROM section WHERE owner = ?", {owner},
                  [&](auto& row) { appendField(sections, row.text(0), row.text(1)); });
    place->second.apply(Json::parse(closed(std::move(sections))));
  }
  open_[owner] = &place->second;
  return place->second;
}

Player& States::player(PlayerId id) { return open(players_, static_cast<int64_t>(id)); }
District& States::district(int number) { return open(districts_, -int64_t{number}); }

std::map<PlayerId, std::string> States::store() {
  std::map<PlayerId, std::string> changes;
  for (const auto& [owner, state] : open_) {
    std::string patches;
    state->eachChange([&](const std::string& section, const std::string& patch,
                          const std::string& whole) {
      storage_.write("INSERT OR REPLACE INTO section VALUES (?, ?, ?)", {owner, section, whole});
      if (!isHidden(section)) appendField(patches, section, patch);
    });
    if (owner > 0 && !patches.empty()) changes[PlayerId{owner}] = closed(std::move(patches));
  }
  return changes;
}

void States::keep() {
  for (const auto& [owner, state] : open_) state->keep();
  open_.clear();
  if (players_.size() > loadedPlayers) players_.clear();
}

void States::revert() {
  for (const auto& [owner, state] : open_) state->revert();
  open_.clear();
}

std::string States::whole(PlayerId id) const {
  std::string sections;
  storage_.read("SELECT name, json FROM section WHERE owner = ?", {static_cast<int64_t>(id)},
                [&](auto& row) {
                  const auto section = row.text(0);
                  if (!isHidden(section)) appendField(sections, section, row.text(1));
                });
  return closed(std::move(sections));
}
