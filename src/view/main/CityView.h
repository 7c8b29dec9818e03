#pragma once

#include "engine/ScrollView.h"

class MainViewAnimationFactory;

// The town that the player drags about, with its six buildings.
class CityView {
 public:
  explicit CityView(ScrollView& town);
  ~CityView();

  void showNames();       // scrolls to where all buildings' names are visible
  void fit(Rect screen);  // fills `screen`, given in the parent's space

 private:
  void showLit(const char* building, const char* light);

  ScrollView& town_;
  Node& picture_;
  std::unique_ptr<MainViewAnimationFactory> traffic_;
};
