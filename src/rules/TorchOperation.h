#pragma once

#include "rules/Ladder.h"

// Seven days with a torch each: it is lit once most of the day's tasks are done.
struct TorchTask {
  static constexpr const char* table = "torch_operation";

  enum class Page : int { Login = 1, Battle, Arms, Torch };

  int id = 0;
  int day = 0;  // of the event, on which it opens
  Page page{};
  std::string title;
  Act act{};  // counted from the event's start on; a torch counts the day's other tasks
  int64_t need = 0;
  ModuleType way{};
  AwardList award;
  static TorchTask read(const Record& record);
};

constexpr ModuleType torchScreen{1067};

extern const TimedEvent torchOperation;
extern const Ladder<TorchTask> torchTasks;

// The event's day, from 1 on; 0 while it doesn't run.
int dayOfTorches(const Tables& tables, const Player& player, Time now);
