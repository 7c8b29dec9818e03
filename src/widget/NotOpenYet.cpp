#include "widget/NotOpenYet.h"

#include "manager/Game.h"
#include "rules/Texts.h"
#include "widget/Toast.h"

void notOpenYet() {
  toast(clientText(tables(), 5003));
}
