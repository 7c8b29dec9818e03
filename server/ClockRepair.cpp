#include "rules/garage/Missions.h"
#include "rules/garage/Training.h"
#include "rules/legion/LegionEscort.h"
#include "rules/modes/Invasion.h"
#include "rules/shop/Recruitment.h"
#include "server/Request.h"

namespace {

constexpr Time correction = minutes(1);  // the most that a clock is set back in daily use

// A clock that was ahead for a while and is right again leaves waits behind that would last as
// long. One that is longer than it can be is over, unless the clock was merely corrected: what has
// just been free would be free again.
template <class Section>
void capWait(Request& request, Time Section::*end, Time longest) {
  if (request.player().get<Section>().*end > request.now() + longest + correction) {
    request.player().edit<Section>().*end = request.now();
  }
}

void repairWaits(Request& request) {
  const Time now = request.now();
  capWait(request, &Recruitment::fieldFree, freeDrawWait(RecruitCard::Field));
  capWait(request, &Recruitment::lineFree, freeDrawWait(RecruitCard::FiringLine));
  capWait(request, &Invasion::landing, betweenWaves);
  capWait(request, &Escort::arrival, escortTime);
  const auto& missions = request.player().get<MissionState>();
  if (missions.running) {
    capWait(request, &MissionState::end,
            request.tables().of<Mission>().at(missions.running).length);
  }
  // Training isn't cut short: its slots move to the present and keep their length.
  const auto& slots = request.player().get<TrainingGround>().slots;
  for (size_t i = 0; i < slots.size(); ++i) {
    if (slots[i].tank == TankId{} || slots[i].since <= now) continue;
    TrainingSlot& slot = request.player().edit<TrainingGround>().slots[i];
    slot.end -= slot.since - now;
    slot.since = now;
  }
  if (request.player().get<Commander>().energyTime > now) {
    request.player().edit<Commander>().energyTime = now;
  }
}

const Upkeep waits{repairWaits};

}  // namespace
