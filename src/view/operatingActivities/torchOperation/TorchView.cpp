#include "view/operatingActivities/torchOperation/TorchView.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/RedDot.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/LadderRow.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kDays = 7;
constexpr Vec2 kStep{160, 128};

const Entrance entrance{torchScreen, [] { openView<TorchView>(); }};

const AwardList& prizeOf(int day) {
  const auto& tasks = tables().of<TorchTask>();
  return std::ranges::find_if(tasks,
                              [&](const TorchTask& task) {
                                return task.day == day && task.page == TorchTask::Page::Torch;
                              })
      ->award;
}

class TorchDay : public BaseItem {
 public:
  TorchDay() : BaseItem("view/operatingActivities/torchOperation/TorchDay") {}
};

// Two days stand side by side, the last one alone.
void setPlace(Node& day, int number) {
  const int line = (number - 1) / 2;
  day.setPosition({number % 2 ? 0 : kStep.x, kStep.y * float(3 - line)});
  if (number < kDays) return;
  day.setPosition({kStep.x / 2, 0});
  auto& button = day.find<Button>("dayBtn");
  const float wide = button.size().width + kStep.x, middle = wide / 2;
  button.setSize({wide, button.size().height});
  for (const char* part : {"torch", "day", "chosen"}) {
    Node& node = button.find(part);
    node.setPosition({middle, node.position().y});
  }
  auto& chosen = button.find<ImageView>("chosen");
  chosen.setSize({chosen.size().width + kStep.x, chosen.size().height});
}

}  // namespace

TorchView::TorchView()
    : BaseView("view/operatingActivities/torchOperation/TorchView"),
      list_(find<ScrollView>("list"), {{696, 120}, {2, 2}}, [this](int row) {
        return std::make_unique<LadderRow>(torchTasks, rungs_[size_t(row)], "", request_,
                                           "view/operatingActivities/torchOperation/TorchRow");
      }) {
  watch_ = EventWatch([this] { show(); });  // before the badges, which ask for its rows
  addBackground(eventGround("torch_operation"));
  useHeader(eventTitle("torch_operation"));
  for (int number = 1; number <= kDays; ++number) {
    auto& day = find("days").make<TorchDay>();
    day.setName("day" + std::to_string(number));
    setPlace(day, number);
    day.find<Text>("day").setText("第" + std::to_string(number) + "天");
    day.find<Button>("dayBtn").onClick([this, number] { choose(number); });
    showRedDot(makeRedDot(day.find("dayBtn"), "torch_day_" + std::to_string(number)),
               [this, number] { return std::ranges::any_of(rungsOf(number, 0), &Rung::isReady); });
    days_.push_back(&day);
  }
  follow(torchTasks, all_);
  day_ = std::max(1, dayOfTorches(tables(), user().player(), user().now()));
  tabs_.makeRow(find("tabs"), TabButton::Width::Medium, {"登录", "作战", "军备", "火炬"});
  for (int page = 1; page <= 4; ++page) {
    const std::string number = std::to_string(page);
    showRedDot(makeRedDot(find("tabs/tab" + number), "torch_tab_" + number),
               [this, page] { return std::ranges::any_of(rungsOf(day_, page), &Rung::isReady); });
  }
  addAwardRow(find("prizes/last"), {}, prizeOf(kDays));
  tabs_.select(0);
  requests().tell("state.refresh");  // a new day may have begun
}

void TorchView::choose(int day) {
  if (day > dayOfTorches(tables(), user().player(), user().now())) {
    return toast("第" + std::to_string(day) + "天开启");
  }
  day_ = day;
  show();
}

void TorchView::show() {
  find<Text>("time").setText(timeNoteOf(torchOperation));
  follow(torchTasks, all_);
  for (int number = 1; number <= kDays; ++number) {
    Node& day = *days_[size_t(number - 1)];
    const bool lit = rungsOf(number, int(TorchTask::Page::Torch)).front().progress.isReached();
    day.find<Sprite>("torch").setPicture(
        lit ? "Resources/operatingActivities/torchOperation/lit.png"
            : "Resources/operatingActivities/torchOperation/unlit.png");
    day.find("chosen").setVisible(number == day_);
  }
  find<Text>("prizes/title").setText("点燃第" + std::to_string(day_) + "支火炬");
  find("prizes/awards").removeChildren();
  addAwardRow(find("prizes/awards"), {}, prizeOf(day_));
  rungs_ = rungsOf(day_, page_);
  list_.show(int(rungs_.size()));
}

std::vector<Rung> TorchView::rungsOf(int day, int page) const {
  std::vector<Rung> own;
  std::ranges::copy_if(all_, std::back_inserter(own), [&](const Rung& rung) {
    const auto& task = tables().of<TorchTask>().at(rung.id);
    return task.day == day && (page == 0 || int(task.page) == page);
  });
  return own;
}
