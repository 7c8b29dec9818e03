#pragma once

#include <vector>

#include "service/Requests.h"
#include "view/guide/Guide.h"

class BaseView;
class BattleResultView1;
class BattleRoomView;
class MainView;
class SceneView;
struct Introduction;
struct Unlock;

// Speaks up in the town after the guide: announces what a rise of the commander has opened, and
// introduces one new thing at each return. What is said of a fight is said in its scene.
class FunctionOpenModel {
 public:
  FunctionOpenModel();

 private:
  void go();
  bool greet();
  void speakOfFight(SceneView& scene);
  void speakOfDefeat(BattleResultView1& result);
  void say(const Introduction& introduction, std::function<void()> next);
  void introduce(const Introduction& introduction, MainView& town);
  void lead(MainView& town, ModuleType module);
  bool speakUp(MainView& town);
  void pointInto(BaseView& events);
  void pointInto(BattleRoomView& room);
  void offer(Node* entry);

  GuideLayer layer_;
  size_t announced_ = 0;  // number of new features announced since the player came back
  std::vector<const Unlock*> newest_;  // each gets a ring on its entry, one at each return
  bool hasSpoken_ = false;
  bool giftWaits_ = false;          // the morning's greeting was about it
  ModuleType event_{};              // its entry in the list of events gets a ring too
  const Unlock* inRoom_ = nullptr;  // the same for its card in the battle room
  Subscription topChanged_, pressed_, timePassed_, opened_, timer_;
};
