#include "utils/AwardUtils.h"

#include "manager/Game.h"

AwardLook lookOf(const AwardEntry& award) {
  return awardLook(tables(), award, user().commander().level);
}
