#pragma once
#include "model/Forms.h"

// The shoulder boards of all ranks, from rank_1 of a corporal up to rank_24 of a general.
const ThingMakers& rankBoards();
