#pragma once

#include "rules/AwardLook.h"

// What a screen shows of an award, price or gift, to the player of this device.
AwardLook lookOf(const AwardEntry& award);
