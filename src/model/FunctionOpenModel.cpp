#include "model/FunctionOpenModel.h"

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Unlocks.h"
#include "rules/campaign/Guide.h"
#include "rules/daily/SignIn.h"
#include "view/Entrance.h"
#include "view/guide/triggerGuide/FunctionOpenDialog.h"
#include "view/main/MainView.h"
#include "view/main/WorldBossNoticeDialog.h"
#include "view/operatingActivities/achieve_share/AchieveShareDialog.h"
#include "widget/ViewStack.h"

namespace {

// It opens by itself at the day's first return to the town, once it has been introduced.
bool signInWaits() {
  constexpr int kIntroduced = 4;
  static int64_t shown = 0;  // day of the last time
  const int64_t today = dayOf(user().now());
  if (!user().get<Guide>().introduced.contains(kIntroduced) ||
      user().get<SignIns>().isDone(user().now()) || shown == today)
    return false;
  shown = today;
  return true;
}

bool waits(const Introduction& introduction) {
  const auto& guide = user().get<Guide>();
  return !guide.knowsTown && !guide.introduced.contains(introduction.id) &&
         introduction.isDue(user().player()) &&
         (introduction.module == ModuleType::None || hasEntrance(introduction.module));
}

}  // namespace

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
      })),
      timePassed_(user().onTime([] {
        const bool isGuided = user().get<Guide>().step != Guide::finished;
        if (!isGuided && dynamic_cast<MainView*>(views().top())) announceWorldBoss();
      })) {}

void FunctionOpenModel::go() {
  const auto& guide = user().get<Guide>();
  if (!views().top() || guide.step != Guide::finished) return;
  if (views().top()->name() == "SceneView") return speakOfFight();
  auto* town = dynamic_cast<MainView*>(views().top());
  if (!town) return;
  if (greet()) return;
  const int level = user().commander().level;
  const auto opened = unlockedBetween(tables(), guide.toldLevel, level);
  if (announced_ < opened.size()) {
    const Unlock* feature = opened[announced_++];
    if (!newest_) newest_ = feature;  // the others often need the first
    openView<FunctionOpenDialog>(*feature);
    return;
  }
  if (guide.toldLevel < level) requests().tell("guide.told_level");
  announced_ = 0;
  if (announceWorldBoss() || hasSpoken_) return;
  for (const Introduction& introduction : tables().of<Introduction>()) {
    if (!waits(introduction)) continue;
    hasSpoken_ = true;
    return introduce(introduction, town);
  }
  if (signInWaits()) {
    openModule(ModuleType::SignIn);
    hasSpoken_ = true;
    return;
  }
  if (inviteToShare()) {
    hasSpoken_ = true;
    return;
  }
  if (newest_) offer(town->entryOf(*std::exchange(newest_, nullptr)));
}

// A mere word is about the next fight or the last one, and would come too late in the town.
void FunctionOpenModel::speakOfFight() {
  for (const Introduction& introduction : tables().of<Introduction>()) {
    if (introduction.module == ModuleType::None && waits(introduction))
      return introduce(introduction, nullptr);
  }
}

// The instructor is there before the player, every morning.
bool FunctionOpenModel::greet() {
  const auto& guide = user().get<Guide>();
  const int64_t away = dayOf(user().now()) - guide.greeted;
  if (guide.knowsTown || away <= 0 || requests().pending()) return false;
  requests().tell("guide.greet");
  if (guide.greeted == 0) return false;  // a player from before there were greetings
  layer_.say({.picture = "Resources/guide/role/lead_26.png",
              .speaker = "科瓦奇",
              .text = away < 7 ? "早。你早了四秒。"
                               : "你晚了" + std::to_string(away) + "天。锅给你留着。"},
             [this] {
               layer_.clear();
               go();
             });
  return true;
}

void FunctionOpenModel::introduce(const Introduction& introduction, MainView* town) {
  newest_ = nullptr;
  requests().tell("guide.introduce", {{"row", introduction.id}});
  layer_.say({.picture = introduction.picture(),
              .speaker = introduction.speaker,
              .text = introduction.text},
             [this, town, module = introduction.module] {
               offer(town ? town->entryOf(module) : nullptr);
             });
}

// Any tap removes the ring.
void FunctionOpenModel::offer(Node* entry) {
  layer_.clear();
  if (entry) layer_.point({.target = entry, .isOffer = true});
}
