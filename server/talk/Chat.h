#pragma once

#include <string>
#include <vector>

#include "rules/talk/Chat.h"
#include "server/Request.h"

// What other players see of a player.
PlayerCard cardOf(Request& request, PlayerId player);

// Why the requesting player can't write to `to`.
Outcome whyNotWrite(Request& request, PlayerId to);

// Posts a chat line from which others can replay the player's fight. The markup is a row of
// `fight_report_share`.
[[nodiscard]] Outcome shareInChat(Request& request, Channel channel, FightId fight,
                                  const std::string& markup, std::vector<std::string> parameters);
