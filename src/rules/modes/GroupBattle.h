#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "rules/Attempts.h"
#include "rules/Player.h"
#include "rules/Time.h"
#include "rules/battle/FightRecord.h"
#include "rules/battle/Monster.h"
#include "rules/campaign/Checkpoint.h"

class Random;

// Dungeons of six stages that a team fights one after the other: the next member goes on where the
// last one fell. Every second stage brings an award to all of the team, each of them once a day.

struct GroupScene {
  static constexpr const char* table = "group_battles_scene";

  int id = 0;
  std::string name;
  int level = 0;                    // of the commander
  std::array<AwardList, 3> awards;  // after the second, the fourth and the last stage

  static GroupScene read(const Record& record);
};

struct GroupStage {
  static constexpr const char* table = "group_battles_checkpoint";

  CheckpointId id{};
  int scene = 0;
  int number = 0;  // in its dungeon, from 1
  std::string name;
  int level = 0;
  EnemySlots enemies{};

  static GroupStage read(const Record& record);
};
std::vector<const GroupStage*> groupStagesOf(const Tables& tables, int scene);

// One fight of a run.
struct GroupFight {
  int stage = 0;      // from 1
  size_t member = 0;  // index in the team
  bool won = false;
  FightRecord record;
};

struct GroupRun {
  std::vector<GroupFight> fights;
  int passed = 0;  // stages
};
GroupRun fightAsGroup(const Tables& tables, const GroupScene& scene, std::vector<FightSide> team,
                      Random& random);

constexpr int groupHour = 23;  // the hour when a new day begins

// The result of a run, for each member of the team.
struct GroupResult {
  struct Part {
    int stage = 0;
    std::string name;
    bool won = false;
    int64_t fight = 0;
    void fields(auto& f) { f("stage", stage), f("name", name), f("won", won), f("fight", fight); }
  };
  int scene = 0;
  int passed = 0;
  std::vector<Part> parts;
  AwardList awards;
  Time time = 0;
  void fields(auto& f) {
    f("scene", scene), f("passed", passed), f("parts", parts), f("awards", awards), f("time", time);
  }
};

struct GroupBattles {
  static constexpr const char* section = "group_battles";
  using ByScene = std::map<int, DailyCountFrom<groupHour>>;

  Attempts attempts;
  ByScene attacks;
  ByScene received;    // awards
  GroupResult result;  // of the last run that another led, until the player has taken it
  void fields(auto& f) {
    f("attempts", attempts), f("attacks", attacks), f("received", received), f("result", result);
  }
};
extern template struct SectionOf<GroupBattles>;

std::optional<Refusal> whyNotFightInGroups(const Tables& tables, const Player& player, Time now);
constexpr AttemptTerms groupTerms{
    .free = 5, .price = 20, .hour = groupHour, .whyNotNow = whyNotFightInGroups};
constexpr int groupAttacksOfScene = 3;  // a day
constexpr size_t groupSize = 3, leastGroup = 2;
constexpr Time groupWait = 3;    // seconds until a computer commander joins, and then the next one
constexpr Time leaderWait = 30;  // seconds until another leads a full team that hasn't set out
constexpr Time groupSilence = 12;  // seconds until a member who doesn't ask is taken for gone
constexpr Time resultWait = 60;    // seconds until a result that nobody takes is sent by mail

int groupAttacksLeft(const Player& player, int scene, Time now);
int groupAwardsReceived(const Player& player, int scene, Time now);

// A team as its members see it.
struct GroupMember {
  PlayerId player{};
  std::string name;
  int head = 0, level = 0;
  int64_t power = 0;
  void fields(auto& f) {
    f("player", player), f("name", name), f("head", head), f("level", level), f("power", power);
  }
};
struct GroupTeam {
  int scene = 0;
  Time since = 0;                    // when the last member joined
  std::vector<GroupMember> members;  // the first one leads; nobody in a team that is no more
  void fields(auto& f) { f("scene", scene), f("since", since), f("members", members); }
};

constexpr Refusal sceneFoughtOut{4111};
constexpr Refusal groupGone{4112};
constexpr Refusal groupTooSmall{4113};

std::optional<Refusal> whyNotEnterScene(const Tables& tables, const Player& player, int scene,
                                        Time now);
// Joining also takes an attempt.
std::optional<Refusal> whyNotJoinGroup(const Tables& tables, const Player& player, int scene,
                                       Time now);
