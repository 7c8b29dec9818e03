#pragma once

#include <string>
#include <vector>

#include "server/Request.h"

// What lists show of a player. It is kept beside the state: a list of fifty would load megabytes
// otherwise.
struct Outline {
  PlayerId id{};
  std::string name;
  int head = 1, level = 1;
  int64_t power = 0;
  void fields(auto& f) {
    f("id", id), f("name", name), f("head", head), f("level", level), f("power", power);
  }
};

// They come in the order of `players`. Computer commanders, who also grow unseen, are loaded.
std::vector<Outline> outlinesOf(Request& request, const std::vector<PlayerId>& players);

// For GameServer: drops a player's outline if this merge patch of their state changes what it
// shows. It is made anew for the next list, or by a job.
void dropOutline(Storage& storage, PlayerId player, std::string_view changes);
