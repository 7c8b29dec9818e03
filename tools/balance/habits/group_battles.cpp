#include "rules/GroupBattle.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int gathering = 8, watching = 30;  // seconds

// The last open dungeon first, whose award is the best, then the ones before it.
void fight(Life& life) {
  const auto& scenes = life.tables().of<GroupScene>().rows();
  for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
    while (!whyNotJoinGroup(life.tables(), life.player(), scene->id, life.now())) {
      if (!life.spend(gathering + watching)) return;
      if (!life.request("group.join", {{"scene", scene->id}})) return;
      for (int mate = 1; mate < 3; ++mate) {
        life.spend(groupWait);
        life.request("group.wait");
      }
      if (life.answer<GroupTeam>("team").members.size() < leastGroup) return;
      if (!life.request("group.start")) return;
      if (life.answer<GroupResult>("result").passed < 2) break;  // too hard yet
    }
  }
}

const Habit groups{"group battles", When::Play, fight};

}  // namespace
