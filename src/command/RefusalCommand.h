#pragma once

#include "rules/Refusal.h"

// Tells the player why the server refused a request: in a toast, or with the way out if something
// has run short.
void showRefusal(Refusal code);
