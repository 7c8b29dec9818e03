#pragma once

#include <functional>
#include <vector>

#include "widget/TabButton.h"

// Tabs of which one is selected. A member of the view that shows them.
//
//   tabs_([this](int tab) { showPage(tab); })
//   tabs_.makeRow(find("tabs"), TabButton::Width::Wide, {"坦克", "装备"});
//   tabs_.select(0);
class TabButtonGroup {
 public:
  explicit TabButtonGroup(std::function<void(int)> selected) : selected_(std::move(selected)) {}
  TabButtonGroup(const TabButtonGroup&) = delete;
  TabButtonGroup& operator=(const TabButtonGroup&) = delete;

  void add(Button& tab);  // one that a layout has

  // Makes tabs named tab1, tab2 and on, from the parent's origin to the right or downwards.
  void makeRow(Node& parent, TabButton::Width width, std::vector<std::string> titles);
  void makeColumn(Node& parent, TabButton::Width width, std::vector<std::string> titles);

  void select(int tab);  // tells the view, unless it is selected already
  int selected() const { return current_; }

 private:
  void make(Node& parent, TabButton::Width width, const std::vector<std::string>& titles,
            Vec2 step);

  std::function<void(int)> selected_;
  std::vector<Button*> tabs_;
  int current_ = -1;
};
