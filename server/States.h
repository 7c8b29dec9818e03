#pragma once

#include <map>
#include <string>
#include <vector>

#include "rules/Player.h"

class Storage;

// What a district's players share, in sections like a player's.
class District : public Sections {};

// The state of all players and districts: loaded when first asked for, stored by what changed.
class States {
 public:
  explicit States(Storage& storage) : storage_(storage) {}

  Player& player(PlayerId id);
  District& district(int number);

  // Writes the sections that were edited. Gives each player's merge patches by section.
  std::map<PlayerId, std::string> store();
  void keep();
  void revert();

  // All that a player's client may know, as it is stored.
  std::string whole(PlayerId id) const;

 private:
  template <class State>
  State& open(std::map<int64_t, State>& states, int64_t owner);

  Storage& storage_;
  std::map<int64_t, Player> players_;
  std::map<int64_t, District> districts_;
  std::map<int64_t, Sections*> open_;  // since the last keep() or revert()
};
