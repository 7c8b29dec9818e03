#include "rules/TimedEvent.h"
#include "rules/Unlocks.h"
#include "server/Notice.h"

namespace {

constexpr int eventsBegunNotice = 6326;

// Notifies the player of events that have begun since the last visit.
void tellOfEvents(Request& request) {
  const Time known = request.player().get<Notices>().events, now = request.now();
  if (wasToday(known, now)) return;  // events begin at midnight
  request.player().edit<Notices>().events = now;
  if (known == 0) return;  // no news for new players
  const int level = request.player().get<Commander>().level;
  std::string begun;
  for (const TimedEvent* event : TimedEvent::all()) {
    const auto run = event->run(request.tables(), request.player(), now);
    if (!run || run->start <= known) continue;
    const EventDates& dates = *event->dates(request.tables());
    // What is there most of the time, such as the shop between two olympics, is no news.
    if (2 * dates.length > dates.period && dates.period > 0) continue;
    const Unlock* unlock = unlockOf(request.tables(), dates.module);
    if (dates.module == ModuleType::None || !dates.isFor(request.player()) ||
        (unlock && !unlock->isOpen(level)))
      continue;
    begun += (begun.empty() ? "" : "、") + dates.title;
  }
  if (begun.empty()) return;
  std::erase_if(request.player().edit<Notices>().unseen,
                [](const auto& notice) { return notice.second.text == eventsBegunNotice; });
  notify(request, request.playerId(), NoticeKind::News, eventsBegunNotice, {begun},
         ModuleType::Events);
}

const Upkeep eventNews{tellOfEvents};

}  // namespace
