#include "engine/Timeline.h"

#include "engine/Sprite.h"

void Timeline::play() const {
  for (const Track& track : tracks_) {
    Node& node = *track.node;
    if (const auto* position = std::get_if<Position>(&track.key)) node.setPosition(position->value);
    if (const auto* scale = std::get_if<Scale>(&track.key)) node.setScale(scale->value);
    if (const auto* skew = std::get_if<Skew>(&track.key)) node.setSkew(skew->value);
    if (const auto* picture = std::get_if<PictureName>(&track.key)) {
      if (auto* sprite = dynamic_cast<Sprite*>(&node)) sprite->setPicture(picture->value);
    }
  }
}
