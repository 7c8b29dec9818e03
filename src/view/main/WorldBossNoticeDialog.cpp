#include "view/main/WorldBossNoticeDialog.h"

#include "engine/Button.h"
#include "manager/Game.h"
#include "rules/modes/WorldBoss.h"
#include "view/Entrance.h"
#include "widget/ViewStack.h"

WorldBossNoticeDialog::WorldBossNoticeDialog() : BaseDialog("view/main/WorldBossNoticeDialog") {
  useFrame(5);
  find<Button>("cancelBtn").onClick([this] { close(); });
  find<Button>("gotoBtn").onClick([this] {
    close();
    openModule(ModuleType::WorldBoss);
  });
}

bool announceWorldBoss() {
  const Time now = user().now();
  const int64_t today = dayOf(now);
  if (whyNotFightBoss(tables(), user().player(), now)) return false;
  if (bossFightsLeft(user().player(), now) < bossTerms.free) return false;
  if (user().get<WorldBoss>().announced >= today) return false;
  requests().tell("world_boss.announced");
  openView<WorldBossNoticeDialog>();
  return true;
}
