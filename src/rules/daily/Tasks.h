#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "rules/Ladder.h"

// What all rows of the task tables have in common.
struct Task {
  int id = 0;
  int type = 0;  // the kind of condition; each table numbers its own
  int64_t goal = 0;
  std::string name;
  std::string content;
  ModuleType way = ModuleType::None;  // the screen where it is done
  std::string picture;
  int64_t exp = 0;  // for the commander
  AwardList award;
  static Task read(const Record& record);
};

struct DailyTask : Task {
  static constexpr const char* table = "daily_task";
  int level = 1;
  static DailyTask read(const Record& r) { return {Task::read(r), r.integer("open_level")}; }
};

struct RandomTask : Task {
  static constexpr const char* table = "random_task";
  int lowest = 1, highest = 0;  // level of the commander
  int weight = 0;
  static RandomTask read(const Record& r) {
    return {Task::read(r), r.integer("min_level"), r.integer("max_level"), r.integer("weight")};
  }
};

// Done once, one after the other.
struct ChainTask : Task {
  static constexpr const char* table = "one_times_task";
  int chain = 0;
  int next = 0;  // 0 after the last one
  static ChainTask read(const Record& r) {
    return {Task::read(r), r.integer("task_group"), r.integer("next_task_id")};
  }
};

struct TaskChain {
  static constexpr const char* table = "one_times_task_group";
  int id = 0;
  std::string name;
  int level = 1;
  int first = 0;
  static TaskChain read(const Record& r) {
    return {r.id(), r.text("name"), r.integer("open_level"), r.integer("task_id")};
  }
};

enum class TaskFamily : int { Daily = 1, Random, Chain };

// A task as offered to a player, until its award is claimed.
struct OfferedTask {
  TaskFamily family{};
  const Task* task = nullptr;
  std::string name;
  Progress progress;
};

// Daily tasks begin anew together with the supplies.
constexpr int taskHour = 5;
constexpr int randomTasksPerDay = 3;
// The mail with the pay for what was done on a former day and not claimed. It names the commander's
// experience, which has been added already.
constexpr int forgottenTasksMail = 6340;

struct TaskState {
  static constexpr const char* section = "tasks";
  DayNumberFrom<taskHour> day;
  std::set<int> dailyPaid;    // daily tasks claimed on `day`
  std::set<int> random;       // random tasks of `day` that aren't claimed yet
  std::map<int, int> chains;  // the current task of each chain; 0 at its end
  void fields(auto& f) {
    f("day", day), f("dailyPaid", dailyPaid), f("random", random), f("chains", chains);
  }
};

// Tasks that can be claimed come first.
std::vector<OfferedTask> offeredTasks(const Tables& tables, const Player& player, Time now);
std::vector<const RandomTask*> randomTasksFor(const Tables& tables, int level);
