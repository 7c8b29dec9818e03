#include "view/operatingActivities/ActivitiesList.h"

#include <algorithm>

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "model/GuideModel.h"
#include "model/RedDotModel.h"
#include "rules/Ladder.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/template/Parts.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kItem{240, 70};
constexpr float kGap = 4, kMargin = 16;
constexpr int kColumns = 2, kMostRows = 7;
constexpr float kRowsOfMore = 6.6f;  // visible rows: half a row tells that there are more
constexpr Vec2 kDot{228, 60};
constexpr Time kForGood = days(1000);  // no event runs as long, others are always there

bool isWaiting(const TimedEvent& event) {
  return awardWaits(tables(), user().player(), event, user().now()) || isLit(event.name());
}

std::vector<const TimedEvent*> runningEvents() {
  std::vector<const TimedEvent*> events;
  for (const TimedEvent* event : TimedEvent::all()) {
    if (!isOffered(*event)) continue;
    const ModuleType module = event->dates(tables())->module;
    if (module != ModuleType::None && townShows(module)) events.push_back(event);
  }
  std::sort(events.begin(), events.end(), [](const TimedEvent* a, const TimedEvent* b) {
    return a->dates(tables())->sort < b->dates(tables())->sort;
  });
  return events;
}

class ActivitiesItem : public BaseItem {
 public:
  explicit ActivitiesItem(const TimedEvent& event)
      : BaseItem("view/operatingActivities/ActivitiesItem") {
    const EventDates& dates = *event.dates(tables());
    find<Button>("openBtn").onClick([module = dates.module] { openModule(module); });
    find<Sprite>("face").setPicture("Resources/operatingActivities/entry/" + event.name() + ".png");
    find<Text>("title").setText(dates.title);
    showRedDot(makeRedDot(find("openBtn"), kDot), [&event] { return isWaiting(event); });
    showLeft(event);
    following_ = followTime([this, &event] { showLeft(event); });
  }

 private:
  void showLeft(const TimedEvent& event) {
    const auto run = event.run(tables(), user().player(), user().now());
    if (!run) return;  // it goes from the list
    const Time left = run->end - user().now();
    auto& line = find<Text>("left");
    // Such as the level that it asks for.
    const std::string status = statusOf(event.dates(tables())->module);
    line.setText(!status.empty()   ? status
                 : left < kForGood ? "剩余 " + timeLeftText(left)
                                   : "长期开放");
    line.setTextColor(status.empty() && left < kForGood ? ink::kGreen : ink::kQuiet);
  }

  Subscription following_;
};

const RedDotRule waits{"mv_op_activi", [] {
                         return std::ranges::any_of(
                             runningEvents(), [](const auto* event) { return isWaiting(*event); });
                       }};

const Entrance entrance{ModuleType::Events, [] {
                          if (runningEvents().empty()) return toast("暂无活动");
                          openView<ActivitiesList>();
                        }};

}  // namespace

ActivitiesList::ActivitiesList()
    : BaseView("view/operatingActivities/ActivitiesList"),
      list_(&find("panel_1").make<Node>()),
      following_(followTime([this] { showEvents(); })) {
  find<Widget>("closeBtn").onClick([this] { close(); });
  find<Widget>("bg").onClick([this] { close(); });
  showEvents();
}

// Its place is beside the city's entry, so it is laid out as the city is.
void ActivitiesList::fit() {
  BaseView::fit();
  const Node& city = *views().first()->find("activity").parent();
  layout().setPosition(city.position());
  layout().setSize(city.size());
  layout().layOut();
  // A tap anywhere closes it, also beside the city on a longer screen.
  const Size size = city.size();
  find("bg").setPosition({-size.width, -size.height});
  find("bg").setSize({3 * size.width, 3 * size.height});
}

// They stay where they stood as the list opened, unless one comes or goes.
void ActivitiesList::showEvents() {
  auto events = runningEvents();
  if (std::ranges::is_permutation(events, shown_)) return;
  std::ranges::stable_sort(events, {}, [](const TimedEvent* event) {
    return !statusOf(event->dates(tables())->module).empty() ? 2 : isWaiting(*event) ? 0 : 1;
  });
  shown_ = std::move(events);
  build();
}

void ActivitiesList::build() {
  const int columns = std::clamp(int(shown_.size()), 1, kColumns);
  const int rows = (int(shown_.size()) + columns - 1) / columns;
  const float width = kItem.width + kGap, height = kItem.height + kGap;
  const Size view{float(columns) * width, height * (rows > kMostRows ? kRowsOfMore : float(rows))};
  auto& box = find<Widget>("listBg2");
  box.setSize({view.width + 2 * kMargin, view.height + 2 * kMargin});
  list_->removeChildren();
  auto& list = list_->make<ScrollView>();
  list.setName("list");
  list.setBounce(true);
  list.setPosition(box.position() - Vec2{view.width + kMargin, view.height + kMargin});
  list.setSize(view);
  list.setInnerSize({view.width, height * float(rows)});
  for (size_t i = 0; i < shown_.size(); ++i) {
    auto& item = list.content().make<ActivitiesItem>(*shown_[i]);
    item.setName(shown_[i]->name());
    item.setPosition({width * (float(int(i) % columns) + 0.5f),
                      list.innerSize().height - height * (float(int(i) / columns) + 0.5f)});
  }
}
