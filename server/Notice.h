#pragma once

#include "rules/Notice.h"
#include "server/Request.h"

// Tells a player what happened while they looked elsewhere: an icon in the main city, with a text
// of `langmail` and, if something can be done about it, the way there. A kept fight can be watched.
// What is only found out later says when it happened.
//   notify(request, victim, NoticeKind::Plunder, 6320, {name, silver}, ModuleType::Mine);
void notify(Request& request, PlayerId to, NoticeKind kind, int text,
            std::vector<std::string> parameters = {}, ModuleType leadsTo = ModuleType::None,
            FightId fight = {}, std::optional<Time> happened = {});
