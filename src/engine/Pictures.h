#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Geometry.h"

// A picture, or a frame of an atlas: where it lies and how large it was designed.
struct Picture {
  std::string path;
  Size size;
  int image = -1;     // number of the image file; -1 if the picture is missing
  Vec2 corner;        // top-left corner within the image file, in pixels
  float density = 1;  // pixels per unit of the design
  Vec2 mark;          // a point of interest, such as a tank's muzzle, from the top-left corner
};

// Knows every picture by its path, without opening any image file.
class Pictures {
 public:
  // Reads the index. Throws std::runtime_error if there is none.
  void load(const std::filesystem::path& resources);
  // Adds pictures; a known path replaces the earlier picture.
  void add(const std::filesystem::path& resources);

  // A missing picture gives a placeholder, and one line in the log.
  const Picture& get(std::string_view path);
  bool has(std::string_view path) const { return find(path) != nullptr; }

  const std::filesystem::path& file(int image) const { return files_[size_t(image)]; }

 private:
  const Picture* find(std::string_view path) const;

  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
  };
  std::vector<std::filesystem::path> files_;
  std::unordered_map<std::string, Picture, Hash, std::equal_to<>> pictures_;
};

Pictures& pictures();
