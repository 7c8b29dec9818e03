#pragma once

#include "rules/AwardEntry.h"

// The way of a player from the login panel to the main city.

void beginGame();

// Enters the shown district with the shown account, or another district.
void enterGame(int otherDistrict = 0);

// The account has no role in the district yet.
void createRole();

// Shows what comes next for the role that plays: its first tanks, or the main city, where it sees
// what it has just been given.
void startPlaying(const AwardList& awards = {});

// Works from any screen.
void returnToLogin();

// The server has ended this login: it was revoked, or another device plays the role now.
void endLogin(bool playsElsewhere);
