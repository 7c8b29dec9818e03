#include "model/EventModel.h"

#include <algorithm>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Ladder.h"
#include "rules/TimedEvent.h"
#include "view/Alert.h"
#include "widget/ViewStack.h"

namespace {

std::vector<const TimedEvent*> eventsOf(ModuleType module) {
  auto events = TimedEvent::all();
  std::erase_if(events, [module](const TimedEvent* event) {
    const EventDates* dates = event->dates(tables());
    return module == ModuleType::None || !dates || dates->module != module;
  });
  return events;
}

std::string farewellOf(ModuleType module) {
  const auto events = eventsOf(module);
  const bool isByMail = std::ranges::any_of(AnyLadder::all(), [&](const AnyLadder* ladder) {
    return std::ranges::find(events, ladder->terms().event) != events.end();
  });
  return events.front()->dates(tables())->title + "已结束。" +
         (isByMail ? "\n没有领取的奖励由邮件送达。" : "");
}

}  // namespace

bool pauses(ModuleType module) {
  const auto events = eventsOf(module);
  return !events.empty() && std::ranges::none_of(events, [](const TimedEvent* event) {
    return event->run(tables(), user().player(), user().now()).has_value();
  });
}

void closeWithEvent(BaseView& screen, ModuleType module) {
  screen.keep(ticker().every(1, [&screen, module] {
    // What covers it, such as a fight or a recharge, and awards that have just come are left first.
    const BaseView* top = views().top();
    if (!screen.visible() || requests().pending() || !pauses(module) ||
        (top && top->name() == "AwardGetDialog"))
      return;
    views().closeAbove(screen);
    screen.close();
    notice(farewellOf(module));
  }));
}
