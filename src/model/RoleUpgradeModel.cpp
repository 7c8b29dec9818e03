#include "model/RoleUpgradeModel.h"

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Mail.h"
#include "rules/daily/Tasks.h"
#include "view/user/upgrade/RoleUpgradeDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

// A rise that nobody has just played for: a mail about it has come with it.
void tellOfForgottenTasks() {
  for (const auto& [id, mail] : user().get<Mailbox>().mails) {
    if (mail.body == forgottenTasksMail && mail.time == user().now())
      toast("上次的任务奖励已补发，指挥官经验+" + mail.parameters.front());
  }
}

}  // namespace

RoleUpgradeModel::RoleUpgradeModel()
    : switched_(user().onSwitch([this] { before_.reset(); })),
      rose_(user().onLevelUp([this](const Commander& before) {
        if (!before_) before_ = before;
        tellOfForgottenTasks();
        announceAfterToasts();
      })),
      topChanged_(views().onTopChange([this] { announce(); })) {}

void RoleUpgradeModel::announce() {
  if (!before_) return;
  // Not at once: a player who closed a screen may be about to open the next one.
  announcing_ = ticker().after(0, [this] {
    if (touches().isHeld()) return announceAfterToasts();
    if (before_ && views().interruptible()) {
      touches().interrupted();
      openView<RoleUpgradeDialog>(*std::exchange(before_, std::nullopt));
    }
  });
}

// Toasts would lie over it, such as those of the award that brought the experience.
void RoleUpgradeModel::announceAfterToasts() {
  announcing_ = ticker().after(0.1f, [this] {
    if (toastsShow())
      announceAfterToasts();
    else
      announce();
  });
}
