#pragma once

#include "engine/Subscription.h"

class Node;

// Lies over all screens while answers of the server are awaited, and keeps all touches. One overlay
// serves any number of requests. If an answer stays out it lets go of the screen.
class ServiceLoading {
 public:
  ~ServiceLoading();

  void follow(int awaited);  // told in every frame

 private:
  void cover();
  void uncover();

  int awaited_ = 0;
  Node* overlay_ = nullptr;
  Subscription showing_, turning_, givingUp_, resized_;
};
