#include "view/login/ReminderDialog.h"

#include "controller/LoginController.h"
#include "manager/Game.h"
#include "view/login/Dress.h"

ReminderDialog::ReminderDialog()
    : BaseDialog("view/login/ReminderDialog"), created_(loginService().onLogin([this] {
        close();
        enterGame();
      })) {
  dressPanel(layout());
  Node& container = layout().find("container");
  LayoutRules rules = container.rules().value();
  rules.position.y -= 15;  // below the game's name
  container.setRules(rules);
  layout().find<Button>("returnBtn").onClick([this] { close(); });
  layout().find("login_35_1").setScale(1.2f);  // as large as the other button's caption
  layout().find<Button>("confirmBtn").onClick([] {
    if (!loginService().busy()) loginService().createGuest();
  });
}
