#pragma once

#include "rules/talk/Broadcast.h"

class Request;

// Tells all players of the district, if the table has a text for this event and object.
void broadcast(Request& request, BroadcastModel::Event event, int object,
               std::vector<std::string> parameters);
