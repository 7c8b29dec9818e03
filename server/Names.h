#pragma once

#include <string>

class Request;
class Storage;

// The names of a district. No two of a kind look alike, and none like who writes for the game.
enum class Named { Player, Legion };

bool isNameFree(Request& request, Named kind, const std::string& name);
// Whoever inserts a row with a name takes it as well.
void takeName(Storage& storage, Named kind, int district, const std::string& name);
void giveUpName(Storage& storage, Named kind, int district, const std::string& name);
