#pragma once

struct Newcomer;

// Asks whether that tank shall be made ready, and sees to all of it.
void offerNewcomer(const Newcomer& newcomer);
