#pragma once

#include <functional>
#include <string>

#include "rules/Attempts.h"
#include "service/Requests.h"

// What a battle mode does when the player wants to fight: `fight` while an attempt is left. Else
// one is offered for diamonds, by the mode's request `buy`, if the VIP level allows it.
void useAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
                const std::function<void()>& fight);
