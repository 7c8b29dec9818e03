#pragma once

#include "rules/talk/Broadcast.h"

class Request;

// Tells all in the district, if the table has a line for this event and its object.
void broadcast(Request& request, BroadcastModel::Event event, int object,
               std::vector<std::string> parameters);
