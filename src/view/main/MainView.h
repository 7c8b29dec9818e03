#pragma once

#include "model/GuideModel.h"
#include "module/chat/Widget.h"
#include "rules/ModuleType.h"
#include "view/BaseView.h"
#include "view/activity/ActivitiesIcons.h"
#include "view/main/BroadcastView.h"
#include "view/main/CityView.h"

struct Unlock;

// The town, and over it the commander's own state and the way into every feature.
class MainView : public BaseView {
 public:
  MainView();

  void back() override;
  void fit() override;
  void setTop(bool top) override;
  void resumed() override;
  float messageDepth() const override { return 250; }  // below the entries

  // The button that opens a feature; null if the town doesn't show it.
  Node* entryOf(ModuleType module);
  Node* entryOf(const Unlock& feature);

 private:
  void openEntries();
  void makeHint();
  void showHint();
  void showState();
  void showEntries();
  void showCommander();
  void showNextFeature();
  void fold();
  void keepSignsInSight();
  void showNotices();
  void showTask();
  void readOutTask();

  CityView city_;
  BroadcastView& news_;
  ChatWidget& chat_;
  ActivitiesIcons& events_;
  ImageView* hint_ = nullptr;
  NextThing next_;  // that it names
  Text* nextLevel_ = nullptr;
  bool folded_ = false, isGuided_ = true;
  bool missed_ = false;  // something has changed while another screen hid the town
  struct Sign {
    Node* building;
    Vec2 place;
  };
  std::vector<Sign> signs_;
  Vec2 legionWarAt_ = find("Btn_LegionWar").position();
  Subscription folding_, townMoves_, gliding_;
  Subscription following_;
};
