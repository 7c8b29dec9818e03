#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/event/LuckyCat.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/RoadView.h"
#include "widget/ViewStack.h"

namespace {

const std::vector<LuckyChance>& chances() {
  return tables().of<LuckyChance>().rows();
}

int taken() {
  const auto run = luckyCat.run(tables(), user().player(), user().now());
  return run ? stateOf<LuckyCat>(user().player(), *run).taken : 0;
}

// The cat's chances, from the small to the great.
class LuckyCatView : public RoadView {
 public:
  LuckyCatView()
      : RoadView(eventTitle("lucky_cat"), eventGround("lucky_cat"),
                 [](int card) { return contentOf(size_t(card)); }) {
    line("投入钻石，返还只多不少");
    showNext();
    following_ = followTime([this] { refresh(); });
  }

 private:
  static RoadCard::Content contentOf(size_t card) {
    const LuckyChance& chance = chances()[card];
    const size_t next = size_t(taken());
    const bool tooLow = !chance.isOpenAt(user().commander().vip);
    return {.picture =
                "Resources/operatingActivities/lucky_cat/" + std::to_string(card % 6 + 1) + ".jpg",
            .number = "最高" + std::to_string(chance.top()),
            .name = "投入" + std::to_string(chance.price),
            .state = card < next    ? "已招财"
                     : tooLow       ? "VIP" + std::to_string(chance.vip) + "开启"
                     : card == next ? "可招财"
                                    : "依次开启",
            .ready = card == next && !tooLow,
            .closed = card > next || tooLow};
  }

  void showNext() {
    showCards(int(chances().size()), std::min(taken(), int(chances().size()) - 1));
  }

  void showChosen() override {
    note(timeNoteOf(luckyCat));
    const LuckyChance& chance = chances()[size_t(chosen())];
    tell({.name = "第" + std::to_string(chosen() + 1) + "次招财",
          .power = "投入" + std::to_string(chance.price) + "钻石，现有" +
                   shortNumber(user().amount(AwardType::Diamond)),
          .advice = "返还" + std::to_string(chance.bands[0].least) + "至" +
                    std::to_string(chance.top()) + "钻石",
          .awards = {{chance.top(), AwardType::Diamond, 0}}});
    Button& take = act("招财", [this] { this->take(); });
    const auto no = whyNotTakeChance(tables(), user().player(), user().now());
    take.setEnabled(chosen() == taken(), no == attemptsUsedUp ? wordsOf(no)
                                         : chosen() < taken() ? "这次已经招过财了"
                                                              : "请先完成前面的招财");
    take.setBright(!no);  // a tap tells why
  }

  void take() {
    if (request_) return;
    request_ = requests().send("lucky_cat.take", {}, [this](const Reply& reply) {
      showAwards(reply.awards());
      showNext();
    });
  }

  PendingReply request_;
  Subscription following_;
};

const Entrance luckyCatEntrance{ModuleType::LuckyCat, [] { openView<LuckyCatView>(); }};

}  // namespace
