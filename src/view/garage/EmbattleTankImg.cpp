#include "view/garage/EmbattleTankImg.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/TankModel.h"
#include "utils/TankPictures.h"
#include "view/style/Type.h"

namespace {
constexpr Size kPicture{200, 136};
constexpr Vec2 kFeet{0.5f, 0.36f};  // point of the picture that stands on the plate
}  // namespace

EmbattleTankImg::EmbattleTankImg(TankId tank) {
  setPicture(tankBattlePicture(tank));
  setSize(kPicture);
  setAnchor(kFeet);
  setFlip(true, false);

  const auto& model = tables().of<TankModel>().at(tank);
  const int level = user().get<Garage>().tanks.at(tank).level;
  auto& label = make<Text>("LV." + std::to_string(level) + " " + model.name, 17);
  type::onPicture(label);
  label.setMaxWidth(170);
  label.setPosition({kPicture.width / 2, 4});
}
