#include "manager/Game.h"
#include "rules/contest/PowerContest.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/StandardButton.h"
#include "view/template/LadderDialog.h"
#include "view/template/RankingDialog.h"
#include "widget/ViewStack.h"

namespace {

LadderDialog::Own ownPower() {
  const Player& player = user().player();
  const auto run = powerContest.run(tables(), player, user().now());
  // The dialog may still be open when the contest has ended.
  const auto& contest =
      run ? stateOf<PowerContest>(player, *run) : player.get<EachRun<PowerContest>>();
  return {"我的最高战力", shortNumber(contest.best)};
}

// The thresholds of power, with a way to the ranking.
class PowerContestDialog : public LadderDialog {
 public:
  PowerContestDialog()
      : LadderDialog({.ladder = "power_contest",
                      .title = "Resources/contest/power.png",
                      .banner = "Resources/contest/power_banner.jpg",
                      .headline = "战力竞赛",
                      .rule = "战力达标即可领奖，结束时前十名另有大奖，前六名得坦克",
                      .own = ownPower}) {
    setName("PowerContestDialog");
    requests().tell("power_contest.measure");
    auto& ranking = find("banner").make<StandardButton>(StandardButton::Skin::Blue, "战力排行", [] {
      openView<RankingDialog>(RankingDialog::Look{.ranking = "power_contest",
                                                  .title = "Resources/contest/ranking.png",
                                                  .awards = "fightpower_ranking_award",
                                                  .note = "活动结束时结算，奖励由邮件发放"});
    });
    ranking.setName("ranking");
    ranking.setPosition({640, 58});
  }
};

const Entrance powerContestEntrance{ModuleType::PowerContest,
                                    [] { openView<PowerContestDialog>(); }};

}  // namespace
