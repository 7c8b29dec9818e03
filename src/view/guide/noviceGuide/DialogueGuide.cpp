/*
 * Shows a figure on one side with a speech bubble beside it, above a panel that takes the taps and
 * runs the given callback. The constructor fills in the figure and the bubble, and fit() places
 * everything, once at the start and again whenever the display is resized. The animations are kept
 * by the nodes they move and end with them.
 */
#include "view/guide/noviceGuide/DialogueGuide.h"

#include "engine/Display.h"
#include "engine/Ticker.h"
#include "view/common/Breathe.h"
#include "view/guide/noviceGuide/DialogueCell.h"

namespace {

constexpr float kBubbleHalf = 250, kBubbleHeight = 82;
constexpr float kFigureEnd = 330;  // width of a figure up to its shoulder

}  // namespace

DialogueGuide::DialogueGuide(const Line& line, std::function<void()> next)
    : BaseItem("view/guide/noviceGuide/DialogueGuide"),
      onTheRight_(line.onTheRight),
      resized_(Display::get().resized.listen([this] { fit(); })) {
  find<Panel>("panel").onClick(std::move(next));
  find("left").setVisible(!onTheRight_);
  find("right").setVisible(onTheRight_);
  auto& figure = find<Sprite>(onTheRight_ ? "rightFigure" : "leftFigure");
  figure.setPicture(line.picture);
  figure.keep(breathe(figure));

  auto& bubble = layout().make<DialogueCell>();
  bubble.show(line.speaker, line.text);
  // Must be set before fit(), which moves the bubble through this pointer.
  bubble_ = &bubble;
  fit();
  Node& mark = bubble.find("tips");
  // The offset is added to the remembered home each time, so the mark sways 4 units up and down
  // without drifting away.
  mark.keep(ticker().everyFrame([&mark, home = mark.position(), time = 0.f](float dt) mutable {
    time += dt;
    mark.setPosition(home + Vec2{0, 4 * std::sin(time * 5)});
  }));
  bubble.keep(ticker().animate(0.16f, [&bubble](float t) {
    bubble.setScale(0.9f + 0.1f * easeOut(t));
    bubble.setOpacity(uint8_t(255 * t));
  }));
}

void DialogueGuide::fit() {
  const Rect screen = Display::get().screen();
  layout().setPosition({screen.x, screen.y});
  layout().setSize({screen.width, screen.height});
  layout().layOut();
  find("panel").setPosition({});
  find("panel").setSize({screen.width, screen.height});
  // The two sides mirror each other: on a screen 960 wide the bubble's middle is at 580 beside a
  // left figure and at 380 beside a right one.
  bubble_->setPosition(
      {onTheRight_ ? screen.width - kFigureEnd - kBubbleHalf : kFigureEnd + kBubbleHalf,
       kBubbleHeight});
}
