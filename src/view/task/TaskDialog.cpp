#include "view/task/TaskDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/task/TaskCell.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

bool isIn(const OfferedTask& task, int tab) {
  return (task.family == TaskFamily::Chain) == (tab == 1);
}

bool waits(int tab) {
  const auto tasks = offeredTasks(tables(), user().player(), user().now());
  return std::any_of(tasks.begin(), tasks.end(), [tab](const OfferedTask& task) {
    return isIn(task, tab) && task.progress.isReached();
  });
}

const Entrance entrance{ModuleType::Tasks, [] { openView<TaskDialog>(); },
                        [] {
                          const auto tasks = offeredTasks(tables(), user().player(), user().now());
                          return tasks.empty() ? "全部任务已完成" : tasks.front().task->content;
                        }};
const RedDotRule any{"mv_task", [] { return waits(0) || waits(1); }};
const RedDotRule daily{"task_tab_1", [] { return waits(0); }};
const RedDotRule once{"task_tab_2", [] { return waits(1); }};

}  // namespace

PendingReply claimTask(const OfferedTask& task, Requests::Refused refused) {
  return requests().send(
      "task.claim", {{"family", task.family}, {"task", task.task->id}},
      [](const Reply& reply) {
        if (const auto exp = reply.get<int64_t>("exp"))  // the highest level gains none
          toastGain("Resources/common/icon/coin/user_exp_icon.png", exp);
        toastAwards(reply.awards());
      },
      std::move(refused));
}

TaskDialog::TaskDialog()
    : ListDialog(
          "Resources/task/title.png",
          [this](int row) {
            auto cell = std::make_unique<TaskCell>(
                tasks_[size_t(row)], [this, task = tasks_[size_t(row)]] { claim(task); });
            cell->setPosition({(920 - TaskCell::size.width) / 2, 0});
            auto place = std::make_unique<Node>();
            place->add(std::move(cell));
            return place;
          },
          TaskCell::size.height + 4) {
  useMaterial(Material::Card);
  tabs({"日常任务", "成长任务"}, [this](int tab) { show(tab); });
  if (!waits(0) && waits(1)) tabs().select(1);
  addRedDot(find("tab1"), "task_tab_1");
  addRedDot(find("tab2"), "task_tab_2");
  following_ = followTime([this] {
    if (!sendOff()) show(tab_);
  });
}

void TaskDialog::show(int tab) {
  tab_ = tab;
  tasks_ = offeredTasks(tables(), user().player(), user().now());
  std::erase_if(tasks_, [tab](const OfferedTask& task) { return !isIn(task, tab); });
  note(tab == 0 ? "每天" + std::to_string(taskHour) + "点更新" : "");
  showRows(int(tasks_.size()),
           tab == 0 ? "今天的任务都完成了。明早" + std::to_string(taskHour) + "点见。"
                    : "所有成长任务都已完成");
}

// Lets a row that has just been claimed pay out before it goes. False if none has.
bool TaskDialog::sendOff() {
  constexpr float kPaying = 0.4f;  // seconds
  if (!claimed_ || Repeater::isActing()) return false;
  const auto offered = offeredTasks(tables(), user().player(), user().now());
  if (std::ranges::find(offered, claimed_, &OfferedTask::task) != offered.end()) return false;
  const Task* task = std::exchange(claimed_, nullptr);
  const int row = int(std::ranges::find(tasks_, task, &OfferedTask::task) - tasks_.begin());
  const Node* place = list().scroll().lookFor("row" + std::to_string(row + 1));
  if (!place) return false;
  static_cast<TaskCell&>(*place->children().front()).payOut(task->award.front());
  if (list().folds()) return false;  // the one before: both go at once
  list().fold(row, kPaying, [this] { show(tab_); });
  return true;
}

void TaskDialog::claim(OfferedTask task) {
  if (request_) return;
  claimed_ = Repeater::isActing() ? nullptr : task.task;
  if (Repeater::isActing()) {
    const auto now = offeredTasks(tables(), user().player(), user().now());
    const auto next = std::ranges::find_if(now, [this](const OfferedTask& other) {
      return isIn(other, tab_) && other.progress.isReached();
    });
    if (next == now.end()) return Repeater::stopActing();
    task = *next;
  }
  request_ = claimTask(task, [this](Refusal) { claimed_ = nullptr; });
}
