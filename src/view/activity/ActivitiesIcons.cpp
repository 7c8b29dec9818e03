#include "view/activity/ActivitiesIcons.h"

#include "engine/Sprite.h"
#include "model/GuideModel.h"
#include "rules/event/HeroicRacing.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/operatingActivities/EventParts.h"

namespace {

// From the screen's upper right corner.
constexpr Vec2 kRacing{-66, -438};

// A window as the entries above have it.
ImageView& makeWindow(Node& parent) {
  auto& window = parent.make<ImageView>();
  window.setPicture("Resources/main_city/window_race.png");
  window.setSize({128, 87});
  return window;
}

}  // namespace

ActivitiesIcons::ActivitiesIcons() : racing_(makeWindow(*this)) {
  racing_.setName("heroicRacingBtn");
  racing_.setPosition(kRacing);
  racing_.onClick([] { openModule(ModuleType::HeroicRacing); });
  auto& icon = racing_.make<Sprite>("Resources/main_city/heroic_racing.png");
  icon.setPosition({64, 44});
  addRedDot(icon, "heroic_racing");
  show();
}

void ActivitiesIcons::show() {
  racing_.setVisible(townShows(ModuleType::HeroicRacing) && isOffered(heroicRacing));
}
