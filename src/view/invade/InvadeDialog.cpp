#include "view/invade/InvadeDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/ReminderModel.h"
#include "rules/battle/Defeats.h"
#include "rules/modes/Invasion.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Invasion, [] { openView<InvadeDialog>(); }, nullptr,
                        [] { return wavesLeft(user().player(), user().now()); }};

// A wave that hasn't beaten the player today.
bool mayRepel() {
  const Player& player = user().player();
  return !whyNotRepel(player, user().now()) &&
         !hasLostToday(player, BattleType::Invasion, user().now());
}

const RedDotRule waits{
    "invade", [] { return mayRepel() || !whyNotTakeExtra(user().player(), user().now()); }};

const Reminder nextWave{"invasion", "伞兵入侵", "敌军伞兵已经降落，请立即击退",
                        [](const Player& player, Time now) -> std::optional<Time> {
                          const Time landing = player.get<Invasion>().landing;
                          if (now >= landing || wavesLeft(player, now) < 1) return std::nullopt;
                          return landing;
                        }};

std::string timeText(Time seconds) {
  return std::to_string(seconds / 60) + "分" + std::to_string(seconds % 60) + "秒";
}

}  // namespace

InvadeDialog::InvadeDialog() : BaseDialog("view/invade/InvadeDialog") {
  find<Button>("fightBtn").onClick([this] {
    request_ = requests().send("invasion.fight", {}, [](const Reply& reply) { showFight(reply); });
  });
  for (const char* chest : {"chestOnBtn", "chestOpenBtn"}) {
    find<Button>(chest).onClick([this] {
      request_ = requests().send("invasion.take_extra", {},
                                 [](const Reply& reply) { showAwards(reply.awards()); });
    });
  }
  for (const char* text : {"enemyDiamondTxt", "enemySilverTxt", "Text_4", "extraTxt"})
    type::onPicture(find<Text>(text));
  auto& strip = find<Sprite>("RQ_6_4");  // twice as dark, for red letters
  strip.make<Sprite>("Resources/invade/Paratroopers-i_0007.png")
      .setPosition({strip.size().width / 2, strip.size().height / 2});
  useFrame(1, "Resources/invade/title.png");
  following_ = followTime([this] { show(); }, [this] { show(); });
  show();
  // Players who have only now reached the level have no wave yet.
  if (user().get<Invasion>().wave == 0) request_ = requests().send("state.refresh", {}, {});
}

void InvadeDialog::show() {
  const auto& invasion = user().get<Invasion>();
  const Time now = user().now();
  const bool over = wavesLeft(user().player(), now) < 1;
  const InvasionWave* wave = over ? nullptr : tables().of<InvasionWave>().find(invasion.wave);
  for (const char* part :
       {"enemy1", "enemyDiamond", "enemyDiamondTxt", "enemySilver", "enemySilverTxt"}) {
    find(part).setVisible(wave);
  }
  if (wave) {
    const std::string force = std::to_string(wave->force) + ".png";
    find<Sprite>("tank").setPicture("Resources/invade/tank" + force);
    find<Sprite>("eventTitle").setPicture("Resources/invade/name" + force);
    find<Text>("enemyDiamondTxt").setText("X" + std::to_string(wave->diamonds));
    find<Text>("enemySilverTxt").setText("X" + shortNumber(wave->silver));
  }
  find<Text>("extraTxt").setText("x" + std::to_string(invasion.extra));
  const bool taken = invasion.chests.today(now) > 0;
  find("chestOnBtn").setVisible(!taken);
  find("chestOpenBtn").setVisible(taken);
  const auto no = whyNotTakeExtra(user().player(), now);
  find("chestOnBtn").setDimmed(no == wavesRemain);
  setRedDot(find("chestOnBtn"), !no);

  const bool coming = !over && now < invasion.landing;
  find("doneTxt").setVisible(over);
  find("noCdTxt").setVisible(!over && !coming);
  find("cdTitleTxt").setVisible(coming);
  auto& time = find<Text>("cdTxt");
  time.setVisible(coming);
  if (coming) time.setText(timeText(invasion.landing - now));
  find<Button>("fightBtn")
      .setEnabled(!over && !coming, over ? "今日的伞兵已全部击退" : wordsOf(noWave));
  setRedDot(find("fightBtn"), mayRepel());
}
