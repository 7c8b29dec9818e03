#pragma once

#include "rules/AwardEntry.h"

class Tables;

// Throws DataError if there is no such thing: whoever held it could open no screen that shows it.
void needKind(const Tables& tables, const AwardEntry& award);
