#pragma once

#include "engine/ScrollView.h"

constexpr float shadeHeight = 30;  // what a text leaves free below its end

// Lets a long text fade where the view cuts through a line.
inline void addShade(ScrollView& scroll) {
  auto& shade = scroll.parent()->make<ImageView>();
  shade.setPicture("Resources/common/img/zhezhao.png");
  shade.setFlip(false, true);
  shade.setAnchor({0, 0});
  shade.setPosition(scroll.position());
  shade.setSize({scroll.size().width, shadeHeight});
}
