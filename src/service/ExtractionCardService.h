#pragma once

#include <functional>
#include <set>

#include "rules/shop/Recruitment.h"
#include "service/Requests.h"

// What a draw has brought, one award for each card.
struct DrawResult {
  RecruitCard card;
  Draw draw;
  AwardList awards;
  std::set<size_t> newTanks;  // the places of those that the player didn't have
};

// Draws, or tells at once what is short.
PendingReply recruit(RecruitCard card, Draw draw, std::function<void(const DrawResult&)> done);
