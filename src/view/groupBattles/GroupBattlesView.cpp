/*
 * Lists the dungeons as cards, tells what the chosen one would bring today, and starts the
 * gathering of a team. The helpers at the top turn the player's data and the tables into yes/no
 * answers, colours and card contents; red dots, cards and the details below them all use the same
 * helpers and so agree. Each change of the user's data runs showState(), which either moves the
 * choice to the next dungeon or refreshes. join() spends an attempt, sends the request and opens
 * the team dialog with the reply.
 */
#include "view/groupBattles/GroupBattlesView.h"

#include <algorithm>
#include <map>
#include <utility>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/Random.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/common/HelpDialog.h"
#include "view/groupBattles/GroupTeamDialog.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 27;

int attemptsNow() {
  return user().get<GroupBattles>().attempts.left(groupTerms, user().now());
}

const Entrance entrance{ModuleType::GroupBattle, [] { openView<GroupBattlesView>(); }, nullptr,
                        attemptsNow};
bool hasAllAwards(const GroupScene& scene) {
  return groupAwardsReceived(user().player(), scene.id, user().now()) >= int(scene.awards.size());
}
// An empty refusal counts as permission. So this is false both when all awards are received and
// when the player may not join, and callers can't tell the two apart.
bool hasAwardsLeft(const GroupScene& scene) {
  return !hasAllAwards(scene) &&
         !whyNotJoinGroup(tables(), user().player(), scene.id, user().now());
}

int64_t powerOf(const GroupStage& stage) {
  return fightPower(formationOf(tables().of<Monster>("group_battles_monster"), stage.enemies));
}
// Every second stage brings an award.
int stagesToNextAward(const GroupScene& scene) {
  // With none received the goal is 2 stages, with two received it is 6. The result keeps growing
  // after the last award, so it can exceed the number of stages.
  return 2 * (groupAwardsReceived(user().player(), scene.id, user().now()) + 1);
}

// How many of a hundred teams get so far, if the comrades are like the player.
double oddsOf(const GroupScene& scene, int stages) {
  // The seeds are fixed at 1 to 20, so the same formation gets the same answer each time and a
  // colour doesn't flicker between calls. Each try weighs 5 points: 13 successes give 65.
  constexpr int kTries = 20;
  const std::vector<FightSide> team(groupSize,
                                    {.formation = formationOf(tables(), user().player())});
  int won = 0;
  for (uint64_t luck = 1; luck <= kTries; ++luck) {
    Random random(luck);
    won += fightAsGroup(tables(), scene, team, random).passed >= stages;
  }
  return 100. * won / kTries;
}

// Of getting as far as today's next award. Dots ask with every change, and rarely has the formation
// changed.
Color colorOf(const GroupScene& scene) {
  static std::map<std::pair<int, int>, Color> colors;  // by the dungeon and its stage
  static std::pair<TankPlaces, int64_t> tried;
  const std::pair own{user().get<Garage>().formation, formationPower()};
  // Stores the new formation and power and compares the old ones in one step. The power is part of
  // the key because tanks can grow stronger without changing places. Any difference makes all
  // colours stale, not just those of one dungeon.
  if (std::exchange(tried, own) != own) colors.clear();
  const int last = int(groupStagesOf(tables(), scene.id).size());
  // Without the cap, a player with all awards would be measured against stages that don't exist:
  // five received ask for 12, which a dungeon of 10 could never reach.
  const int stages = std::min(stagesToNextAward(scene), last);
  // Inserts a placeholder if the pair is new, and only then are the fights played out. Receiving
  // an award changes the stage number, so it leads to a new entry without clearing the map.
  const auto [color, isNew] = colors.try_emplace({scene.id, stages});
  if (isNew) color->second = colorOfOdds(oddsOf(scene, stages));
  return color->second;
}
bool isWorthATry(const GroupScene& scene) {
  // The cheap test comes first, so that no fights are simulated for a dungeon that has nothing to
  // give.
  return hasAwardsLeft(scene) && colorOf(scene) != ink::kRed;
}
const RedDotRule waits{"group_battles",
                       [] { return std::ranges::any_of(tables().of<GroupScene>(), isWorthATry); }};

RoadCard::Content contentOf(const GroupScene& scene) {
  const bool closed = user().commander().level < scene.level;
  const int left = groupAttacksLeft(user().player(), scene.id, user().now());
  // Odds are worked out only for cards that pay. A closed dungeon shows its level even if its
  // attempts or awards would call for other words, because that case is tested first.
  const bool pays = !closed && left > 0 && !hasAllAwards(scene);
  return {.picture = "Resources/groupBattles/" + std::to_string(scene.id) + ".jpg",
          .number = "副本" + std::to_string(scene.id),
          .name = scene.name,
          .state = closed                ? std::to_string(scene.level) + "级开启"
                   : hasAllAwards(scene) ? "今日奖励已得"
                                         : "今日可战" + std::to_string(left) + "次",
          .ready = pays,
          .closed = closed,
          .odds = pays ? std::optional(colorOf(scene)) : std::nullopt,
          .dot = isWorthATry(scene)};
}

}  // namespace

GroupBattlesView::GroupBattlesView()
    : RoadView("Resources/groupBattles/title.png", "Resources/groupBattles/bg.jpg",
               [this](int card) { return contentOf(scene(card)); }),
      changed_(user().onChange([this] { showState(); })) {
  setName("GroupBattlesView");
  letWindBlow();
  blueButton(foot(), "玩法说明", [] { openHelp(kHelp); });
  const auto& scenes = tables().of<GroupScene>().rows();
  // The last one whose enemies are about the commander's level.
  const auto fit = std::count_if(scenes.begin(), scenes.end(), [](const GroupScene& scene) {
    return groupStagesOf(tables(), scene.id).front()->level <= user().commander().level;
  });
  // The cards must be there before showState(), which asks for the chosen one.
  showCards(int(scenes.size()), std::max(0, int(fit) - 1));
  showState();
}

const GroupScene& GroupBattlesView::scene(int card) const {
  return tables().of<GroupScene>().rows()[size_t(card)];
}

void GroupBattlesView::showState() {
  line(attemptsLine(user().get<GroupBattles>().attempts, groupTerms));
  // Its awards are taken: on to the next one that still has some.
  const int next = chosen() + 1;
  // The bounds test must stay first, since scene() doesn't check its index. It moves by one card
  // at most, and stays if the next dungeon is closed to the player, has no awards left or is too
  // hard.
  if (next < int(tables().of<GroupScene>().rows().size()) && !hasAwardsLeft(scene(chosen())) &&
      isWorthATry(scene(next)))
    return choose(next);
  refresh();
}

void GroupBattlesView::showChosen() {
  const GroupScene& chosenScene = scene(chosen());
  const auto stages = groupStagesOf(tables(), chosenScene.id);
  const int received = groupAwardsReceived(user().player(), chosenScene.id, user().now());
  AwardList awards;
  // Puts the awards of all steps into one list, including those already received today.
  for (const AwardList& award : chosenScene.awards) {
    awards.insert(awards.end(), award.begin(), award.end());
  }
  const bool done = hasAllAwards(chosenScene), hard = colorOf(chosenScene) == ink::kRed;
  const bool isFoughtOut = groupAttacksLeft(user().player(), chosenScene.id, user().now()) == 0;
  // The advice names the strongest reason against fighting: awards all received, then attacks used
  // up, then too strong an enemy. Otherwise it names the goal: with one award received, 4 stages
  // for the second award.
  tell({.name = chosenScene.name + " " + std::to_string(stages.front()->level) + "至" +
                std::to_string(stages.back()->level) + "级",
        .power = "敌方战力 " + shortNumber(powerOf(*stages.front())) + "至" +
                 shortNumber(powerOf(*stages.back())),
        .advice = done          ? "今日奖励已全部获得，再战没有奖励"
                  : isFoughtOut ? wordsOf(sceneFoughtOut)
                  : hard        ? "敌军太强，我方战力 " + shortNumber(formationPower())
                                : "一次突破" + std::to_string(stagesToNextAward(chosenScene)) +
                               "关可得今日第" + std::to_string(received + 1) + "份奖励",
        .color = done || isFoughtOut || hard ? ink::kRed : ink::kGreen,
        .awards = awards});
  auto& team = act("组队", [this] { join(); });
  // Two separate limits apply: the dungeon's own conditions and the attempts shared by the whole
  // mode. If both forbid it, the words are those of the dungeon.
  const auto no = whyNotEnterScene(tables(), user().player(), chosenScene.id, user().now());
  const Attempts& attempts = user().get<GroupBattles>().attempts;
  team.setEnabled(!no && mayPlay(attempts, groupTerms),
                  no ? wordsOf(no) : whyNotPlay(attempts, groupTerms));
  setRedDot(team, isWorthATry(chosenScene));
}

// The request is sent from the callback of useAttempt(), not directly. Both callbacks for the next
// team read the card that is chosen when they run. So if showState() has moved on after the last
// award, the next team gathers for the new dungeon.
void GroupBattlesView::join() {
  useAttempt(user().get<GroupBattles>().attempts, groupTerms, "group.buy_attempt", [this] {
    request_ =
        requests().send("group.join", {{"scene", scene(chosen()).id}}, [this](const Reply& reply) {
          const auto mayGather = [this] { return hasAwardsLeft(scene(chosen())); };
          openView<GroupTeamDialog>(reply.get<GroupTeam>("team"),
                                    NextTeam{mayGather, [this] { join(); }});
        });
  });
}
