#include "view/extractionCard/DrawnCard.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Text.h"
#include "engine/Ticker.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "utils/TipUtil.h"
#include "utils/VxPlaySound.h"
#include "view/style/Type.h"

namespace {

constexpr float kDealing = 0.25f, kTurning = 0.32f, kSuspense = 0.5f, kFading = 1.2f;
constexpr Size kPicture{164, 128};

}  // namespace

DrawnCard::DrawnCard(const AwardEntry& award, bool isNew, Node& lights)
    : Widget("card"),
      quality_(lookOf(award).quality),
      light_(lights.make<Sprite>("Resources/extractionCard/rays.png")),
      card_(make<Node>()),
      back_(card_.make<Sprite>("Resources/extractionCard/card_back.png")),
      face_(card_.make<Node>()) {
  setAnchor({0.5f, 0.5f});
  setSize(size);
  card_.setPosition({size.width / 2, size.height / 2});
  light_.setColor(colorOf(quality_));
  makeFace(award, isNew);
  onClick([award] { openTip(award); });
}

bool DrawnCard::isRare() const {
  return quality_ >= QualityType::Orange;
}

void DrawnCard::makeFace(const AwardEntry& award, bool isNew) {
  const AwardLook look = lookOf(award);
  face_.make<Sprite>("Resources/extractionCard/card_face.png").setColor(colorOf(quality_));
  auto& picture = face_.make<Sprite>(look.picture);
  const Size own = picture.size();
  picture.setScale(std::min({kPicture.width / own.width, kPicture.height / own.height, 1.3f}));
  picture.setPosition({0, 24});

  TextStyle style = type::onPicture(type::text());
  const auto write = [&](const char* name, const std::string& words, Vec2 place) -> Text& {
    auto& text = face_.make<Text>();
    text.setName(name);
    text.setStyle(style);
    text.setMaxWidth(kPicture.width);
    text.setText(words);
    text.setPosition(place);
    return text;
  };
  if (look.count != 1) {
    write("num", "x" + shortNumber(look.count), {80, -38}).setAnchor({1, 0.5f});
  } else if (award.type == AwardType::Tank && !isNew) {
    write("spare", "备用", {80, -38}).setAnchor({1, 0.5f});
  }
  style.color = colorOf(quality_);
  write("name", look.name, {0, -78});
  if (isNew) {
    auto& mark = face_.make<Sprite>("Resources/extractionCard/new.png");
    mark.setName("new");
    mark.setPosition({-size.width / 2 + 32, size.height / 2 - 32});
  }
}

void DrawnCard::play(Vec2 from, float dealt, float turned) {
  from_ = from;
  place_ = position();
  dealt_ = dealt;
  turned_ = turned;
  end_ = turned + kTurning + kFading;
  pose(0);
  playing_ = ticker().animate(end_, [this](float t) { pose(t * end_); });
}

void DrawnCard::finish() {
  playing_.end();
  pose(end_);
}

void DrawnCard::pose(float time) {
  const float way = easeOut(part(time, dealt_, kDealing));
  setPosition(from_ + (place_ - from_) * way);
  setVisible(way > 0);

  const float turn = part(time, turned_, kTurning);
  const float angle = turn * std::numbers::pi_v<float>;
  const float lift = 1 + 0.15f * std::sin(angle);
  card_.setScale({std::max(0.02f, std::abs(std::cos(angle))) * lift, lift});
  back_.setVisible(turn < 0.5f);
  if (turn >= 0.5f && !face_.visible()) playSound(SoundType::Card);
  face_.setVisible(turn >= 0.5f);
  // What is rare can't keep still.
  const bool trembles = isRare() && time > turned_ - kSuspense && turn == 0;
  card_.setRotation(trembles ? 2.5f * std::sin(time * 55) : 0);
  shine(time);
}

// Bursts out as the card turns, and stays as a calm glow.
void DrawnCard::shine(float time) {
  const float before = isRare() ? part(time, turned_ - kSuspense, kSuspense) : 0;
  const float burst = part(time, turned_ + kTurning / 2, kTurning);
  const float calm = easeOut(part(time, turned_ + kTurning, kFading));
  const float strength = quality_ >= QualityType::Orange   ? 1
                         : quality_ == QualityType::Purple ? 0.7f
                                                           : 0.f;
  light_.setVisible(strength > 0 && (before > 0 || burst > 0));
  light_.setPosition(position());
  const float shown = std::max(0.6f * before, burst) * (1 - 0.35f * calm);
  light_.setOpacity(static_cast<uint8_t>(255 * strength * shown));
  light_.setScale(scale().x *
                  (0.5f + 0.2f * before + (0.45f + 0.25f * strength) * burst * (1 - 0.3f * calm)));
  light_.setRotation(40 * calm);
}
