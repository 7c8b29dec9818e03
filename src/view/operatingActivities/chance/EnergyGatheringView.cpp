#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/event/EnergyGathering.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/FieldView.h"
#include "widget/ViewStack.h"

namespace {

int64_t gathered() {
  const auto run = energyGathering.run(tables(), user().player(), user().now());
  return run ? gatheredEnergy(tables(), user().player(), *run) : 0;
}

bool isReady() {
  return !whyNotMergeEnergy(tables(), user().player(), user().now());
}

std::vector<Fact> factsOf(const AwardList& awards) {
  std::vector<Fact> facts;
  for (const AwardEntry& award : awards) {
    facts.push_back({lookOf(award).name, "x" + shortNumber(award.num), ink::kGold});
  }
  return facts;
}

// Spent energy gathers in a core, which is merged into one of two awards.
class EnergyGatheringView : public FieldView {
 public:
  EnergyGatheringView() : FieldView(eventTitle("junengpinhe"), eventGround("junengpinhe")) {
    showFigure("Resources/operatingActivities/junengpinhe/core.png", "能量核心");
    const auto& awards = tables().of<EnergyMerge>().rows();
    showState("常见奖励", factsOf(awards.front().award));
    showTop("稀有奖励", factsOf(awards.back().award));
    show();
    following_ = followTime([this] { show(); });
  }

 private:
  void show() {
    const int64_t have = gathered(), need = energyOfMerge(tables());
    showBar(100.f * float(std::min(have, need)) / float(need),
            "能量 " + std::to_string(have) + "/" + std::to_string(need));
    hint("每消耗" + std::to_string(energyToGatherOne) + "点体力聚集1点能量，集满即可拼合\n" +
         timeNoteOf(energyGathering));
    auto& merge = act("拼合", [this] {
      if (request_) return;
      request_ = requests().send("junengpinhe.merge", {},
                                 [](const Reply& reply) { showAwards(reply.awards()); });
    });
    merge.setEnabled(isReady(), isOn(energyGathering) ? "能量还没有集满" : wordsOf(eventOver));
    setRedDot(merge, isReady());
  }

  PendingReply request_;
  Subscription following_;
};

const Entrance energyGatheringEntrance{ModuleType::EnergyGathering,
                                       [] { openView<EnergyGatheringView>(); }};
const RedDotRule waits{"junengpinhe", isReady};

}  // namespace
