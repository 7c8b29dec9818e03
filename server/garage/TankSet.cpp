#include "rules/garage/TankSet.h"

#include "server/talk/Profile.h"

namespace {

// Activates a set or raises it by a star.
Outcome raiseSet(Request& request) {
  const auto set = request.arg<SetId>("set");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotRaiseSet(tables, request.player(), set, request.now())) return no;
  if (const Outcome no = request.pay(priceOfStar(tables, request.player(), set))) return no;
  ++request.player().edit<SetStars>().stars[set];
  request.announce(Act::RaisedSet, 1, static_cast<int>(set));
  return done;
}

const Feature sets{{"tank_set.raise", raiseSet}};

const ProfilePart shownSets{[](Request& request, PlayerId id, Profile& profile) {
  const Tables& tables = request.tables();
  for (const TankSet& set : tables.of<TankSet>()) {
    const int star = starOf(request.player(id), set.id);
    if (star == 0) continue;
    Profile::Achievement achievement{.name = set.name, .bonuses = {}};
    for (const auto& bonus : tables.of<SetStar>().at(SetStar::key(set.id, star)).bonuses) {
      if (bonus.type != AttributeType::None) achievement.bonuses[bonus.type] = bonus.amount;
    }
    profile.achievements.push_back(std::move(achievement));
  }
}};

}  // namespace
