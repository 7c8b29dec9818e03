#pragma once

#include <functional>

#include "engine/Subscription.h"

class Node;

// Lies over all screens while answers of the server are awaited, and keeps all touches, so that
// nothing more is bought meanwhile. One overlay serves any number of requests. If an answer stays
// out it offers a way out.
class ServiceLoading {
 public:
  explicit ServiceLoading(std::function<void()> leave) : leave_(std::move(leave)) {}
  ~ServiceLoading();

  void follow(int awaited);  // told in every frame

 private:
  void cover();
  void uncover();

  std::function<void()> leave_;
  int awaited_ = 0;
  Node* overlay_ = nullptr;
  Subscription showing_, turning_, late_, resized_;
};
