#include "rules/Expense.h"

namespace {

// What free players earn of it; 0 for what isn't money, such as energy or things that are used up.
int64_t earnedInADay(AwardType type, int level) {
  switch (type) {
    case AwardType::Diamond:
      return std::min(400, 100 + 10 * level);
    case AwardType::Silver:
      return 6000 * int64_t{level} * std::min(level, 30);
    case AwardType::TankExpCard:
      return 600;
    case AwardType::TechBook:
      return 200;
    case AwardType::BlueIron:
      return 75;
    case AwardType::PurpleIron:
      return 150;
    case AwardType::OrangeIron:
      return 30;
    case AwardType::ExpeditionCoin:
      return 2500;
    case AwardType::Whisky:
      return 900;
    case AwardType::AdvanceMaterial:
      return 2000;
    case AwardType::Prestige:
      return 800;
    case AwardType::SoulFragment:
      return 500;
    case AwardType::SupplyPoint:
      return 300;
    case AwardType::Reputation:
      return 1700;
    case AwardType::Contribution:
      return 400;
    default:
      return 0;
  }
}

}  // namespace

// Casual players earn half as much. What isn't diamonds is saved for one thing, and spent whole.
bool isLarge(const AwardList& price, int commanderLevel, int64_t diamondsOwned) {
  return std::ranges::any_of(price, [=](const AwardEntry& part) {
    int64_t day = earnedInADay(part.type, commanderLevel);
    if (part.type == AwardType::Diamond && part.num > diamondsOwned / 2) day /= 2;
    return day > 0 && part.num > day;
  });
}
