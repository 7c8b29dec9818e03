#include "view/activity/ActivitiesIcons.h"

#include "engine/Sprite.h"
#include "model/GuideModel.h"
#include "rules/HeroicRacing.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/operatingActivities/EventParts.h"

namespace {

// From the screen's upper right corner.
constexpr Vec2 kRacing{-66, -438};

ImageView& makeIcon(Node& parent, const char* picture) {
  auto& icon = parent.make<ImageView>();
  icon.setPicture(picture);
  icon.setSize({128, 87});
  return icon;
}

}  // namespace

ActivitiesIcons::ActivitiesIcons()
    : racing_(makeIcon(*this, "Resources/main_city/heroic_racing.png")) {
  racing_.setName("heroicRacingBtn");
  racing_.setPosition(kRacing);
  racing_.onClick([] { openModule(ModuleType::HeroicRacing); });
  addRedDot(racing_, "heroic_racing");
  show();
}

void ActivitiesIcons::show() {
  racing_.setVisible(townShows(ModuleType::Events) && isOffered(heroicRacing));
}
