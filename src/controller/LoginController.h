#pragma once

#include <string>

#include "rules/AwardEntry.h"

// The way of a player from the login panel to the main city.

void beginGame();

// Enters the shown district with the shown account.
void enterGame();

// For an account without a role in the district.
void createRole();

// Shows what comes next for the role that plays: its first tanks, or the main city, where it sees
// what it has just been given.
void startPlaying(const AwardList& awards = {});

// Back to the login panel, from anywhere, with a reason to show there.
void returnToLogin(const std::string& reason = {});

// The server has ended this login: it was revoked, or another device plays the role now.
void endLogin(bool playsElsewhere);
