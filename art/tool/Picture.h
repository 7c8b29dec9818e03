#pragma once
#include <stdexcept>
#include <string>
#include <vector>

// One line of a picture list: what to draw, how large, and where it goes.
struct Picture {
  std::string path;
  int width = 0, height = 0;
  std::string family;
  std::vector<std::string> arguments;
  std::string atlas;   // empty for a plain file
  std::string source;  // "list.txt:12", for messages

  std::string argument(size_t index, const std::string& otherwise) const {
    return index < arguments.size() ? arguments[index] : otherwise;
  }
  const std::string& argument(size_t index) const {
    if (index >= arguments.size()) throw std::runtime_error(family + " needs another argument");
    return arguments[index];
  }
  bool has(const std::string& word) const {
    for (const auto& argument : arguments)
      if (argument == word) return true;
    return false;
  }
};

// All pictures of the lists in a folder. Throws with list and line at the first fault.
std::vector<Picture> readPictures(const std::string& folder);
