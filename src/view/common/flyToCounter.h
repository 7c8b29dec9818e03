#pragma once

#include <string_view>

#include "rules/AwardEntry.h"

class Node;

// A picture flies from that place to where the town keeps what was gained, if the town is in sight.
void flyToCounter(const Node& from, const AwardEntry& award);
void flyToCounter(const Node& from, std::string_view picture, std::string_view counter);
