#pragma once

#include "service/Requests.h"
#include "view/guide/Guide.h"

class MainView;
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
  void speakOfFight();
  void introduce(const Introduction& introduction, MainView* town);
  void offer(Node* entry);

  GuideLayer layer_;
  size_t announced_ = 0;            // number of new features announced since the player came back
  const Unlock* newest_ = nullptr;  // its entry gets a ring
  bool hasSpoken_ = false;
  Subscription topChanged_, pressed_, timePassed_, timer_;
};
