#pragma once

#include <string>
#include <vector>

#include "rules/talk/Chat.h"
#include "server/Request.h"

// What others see of a player.
PlayerCard cardOf(Request& request, PlayerId player);

// Why the player who asks can't write to this one.
Outcome whyNotWrite(Request& request, PlayerId to);

// A fight that the player has fought, as a line that plays it again. The markup is a row of
// `fight_report_share`.
[[nodiscard]] Outcome shareInChat(Request& request, Channel channel, FightId fight,
                                  const std::string& markup, std::vector<std::string> parameters);
