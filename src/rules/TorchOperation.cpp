/*
 * Defines the torch event, the acts counted for it and the ladder of its daily tasks. The ladder
 * gets its numbers from progressOf, which reads the tally since the run's start for ordinary tasks
 * and counts finished tasks for a torch. Both rest on the event's day from dayOfTorches.
 */
#include "rules/TorchOperation.h"

#include <algorithm>

#include "rules/Tally.h"

const TimedEvent torchOperation{
    "torch_operation",
    {Act::LoggedIn, Act::FoughtCheckpoint, Act::ChallengedArena, Act::FoughtClassic,
     Act::RepelledInvasion, Act::StrengthenedEquip, Act::Trained, Act::ResearchedTechnology,
     Act::TookSupply, Act::RecruitedInField}};

namespace {

Progress progressOf(const Tables& tables, const Player& player, const TorchTask& task, Time now) {
  // Outside a run the day is 0, so tasks of day 1 or later end here. The dereference of the run
  // below relies on that.
  if (task.day > dayOfTorches(tables, player, now)) return {0, task.need};
  if (task.page != TorchTask::Page::Torch) {
    const auto run = torchOperation.run(tables, player, now);
    return {tallyOf(player).since(*run, torchOperation, task.act), task.need};
  }
  // A torch counts the reached tasks of its day on other pages. Leaving out its own page keeps the
  // recursion one level deep.
  return {std::ranges::count_if(tables.of<TorchTask>(),
                                [&](const TorchTask& other) {
                                  return other.day == task.day && other.page != task.page &&
                                         progressOf(tables, player, other, now).isReached();
                                }),
          task.need};
}

}  // namespace

const Ladder<TorchTask> torchTasks{
    {.name = "torch_operation", .event = &torchOperation, .redDot = "torch_operation"}, progressOf};

TorchTask TorchTask::read(const Record& r) {
  return {.id = r.id(),
          .day = r.integer("day"),
          .page = r.integer<Page>("page"),
          .title = r.text("title"),
          .act = r.integer<Act>("act"),
          .need = r.integer<int64_t>("need"),
          .way = r.integer<ModuleType>("view_id"),
          .award = r.awards("award")};
}

int dayOfTorches(const Tables& tables, const Player& player, Time now) {
  const auto run = torchOperation.run(tables, player, now);
  // A run that began on day 100 gives 1 on day 100 and 3 on day 102.
  return run ? int(dayOf(now) - dayOf(run->start)) + 1 : 0;
}
