#include "view/operatingActivities/assembly/AssemblyDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventPictures.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kPictures = 5;

const std::vector<AssemblyStep>& steps() {
  return tables().of<AssemblyStep>().rows();
}

std::optional<EventRun> runNow() {
  return assembly.run(tables(), user().player(), user().now());
}

int taken() {
  const auto run = runNow();
  return run ? stateOf<Assembly>(user().player(), *run).steps : 0;
}

int64_t marched() {
  const auto run = runNow();
  return run ? assemblyEnergy(user().player(), *run) : 0;
}

bool hasArrived() {
  return !whyNotAssemble(tables(), user().player(), false, user().now());
}

const Entrance entrance{ModuleType::Assembly, [] { openView<AssemblyDialog>(); }};
const RedDotRule waits{"assembly", hasArrived};

}  // namespace

AssemblyDialog::AssemblyDialog()
    : RoadView(eventTitle("assembly"), eventGround("assembly"),
               [this](int card) { return contentOf(card); }) {
  line("消耗体力，推进集结");
  showCards(int(steps().size()), std::min(taken(), int(steps().size()) - 1));
  following_ = followTime([this] { refresh(); });
}

RoadCard::Content AssemblyDialog::contentOf(int card) const {
  const int next = taken();
  return {.picture = "Resources/operatingActivities/assembly/" +
                     std::to_string(card % kPictures + 1) + ".jpg",
          .number = "第" + std::to_string(card + 1) + "站",
          .name = shortNumber(steps()[size_t(card)].silver) + "银币",
          .state = card < next    ? "已到达"
                   : card > next  ? "待推进"
                   : hasArrived() ? "可领取"
                                  : "行军中",
          .ready = card == next,
          .closed = card > next};
}

void AssemblyDialog::showChosen() {
  note(timeNoteOf(assembly));
  const AssemblyStep& step = steps()[size_t(chosen())];
  const bool isNext = chosen() == taken();
  AwardList awards{{step.silver, AwardType::Silver, 0}};
  tell({.name = "第" + std::to_string(chosen() + 1) + "站",
        .power = isNext ? "行军体力 " + std::to_string(std::min(marched(), step.energy)) + "/" +
                              std::to_string(step.energy)
                        : "需要体力 " + std::to_string(step.energy),
        .advice = "到达另得随机补给，有机会翻倍",
        .awards = awards});
  act(hasArrived() || !isNext ? "领取" : "急行军", [this] { this->step(); })
      .setEnabled(isNext && isOn(assembly), !isOn(assembly)      ? wordsOf(eventOver)
                                            : chosen() < taken() ? wordsOf(awardClaimed)
                                                                 : "请先到达前面的站点");
}

// Diamonds bring the troops there at once.
void AssemblyDialog::step() {
  if (request_) return;
  const auto send = [this](bool pay) {
    request_ = requests().send("assembly.step", {{"pay", pay}}, [this](const Reply& reply) {
      if (reply.get<bool>("twice")) toast("补给翻倍！");
      showAwards(reply.awards());
      choose(std::min(taken(), int(steps().size()) - 1));
    });
  };
  if (!runNow()) return showRefusal(eventOver);
  if (hasArrived()) return send(false);
  confirm("消耗" + std::to_string(steps()[size_t(taken())].diamonds) + "钻石，立即到达下一站？",
          [send] { send(true); });
}
