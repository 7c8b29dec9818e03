#include "view/operatingActivities/EventParts.h"

#include <algorithm>

#include "engine/Button.h"
#include "manager/Game.h"
#include "utils/NumberText.h"

bool isOn(const TimedEvent& event) {
  return event.run(tables(), user().player(), user().now()).has_value();
}

bool isOffered(const TimedEvent& event) {
  if (!isOn(event)) return false;
  const AnyLadder* ladder = AnyLadder::find(event.name());
  return !ladder || ladder->terms().claimable != Claimable::Once || ladder->terms().ranked ||
         !std::ranges::all_of(ladder->rungs(tables(), user().player(), user().now()),
                              &Rung::claimed);
}

std::string timeLeftOf(const TimedEvent& event) {
  const auto run = event.run(tables(), user().player(), user().now());
  return run ? timeLeftText(run->end - user().now()) : "已结束";
}

std::string timeNoteOf(const TimedEvent& event) {
  return isOn(event) ? "剩余 " + timeLeftOf(event) : "活动已结束";
}

void showClaim(Button& button, Node& stamp, const Rung& rung, std::string whyNot,
               std::function<void()> claim) {
  stamp.setVisible(rung.claimed);
  button.setVisible(!rung.claimed);
  button.setEnabled(rung.isReady(), std::move(whyNot));
  button.onClick(std::move(claim));
}
