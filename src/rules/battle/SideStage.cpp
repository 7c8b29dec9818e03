#include "rules/battle/SideStage.h"

SideStage SideStage::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("name"),
          .level = r.integer("level"),
          .background = r.integer("bg_icon_id"),
          .enemies = readEnemySlots(r),
          .award = r.awards("award"),
          .firstAward = r.awards("first_award"),
          .dailyAward = r.awards("daily_award")};
}
