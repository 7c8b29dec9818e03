#include "rules/modes/GroupBattle.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int gathering = 8, watching = 30;  // seconds

bool join(Life& life, int scene) {
  if (!life.spend(gathering + watching)) return false;
  if (!life.request("group.join", {{"scene", scene}})) return false;
  for (int mate = 1; mate < 3; ++mate) {
    life.spend(groupWait);
    life.request("group.wait");
  }
  return life.answer<GroupTeam>("team").members.size() >= leastGroup && life.request("group.start");
}

// The last open dungeon first, whose awards are the best, then the ones before it; again where they
// fell short once they have grown.
void fightGroups(Life& life) {
  const auto& scenes = life.tables().of<GroupScene>().rows();
  for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
    double& powerWhenStopped = life.memory("group battles: stopped in " + scene->name);
    const auto received = [&] { return groupAwardsReceived(life.player(), scene->id, life.now()); };
    const int before = received();
    if (before == int(scene->awards.size()) || double(life.power()) < powerWhenStopped * 1.1 ||
        whyNotJoinGroup(life.tables(), life.player(), scene->id, life.now())) {
      continue;
    }
    if (!join(life, scene->id)) return;
    if (received() == before) powerWhenStopped = double(life.power());
  }
}

const Habit groups{"group battles", When::Play, fightGroups};

}  // namespace
