#pragma once

#include <functional>

#include "engine/Subscription.h"

class Node;

// Covers all screens while an answer of the server is pending, and blocks touches so that nothing
// is bought twice. One overlay serves any number of requests. After a long wait it offers the way
// back to the login.
class ServiceLoading {
 public:
  explicit ServiceLoading(std::function<void()> leave) : leave_(std::move(leave)) {}
  ~ServiceLoading();

  void follow(int awaited);  // called in every frame with the number of pending answers

 private:
  void cover();
  void uncover();

  std::function<void()> leave_;
  int awaited_ = 0;
  Node* overlay_ = nullptr;
  Subscription showing_, turning_, late_, resized_;
};
