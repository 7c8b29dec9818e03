#pragma once
#include "model/Forms.h"

// What is bought, won and read.
const ThingMakers& goods();
