#include "utils/TipUtil.h"

#include "view/tip/EquipTip.h"
#include "view/tip/GeneralTip.h"
#include "view/tip/PassengerTip.h"
#include "view/tip/TankTip.h"
#include "widget/ViewStack.h"

void openTip(const AwardEntry& award) {
  switch (award.type) {
    case AwardType::Tank:
      openView<TankTip>(TankId{award.id});
      break;
    case AwardType::Equip:
    case AwardType::EquipFragment:
      openView<EquipTip>(EquipId{award.id});
      break;
    case AwardType::Crew:
      openView<PassengerTip>(CrewId{award.id});
      break;
    default:
      openView<GeneralTip>(award);
  }
}
