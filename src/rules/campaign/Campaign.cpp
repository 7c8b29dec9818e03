#include "rules/campaign/Campaign.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/TextValues.h"

template struct SectionOf<CampaignProgress>;
template class Table<Scene>;
template class Table<Chapter>;

namespace {

const TextValue energyTexts[] = {{"fight_energy", energyOfFight({.isFinal = false})},
                                 {"elite_energy", energyOfFight({.isFinal = true})}};

CheckpointId following(CheckpointId checkpoint) {
  return CheckpointId{static_cast<int>(checkpoint) + 1};
}

std::optional<Refusal> whyNotWin(const Player& player, const Checkpoint& checkpoint, int times,
                                 Time now) {
  if (checkpoint.isFinal && eliteWinsLeft(player, checkpoint.id, now) < times) return noWinsLeft;
  return whyNotPay(player, AwardType::Energy, int64_t{times} * energyOfFight(checkpoint), now);
}

}  // namespace

bool isCleared(const Tables& tables, const CampaignProgress& progress, SceneId scene) {
  return isCleared(progress, checkpointsOf(tables, scene).rows().back().id);
}

bool isCleared(const Tables& tables, const CampaignProgress& progress, ChapterId chapter) {
  return isCleared(tables, progress, scenesOf(tables, chapter).rows().back().id);
}

bool isOpen(const CampaignProgress& progress, CheckpointId checkpoint) {
  return checkpoint <= following(progress.cleared);
}

bool isOpen(const Tables& tables, const CampaignProgress& progress, SceneId scene) {
  return isOpen(progress, checkpointsOf(tables, scene).rows().front().id);
}

bool isOpen(const Tables& tables, const CampaignProgress& progress, ChapterId chapter) {
  return isOpen(tables, progress, scenesOf(tables, chapter).rows().front().id);
}

const Scene& currentScene(const Tables& tables, const CampaignProgress& progress) {
  const auto& checkpoints = tables.of<Checkpoint>();
  const Checkpoint* next = checkpoints.find(following(progress.cleared));
  return tables.of<Scene>().at(next ? next->scene : checkpoints.rows().back().scene);
}

int eliteWinsLeft(const Player& player, CheckpointId checkpoint, Time now) {
  const auto& progress = player.get<CampaignProgress>();
  const auto wins = progress.wins.find(checkpoint);
  const bool today = isToday(progress.day, now) && wins != progress.wins.end();
  return eliteWinsPerDay(player.get<Commander>().vip) - (today ? wins->second : 0);
}

std::optional<Refusal> whyNotFight(const Player& player, const Checkpoint& checkpoint, Time now) {
  if (!isOpen(player.get<CampaignProgress>(), checkpoint.id)) return checkpointClosed;
  return whyNotWin(player, checkpoint, 1, now);
}

std::optional<Refusal> whyNotSweep(const Player& player, const Checkpoint& checkpoint, int rounds,
                                   Time now) {
  if (!isCleared(player.get<CampaignProgress>(), checkpoint.id)) return notYetCleared;
  return whyNotWin(player, checkpoint, rounds, now);
}

const Ladder<Scene> sceneAwards{
    {.name = "scene_award", .redDot = "mv_campaign"},
    [](const Tables& tables, const Player& player, const Scene& scene, Time) {
      return Progress{isCleared(tables, player.get<CampaignProgress>(), scene.id)};
    }};
const Ladder<Chapter> chapterAwards{
    {.name = "chapter_award", .redDot = "mv_campaign"},
    [](const Tables& tables, const Player& player, const Chapter& chapter, Time) {
      return Progress{isCleared(tables, player.get<CampaignProgress>(), chapter.id)};
    }};

bool awardWaits(const Tables& tables, const Player& player, const Chapter& chapter, Time now) {
  const auto& scenes = scenesOf(tables, chapter.id).rows();
  return !whyNotClaim(tables, player, chapterAwards, chapter, now) ||
         std::any_of(scenes.begin(), scenes.end(), [&](const Scene& scene) {
           return !whyNotClaim(tables, player, sceneAwards, scene, now);
         });
}
