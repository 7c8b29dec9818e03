#include "rules/daily/Tasks.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void claimTasks(Life& life) {
  // A paid task of a chain leads on to the next one, which may be done already.
  for (bool isPaid = true; isPaid;) {
    isPaid = false;
    for (const OfferedTask& task : offeredTasks(life.tables(), life.player(), life.now())) {
      if (!task.progress.isReached()) continue;
      isPaid = life.request("task.claim", {{"family", task.family}, {"task", task.task->id}});
    }
  }
}

const Habit tasks{"tasks", When::Gather, claimTasks};
const Habit late{"late tasks", When::Rest, claimTasks};

}  // namespace
