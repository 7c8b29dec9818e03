#include "view/legion/basic/PartCard.h"

#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"

HubCard::Content partCard(LegionPart part, const char* picture, std::string state,
                          std::function<void()> open, const char* redDot) {
  HubCard::Content card{.picture = std::string("Resources/legion/") + picture + ".jpg",
                        .name = tables().of<LegionPartRow>().at(part).name,
                        .state = std::move(state),
                        .open = std::move(open)};
  if (legionModel().isOpen(part)) {
    card.ready = isLit(redDot);
    card.redDot = redDot;
  } else {
    card.closed = true;
    card.state = legionModel().whenOpen(part);
  }
  return card;
}

std::string timesLeft(int count) {
  return count > 0 ? "剩余" + std::to_string(count) + "次" : "今日已完成";
}
