#include "rules/event/FirstPay.h"

#include "rules/Recharge.h"

const TimedEvent firstPay{"first_pay"};

const Ladder<FirstPay> firstPayGift{
    {.name = "first_pay", .notEarned = Refusal{2911}, .redDot = "first_pay"},
    [](const Tables&, const Player& player, const FirstPay&, Time) {
      return Progress{player.get<Recharges>().diamonds > 0};
    }};
