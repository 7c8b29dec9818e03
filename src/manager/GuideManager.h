#pragma once

#include <vector>

#include "rules/Holdings.h"
#include "rules/campaign/Guide.h"
#include "service/Requests.h"
#include "view/guide/Guide.h"

class BaseView;

// Leads a new player through the first scene: lines, prompts and two battles of its own. The server
// keeps the step; an interrupted step begins anew, without what has been done. A prompt whose
// control can't be reached counts as done, so the player is never stuck.
class GuideManager {
 public:
  GuideManager();

 private:
  void go();  // shows the next line, or waits for its screen
  void goLater(float seconds);
  void goOn();  // skips to the next line
  void passOver();
  void begin(int step);
  void show(const GuideLine& line, BaseView& screen);
  void finish();
  void rest();  // hides everything until something changes
  bool playStoryBefore(const GuideLine& line);
  void bringAlong(std::string_view screen);
  bool isFreeMove() const;  // the player may try things before the prompt comes
  bool goalMissed() const;  // the step's fight hasn't been won
  void returnToFight();

  GuideLayer layer_;
  int step_ = 0;
  std::vector<const GuideLine*> lines_;  // remaining lines of the step
  size_t next_ = 0;
  float waited_ = 0;      // seconds, for the screen of the next line
  bool isShown_ = false;  // a prompt or line waits for the player
  bool isFirstTime_ = false;
  TankPlaces placesBefore_{};
  bool hasLost_ = false;    // after a lost fight the prompt is only an offer
  bool hasFought_ = false;  // the story battle of this step has been played
  PendingReply finishing_;
  Subscription changed_, topChanged_, pressed_, timer_;
};
