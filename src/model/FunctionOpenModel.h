#pragma once

#include <vector>

#include "rules/ModuleType.h"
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
  bool openSignIn();
  void pointInto(BaseView& events);
  void pointInto(BattleRoomView& room);
  void offer(Node* entry);

  // What is still to be said. Another commander gets a new plan.
  struct Plan {
    size_t announced = 0;  // number of new features announced since the player came back
    std::vector<const Unlock*> newest;  // each gets a ring on its entry, one at each return
    bool hasSpoken = false;
    bool giftWaits = false;          // the morning's greeting was about it
    int64_t signInShown = 0;         // on which day
    ModuleType event{};              // its entry in the list of events gets a ring too
    const Unlock* inRoom = nullptr;  // the same for its card in the battle room
  };

  GuideLayer layer_;
  Plan plan_;
  Subscription switched_, topChanged_, pressed_, timePassed_, opened_, timer_;
};
