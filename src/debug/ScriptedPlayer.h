#pragma once

#include <string>

#include "rules/Time.h"

// Verbs with which a script gives its player what would take hours of play. They exist only while
// one is played, and only on the server within the game:
//
//   give 3 600000       an award: its kind, the count and, for things, which one: give 11 1 24
//   spend 2 1500        the player pays so much of a resource
//   level 30            of the commander
//   tanks 35            the level of all own tanks
//   guided              past the novice guide, and nothing is introduced any more
//   exploits 5000       what studies and promotions cost
//   studied 10          so many studies have been passed, which is luck otherwise
//   cleared 963         the campaign up to this checkpoint
//   legion 20000        experience for the player's legion
//   dismissed           from the legion
//   code GIFT8          lets one account redeem this gift code
//   mail                the arena's award of the night, and the notice of a drill
//   speak 大家好         a neighbour says it to the world
//   whisper 你好         a neighbour says it to the player alone
//   robbed              the player's mine has been raided, and revenge is possible
//   boss                the world boss has just woken
//
// Gives false for any other verb.
bool changeScriptedPlayer(const std::string& verb, const std::string& rest);

// When the clock next shows this time of the day: `at 23:59:59`.
Time nextTimeAt(const std::string& clock, Time now);

// The next day on which an event of the calendar begins or runs: `until army_assault`.
Time nextRunOf(const std::string& event, Time now);
