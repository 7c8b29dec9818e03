#pragma once

#include <vector>

#include "rules/Holdings.h"
#include "rules/campaign/Guide.h"
#include "service/Requests.h"
#include "view/guide/Guide.h"

class BaseView;

// Leads a new player through the first scene: lines, prompts and two battles of its own. The server
// keeps the step; a step that was broken off begins anew, without what has been done. Nobody is
// ever locked in: what can't be reached counts as done.
class GuideManager {
 public:
  GuideManager();

 private:
  void go();  // shows what is due, or waits for its place
  void goLater(float seconds);
  void goOn();  // to the next line
  void begin(int step);
  void show(const GuideLine& line, BaseView& screen);
  void finish();
  void rest();  // until something changes
  bool playStoryBefore(const GuideLine& line);
  void bringAlong(std::string_view screen);
  bool isFreeMove() const;  // the player may try things before the prompt comes
  bool goalMissed() const;  // the step's fight hasn't been won
  void returnToFight();

  GuideLayer layer_;
  int step_ = 0;
  std::vector<const GuideLine*> lines_;  // of the step, without what has been done
  size_t next_ = 0;
  float waited_ = 0;      // for the place of the next line
  bool isShown_ = false;  // a prompt or line waits for the player
  bool isFirstTime_ = false;
  TankPlaces placesBefore_{};
  bool hasLost_ = false;    // the step's fight: the prompt becomes an offer
  bool hasFought_ = false;  // the battle of this step's story
  PendingReply finishing_;
  Subscription changed_, topChanged_, pressed_, timer_;
};
