/*
 * Fights a team's way through the stages of a dungeon and decides who may enter one. Losses on
 * both sides carry over from fight to fight, so a member who falls still helps the next one. Two
 * limits apply to joining: the daily attacks on the one scene and the attempts shared by all
 * scenes. Daily counts here turn over at groupHour, not at midnight.
 */
#include "rules/modes/GroupBattle.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Random.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/battle/Losses.h"

template struct SectionOf<GroupBattles>;

namespace {

constexpr int backgrounds = 10;

const TextValue groupTexts[] = {{"group_attacks_of_scene", groupAttacksOfScene},
                                {"least_group", leastGroup},
                                {"free_group_attacks", groupTerms.free},
                                {"group_hour", groupHour}};

// A scene without an entry counts as 0, so the map needs no entries in advance.
int countOfToday(const GroupBattles::ByScene& counts, int scene, Time now) {
  const auto count = counts.find(scene);
  return count == counts.end() ? 0 : count->second.today(now);
}

}  // namespace

GroupScene GroupScene::read(const Record& record) {
  return {.id = record.id(),
          .name = record.text("name"),
          .level = record.integer("level"),
          .awards = {record.awards("award_1"), record.awards("award_2"), record.awards("award_3")}};
}

GroupStage GroupStage::read(const Record& record) {
  return {.id = record.id<CheckpointId>(),
          .scene = record.integer("scene_id"),
          .number = record.integer("checkpoint_id"),
          .name = record.text("name"),
          .level = record.integer("level"),
          .enemies = readEnemySlots(record)};
}

// Keeps the order of the table, which fightAsGroup takes as the order of the fights. The pointers
// lead into the tables and are good only as long as those are.
std::vector<const GroupStage*> groupStagesOf(const Tables& tables, int scene) {
  std::vector<const GroupStage*> stages;
  for (const GroupStage& stage : tables.of<GroupStage>()) {
    if (stage.scene == scene) stages.push_back(&stage);
  }
  return stages;
}

// The team is taken by value, so losses stay within the run. If the first member wins stages 1 and
// 2 and falls in 3, the second goes on in 3 against what is left there; should all fall in 3,
// passed stays 2. An empty team fights nothing and passes nothing.
GroupRun fightAsGroup(const Tables& tables, const GroupScene& scene, std::vector<FightSide> team,
                      Random& random) {
  GroupRun run;
  size_t member = 0;
  for (const GroupStage* stage : groupStagesOf(tables, scene.id)) {
    // Made once for each stage, outside the inner loop, so that the next member meets the enemy
    // with its losses.
    FightSide enemy{stage->name, stage->level, 0,
                    formationOf(tables.of<Monster>("group_battles_monster"), stage->enemies)};
    for (bool won = false; !won && member < team.size();) {
      // Holds copies of both sides from before this fight's losses, which are taken from the
      // originals further down.
      FightRecord record{.type = BattleType::GroupBattle,
                         .place = scene.name,
                         .background = 1 + static_cast<int>(stage->id) % backgrounds,
                         .seed = random.next() >> 1,
                         .attacker = team[member],
                         .defender = enemy};
      const BattleReport report = fight(tables, record);
      won = report.winner == Side::Attacker;
      takeLosses(team[member].formation, report, Side::Attacker);
      takeLosses(enemy.formation, report, Side::Defender);
      // Comes before the member advances, so that the index is that of the one who fought.
      run.fights.push_back({stage->number, member, won, std::move(record)});
      if (!won) ++member;
    }
    // Nobody is left, so this stage wasn't beaten and must not count as passed.
    if (member == team.size()) break;
    run.passed = stage->number;
  }
  return run;
}

int groupAttacksLeft(const Player& player, int scene, Time now) {
  return groupAttacksOfScene - countOfToday(player.get<GroupBattles>().attacks, scene, now);
}

int groupAwardsReceived(const Player& player, int scene, Time now) {
  return countOfToday(player.get<GroupBattles>().received, scene, now);
}

// A locked feature and too low a level both give featureClosed; whyNotFightInGroups relies on that
// to tell closed scenes from those fought out.
std::optional<Refusal> whyNotEnterScene(const Tables& tables, const Player& player, int scene,
                                        Time now) {
  const int level = player.get<Commander>().level;
  if (!isOpen(tables, "group_battles", level) || level < tables.of<GroupScene>().at(scene).level) {
    return featureClosed;
  }
  return groupAttacksLeft(player, scene, now) > 0 ? std::nullopt : std::optional(sceneFoughtOut);
}

// One scene that can be entered is enough. Otherwise the answer is sceneFoughtOut if at least one
// scene is open, and featureClosed if none is.
std::optional<Refusal> whyNotFightInGroups(const Tables& tables, const Player& player, Time now) {
  std::optional<Refusal> no = featureClosed;
  for (const GroupScene& scene : tables.of<GroupScene>()) {
    const auto why = whyNotEnterScene(tables, player, scene.id, now);
    if (why != featureClosed) no = why;
    if (!no) break;
  }
  return no;
}

// The attempt terms ask only whether some scene can be entered, so this one has to be checked by
// itself first.
std::optional<Refusal> whyNotJoinGroup(const Tables& tables, const Player& player, int scene,
                                       Time now) {
  if (const auto no = whyNotEnterScene(tables, player, scene, now)) return no;
  return whyNotUseAttempt(tables, player, player.get<GroupBattles>().attempts, groupTerms, now);
}
