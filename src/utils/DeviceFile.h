#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/Log.h"
#include "rules/data/Fields.h"

// A file of what this device remembers. Another window of the game may write to it at any time: it
// is read, changed and written in one step.
class DeviceFile {
 public:
  enum class Worth : char {
    Little,
    All,  // can't be had again: it reaches the disk at once, and has a copy if a crash cuts it
          // short
  };
  explicit DeviceFile(std::filesystem::path path, Worth worth = Worth::Little)
      : path_(std::move(path)), worth_(worth) {}

  // What it holds, then what its copy holds.
  std::vector<std::string> read() const;

  // `change` turns what it holds by then into what it is to hold. `done` hears whether that is
  // kept. In a browser both are called later.
  using Change = std::function<std::string(const std::string& text)>;
  void change(Change change, std::function<void(bool kept)> done) const;

 private:
  std::filesystem::path path_;
  Worth worth_;
};

// What such a file holds, as this window knows it.
template <class T>
class Remembered {
 public:
  explicit Remembered(DeviceFile file) : file_(std::move(file)) {
    for (const std::string& text : file_.read()) {
      if (parse(text, known_)) break;
    }
  }
  const T& operator*() const { return known_; }
  const T* operator->() const { return &known_; }

  // What `act` does must be the same if it is done twice.
  void change(
      const std::function<void(T&)>& act, std::function<void(bool kept)> done = [](bool) {}) {
    act(known_);
    file_.change(
        [act, known = known_](const std::string& text) {
          T now;
          if (!parse(text, now)) now = known;
          act(now);
          std::string changed;
          Fields::append(changed, now);
          return changed;
        },
        std::move(done));
  }

 private:
  static bool parse(const std::string& text, T& value) {
    if (text.empty()) return false;
    try {
      T read;
      Fields::read(Json::parse(text), read);
      value = std::move(read);
      return true;
    } catch (const JsonError& error) {
      warn("What the device remembers is unreadable: " + std::string(error.what()));
      return false;
    }
  }

  DeviceFile file_;
  T known_;
};
