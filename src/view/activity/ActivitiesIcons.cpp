#include "view/activity/ActivitiesIcons.h"

#include "engine/Sprite.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/GuideModel.h"
#include "rules/HeroicRacing.h"
#include "rules/TorchOperation.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/operatingActivities/EventParts.h"

namespace {

// From the screen's upper right corner, clear of the town's signs.
constexpr Vec2 kPlaces[] = {{-66, -438}, {-200, -352}};

}  // namespace

ActivitiesIcons::ActivitiesIcons() {
  for (const TimedEvent* event : {&heroicRacing, &torchOperation}) {
    auto& icon = make<ImageView>();
    icon.setName(event->name());
    icon.setPicture("Resources/main_city/" + event->name() + ".png");
    icon.setSize({128, 87});
    icon.onClick([event] { openModule(event->dates(tables())->module); });
    addRedDot(icon, event->name());
    icons_.emplace_back(event, &icon);
  }
  show();
  passing_ = ticker().every(30, [this] { show(); });
}

// Those that run take the places in turn.
void ActivitiesIcons::show() {
  const Vec2* place = kPlaces;
  for (const auto& [event, icon] : icons_) {
    icon->setVisible(townShows(ModuleType::Events) && isOffered(*event));
    if (icon->visible()) icon->setPosition(*place++);
  }
}
