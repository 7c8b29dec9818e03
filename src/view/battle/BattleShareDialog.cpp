#include "view/battle/BattleShareDialog.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/battle/FightReport.h"
#include "utils/ColorMapUtil.h"
#include "view/Alert.h"
#include "view/style/Type.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {
constexpr Size kText{420, 110};
}

void askToShare(const FightRecord& fight, bool won, std::function<void()> share) {
  const auto report = reportOf(tables(), fight, won);
  auto text = std::make_unique<Text>();
  text->setName("report");
  text->setStyle(type::text(ink::kCream));
  text->setBox(Size{kText.width, 0});
  showMarkup(*text, report->markup, report->parameters);
  openView<Alert>(
      Alert::Question{.text = "",
                      .yes = std::move(share),
                      .title = report->channel == 2 ? "分享到军团频道" : "分享到世界频道",
                      .confirm = "分享",
                      .content = std::move(text),
                      .contentSize = kText});
}

PendingReply shareFight(int64_t number) {
  return requests().send("fight.share", {{"fight", number}},
                         [](const Reply&) { toast("分享成功"); });
}
