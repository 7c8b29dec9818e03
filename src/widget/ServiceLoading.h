#pragma once

#include <functional>

#include "engine/Subscription.h"

// Covers all screens while an answer of the server is pending, and blocks touches so that nothing
// is bought twice. One overlay serves any number of requests. After a long wait it offers the way
// back to the login.
//
// It also tells why a screen stays without its pictures. That blocks no touches.
class ServiceLoading {
 public:
  explicit ServiceLoading(std::function<void()> leave) : leave_(std::move(leave)) {}
  ~ServiceLoading();

  // Called in every frame with the number of pending answers.
  void follow(int awaited, bool lacksPictures = false);

 private:
  class Overlay;
  void cover();
  void uncover();

  std::function<void()> leave_;
  int awaited_ = 0;
  bool lacksPictures_ = false;
  Overlay* overlay_ = nullptr;
  Subscription showing_, turning_, late_, resized_;
};
