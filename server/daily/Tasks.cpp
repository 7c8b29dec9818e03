#include "rules/daily/Tasks.h"

#include <algorithm>

#include "server/Request.h"

namespace {

// Draws the day's random tasks at the first request.
void beginDay(Request& request) {
  const int64_t day = dayOf(request.now(), taskHour);
  if (request.player().get<TaskState>().day == day) return;
  auto& state = request.player().edit<TaskState>();
  state.day = day;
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
  request.gainExp(request.playerId(), task->task->exp);
  request.answer("exp", task->task->exp);
  return done;
}

const Upkeep newDay{beginDay};
const Feature tasks{{"task.claim", claim}};

}  // namespace
