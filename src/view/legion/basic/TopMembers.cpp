#include "view/legion/basic/TopMembers.h"

#include "manager/Game.h"

TopMembers::TopMembers(const std::vector<LegionScore>& byPlace,
                       const std::function<std::string(int64_t)>& scoreText,
                       std::string_view whenNone) {
  constexpr int kShown = 8;
  int place = 0;
  for (const LegionScore& member : byPlace) {
    ++place;
    const bool isSelf = member.id == user().commander().id;
    if (isSelf) ownPlace = place;
    if (place > kShown && !isSelf) continue;
    lines.push_back({std::to_string(place) + " " + member.name, scoreText(member.score),
                     isSelf       ? ink::kGreen
                     : place == 1 ? ink::kGold
                                  : ink::kWhite});
  }
  if (lines.empty()) lines.push_back({std::string(whenNone), ""});
}
