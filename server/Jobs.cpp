#include "server/Jobs.h"

#include <algorithm>
#include <iostream>

#include "server/Request.h"

namespace {

constexpr int64_t missedDays = 30;  // for which a daily job is made up
constexpr auto portionTime = std::chrono::milliseconds(2);

}  // namespace

void GameServer::findJobs(Time now) {
  nextJobs_ = now + days(1);
  for (auto next = storage_->find("SELECT min(district) FROM player", {}); next && *next;
       next = storage_->find("SELECT min(district) FROM player WHERE district > ?", {*next})) {
    if (serves(static_cast<int>(*next))) districts_.insert(static_cast<int>(*next));
  }
  due_.clear();
  jobMemory_.reset();
  for (const Job& job : DailyJob::all()) {
    const int64_t today = dayOf(now, job.hour);
    nextJobs_ = std::min(nextJobs_, startOfDay(today + 1, job.hour));
    for (const int district : districts_) {
      const auto& lastDay = states_.district(district).get<JobsDone>().lastDay;
      const auto last = lastDay.find(job.name);
      // In a new district today's hour was before its time. A day to come was noted by a clock that
      // has been set back since.
      if (last == lastDay.end() || last->second > today) {
        states_.district(district).edit<JobsDone>().lastDay[job.name] = today;
        continue;
      }
      for (int64_t day = std::max(last->second + 1, today - missedDays); day <= today; ++day) {
        due_.push_back({job, district, day});
      }
    }
  }
  states_.store();
  storage_->commit();
  states_.keep();
}

bool GameServer::work() {
  if (due_.empty()) return false;
  const auto [job, district, day] = due_.front();
  const auto start = Portion::Clock::now();
  const auto& begun = states_.district(district).get<JobsDone>().begun;
  const auto before = begun.find(job.name);
  const std::vector<int64_t> at = before != begun.end() && before->second.day == day
                                      ? before->second.at
                                      : std::vector<int64_t>{};
  const auto end = settings_.forMany ? start + portionTime : Portion::Clock::time_point::max();
  Portion portion(at, std::exchange(jobMemory_, {}), end, std::exchange(mostSteps_, manySteps));
  Request request(*this, district, startOfDay(day, job.hour));
  bool isDone = false;
  try {
    job.run(request, portion);
    isDone = portion.isLast();
  } catch (const std::exception& fault) {
    undo();
    if (dynamic_cast<const StorageError*>(&fault)) throw;
    if (portion.steps() > 1 &&
        !portion.memory) {  // what came before the one that fails is done without it
      mostSteps_ = portion.steps() - 1;
      return true;
    }
    reportFault(job.name + " of district " + std::to_string(district), fault);
    isDone = portion.at == at;  // or it would fail again and again
  }
  auto& jobs = states_.district(district).edit<JobsDone>();
  if (isDone) {
    jobs.lastDay[job.name] = day;
    jobs.begun.erase(job.name);
    due_.pop_front();
  } else {
    jobs.begun[job.name] = {day, portion.at};
    jobMemory_ = portion.memory;
  }
  store(request);
  storage_->commit();
  states_.keep();
  sendPushes();
  if (settings_.took) settings_.took(job.name, Portion::Clock::now() - start);
  return !due_.empty();
}
