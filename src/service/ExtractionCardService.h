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
  std::set<size_t> newTanks;  // indices of tanks that the player didn't have
};

// Draws, or tells the player what is short.
PendingReply recruit(RecruitCard card, Draw draw, std::function<void(const DrawResult&)> done);
