#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <functional>
#include <mutex>
#include <utility>
#include <vector>

// A queue to the thread that runs `io`. It wakes that thread once for all messages that wait.
template <class T>
class MessageQueue {
 public:
  MessageQueue(boost::asio::io_context& io, std::function<void(std::vector<T>)> take)
      : io_(io), take_(std::move(take)) {}

  void put(T message) {
    const std::lock_guard lock(mutex_);
    if (closed_) return;
    messages_.push_back(std::move(message));
    if (messages_.size() == 1) boost::asio::post(io_, [this] { take_(takeAll()); });
  }
  std::vector<T> takeAll() {
    const std::lock_guard lock(mutex_);
    return std::exchange(messages_, {});
  }
  void close() {
    const std::lock_guard lock(mutex_);
    closed_ = true;
  }

 private:
  boost::asio::io_context& io_;
  const std::function<void(std::vector<T>)> take_;
  std::mutex mutex_;
  std::vector<T> messages_;
  bool closed_ = false;
};
