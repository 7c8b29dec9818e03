#pragma once

#include <string>

#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/QualityType.h"

class Tables;

// What a screen shows of an award, price or gift.
struct AwardLook {
  std::string name;
  QualityType quality;
  std::string picture;
  std::string frame;
  int64_t count;
};

// Shows what the player of this device would get.
AwardLook lookOf(const AwardEntry& award);
// Silver may count once for each level of the commander.
AwardLook awardLook(const Tables& tables, const AwardEntry& award, int commanderLevel);

// A sentence on what it is good for. Crew have tips of their own.
std::string descriptionOf(const AwardEntry& award);

// Counts and names, for a sentence: "5000科技书、500钻石".
std::string inWords(const AwardList& awards);

// The frame behind an item, a piece of equipment or any award but tanks and crew.
std::string itemFrame(QualityType quality);
std::string coinPicture(AwardType resource);
std::string suitTitle(SuitId suit);  // its name as a word picture
// What a war soul strengthens, in the frame of its quality.
std::string soulPicture(int kind);
