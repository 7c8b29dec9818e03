#include "view/main/CityView.h"

#include <algorithm>

#include "engine/Button.h"
#include "view/common/Air.h"
#include "view/main/MainViewAnimationFactory.h"

namespace {
constexpr Size kTown{1400, 900};
}

CityView::CityView(ScrollView& town)
    : town_(town),
      picture_(town.find("mainBg_2")),
      traffic_(std::make_unique<MainViewAnimationFactory>(town.find("animationContainer"))) {
  showNames();
  for (const Vec2 chimney : {Vec2{488, 512}, {531, 557}}) letSmokeRise(picture_, chimney);
  // In the layout's order: a sign hangs before the building behind it.
  showLit("tankFactoryBtn", "factoryLight");
  showLit("trainingBtn", "trainLight");
  showLit("technologyBtn", "techLight");
  showLit("extractionCardBtn", "extractionCardLight");
  showLit("commandCenterBtn", "commandLight");
  showLit("mineBtn", "mineLight");
}

CityView::~CityView() = default;

void CityView::showNames() {
  town_.scrollTo({0, (town_.innerSize().height - town_.size().height) / 2});
}

// A building has no pressed look of its own: its lights go on under the finger.
void CityView::showLit(const char* building, const char* light) {
  Node& lit = town_.find(light);
  lit.setVisible(false);
  auto& button = town_.find<Button>(building);
  button.setZ(1);  // its sign hangs before the smoke
  button.onTouch([&lit](const Touch& touch) {
    lit.setVisible(touch.inside &&
                   (touch.phase == Touch::Phase::Began || touch.phase == Touch::Phase::Moved));
  });
}

void CityView::fit(Rect screen) {
  const Size old = town_.size();
  const Vec2 middle = town_.offset() + Vec2{old.width / 2, old.height / 2};
  const float oldZoom = picture_.scale().x;
  const float zoom = std::max({1.f, screen.width / kTown.width, screen.height / kTown.height});

  picture_.setPosition({});  // the design leaves a gap of one line below the town
  picture_.setScale(zoom);
  town_.setPosition({screen.x, screen.y});
  town_.setSize({screen.width, screen.height});
  town_.setInnerSize({kTown.width * zoom, kTown.height * zoom});
  // The same place stays in the middle.
  town_.scrollTo(middle * (zoom / oldZoom) - Vec2{screen.width / 2, screen.height / 2});
}
