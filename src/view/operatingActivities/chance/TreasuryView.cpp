#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/event/RechargeEvents.h"
#include "rules/event/Treasury.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/RoadView.h"
#include "widget/ViewStack.h"

namespace {

const std::vector<TreasuryPlan>& plans() {
  return tables().of<TreasuryPlan>().rows();
}

bool isTaken(const TreasuryPlan& plan) {
  const auto run = treasury.run(tables(), user().player(), user().now());
  return run && stateOf<PendraskTreasuryModel>(user().player(), *run).plans.contains(plan.id);
}

int64_t free() {
  const auto run = treasury.run(tables(), user().player(), user().now());
  return run ? investable(user().player(), *run) : 0;
}

// Three plans for diamonds that were recharged.
class TreasuryView : public RoadView {
 public:
  TreasuryView()
      : RoadView(eventTitle("pendrask_treasury"), eventGround("pendrask_treasury"),
                 [](int card) { return contentOf(plans()[size_t(card)]); }) {
    blueButton(foot(), "充值", [] { openModule(ModuleType::Recharge); });
    showCards(int(plans().size()));
    following_ = followTime([this] { refresh(); });
  }

 private:
  static RoadCard::Content contentOf(const TreasuryPlan& plan) {
    const bool ready = free() >= plan.price;
    return {.picture = "Resources/operatingActivities/pendrask_treasury/" +
                       std::to_string(plan.id) + ".jpg",
            .number = plan.name,
            .name = "返还" + std::to_string(plan.part * treasuryParts),
            .state = isTaken(plan) ? "已投资"
                     : ready       ? "可投资"
                                   : "需充值",
            .ready = ready && !isTaken(plan)};
  }

  void showChosen() override {
    note(timeNoteOf(treasury));
    line("本期可投资 " + shortNumber(free()) + "钻石");
    const TreasuryPlan& plan = plans()[size_t(chosen())];
    tell({.name = plan.name + "投资",
          .power = "投入本期充值的" + std::to_string(plan.price) + "钻石",
          .advice = "分" + std::to_string(treasuryParts) + "天返还，每天" +
                    std::to_string(plan.part) + "钻石",
          .awards = {{plan.part * treasuryParts, AwardType::Diamond, 0}}});
    Button& button = act(isTaken(plan) ? "已投资" : "投资", [this, &plan] {
      if (free() < plan.price) return invest(plan);  // the refusal says what is missing
      confirm("投入" + std::to_string(plan.price) + "钻石，分" + std::to_string(treasuryParts) +
                  "天共返还" + std::to_string(plan.part * treasuryParts) + "钻石。确定投资吗？",
              [this, &plan] { invest(plan); });
    });
    button.setEnabled(!isTaken(plan) && isOn(treasury),
                      wordsOf(isTaken(plan) ? planTaken : eventOver));
    button.setBright(free() >= plan.price);  // a tap tells why
  }

  void invest(const TreasuryPlan& plan) {
    if (request_) return;
    request_ = requests().send("treasury.invest", {{"plan", plan.id}},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  }

  PendingReply request_;
  Subscription following_;
};

const Entrance treasuryEntrance{ModuleType::Treasury, [] { openView<TreasuryView>(); }};

}  // namespace
