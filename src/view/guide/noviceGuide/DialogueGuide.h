#pragma once

#include <functional>

#include "engine/Subscription.h"
#include "view/BaseItem.h"

// A character speaks, over any screen. A tap anywhere goes on.
class DialogueGuide : public BaseItem {
 public:
  struct Line {
    std::string picture, speaker, text;
    bool onTheRight = false;
  };
  DialogueGuide(const Line& line, std::function<void()> next);

 private:
  void fit();

  Node* bubble_;
  bool onTheRight_;
  Subscription resized_;
};
