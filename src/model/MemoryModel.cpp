#include "model/MemoryModel.h"

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "view/Alert.h"
#include "widget/ViewStack.h"

MemoryModel::MemoryModel()
    : clock_(ticker().every(1, [this] { look(); })), retry_(ticker().every(30, [] {
        if (!loginModel().isKept()) loginModel().keep();
      })) {
  loginModel().keep();
}

void MemoryModel::look() {
  if (loginModel().isKept()) told_ = false;
  const RememberedAccount* account = loginModel().account();
  const bool isGuest = !account || account->account.name.empty();
  const bool canTell = views().interruptible() || views().find("LoginView");
  if (told_ || loginModel().isKept() || !isGuest || !canTell) return;
  told_ = true;
  notice(
      "这台设备存不下数据，关闭游戏后，游客的进度会丢失。请先清理出空间，或注册、绑定账号再玩。");
}
