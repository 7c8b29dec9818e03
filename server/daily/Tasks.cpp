#include "rules/daily/Tasks.h"

#include <algorithm>

#include "server/Mail.h"
#include "server/Request.h"

namespace {

// Pays what was done on the player's last day and not claimed.
void settleDay(Request& request, int64_t day) {
  AwardList awards;
  int64_t exp = 0;
  const Time end = startOfDay(day + 1, taskHour) - 1;
  for (const OfferedTask& task : offeredTasks(request.tables(), request.player(), end)) {
    if (task.family == TaskFamily::Chain || !task.progress.isReached()) continue;
    add(awards, task.task->award);
    exp += task.task->exp;
  }
  if (awards.empty()) return;
  const int64_t gained = request.gainExp(request.playerId(), exp);
  post(request, request.playerId(), forgottenTasksMail, {std::to_string(gained)}, awards);
}

// Draws the day's random tasks at the first request.
void beginDay(Request& request) {
  const auto lastDay = request.player().get<TaskState>().day;
  if (isToday(lastDay, request.now())) return;
  if (lastDay != 0) settleDay(request, lastDay);
  auto& state = request.player().edit<TaskState>();
  state.day = dayOf(request.now(), taskHour);
  state.dailyPaid.clear();
  state.random.clear();
  auto left = randomTasksFor(request.tables(), request.player().get<Commander>().level);
  while (state.random.size() < randomTasksPerDay && !left.empty()) {
    const RandomTask* drawn =
        request.random().pick(left, [](const RandomTask* task) { return task->weight; });
    state.random.insert(drawn->id);
    std::erase(left, drawn);
  }
}

Outcome claim(Request& request) {
  const auto family = request.arg<TaskFamily>("family");
  const int id = request.arg<int>("task");
  const auto offered = offeredTasks(request.tables(), request.player(), request.now());
  const auto task = std::find_if(offered.begin(), offered.end(), [&](const OfferedTask& task) {
    return task.family == family && task.task->id == id;
  });
  if (task == offered.end()) return awardClaimed;
  if (!task->progress.isReached()) return awardNotEarned;
  auto& state = request.player().edit<TaskState>();
  if (family == TaskFamily::Daily) state.dailyPaid.insert(id);
  if (family == TaskFamily::Random) state.random.erase(id);
  if (family == TaskFamily::Chain) {
    const auto& done = request.tables().of<ChainTask>().at(id);
    state.chains[done.chain] = done.next;
  }
  request.grant(task->task->award);
  request.answer("exp", request.gainExp(request.playerId(), task->task->exp));
  return done;
}

const Upkeep newDay{beginDay, Turn::Early};  // before anything counts for the new day
const Feature tasks{{"task.claim", claim}};

}  // namespace
