#pragma once

#include "rules/battle/Battle.h"

// What a side can still do: a tank that has lost half counts for half.
int64_t powerLeft(const Formation& formation);
