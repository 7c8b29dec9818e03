#include "engine/Pictures.h"

#include <fstream>
#include <sstream>

#include "engine/Log.h"

void Pictures::load(const std::filesystem::path& resources) {
  pictures_.clear();
  files_.clear();
  add(resources);
}

void Pictures::add(const std::filesystem::path& resources) {
  std::ifstream index(resources / "pictures.txt");
  if (!index) {
    throw std::runtime_error("The pictures are missing: " + (resources / "pictures.txt").string());
  }
  std::unordered_map<std::string, int> images;
  float density = 1;
  std::string line, file;
  while (std::getline(index, line)) {
    std::istringstream in(line);
    Picture picture;
    in >> picture.path;
    if (picture.path == "scale") {
      in >> density;
      continue;
    }
    in >> picture.size.width >> picture.size.height >> file >> picture.corner.x >> picture.corner.y;
    if (!in) continue;
    in >> picture.mark.x >> picture.mark.y;  // most have none
    const auto [image, first] = images.emplace(file, int(files_.size()));
    if (first) files_.push_back(resources.parent_path() / file);
    picture.image = image->second;
    picture.density = density;
    pictures_.insert_or_assign(picture.path, std::move(picture));
  }
}

const Picture* Pictures::find(std::string_view path) const {
  const auto found = pictures_.find(path);
  return found == pictures_.end() || found->second.image < 0 ? nullptr : &found->second;
}

const Picture& Pictures::get(std::string_view path) {
  const auto found = pictures_.find(path);
  if (found != pictures_.end()) return found->second;
  warn("no picture " + std::string(path));
  Picture missing;
  missing.path = path;
  missing.size = {64, 64};
  return pictures_.emplace(missing.path, missing).first->second;
}

Pictures& pictures() {
  static Pictures instance;
  return instance;
}
