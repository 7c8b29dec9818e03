#include "view/template/LadderRow.h"

#include <algorithm>
#include <stdexcept>

#include "command/AwardCommand.h"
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

// What a row's button does in its state; it is hidden once the award is claimed.
void showState(Node& row, const AnyLadder& ladder, const Rung& rung, PendingReply& request) {
  row.find("done").setVisible(rung.claimed);
  if (rung.claimed) return;
  if (rung.isReady()) {
    redButton(row, "领取", [&ladder, id = rung.id, &request] { request = claimAward(ladder, id); });
  } else if (rung.way != ModuleType::None) {
    Node& spot = row.find("redBtn");
    spot.make<StandardButton>(StandardButton::Skin::Blue, "前往", [way = rung.way] {
      if (way == ModuleType::Recharge) return openModule(way);  // and back to claim the award
      goToModule(way);
    });
  } else {
    redButton(row, "未达成", [] {}).setEnabled(false);
  }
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

void follow(const AnyLadder& ladder, std::vector<Rung>& rungs) {
  if (rungs.empty() || claimsSince(tables(), user().player(), ladder, user().now())) {
    rungs = ladder.rungs(tables(), user().player(), user().now());
  } else {
    for (Rung& rung : rungs) rung.isOver = true;
  }
}

std::vector<Rung> rungsOf(const AnyLadder& ladder, std::vector<Rung> before) {
  follow(ladder, before);
  std::ranges::stable_sort(before, {}, [](const Rung& rung) {
    return rung.claimed ? 2 : rung.isReady() ? 0 : 1;
  });
  return before;
}

LadderRow::LadderRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
                     PendingReply& request)
    : BaseItem("view/template/LadderRow") {
  showCondition(find<Text>("condition"), titleOf(ladder, rung, condition));
  const auto& [have, need] = rung.progress;
  find<LoadingBar>("bar").setPercent(100.f * float(std::min(have, need)) /
                                     float(std::max<int64_t>(1, need)));
  find<Text>("progress").setText(progressText(rung.progress));
  showAwardRow(find("awards"), ladder.awardOf(tables(), user().player(), rung.id));
  showState(*this, ladder, rung, request);
}

DrawRow::DrawRow(const AnyLadder& ladder, const Rung& rung, const std::string& condition,
                 PendingReply& request)
    : BaseItem("view/template/DrawRow") {
  constexpr size_t kFit = 3;
  auto& title = find<Text>("condition");
  title.setMaxWidth(200);
  title.setText(titleOf(ladder, rung, condition));
  find<Text>("progress").setText(progressText(rung.progress));
  showAwardRow(find("awards"), ladder.awardOf(tables(), user().player(), rung.id), kFit);
  showState(*this, ladder, rung, request);
}
