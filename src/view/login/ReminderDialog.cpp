#include "view/login/ReminderDialog.h"

#include "controller/LoginController.h"
#include "manager/Game.h"

ReminderDialog::ReminderDialog()
    : BaseDialog("view/login/ReminderDialog"), created_(loginService().onLogin([this] {
        close();
        enterGame();
      })) {
  layout().find<Button>("returnBtn").onClick([this] { close(); });
  layout().find<Button>("confirmBtn").onClick([] {
    if (!loginService().busy()) loginService().createGuest();
  });
}
