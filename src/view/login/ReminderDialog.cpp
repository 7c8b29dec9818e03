#include "view/login/ReminderDialog.h"

#include "controller/LoginController.h"
#include "manager/Game.h"
#include "view/login/Brighten.h"

ReminderDialog::ReminderDialog()
    : BaseDialog("view/login/ReminderDialog"), created_(loginService().onLogin([this] {
        close();
        enterGame();
      })) {
  brightenWords(layout());
  layout().find<Button>("returnBtn").onClick([this] { close(); });
  layout().find<Button>("confirmBtn").onClick([] {
    if (!loginService().busy()) loginService().createGuest();
  });
}
