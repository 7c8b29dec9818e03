#include "view/task/TaskCell.h"

#include "rules/Account.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/flyToCounter.h"
#include "view/mail/MailDialog.h"
#include "view/scene/MainScene.h"
#include "view/training/TrainingView.h"
#include "widget/ViewStack.h"

namespace {

// Their tables name no screen.
ModuleType wayOf(const OfferedTask& offered) {
  if (offered.task->way != ModuleType::None || offered.family != TaskFamily::Chain)
    return offered.task->way;
  switch (offered.task->type) {
    case 20:
      return ModuleType::Mail;
    case 21:
      return ModuleType::MonthCard;
    case 22:
      return ModuleType::GoldBunker;
    default:
      return ModuleType::None;
  }
}

}  // namespace

TaskCell::TaskCell(const OfferedTask& offered, std::function<void()> claim)
    : BaseItem("view/task/TaskCell") {
  const Task& task = *offered.task;
  const bool isDone = offered.progress.isReached();
  find<Sprite>("icon").setPicture(task.picture);
  find<Text>("name").setText(offered.name);
  find<Text>("content").setText(task.content);
  find<Text>("award_1").setMaxWidth(86);  // before the next icon
  find<Text>("award_1").setText("x" + std::to_string(task.exp));
  const AwardEntry& award = task.award.front();
  find<Sprite>("icon_2").setPicture(lookOf(award).picture);
  find<Text>("award_2").setText("x" + std::to_string(award.num));
  find<Text>("times").setText(std::to_string(offered.progress.have) + " / " +
                              std::to_string(offered.progress.need));
  find("cornerSprite").setVisible(offered.family == TaskFamily::Random);
  const ModuleType way = wayOf(offered);
  find("toBtn").setVisible(!isDone && way != ModuleType::None);
  // Daily tasks of the training ground ask for rapid trainings.
  const bool isRapid = way == ModuleType::Training && offered.family != TaskFamily::Chain;
  find<Button>("toBtn").onClick([way, isRapid] {
    if (way == ModuleType::Mail)  // of the task that asks for a letter to the customer service
      return goHome([] { openView<MailDialog>(serviceName); });
    goToModule(way);
    auto* training = dynamic_cast<TrainingView*>(views().top());
    if (training && isRapid) training->leadToRapid();
  });
  find("receiveTips").setVisible(isDone);
  if (!isDone) return;
  // The whole cell claims.
  auto& area = make<Panel>();
  area.setName("claimArea");
  area.setSize(size);
  claiming_.emplace(area, std::move(claim));
  setRedDot(area, true);
}

void TaskCell::payOut(const AwardEntry& award) {
  find("claimArea").setVisible(false);
  find("receiveTips").setVisible(false);
  flyToCounter(find("icon_1"), "Resources/common/icon/coin/user_exp_icon.png", "userExpBar");
  flyToCounter(find("icon_2"), award);
  for (const char* icon : {"icon_1", "icon_2"}) find(icon).setVisible(false);
}
