#include "view/campaign/chapterMap/ChapterMap.h"

#include <algorithm>
#include <cmath>

#include "command/RefusalCommand.h"
#include "engine/Display.h"
#include "manager/Game.h"
#include "rules/campaign/Campaign.h"
#include "view/campaign/SceneView.h"
#include "view/common/RedDot.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kLand{1280, 720};
constexpr float kSwipe = 90;
constexpr Color kUnreached{120, 120, 120};

std::string number(auto id) {
  return std::to_string(static_cast<int>(id));
}

}  // namespace

ChapterMap::ChapterMap(ChapterId chapter)
    : BaseItem("view/campaign/chapterMap/ChapterMap" + number(chapter)),
      chapter_(chapter),
      land_(find("BgContainer").make<ImageView>()) {
  land_.setName("land");
  land_.setZ(-1);
  land_.setPicture("Resources/campaign/map/" + number(chapter) + ".jpg");
  land_.setSize(kLand);
  for (const Scene& scene : scenesOf(tables(), chapter)) {
    makeRedDot(find("scene" + number(scene.id)), Vec2{42, 76});
  }
  showProgress();
}

void ChapterMap::onSwipe(std::function<void(int)> turn) {
  auto& ground = find<Panel>("container");
  ground.setTouchable(true);
  ground.onTouch([turn = std::move(turn)](const Touch& touch) {
    if (touch.phase != Touch::Phase::Ended) return;
    const float way = touch.position.x - touch.start.x;
    if (std::abs(way) > kSwipe) turn(way < 0 ? 1 : -1);
  });
}

void ChapterMap::showProgress() {
  for (const Scene& scene : scenesOf(tables(), chapter_)) showScene(scene);
}

void ChapterMap::showScene(const Scene& scene) {
  const auto& progress = user().get<CampaignProgress>();
  const bool cleared = isCleared(tables(), progress, scene.id);
  const bool open = isOpen(tables(), progress, scene.id);
  Node& point = find("scene" + number(scene.id));
  point.find<Text>("sceneName").setText(scene.name);
  point.find("okSign").setVisible(cleared);
  point.find("currentSign").setVisible(open && !cleared);
  point.find("redDot").setVisible(
      !whyNotClaim(tables(), user().player(), sceneAwards, scene, user().now()));
  auto& icon = point.find<ImageView>("iconBtn");
  icon.setColor(open ? Color{} : kUnreached);
  const auto enter = [id = scene.id, open] {
    if (open)
      openView<SceneView>(id);
    else
      showRefusal(sceneClosed);
  };
  icon.onClick(enter);
  point.find<Text>("sceneName").onClick(enter);
  if (Node* arrow = lookFor("arr" + number(scene.id))) {
    arrow->setColor(cleared ? Color{} : kUnreached);
  }
}

// The scenes keep their places to each other on every screen; only the land grows to fill it.
void ChapterMap::fit(Size stage) {
  layout().setSize(kLand);
  layout().layOut();
  layout().setPosition({(stage.width - kLand.width) / 2, 0});
  const Rect screen = Display::get().screen();
  land_.setScale(std::max({1.f, screen.width / kLand.width, screen.height / kLand.height}));
  land_.setPosition(Vec2{kLand.width / 2, kLand.height / 2} - find("BgContainer").position());
}
