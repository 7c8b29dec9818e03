#include "server/Notice.h"

#include "rules/battle/FightRecord.h"
#include "server/ComputerCommanders.h"

void notify(Request& request, PlayerId to, NoticeKind kind, int text,
            std::vector<std::string> parameters, ModuleType leadsTo, FightId fight,
            std::optional<Time> happened) {
  if (isComputer(request, to)) return;
  auto& notices = request.player(to).edit<Notices>();
  notices.unseen[++notices.last] = {kind,    happened.value_or(request.now()),
                                    text,    std::move(parameters),
                                    leadsTo, static_cast<int64_t>(fight)};
  if (notices.unseen.size() > mostNotices) notices.unseen.erase(notices.unseen.begin());
}

namespace {

Outcome see(Request& request) {
  request.player().edit<Notices>().unseen.erase(request.arg<int64_t>("notice"));
  return done;
}

const Feature notices{{"notice.see", see}};

// By then the fights that they tell of are forgotten, too.
const Upkeep oldNotices{[](Request& request) {
  const auto isOld = [&](const auto& entry) { return !mayWatch(entry.second.time, request.now()); };
  if (std::ranges::none_of(request.player().get<Notices>().unseen, isOld)) return;
  std::erase_if(request.player().edit<Notices>().unseen, isOld);
}};

}  // namespace
