#include "view/operatingActivities/ActivitiesList.h"

#include <algorithm>

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Ladder.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kRow = 64, kWidth = 248, kMargin = 14;
constexpr size_t kMostRows = 7;  // in sight
constexpr Vec2 kDot{100, 20};

std::vector<const TimedEvent*> runningEvents() {
  std::vector<const TimedEvent*> events;
  for (const TimedEvent* event : TimedEvent::all()) {
    if (event->run(tables(), user().player(), user().now()) &&
        event->dates(tables())->module != ModuleType::None) {
      events.push_back(event);
    }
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
    auto& button = find<Button>("openBtn");
    button.setTitle(event.dates(tables())->title);
    button.onClick([module = event.dates(tables())->module] { openModule(module); });
    showRedDot(makeRedDot(*this, kDot), [&event] {
      return awardWaits(tables(), user().player(), event, user().now()) || isLit(event.name());
    });
  }
};

const RedDotRule waits{"mv_op_activi", [] {
                         const auto events = runningEvents();
                         return std::any_of(events.begin(), events.end(),
                                            [](const auto* event) { return isLit(event->name()); });
                       }};

const Entrance entrance{ModuleType::Events, [] {
                          if (runningEvents().empty()) return toast("暂无活动");
                          openView<ActivitiesList>();
                        }};

}  // namespace

ActivitiesList::ActivitiesList()
    : BaseView("view/operatingActivities/ActivitiesList"),
      list_(&find("panel_1").make<Node>()),
      changed_(user().onChange([this] { showEvents(); })) {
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
}

void ActivitiesList::showEvents() {
  auto events = runningEvents();
  if (events == shown_) return;
  shown_ = std::move(events);
  const float height = kRow * float(std::min(shown_.size(), kMostRows));
  auto& box = find<Widget>("listBg2");
  box.setSize({kWidth, height + 2 * kMargin});
  list_->removeChildren();
  auto& list = list_->make<ScrollView>();
  list.setPosition(box.position() - Vec2{kWidth, height + kMargin});
  list.setSize({kWidth, height});
  list.setInnerSize({kWidth, kRow * float(shown_.size())});
  float y = list.innerSize().height - kRow / 2;
  for (const TimedEvent* event : shown_) {
    auto& item = list.content().make<ActivitiesItem>(*event);
    item.setName(event->name());
    item.setPosition({kWidth / 2, y});
    y -= kRow;
  }
}
