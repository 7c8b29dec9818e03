#pragma once

#include <functional>
#include <string>

#include "rules/Ladder.h"

class Button;
class Node;

// What dialogs of events have in common.

// Whether the event runs now. Its screen may stay open when it ends.
bool isOn(const TimedEvent& event);

// Whether the event runs and still has something for the player. It has nothing left once all rows
// of the ladder of the same name are claimed, unless it also ranks players.
bool isOffered(const TimedEvent& event);

// How long the event still runs: "2天13时"; "已结束" once it doesn't.
std::string timeLeftOf(const TimedEvent& event);
// Says it in a line by itself: "剩余 2天13时"; "活动已结束".
std::string timeNoteOf(const TimedEvent& event);

// A row's claim button and the stamp on the same spot: one of them shows. `whyNot` is for who
// hasn't earned it yet.
void showClaim(Button& button, Node& stamp, const Rung& rung, std::string whyNot,
               std::function<void()> claim);
