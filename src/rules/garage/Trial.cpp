#include "rules/garage/Trial.h"

#include "rules/Payment.h"
#include "rules/garage/TankStrength.h"

Trial::Trial(const Tables& tables, const Player& player, Time now) : tables_(tables), now_(now) {
  player.eachWhole(
      [this](const std::string& section, const std::string& json) { player_.load(section, json); });
}

void Trial::pay(const AwardList& price) {
  for (const AwardEntry& entry : price) take(player_, entry, now_);
  add(paid_, price);
  ++payments_;
}

Formation Trial::formation() const {
  return formationOf(tables_, player_);
}

void Trial::undo() {
  player_.revert();
  paid_.clear();
  payments_ = 0;
}
