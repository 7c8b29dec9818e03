#include "view/campaign/AutoFightDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Commander.h"
#include "rules/campaign/Campaign.h"
#include "utils/NumberText.h"
#include "view/campaign/AutoFightItem.h"
#include "view/common/AwardRow.h"
#include "view/common/EnergyNode.h"
#include "view/common/Rim.h"
#include "view/template/Parts.h"

namespace {

constexpr int kRounds[] = {1, 5, 10};
constexpr const char* kParts[][7] = {
    {"Text_6", "Text_9", "cost1", "costTxt1", "ZJM_1_1", "selectBtn1_", "selectBtn1"},
    {"Text_6_0", "Text_9_0", "cost2", "costTxt2", "ZJM_1_1_0", "selectBtn2_", "selectBtn2"},
    {"Text_6_1", "Text_9_1", "cost3", "costTxt3", "ZJM_1_1_1", "selectBtn3_", "selectBtn3"}};
constexpr Rect kList{246, 108, 370, 302};  // beside the choices
constexpr float kShowSeconds = 0.25f;

}  // namespace

AutoFightDialog::AutoFightDialog(const Checkpoint& checkpoint)
    : BaseDialog("view/campaign/AutoFightDialog"),
      checkpoint_(checkpoint),
      list_(find("container").make<ScrollView>()) {
  addRim(find("container"));
  useCloseControl();
  closeOutside();
  list_.setName("rounds");
  list_.setPosition({kList.x, kList.y});
  list_.setSize({kList.width, kList.height});
  // As large as designed they cover the words beside them.
  for (const char* energy : {"ZJM_1_1", "ZJM_1_1_0", "ZJM_1_1_1"}) find(energy).setScale(0.3f);
  for (int row = 0; row < 3; ++row) {
    const std::string number = std::to_string(row + 1);
    find<Panel>("selectBtn" + number).onClick([this, row] {
      settings().setSweepLength(row);
      choose(row);
    });
  }
  Node& board = find("container");
  auto& title = board.make<Text>("扫荡 " + checkpoint.number() + " " + checkpoint.name, 28);
  title.setTextColor(ink::kGold);
  title.setPosition({board.size().width / 2, 424});
  board.make<EnergyNode>().setPosition({24, 34});
  row_ = std::clamp(settings().sweepLength(), 0, int(std::size(kRounds)) - 1);
  showChoices();
  showPurpose();
}

// Whether it may still be won so often today.
bool AutoFightDialog::isLeft(int rounds) const {
  return !checkpoint_.isFinal ||
         eliteWinsLeft(user().player(), checkpoint_.id, user().now()) >= rounds;
}

void AutoFightDialog::showChoices() {
  int most = 0;
  for (int row = 0; row < int(std::size(kRounds)); ++row) {
    const auto& parts = kParts[row];
    const bool isOffered = row == 0 || isLeft(kRounds[row]);
    if (isOffered) most = row;
    for (const char* part : parts) find(part).setVisible(isOffered);
    find<Text>(parts[3]).setText(std::to_string(kRounds[row] * energyOfFight(checkpoint_)));
  }
  choose(std::min(row_, most));
  // It looks closed, yet tells why when it is pressed.
  find<Button>("autoFightBtn")
      .setBright(isLeft(1) && isCleared(user().get<CampaignProgress>(), checkpoint_.id));
}

// Until the first sweep: what each one brings.
void AutoFightDialog::showPurpose() {
  list_.setInnerSize({kList.width, kList.height});
  const auto tell = [this](const std::string& words, float y) {
    auto& text = list_.content().make<Text>(words, 22);
    text.setPosition({kList.width / 2, y});
  };
  const bool isCleared = ::isCleared(user().get<CampaignProgress>(), checkpoint_.id);
  tell(isCleared ? "无需再战，每次扫荡可获得：" : "打赢此战后可扫荡，每次获得：", 262);
  AwardList awards = checkpoint_.award;
  if (checkpoint_.drop) {
    awards.insert(awards.end(), checkpoint_.drop->award.begin(), checkpoint_.drop->award.end());
  }
  addAwardRow(list_.content(), {kList.width / 2, 165}, awards);
  tell("指挥官经验 +" + shortNumber(checkpoint_.exp), 62);
  if (checkpoint_.drop && checkpoint_.drop->chance < 1000) {
    tell("掉落几率 " + std::to_string(checkpoint_.drop->chance / 10) + "%", 28);
  }
}

void AutoFightDialog::choose(int row) {
  row_ = row;
  find("selectSign").setPosition(find("selectBtn" + std::to_string(row + 1) + "_").position());
}

void AutoFightDialog::sweep() {
  if (request_) return;
  if (const auto no = whyNotSweep(user().player(), checkpoint_, kRounds[row_], user().now())) {
    const bool hasSwept = Repeater::isRepeating();
    sweeping_.stop();
    return hasSwept ? void() : showRefusal(*no);
  }
  request_ =
      requests().send("campaign.sweep", {{"checkpoint", checkpoint_.id}, {"rounds", kRounds[row_]}},
                      [this](const Reply& reply) {
                        showRounds(reply.get<std::vector<AwardList>>("rounds"));
                        toastAwards(reply.awards());  // what an event adds
                      });
}

void AutoFightDialog::showRounds(std::vector<AwardList> rounds) {
  rounds_ = std::move(rounds);
  list_.content().removeChildren();
  list_.setInnerSize({kList.width, float(rounds_.size()) * AutoFightItem::height});
  list_.scrollTo({});
  showRound(0);
}

// One after the other.
void AutoFightDialog::showRound(size_t round) {
  auto& row = list_.content().make<AutoFightItem>(int(round) + 1, rounds_[round]);
  const float bottom = list_.innerSize().height - float(round + 1) * AutoFightItem::height;
  row.setPosition({0, bottom});
  list_.show({0, bottom, kList.width, AutoFightItem::height});
  if (round + 1 == rounds_.size()) return;
  showing_ = ticker().after(kShowSeconds, [this, round] { showRound(round + 1); });
}
