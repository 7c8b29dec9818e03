#pragma once

#include "view/guide/noviceGuide/ClickGuide.h"
#include "view/guide/noviceGuide/DialogueGuide.h"

// The layer above all screens on which the guide speaks and points.
class GuideLayer {
 public:
  GuideLayer();
  ~GuideLayer();
  GuideLayer(const GuideLayer&) = delete;

  void say(const DialogueGuide::Line& line, std::function<void()> next);
  // The same for what can wait. A tap that comes before anybody can have noticed the words was
  // meant for the screen, and still reaches it.
  void mention(const DialogueGuide::Line& line, std::function<void()> next);
  void point(const ClickGuide::Prompt& prompt);
  void cover();  // invisible; blocks all touches
  void clear();

 private:
  Node* layer_;
};
