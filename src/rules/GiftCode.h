#pragma once

#include "rules/Refusal.h"

constexpr size_t longestGiftCode = 20;

constexpr Refusal unknownCode{3401};
constexpr Refusal codeUsedUp{3402};
constexpr Refusal codeRedeemed{3403};  // the account has already used it
constexpr Refusal codeOver{3404};
constexpr Refusal codeUsedUpNear{3405};  // by others who share the address
