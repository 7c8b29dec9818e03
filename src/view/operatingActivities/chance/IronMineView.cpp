#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/event/IronMineDig.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/RoadView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr const char* kNames[] = {"蓝铁矿", "紫铁矿", "橙铁矿"};

const std::vector<IronMine>& mines() {
  return tables().of<IronMine>().rows();
}

const IronMineDig& own() {
  static const IronMineDig none{};
  const auto run = ironMineDig.run(tables(), user().player(), user().now());
  return run ? stateOf<IronMineDig>(user().player(), *run) : none;
}

// Three mines; what was found last can be doubled there.
class IronMineView : public RoadView {
 public:
  IronMineView()
      : RoadView(eventTitle("iron_mine_dig"), eventGround("iron_mine_dig"),
                 [](int card) { return contentOf(size_t(card)); }) {
    showCards(int(mines().size()), std::max(0, own().mine - 1));
    following_ = followTime([this] { refresh(); });
  }

 private:
  static RoadCard::Content contentOf(size_t card) {
    const IronMine& mine = mines()[card];
    const bool found = own().mine == mine.id;
    return {.picture =
                "Resources/operatingActivities/iron_mine_dig/" + std::to_string(mine.id) + ".jpg",
            .number = kNames[card],
            .name = std::to_string(mine.price) + "钻石一次",
            .state = found ? "可翻倍" : "最多挖出" + std::to_string(mine.find(1).num),
            .ready = found};
  }

  void showChosen() override {
    note(timeNoteOf(ironMineDig));
    const int left = digsPerDay - own().digs.today(user().now());
    line("今日可挖" + std::to_string(left) + "次　钻石" +
         shortNumber(user().amount(AwardType::Diamond)));
    const IronMine& mine = mines()[size_t(chosen())];
    const AwardEntry best = mine.find(1);
    const bool found = own().mine == mine.id;
    if (found) {
      const auto& steps = tables().of<IronMineDoubling>().at(mine.id);
      const size_t step = size_t(own().doublings);
      const int64_t price = steps.prices[step];
      tell({.name = "本次已挖出" + shortNumber(own().found),
            .power = "花费" + std::to_string(price) + "钻石再得同样多",
            .advice = "成功率" + percentText(steps.chances[step]) + "，失败即止，不损已得",
            .awards = {{own().found, best.type, 0}}});
      act("翻倍", [this] { doubleFind(); });
    } else {
      tell({.name = kNames[chosen()],
            .power = "挖出" + std::to_string(mine.find(digOutcomes).num) + "至" +
                     std::to_string(best.num) + lookOf(best).name,
            .advice = "挖到后最多可连续翻倍" + std::to_string(mostDoublings) + "次",
            .awards = {best}});
      act("挖掘", [this] { askToDig(); })
          .setEnabled(left > 0 && isOn(ironMineDig),
                      wordsOf(isOn(ironMineDig) ? noDigsLeft : eventOver));
    }
    // A poor find needn't be doubled.
    blueButton(foot(), "再挖一次", [this] { askToDig(); }).setVisible(found && left > 0);
  }

  // Only the last find can be doubled.
  void askToDig() {
    if (own().mine == 0) return dig();
    const AwardEntry find = tables().of<IronMine>().at(own().mine).find(1);
    confirm("上次挖出的" + shortNumber(own().found) + lookOf(find).name +
                "还可以翻倍，再挖就不能了。花费" + std::to_string(mines()[size_t(chosen())].price) +
                "钻石再挖一次吗？",
            [this] { dig(); });
  }

  void dig() {
    if (request_) return;
    request_ = requests().send("iron_mine.dig", {{"mine", mines()[size_t(chosen())].id}},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  }

  void doubleFind() {
    if (request_) return;
    request_ = requests().send("iron_mine.double", {}, [](const Reply& reply) {
      if (reply.get<bool>("lucky"))
        showAwards(reply.awards());
      else
        toast("矿脉已尽，翻倍结束");
    });
  }

  PendingReply request_;
  Subscription following_;
};

const Entrance ironMineDigEntrance{ModuleType::IronMineDig, [] { openView<IronMineView>(); }};

}  // namespace
