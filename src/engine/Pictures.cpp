#include "engine/Pictures.h"

#include <fstream>
#include <sstream>

#include "engine/Log.h"

void Pictures::load(const std::filesystem::path& resources) {
  folder_ = resources.parent_path();
  pictures_.clear();
  read(resources, {});
}

void Pictures::add(const std::filesystem::path& resources) {
  read(resources, std::filesystem::absolute(resources.parent_path()));
}

void Pictures::read(const std::filesystem::path& resources, const std::filesystem::path& folder) {
  std::ifstream index(resources / "pictures.txt");
  if (!index) throw std::runtime_error("The pictures are missing: " + (resources / "pictures.txt").string());
  float density = 1;
  std::string line;
  while (std::getline(index, line)) {
    std::istringstream in(line);
    Picture picture;
    in >> picture.path;
    if (picture.path == "scale") {
      in >> density;
      continue;
    }
    in >> picture.size.width >> picture.size.height >> picture.file >> picture.corner.x >>
        picture.corner.y;
    picture.density = density;
    picture.file = (folder / picture.file).string();
    if (in) pictures_.insert_or_assign(picture.path, std::move(picture));
  }
}

const Picture* Pictures::find(std::string_view path) const {
  const auto found = pictures_.find(path);
  return found == pictures_.end() || found->second.file.empty() ? nullptr : &found->second;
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
