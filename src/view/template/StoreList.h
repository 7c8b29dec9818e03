#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Sprite.h"
#include "widget/ListView.h"

struct Touch;

// What lies in store beside a figure. A drag onto the figure puts it there, and so does a tap.
class StoreList {
 public:
  struct Thing {
    std::string picture, name, line;
    Color color{};  // colour of the name
    std::function<void()> put;
  };

  // Takes the lower part of a FigureView's panel of facts.
  StoreList(Node& view, std::string_view noneText);
  void show(std::vector<Thing> things);

 private:
  void follow(size_t thing, const Touch& touch);

  Node& view_;
  Node& none_;
  std::vector<Thing> things_;
  ListView list_;
  ImageView* held_ = nullptr;  // picture of what is being dragged
};
