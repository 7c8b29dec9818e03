#include "view/battle/CompatSkillView.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/battle/Skill.h"
#include "utils/TankPictures.h"

CompatSkillView::CompatSkillView(const Fighter& fighter, Side side, Ticker& time)
    : Node("CompatSkillView") {
  auto& plate = make<Sprite>("Resources/battle/skill_plate.png");
  auto& tank = make<Sprite>(tankBattlePicture(fighter.tank));
  const float forward = side == Side::Attacker ? 1.f : -1.f;
  tank.setFlip(side == Side::Attacker, false);
  tank.setPosition({-forward * 190, 14});
  tank.setScale(1.5f);
  auto& name = make<Text>(tables().of<Skill>().at(fighter.compatSkill).name, 50);
  name.setPosition({forward * 150, 0});
  TextStyle style = name.style();
  style.face = FontFace::Bold;
  style.color = {255, 226, 140};
  style.outline = {{70, 16, 0}, 3};
  name.setStyle(style);
  name.setMaxWidth(plate.size().width * 0.4f);

  const Vec2 rest{480, 300};
  keep(time.animate(
      0.75f,  // gone when the shot falls
      [this, rest, forward](float t) {
        const float in = std::min(1.f, t * 5), out = std::max(0.f, t * 5 - 4);
        setPosition({rest.x - forward * 500 * (1 - easeOut(in)) - forward * 120 * out, rest.y});
        setOpacity(uint8_t(255 * std::min(in, 1 - out)));
      },
      [this] { remove(); }));
}
