#include "view/template/LadderRow.h"

#include <algorithm>
#include <stdexcept>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/StandardButton.h"

namespace {

std::string progressText(const Progress& progress) {
  return shortNumber(std::min(progress.have, progress.need)) + "/" + shortNumber(progress.need);
}

std::string titleOf(const AnyLadder& ladder, const Rung& rung, const std::string& condition) {
  std::string title = ladder.titleOf(tables(), rung.id);
  if (!title.empty()) return title;
  title = condition;
  if (const size_t number = title.find("%d"); number != title.npos)
    title.replace(number, 2, shortNumber(rung.progress.need));
  return title;
}

// A long one takes two lines.
void showCondition(Text& title, const std::string& condition) {
  constexpr float kWidth = 228, kLongest = 275;
  title.setText(condition);
  if (title.size().width < kLongest) return title.setMaxWidth(kWidth);
  TextStyle smaller = title.style();
  smaller.size = 20;
  title.setStyle(smaller);
  title.setBox(Size{kWidth, 56});
}

}  // namespace

const AnyLadder& ladderCalled(std::string_view name) {
  if (const AnyLadder* ladder = AnyLadder::find(name)) return *ladder;
  throw std::logic_error("no ladder is called " + std::string(name));
}

std::vector<Rung> rungsOf(const AnyLadder& ladder) {
  return ladder.rungs(tables(), user().player(), user().now());
}

int firstReady(const std::vector<Rung>& rungs) {
  auto first = std::ranges::find_if(rungs, &Rung::isReady);
  if (first == rungs.end()) first = std::ranges::find(rungs, false, &Rung::claimed);
  return first == rungs.end() ? 0 : int(first - rungs.begin());
}

void showRung(Node& place, const AnyLadder& ladder, const Rung& rung, PendingReply& request,
              size_t fit) {
  showAwardRow(place.find("awards"), ladder.awardOf(tables(), user().player(), rung.id), fit);
  place.find("done").setVisible(rung.claimed);
  if (rung.claimed) return;
  if (rung.way != ModuleType::None && !rung.isReady()) {
    putButton(place.find("redBtn"), StandardButton::Skin::Blue, "前往", [way = rung.way] {
      if (way == ModuleType::Recharge) return openModule(way);  // and back to claim the award
      goToModule(way);
    });
  } else {
    redButton(place, "领取", [&ladder, id = rung.id, &request] {
      request = claimAward(ladder, id);
    }).setEnabled(rung.isReady(), wordsOf(ladder.terms().notEarned));
  }
}

LadderRow::LadderRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
                     PendingReply& request)
    : BaseItem("view/template/LadderRow") {
  showCondition(find<Text>("condition"), titleOf(ladder, rung, condition));
  const auto& [have, need] = rung.progress;
  find<LoadingBar>("bar").setPercent(100.f * float(std::min(have, need)) /
                                     float(std::max<int64_t>(1, need)));
  find<Text>("progress").setText(progressText(rung.progress));
  showRung(*this, ladder, rung, request);
}

DrawRow::DrawRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
                 PendingReply& request)
    : BaseItem("view/template/DrawRow") {
  constexpr size_t kFit = 3;
  auto& title = find<Text>("condition");
  title.setMaxWidth(200);
  title.setText(titleOf(ladder, rung, condition));
  find<Text>("progress").setText(progressText(rung.progress));
  showRung(*this, ladder, rung, request, kFit);
}
