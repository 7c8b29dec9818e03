#pragma once

#include "engine/ScrollView.h"

class MainViewAnimationFactory;

// The town that the player drags about, with its six buildings.
class CityView {
 public:
  explicit CityView(ScrollView& town);
  ~CityView();

  void showNames();       // moves it to where the names of all are seen between the entries
  void fit(Rect screen);  // fills it, however long or high; in the town's parent

 private:
  void showLit(const char* building, const char* light);

  ScrollView& town_;
  Node& picture_;
  std::unique_ptr<MainViewAnimationFactory> traffic_;
};
