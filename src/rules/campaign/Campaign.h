#pragma once

#include <map>
#include <optional>
#include <set>

#include "rules/Ladder.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/campaign/Chapter.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"

// How far a player has come. Checkpoints are cleared in order, so the last one tells all.
struct CampaignProgress {
  static constexpr const char* section = "campaign";

  CheckpointId cleared{};  // the last one cleared; 0 before the first victory
  int64_t lostWith = 0;    // the formation's power when the next one was last lost, or 0
  // Only in games of earlier versions (server/upgrade); `Claims` keeps what is claimed now.
  std::set<SceneId> sceneAwards;
  std::set<ChapterId> chapterAwards;
  DayNumber day;
  std::map<CheckpointId, int> wins;  // victories over final checkpoints on `day`

  void fields(auto& f) {
    f("cleared", cleared), f("lostWith", lostWith), f("sceneAwards", sceneAwards),
        f("chapterAwards", chapterAwards);
    f("day", day), f("wins", wins);
  }
};
extern template struct SectionOf<CampaignProgress>;

inline bool isCleared(const CampaignProgress& progress, CheckpointId checkpoint) {
  return checkpoint <= progress.cleared;
}
bool isCleared(const Tables& tables, const CampaignProgress& progress, SceneId scene);
bool isCleared(const Tables& tables, const CampaignProgress& progress, ChapterId chapter);

bool isOpen(const CampaignProgress& progress, CheckpointId checkpoint);
bool isOpen(const Tables& tables, const CampaignProgress& progress, SceneId scene);
bool isOpen(const Tables& tables, const CampaignProgress& progress, ChapterId chapter);

// The scene to go on with; the last one once the whole campaign is cleared.
const Scene& currentScene(const Tables& tables, const CampaignProgress& progress);

// Final checkpoints, the elite, cost more energy and can be won only so many times a day.
constexpr int energyOfFight(const Checkpoint& checkpoint) {
  return checkpoint.isFinal ? 15 : 5;
}
constexpr int eliteWinsPerDay(int vip) {
  return 3 + vip / 2;
}
int eliteWinsLeft(const Player& player, CheckpointId checkpoint, Time now);

// A victory that others may watch.
struct Walkthrough {
  int64_t fight = 0;
  std::string name;  // the winner's
  int level = 1;     // the winner's at that time

  void fields(auto& f) { f("fight", fight), f("name", name), f("level", level); }
};

constexpr Refusal checkpointClosed{1601};
constexpr Refusal noWinsLeft{1602};
constexpr Refusal notYetCleared{1603};
constexpr Refusal sceneClosed{1606};

std::optional<Refusal> whyNotFight(const Player& player, const Checkpoint& checkpoint, Time now);
std::optional<Refusal> whyNotSweep(const Player& player, const Checkpoint& checkpoint, int rounds,
                                   Time now);

// The awards for clearing a scene and a chapter.
extern const Ladder<Scene> sceneAwards;
extern const Ladder<Chapter> chapterAwards;
// Whether a chapter has an award ready, its own or a scene's.
bool awardWaits(const Tables& tables, const Player& player, const Chapter& chapter, Time now);
