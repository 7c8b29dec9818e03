#include "model/FunctionOpenModel.h"

#include <algorithm>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Guide.h"
#include "rules/Unlocks.h"
#include "view/guide/triggerGuide/FunctionOpenDialog.h"
#include "view/main/MainView.h"
#include "widget/ViewStack.h"

FunctionOpenModel::FunctionOpenModel()
    : topChanged_(views().onTopChange([this] {
        layer_.clear();
        // Once a screen has opened over the town, coming back is a new return.
        const BaseView* top = views().top();
        if (top && top->opaque() && top->name() != "MainView") hasSpoken_ = false;
        timer_ = ticker().after(0.3f, [this] { go(); });
      })),
      pressed_(touches().tapped.listen([this](const Widget& widget) {
        if (!widget.standsIn(views().notices())) layer_.clear();
      })) {}

void FunctionOpenModel::go() {
  auto* town = dynamic_cast<MainView*>(views().top());
  const auto& guide = user().get<Guide>();
  if (!town || guide.step != Guide::finished) return;
  const int level = user().commander().level;
  const auto opened = unlockedBetween(tables(), guide.toldLevel, level);
  if (announced_ < opened.size()) {
    last_ = opened[announced_++];
    openView<FunctionOpenDialog>(*last_);
    return;
  }
  if (guide.toldLevel < level) requests().tell("guide.told_level");
  announced_ = 0;
  if (hasSpoken_) return;
  for (const Introduction& introduction : tables().of<Introduction>()) {
    if (guide.knowsTown || guide.introduced.contains(introduction.id) ||
        !introduction.isDue(user().player()))
      continue;
    hasSpoken_ = true;
    return introduce(introduction, *town);
  }
  if (last_) offer(town->entryOf(*std::exchange(last_, nullptr)));
}

void FunctionOpenModel::introduce(const Introduction& introduction, MainView& town) {
  last_ = nullptr;
  requests().tell("guide.introduce", {{"id", introduction.id}});
  layer_.say({.picture = introduction.picture(),
              .speaker = introduction.speaker,
              .text = introduction.text},
             [this, &town, module = introduction.module] { offer(town.entryOf(module)); });
}

// Any tap removes the ring.
void FunctionOpenModel::offer(Node* entry) {
  layer_.clear();
  if (entry) layer_.point({.target = entry, .isOffer = true});
}
