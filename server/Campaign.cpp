#include "rules/Campaign.h"

#include "server/Request.h"

namespace {

const Checkpoint& checkpointIn(Request& request) {
  const auto id = request.arg<CheckpointId>("checkpoint");
  if (const Checkpoint* row = request.tables().of<Checkpoint>().find(id)) return *row;
  throw Refused{notUnderstood};
}

// What one victory brings, the first or any other.
AwardList awardsOf(Request& request, const Checkpoint& checkpoint) {
  AwardList awards = checkpoint.award;
  const auto& drop = checkpoint.drop;
  if (drop && request.random().between(1, 1000) <= drop->chance) {
    awards.insert(awards.end(), drop->award.begin(), drop->award.end());
  }
  return awards;
}

void countWins(Request& request, const Checkpoint& checkpoint, int wins) {
  if (!checkpoint.isFinal) return;
  auto& progress = request.player().edit<CampaignProgress>();
  if (const int64_t today = dayOf(request.now()); progress.day != today) {
    progress.day = today;
    progress.wins.clear();
  }
  progress.wins[checkpoint.id] += wins;
}

Outcome sweep(Request& request) {
  const Checkpoint& checkpoint = checkpointIn(request);
  const int rounds = request.arg<int>("rounds");
  if (rounds != 1 && rounds != 5 && rounds != 10) return notUnderstood;
  const Time now = request.now();
  if (const Outcome no = whyNotSweep(request.player(), checkpoint, rounds, now)) return no;
  if (const Outcome no = request.pay(AwardType::Energy, rounds * energyOfFight(checkpoint))) {
    return no;
  }

  countWins(request, checkpoint, rounds);
  std::vector<AwardList> gained;
  for (int round = 0; round < rounds; ++round) {
    gained.push_back(request.credit(request.playerId(), awardsOf(request, checkpoint)));
  }
  request.gainExp(request.playerId(), rounds * checkpoint.exp);
  request.answer("rounds", gained);
  request.announce(Act::FoughtCheckpoint, rounds, static_cast<int>(checkpoint.id));
  return done;
}

Outcome claimSceneAward(Request& request) {
  const Scene* scene = request.tables().of<Scene>().find(request.arg<SceneId>("scene"));
  if (!scene) return notUnderstood;
  if (const Outcome no = whyNotClaim(request.tables(), request.player(), scene->id)) return no;
  request.player().edit<CampaignProgress>().sceneAwards.insert(scene->id);
  request.grant(scene->award);
  return done;
}

Outcome claimChapterAward(Request& request) {
  const Chapter* chapter = request.tables().of<Chapter>().find(request.arg<ChapterId>("chapter"));
  if (!chapter) return notUnderstood;
  if (const Outcome no = whyNotClaim(request.tables(), request.player(), chapter->id)) return no;
  request.player().edit<CampaignProgress>().chapterAwards.insert(chapter->id);
  request.grant(chapter->award);
  return done;
}

const Feature campaign{{"campaign.sweep", sweep},
                       {"campaign.claim_scene_award", claimSceneAward},
                       {"campaign.claim_chapter_award", claimChapterAward}};

}  // namespace
