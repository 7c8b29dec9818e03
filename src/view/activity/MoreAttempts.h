#pragma once

#include <functional>
#include <string>

#include "rules/Attempts.h"
#include "service/Requests.h"

// Offers one more attempt for diamonds, by the mode's request `buy`, if the VIP level allows it.
void offerAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy);

// What a battle mode does when the player wants to fight: `fight` while an attempt is left. Else
// one more is offered.
void useAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
                const std::function<void()>& fight);
