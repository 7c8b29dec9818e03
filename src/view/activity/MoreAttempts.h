#pragma once

#include <functional>
#include <string>

#include "rules/Attempts.h"
#include "service/Requests.h"

// Whether an attempt can be used now.
bool hasAttempt(const Attempts& attempts, const AttemptTerms& terms);
// Whether one can be used or bought. Diamonds may still be short.
bool mayPlay(const Attempts& attempts, const AttemptTerms& terms);
bool mayBuyAttempt(const Attempts& attempts, const AttemptTerms& terms);
// Why neither is possible; empty if one is.
std::string whyNotPlay(const Attempts& attempts, const AttemptTerms& terms);
// Such as "今日剩余挑战 3次". Says when the mode's day turns if that isn't midnight.
std::string attemptsLine(const Attempts& attempts, const AttemptTerms& terms);

// Offers one more attempt for diamonds, by the mode's request `buy`, or tells why there is none.
// `then` follows once it is bought.
void offerAttempt(
    const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
    std::function<void()> then = [] {});

// Words for: none is left today, and which VIP level brings more: "VIP3" and what it `may`.
std::string untilVip(Refusal why, const std::string& may,
                     const std::function<int(int vip)>& amount);

// What a battle mode does when the player wants to fight: `fight` while an attempt is left. Else
// one more is offered, and used as soon as it is bought.
void useAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
                const std::function<void()>& fight);
